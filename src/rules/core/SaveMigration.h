// After every load the sections that others read early are completed and brought to their present layout.
#pragma once
#include "base/values.h"

#include <functional>
#include <vector>

namespace SaveMigration {

struct Step {
    const char* name;
    std::function<void()> run;
};

const std::vector<Step>& steps();
Record run_all();                          // {steps, errors}: the names of what ran; "no_game" when nothing could

}
