// Checkpoints of landings that go on. Owner of the section `surface_sorties`.
//
// A checkpoint also goes into a small file beside the saved game, which is written more seldom: who comes back after a
// crash has lost no more than the seconds since the last one.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace Sortie {

Record read(const Text& key);              // "system:body"; empty when no landing is under way
Record latest(const Text& key);            // the same, or what the small file knows of that landing after a crash
void store(const Field& field);
void forget(const Text& key);
void restore(Field& field, const Record& sortie);   // into one that has been set up; what is damaged stays as it is

}
