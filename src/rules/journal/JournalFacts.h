// What the journal tells about a star or a body: {key, value} each. What no survey measures is drawn from the seed.
#pragma once
#include "base/values.h"

namespace JournalFacts {

void add(List facts, const char* name, const Text& value);
List of_star(const Text& star, int64_t system);
List of_body(int64_t system, int64_t body);
void add_world(List facts, int64_t system, int64_t body, const Text& kind);   // more for a planet with a name
void add_company(List facts, int64_t system);          // how many planets and moons a star has
void add_distance(List facts, int64_t system);         // from the first system
List of_extra(const List& facts);                      // "1.4 {ly}" in the player's language

}
