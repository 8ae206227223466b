// Warnings and errors for developers. Tests read the lines.
#pragma once
#include "base/text.h"

void log_warning(const Text& line);
void log_error(const Text& line);
void log_error_once(const Text& line);                 // again only after `logged::forget`

namespace logged {

const std::vector<Text>& lines();                      // the last 200
bool has(std::string_view part);
void forget();

}
