#include "base/text.h"

#include "base/numbers.h"
#include "base/translate.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <rapidjson/internal/dtoa.h>
#include <utf8proc.h>

Text operator+(const Text& a, std::string_view b) {
    std::string joined(a.view());
    joined += b;
    return joined;
}


Text operator+(const char* a, const Text& b) {
    return Text(a) + b.view();
}


namespace {

constexpr char32_t BROKEN = 0xFFFD, SHARP_S = 0xDF, DOTLESS_I = 0x131, DOTTED_CAPITAL_I = 0x130;

bool turkish(std::string_view locale) {
    return text::starts(locale, "tr") || text::starts(locale, "az");
}

void put_upper(std::string& out, char32_t c, bool turkish) {
    if (c == SHARP_S) out += "SS";
    else if (c == 'i' && turkish) text::put(out, DOTTED_CAPITAL_I);
    else text::put(out, char32_t(utf8proc_toupper(int32_t(c))));
}

void put_lower(std::string& out, char32_t c, bool turkish) {
    if (c == DOTTED_CAPITAL_I) out += 'i';
    else if (c == 'I' && turkish) text::put(out, DOTLESS_I);
    else text::put(out, char32_t(utf8proc_tolower(int32_t(c))));
}

void put_first_upper(std::string& out, char32_t c, bool turkish) {
    if (c == SHARP_S) out += "Ss";
    else put_upper(out, c, turkish);
}

// Where the code point with this number begins, in bytes.
size_t offset_of(std::string_view text, int64_t point) {
    std::string_view rest = text;
    for (; point > 0 && !rest.empty(); --point) text::next(rest);
    return text.size() - rest.size();
}

// Marks that turn the direction of what follows, or that nobody sees.
bool is_hidden_mark(char32_t c) {
    return c == 0x61C || c == 0x200B || c == 0x200E || c == 0x200F || (c >= 0x202A && c <= 0x202E) ||
           (c >= 0x2060 && c <= 0x2069) || c == 0xFEFF;
}

bool is_control(char32_t c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029;
}

// With a point in every country.
std::string printed(const char* pattern, double v, int decimals) {
    char digits[400];
    int length = std::snprintf(digits, sizeof digits, pattern, clamp(decimals, 0, 40), std::isfinite(v) ? v : 0);
    std::replace(digits, digits + length, ',', '.');
    return {digits, size_t(length)};
}

constexpr char BASE64[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}


namespace text {

char32_t next(std::string_view& rest) {
    if (rest.empty()) return BROKEN;

    auto first = (unsigned char)rest[0];
    if (first < 0x80) {
        rest.remove_prefix(1);
        return first;
    }

    utf8proc_int32_t point;
    auto* bytes = reinterpret_cast<const utf8proc_uint8_t*>(rest.data());
    auto length = utf8proc_iterate(bytes, utf8proc_ssize_t(rest.size()), &point);
    rest.remove_prefix(length > 0 ? size_t(length) : 1);
    return length > 0 ? char32_t(point) : BROKEN;
}


void put(std::string& out, char32_t point) {
    if (point < 0x80) {
        out += char(point);
        return;
    }
    if (!utf8proc_codepoint_valid(utf8proc_int32_t(point))) point = BROKEN;
    utf8proc_uint8_t bytes[4];
    auto length = utf8proc_encode_char(utf8proc_int32_t(point), bytes);
    out.append(reinterpret_cast<char*>(bytes), size_t(length));
}


size_t length(std::string_view rest) {
    size_t count = 0;
    for (; !rest.empty(); ++count) next(rest);
    return count;
}


Text cut(std::string_view whole, int64_t from, int64_t count) {
    if (from < 0) from = std::max<int64_t>(0, int64_t(length(whole)) + from);
    std::string_view tail = whole.substr(offset_of(whole, from));
    return count < 0 ? tail : tail.substr(0, offset_of(tail, count));
}


int64_t find(std::string_view in, std::string_view what, int64_t from) {
    size_t at = in.find(what, offset_of(in, from));
    return at == std::string_view::npos ? -1 : int64_t(length(in.substr(0, at)));
}


Text replace(std::string_view in, std::string_view what, std::string_view by) {
    if (what.empty()) return in;

    std::string out;
    for (size_t at; (at = in.find(what)) != std::string_view::npos; in.remove_prefix(at + what.size())) {
        out += in.substr(0, at);
        out += by;
    }
    out += in;
    return out;
}


std::vector<Text> split(std::string_view rest, std::string_view by, bool keep_empty) {
    std::vector<Text> parts;
    auto keep = [&](std::string_view part) {
        if (keep_empty || !part.empty()) parts.push_back(part);
    };

    if (by.empty()) {
        while (!rest.empty()) {
            std::string_view before = rest;
            next(rest);
            keep(before.substr(0, before.size() - rest.size()));
        }
        return parts;
    }

    for (size_t at; (at = rest.find(by)) != std::string_view::npos; rest.remove_prefix(at + by.size()))
        keep(rest.substr(0, at));
    keep(rest);
    return parts;
}


Text join(const List& parts, std::string_view by) {
    std::string out;
    bool first = true;
    for (const Value& part : parts) {
        if (!first) out += by;
        first = false;
        out += part.is_text() ? part.text().view() : canonical(part).view();
    }
    return out;
}


Text trim(std::string_view whole, std::string_view characters) {
    auto goes = [&](char32_t c) {
        if (characters.empty()) return is_blank(c);
        for (std::string_view rest = characters; !rest.empty();)
            if (next(rest) == c) return true;
        return false;
    };

    while (!whole.empty()) {
        std::string_view rest = whole;
        if (!goes(next(rest))) break;
        whole = rest;
    }

    size_t kept = 0;
    for (std::string_view rest = whole; !rest.empty();)
        if (!goes(next(rest))) kept = whole.size() - rest.size();
    return whole.substr(0, kept);
}


bool starts(std::string_view whole, std::string_view with) {
    return whole.starts_with(with);
}


bool ends(std::string_view whole, std::string_view with) {
    return whole.ends_with(with);
}


bool has(std::string_view in, std::string_view what) {
    return in.find(what) != std::string_view::npos;
}


bool is_letter(char32_t c) {
    auto category = utf8proc_category(int32_t(c));
    return category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_LO;
}


bool is_digit(char32_t c) {
    return utf8proc_category(int32_t(c)) == UTF8PROC_CATEGORY_ND;
}


bool is_blank(char32_t c) {
    return c == ' ' || (c >= '\t' && c <= '\r') || (c >= 0x80 && utf8proc_category(int32_t(c)) == UTF8PROC_CATEGORY_ZS);
}


Text upper(std::string_view rest, std::string_view locale) {
    std::string out;
    bool dotted = turkish(locale);
    while (!rest.empty()) put_upper(out, next(rest), dotted);
    return out;
}


Text lower(std::string_view rest, std::string_view locale) {
    std::string out;
    bool dotted = turkish(locale);
    while (!rest.empty()) put_lower(out, next(rest), dotted);
    return out;
}


Text first_upper(std::string_view whole, std::string_view locale) {
    std::string out;
    if (!whole.empty()) put_first_upper(out, next(whole), turkish(locale));
    out += whole;
    return out;
}


Text words_upper(std::string_view rest, std::string_view locale) {
    std::string out;
    bool dotted = turkish(locale), inside = false;
    while (!rest.empty()) {
        char32_t c = next(rest);
        if (inside) put(out, c);
        else put_first_upper(out, c, dotted);
        inside = !is_blank(c) && c != '-';
    }
    return out;
}


Text id_to_words(std::string_view id) {
    return words_upper(replace(id, "_", " "));
}


Text clean(std::string_view rest, size_t at_most) {
    std::string out;
    for (size_t kept = 0; !rest.empty() && (at_most == 0 || kept < at_most);) {
        char32_t c = next(rest);
        if (is_control(c) || is_hidden_mark(c) || c == BROKEN) continue;
        put(out, c);
        ++kept;
    }
    return out;
}


Text number(double v) {
    if (!std::isfinite(v)) return "0";
    if (v == std::trunc(v) && std::fabs(v) < 1e15) return std::to_string(int64_t(v));

    char digits[32];
    return std::string_view(digits, size_t(rapidjson::internal::dtoa(v, digits) - digits));
}


// As the player's language writes it. What programs read comes from `number`.
static char decimal_mark() {
    return std::string_view("ru es pt de fr tr").find(translations::locale().view()) == std::string_view::npos ? '.' : ',';
}


Text fixed(double v, int decimals) {
    std::string out = printed("%.*f", v, decimals);
    bool is_zero = out.find_first_not_of("-0.") == std::string::npos;
    std::replace(out.begin(), out.end(), '.', decimal_mark());
    return is_zero && out[0] == '-' ? out.substr(1) : out;
}


Text scientific(double v, int decimals) {
    return printed("%.*e", v, decimals);
}


Text trimmed(double v, int decimals) {
    std::string out(fixed(v, decimals).view());
    if (out.find(decimal_mark()) == std::string::npos) return out;
    out.erase(out.find_last_not_of('0') + 1);
    if (out.back() == decimal_mark()) out.pop_back();
    return out;
}


bool read_whole(std::string_view whole, int64_t& out) {
    const char *from = whole.data(), *end = from + whole.size();
    if (whole.size() > 1 && whole[0] == '+' && whole[1] != '-') ++from;
    int64_t number;
    auto [stopped, error] = std::from_chars(from, end, number);
    if (error != std::errc() || stopped != end) return false;
    out = number;
    return true;
}


bool read_real(std::string_view whole, double& out) {
    Value number = read_json(trim(whole).view());
    if (!number.is_number()) return false;
    out = number.real();
    return true;
}


Text hex(uint32_t v) {
    std::string digits(8, '0');
    for (size_t i = 8; i-- > 0; v /= 16) digits[i] = "0123456789abcdef"[v % 16];
    return digits;
}


Text base64(std::string_view bytes) {
    std::string out;
    for (size_t at = 0; at < bytes.size(); at += 3) {
        std::string_view group = bytes.substr(at, 3);
        uint32_t bits = 0;
        for (size_t i = 0; i < 3; ++i) bits = bits << 8 | (i < group.size() ? (unsigned char)group[i] : 0);
        for (size_t i = 0; i < 4; ++i) out += i <= group.size() ? BASE64[bits >> (18 - 6 * i) & 63] : '=';
    }
    return out;
}


std::string from_base64(std::string_view letters) {
    std::string out;
    uint32_t bits = 0;
    int held = 0;
    for (char c : letters) {
        const char* found = c ? std::strchr(BASE64, c) : nullptr;
        if (!found) continue;   // "=" at the end, line breaks
        bits = bits << 6 | uint32_t(found - BASE64);
        held += 6;
        if (held < 8) continue;
        held -= 8;
        out += char(bits >> held & 255);
    }
    return out;
}

}
