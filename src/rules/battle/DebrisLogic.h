// What destroyed ships leave behind: one field a system, which lasts three days after the last wreck.
// Owner of the section `debris`.
#pragma once
#include "base/values.h"

namespace DebrisLogic {

constexpr double LIFETIME = 259200;

void add(int64_t system, const Record& res, const Record& mat = {});
struct Wrecks {
    Record res, mat;                                   // resources and materials

    bool empty() const { return res.empty() && mat.empty(); }
};

Wrecks field(int64_t system);                          // clears away what has had its time
double remaining(int64_t system);
Wrecks take(int64_t system, double share);
double total(int64_t system);

}
