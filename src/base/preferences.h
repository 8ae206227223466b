// `ui_prefs.cfg`: sections of typed values, one object in memory for all owners. Foreign sections and keys stay.
#pragma once
#include "base/values.h"

namespace preferences {

Value get(std::string_view section, std::string_view key, const Value& otherwise = {});
bool has(std::string_view section, std::string_view key);
void set(std::string_view section, std::string_view key, const Value& value);    // in memory
bool save();                                           // atomic; false and a log line when it failed
void reload();

Record read_ini(std::string_view text);                // section -> key -> value; tolerant line by line
std::string write_ini(const Record& sections);

}
