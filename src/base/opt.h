// Functions that are called by names out of data: class, function, list of arguments, value. Absent ones give the
// fallback. Areas otherwise call each other directly.
#pragma once
#include "base/values.h"
#include <functional>

namespace Opt {

using Function = std::function<Value(const List&)>;

bool has(std::string_view owner, std::string_view function);
// The fallback also when the function answers nothing.
Value v(std::string_view owner, std::string_view function, const List& args = {}, const Value& otherwise = {});
double f(std::string_view owner, std::string_view function, const List& args = {}, double otherwise = 0);

// At namespace scope of a source file: static Opt::Offer offer("FleetLogic", "command_used", [](const List&) { ... });
struct Offer { Offer(const char* owner, const char* function, Function call); };

}
