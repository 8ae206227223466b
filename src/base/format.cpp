// Templates with "%d" and "{name}".
#include "base/text.h"

#include <algorithm>

namespace {

// What stands between "%" and its letter: "%+d", "%02d", "%.1f".
struct Conversion {
    bool plus = false, zeros = false;
    int width = 0, decimals = -1;
    char letter = 0;
    size_t length = 0;   // of the whole placeholder; 0 when it is just a per cent sign
};

constexpr int WIDEST = 40;

int take_number(std::string_view text, size_t& at) {
    int number = 0;
    for (; at < text.size() && text[at] >= '0' && text[at] <= '9'; ++at)
        number = std::min(number * 10 + text[at] - '0', WIDEST);
    return number;
}

Conversion conversion_at(std::string_view text) {
    Conversion c;
    size_t at = 1;
    for (; at < text.size() && (text[at] == '+' || text[at] == '0'); ++at) (text[at] == '+' ? c.plus : c.zeros) = true;
    c.width = take_number(text, at);
    if (at < text.size() && text[at] == '.') c.decimals = take_number(text, ++at);

    if (at == text.size() || std::string_view("sdfe%").find(text[at]) == std::string_view::npos) return {};
    if (text[at] == '%' && at > 1) return {};
    c.letter = text[at];
    c.length = at + 1;
    return c;
}

std::string digits_of(const Conversion& c, const Value& value) {
    if (c.letter == 'd') return std::to_string(value.whole());
    auto written = c.letter == 'e' ? text::scientific : text::fixed;
    return std::string(written(value.real(), c.decimals < 0 ? 6 : c.decimals).view());
}

void put_number(std::string& out, const Conversion& c, const Value& value) {
    std::string digits = digits_of(c, value);
    bool negative = digits[0] == '-';
    if (negative) digits.erase(0, 1);

    const char* sign = negative ? "-" : c.plus ? "+" : "";
    size_t length = digits.size() + (*sign != 0), width = size_t(c.width);
    std::string padding(length < width ? width - length : 0, c.zeros ? '0' : ' ');
    if (c.zeros) out.append(sign).append(padding).append(digits);
    else out.append(padding).append(sign).append(digits);
}

void put_plain(std::string& out, const Value& value) {
    switch (value.kind()) {
    case Kind::Nil: return;
    case Kind::Text: out += value.text().view(); return;
    case Kind::Real: out += text::number(value.real()).view(); return;
    default: out += canonical(value).view();
    }
}

void put(std::string& out, const Conversion& c, const Value& value) {
    if (c.letter == 's' || !value.is_number()) put_plain(out, value);
    else put_number(out, c, value);
}

// These return the length of the placeholder that the pattern begins with, or 0 when it stays as it stands.
size_t put_named(std::string& out, std::string_view pattern, const Record& named) {
    size_t end = pattern.find('}');
    if (end == std::string_view::npos) return 0;

    std::string_view name = pattern.substr(1, end - 1);
    if (!named.has(name)) return 0;
    put_plain(out, named.get(name));
    return end + 1;
}

size_t put_next(std::string& out, std::string_view pattern, const List& values, int64_t& used) {
    Conversion c = conversion_at(pattern);
    if (c.letter == '%') out += '%';
    else if (c.length && !values.empty()) put(out, c, values.at(used++));
    else return 0;
    return c.length;
}

}


Text format(std::string_view pattern, const List& values, const Record& named) {
    std::string out;
    out.reserve(pattern.size() + 32);
    int64_t used = 0;

    for (size_t at; (at = pattern.find_first_of("%{")) != std::string_view::npos;) {
        out += pattern.substr(0, at);
        pattern.remove_prefix(at);

        size_t length = pattern[0] == '{' ? put_named(out, pattern, named) : put_next(out, pattern, values, used);
        if (length == 0) out += pattern[length++];
        pattern.remove_prefix(length);
        if (out.ends_with('.') && pattern.starts_with('.')) pattern.remove_prefix(1);          // "in 5 d." ends a sentence by itself
    }
    out += pattern;
    return out;
}


Text fill(std::string_view pattern, const Record& named) {
    return format(pattern, {}, named);
}
