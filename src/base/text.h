// Texts by code point, and the formatter for translated templates, which never reach the C library.
#pragma once
#include "base/values.h"
#include <string>
#include <vector>

// "%s %d %+d %02d %.1f %%" and "{name}". One pass: what is put in is never expanded again. Missing, surplus and
// mistyped arguments leave a readable text. Reals under %d are cut, the decimal sign is always a point.
Text format(std::string_view pattern, const List& values, const Record& named = {});
template <class... Values> Text fmt(std::string_view pattern, const Values&... values) {
    return format(pattern, List::of(values...));
}
Text fill(std::string_view pattern, const Record& named);

Text operator+(const Text& a, std::string_view b);
Text operator+(const char* a, const Text& b);

namespace text {

size_t length(std::string_view);
Text cut(std::string_view, int64_t from, int64_t count = -1);   // code points; a negative start counts from the end
int64_t find(std::string_view in, std::string_view what, int64_t from = 0);   // in code points, -1 when absent
Text replace(std::string_view in, std::string_view what, std::string_view by);
std::vector<Text> split(std::string_view, std::string_view by, bool keep_empty = true);
Text join(const List& parts, std::string_view by);
Text trim(std::string_view, std::string_view characters = {});  // blanks when none are named
bool starts(std::string_view, std::string_view with);
bool ends(std::string_view, std::string_view with);
bool has(std::string_view in, std::string_view what);

char32_t next(std::string_view& rest);                 // takes the first code point off; U+FFFD for broken bytes
void put(std::string& out, char32_t point);
bool is_letter(char32_t);
bool is_digit(char32_t);
bool is_blank(char32_t);

// By the rules of the language named: Turkish has a dotted I. Without one as codes and ids want it; for what players
// read there is `capitals`.
Text upper(std::string_view, std::string_view locale = {});
Text lower(std::string_view, std::string_view locale = {});
Text first_upper(std::string_view, std::string_view locale = {});
Text words_upper(std::string_view, std::string_view locale = {});
Text id_to_words(std::string_view id);                 // "magnetic_alloy" gives "Magnetic Alloy"
Text clean(std::string_view, size_t at_most = 0);      // other people's texts: no control or direction characters

Text number(double);                                   // "3" for 3.0, else the digits that read back exactly
Text fixed(double, int decimals);                      // as the player's language writes it: "2,50"
Text scientific(double, int decimals);                 // "1.2e+05"
Text trimmed(double, int decimals);                    // like `fixed`, without trailing zeros
Text hex(uint32_t);                                    // eight digits, "0000002a"
bool read_whole(std::string_view, int64_t& out);       // strict: sign and digits only
bool read_real(std::string_view, double& out);
Text base64(std::string_view bytes);
std::string from_base64(std::string_view);

}
