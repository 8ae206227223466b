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


Text joined(std::initializer_list<Text> parts) {
    List filled;
    for (const Text& part : parts)
        if (!part.empty()) filled.append(part);
    return text::join(filled, " · ");
}


Text labelled(const Text& label, const Text& value) { return fmt(tr("text.labelled"), label, value); }


Text listed(const List& parts) {
    Text line;
    for (const Text part : parts) line = line.empty() ? part : fmt(tr("text.listed"), line, part);
    return line;
}
