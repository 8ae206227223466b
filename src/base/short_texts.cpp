#include "base/short_texts.h"

#include "base/numbers.h"
#include "base/translate.h"

#include <algorithm>
#include <cmath>

Text fmt_num(double amount) {
    double size = std::fabs(amount);
    if (size >= 1e6) return text::fixed(amount / 1e6, 1) + "M";
    if (size >= 1e4) return text::fixed(amount / 1e3, 1) + "k";
    return fmt("%d", nearest_whole(amount));
}


Text fmt_amount(double amount) {
    if (std::fabs(amount) >= 1000) return fmt_num(amount);
    const double whole = std::round(amount);
    return text::fixed(amount, std::fabs(amount - whole) <= 0.05 ? 0 : 1);
}


Text fmt_time(double seconds) {
    int64_t s = std::max<int64_t>(0, to_whole(std::ceil(seconds)));
    if (s >= 3600) return fmt("%d:%02d:%02d", s / 3600, s / 60 % 60, s % 60);
    return fmt("%d:%02d", s / 60, s % 60);
}


Text fmt_percent(double whole) { return fmt_percent(fmt("%d", whole)); }


Text fmt_percent(const Text& number, bool apart) {
    const std::string_view all = number;
    const size_t digits = std::min(all.find_first_of("0123456789"), all.size());
    return fmt(tr(apart ? "text.percent_apart" : "text.percent"), all.substr(0, digits), all.substr(digits));
}


Text joined(std::initializer_list<Text> parts) {
    List filled;
    for (const Text& part : parts)
        if (!part.empty()) filled.append(part);
    return text::join(filled, " · ");
}


Text paired(const Text& left, const Text& right) { return left + "\u00A0" + right; }


Text labelled(const Text& label, const Text& value) { return fmt(tr("text.labelled"), label, value); }


static Text chained(const char* link, const List& parts) {
    Text line;
    for (const Text part : parts) line = line.empty() ? part : fmt(tr(link), line, part);
    return line;
}

Text listed(const List& parts) { return chained("text.listed", parts); }
Text sentences(const List& parts) { return chained("text.sentences", parts); }


Text bracketed(const Text& words, const Text& remark) { return fmt(tr("text.bracketed"), words, remark); }


Text quoted(const Text& words) {
    std::vector<Text> marks = text::split(tr("text.quotes"), " ");         // from the outer left to the outer right
    marks.resize(4);
    return marks[0] + text::replace(text::replace(words, marks[0], marks[1]), marks[3], marks[2]) + marks[3];
}
