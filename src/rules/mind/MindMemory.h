// What a character remembers of others, and what it believes about them.
//
// An episode {t, kind, who, val, sal, tag} is as good as `val` says, from -1 to 1, and weighs less by half every six
// hours. A belief is a number from -1 to 1 under a name like "trust:player".
#pragma once
#include "base/values.h"

namespace MindMemory {

double weight(const Record& episode, double base_seconds);
void remember(const Text& id, const Text& kind, const Text& who, double val, double sal, const Text& tag = {});
List recall(const Text& id, const Text& who = {}, const Text& kind = {}, int64_t n = 3);   // strongest first, with its weight `w`

double belief(const Text& id, const Text& key);
void shift_belief(const Text& id, const Text& key, double delta, const Text& cause);

void consolidate(const Text& id);          // old episodes with somebody become one, and a belief

}
