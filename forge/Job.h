// One file that the forge makes, and how to tell whether it has to be made again.
#pragma once
#include "base/values.h"

#include <functional>
#include <string>
#include <vector>

struct Job {
    Text file;                                         // "assets/npc/human.webp"
    Text stamp;                                        // another one when recipe or shaders have changed
    std::function<std::string()> make;                 // the bytes of the file
};

using Jobs = std::vector<Job>;
