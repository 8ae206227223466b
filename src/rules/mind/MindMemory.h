// What a character remembers of others, and what it believes about them.
//
// An episode weighs less by half every six hours. A belief is a number from -1 to 1 under a name like "trust:player".
#pragma once
#include "base/values.h"

#include <vector>

namespace MindMemory {

struct Episode {
    Text kind, who, tag;
    double val = 0, sal = 0, weight = 0;               // how good it was, from -1 to 1; how much it mattered then, and does now
};
double weight(const Record& episode, double base_seconds);
void remember(const Text& id, const Text& kind, const Text& who, double val, double sal, const Text& tag = {});
std::vector<Episode> recall(const Text& id, const Text& who = {}, const Text& kind = {}, size_t n = 3);       // strongest first

double belief(const Text& id, const Text& key);
void shift_belief(const Text& id, const Text& key, double delta, const Text& cause);

void consolidate(const Text& id);          // old episodes with somebody become one, and a belief

}
