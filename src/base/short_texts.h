// Amounts, times and facts as chips, costs and counters show them.
#pragma once
#include "base/text.h"

Text fmt_num(double amount);                           // "9999", "12.3k", "1.2M"
Text fmt_amount(double amount);                        // the same with tenths below a thousand: "7.5"
Text fmt_time(double seconds);                         // "2:05", "24:00:00"
Text fmt_percent(double whole);                        // "12%", "12 %" or "%12", as the language writes it
Text fmt_percent(const Text& number, bool apart = false);   // with its sign: "+2.5%". `apart`: "+2.5 %" where that is right, too
Text joined(std::initializer_list<Text> parts);        // those that are not empty, with dots between them
Text paired(const Text& left, const Text& right);      // "metal 7", never parted by the end of a line
Text labelled(const Text& label, const Text& value);   // "Power: 12", with the colon of the language
Text listed(const List& parts);                        // "ice, metal", with its comma
Text sentences(const List& parts);                     // one after the other; not all languages have a blank between them
Text bracketed(const Text& words, const Text& remark);   // "Captain (you)"
Text quoted(const Text& words);                        // “Aunt says ‘hello’.”: quotes within it get marks of their own
