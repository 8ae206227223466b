// Checkpoints of landings that go on. Owner of the section `surface_sorties`.
#pragma once
#include "rules/core/places.h"
#include "rules/planetary_ops/Field.h"

namespace Sortie {

// What there is to tell of one without taking it up.
struct Standing {
    bool underway = false;
    Landing::Choices choices;                          // with which it was begun
    std::optional<Landing::Mission> mission;
    int held = 0, loads = 0, structures = 0;           // seconds of the relay, deuterium brought home, buildings

    bool empty() const { return !underway; }
};

// The one that was touched last, with the world as it was then; without a key there is none.
struct Trace { Text key, body_name, body_id; };

Trace latest();
Record read(Place at);                                 // "system:body"; empty when no landing is under way
Standing standing(Place at);
void store(const Field& field);
void forget(Place at);
void restore(Field& field, const Record& sortie);      // into one that has been set up; what is damaged stays as it is

}
