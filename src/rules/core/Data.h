// The catalogue of stars, bodies and phenomena.
#pragma once
#include "base/random.h"
#include "base/values.h"

namespace Data {

List stars();
List bodies();
List phenomena();
Record meta();

Record get_entry(const Text& id);
bool has_entry(const Text& id);
Text display_name(const Text& id);         // in the player's language
Record pick_weighted(const List& entries, Random& random);   // by `rarity`, with one draw; empty when there is nothing

}
