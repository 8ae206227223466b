// What destroyed ships leave behind: one field a system, which lasts three days after the last wreck.
// Owner of the section `debris`.
#pragma once
#include "base/values.h"

namespace DebrisLogic {

constexpr double LIFETIME = 259200;

void add(int64_t system, const Record& res, const Record& mat = {});
Record field(int64_t system);                          // {res, mat, born, expires}; empty without wrecks
double remaining(int64_t system);
Record take(int64_t system, double share);             // {res, mat}
double total(int64_t system);

}
