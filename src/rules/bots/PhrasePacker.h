// Packs the files of data/bots/talk into the block that PhraseIndex reads. The build calls it, and tests with files of their own.
#pragma once
#include "base/values.h"

#include <functional>
#include <string>
#include <vector>

namespace PhrasePacker {

constexpr const char* FILE = "data/bots/talk.index";

struct Packed {
    std::string block;
    std::vector<Text> faults;                          // rows that can't be meant as they are
};

// `read` gives a file of PhraseIndex::SOURCES, or nothing.
Packed pack(const std::function<std::string(const char* name)>& read);

}
