// Checkpoints of landings that go on. Owner of the section `surface_sorties`.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace Sortie {

Record read(const Text& key);              // "system:body"; empty when no landing is under way
void store(const Field& field);
void forget(const Text& key);
void restore(Field& field, const Record& sortie);   // into one that has been set up; what is damaged stays as it is

}
