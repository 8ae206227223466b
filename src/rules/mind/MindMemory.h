// What a character remembers of others, and what it believes about them.
#pragma once
#include "base/values.h"

namespace MindMemory {

void remember(const Text& id, const Text& kind, const Text& who, double val, double sal, const Text& tag = {});
List recall(const Text& id, const Text& who = {}, const Text& kind = {}, int64_t n = 3);   // strongest first
double belief(const Text& id, const Text& key);                                            // "trust:player"
void shift_belief(const Text& id, const Text& key, double delta, const Text& cause);

}
