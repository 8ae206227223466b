// A character's mood and thoughts in the player's language; "" when there is nothing to show.
#pragma once
#include "base/values.h"

namespace MindThought {

Text mood_key(const Text& id);             // "mind.mood.calm"
Text mood_text(const Text& id);
Text thought(const Text& id);                          // about what moves it most
Text reaction_line(const Text& id, double outcome_val);

}
