// What the journal tells about a star or a body. What no survey measures is drawn from the seed.
#pragma once
#include "rules/journal/JournalLogic.h"

namespace JournalFacts {

using Facts = std::vector<JournalLogic::Fact>;

Facts of_star(const Text& star, int64_t system);
Facts of_body(Place at);
void add_world(Facts& facts, Place at, const Text& kind);              // more for a planet with a name
void add_company(Facts& facts, int64_t system);        // how many planets and moons a star has
void add_distance(Facts& facts, int64_t system);       // from the first system
Facts of_extra(const List& facts);                     // "1.4 {ly}" in the player's language

}
