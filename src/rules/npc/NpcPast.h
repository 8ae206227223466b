// What lies between the player and somebody, in the player's language.
#pragma once
#include "base/values.h"

#include <vector>

namespace NpcPast {

struct Encounter {
    int64_t day = 1;
    Text title, answer;                    // no answer: the player walked away
};
std::vector<Encounter> encounters(const Text& npc, size_t limit);   // newest first

Text last_line(const Text& npc);           // how the last one ended; "" before the first

// What somebody still thanks the player for or holds against him, however long ago; never the event that he is about to tell.
Text remark(const Text& npc, const Text& telling = {});

}
