// The painted faces: those of named people, and others that are picked by what they can stand for.
#pragma once
#include "base/geometry.h"
#include "rules/npc/NpcLogic.h"

namespace NpcFaces {

struct Face {
    Text file;                                         // "" for none
    Rect region;                                       // of the picture
    Text sex;
    List use;                                          // its tags: race, faction, trade

    bool empty() const { return file.empty(); }
};

Face of(const NpcLogic::Person& npc);
Face of_native(const Text& body_id, int64_t seed);     // somebody who may live on such a world

// Earlier tags weigh more. The same seed gives the same face. Worse matches are taken, too, until there is a choice of so many.
Face pick(const List& tags, int64_t seed, const Text& sex = {}, size_t least = 1);

}
