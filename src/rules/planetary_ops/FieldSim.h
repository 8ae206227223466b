// The clock of a sortie: how it is set up, what a frame of it does, and when it is over. It has no chance in it: the same
// orders at the same time bring the same end.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace FieldSim {

// What a mission asks for. These few numbers decide how long sorties last.
struct Goal {
    const char* mission;
    int seconds = 0, loads = 0, structures = 0;        // the relay held, deuterium brought home, anything built
};
const Goal& goal_of(const Text& mission);

void configure(Field& field, const Record& dossier);   // a fresh one; nothing in the dossier can make it fail
void set_army(Field& field, const Value& units, const Value& bonuses);
void advance(Field& field, double dt);                 // one frame, of which at most 0.1 s count
void end(Field& field, const Text& outcome);           // "victory", "defeat" or "evacuated"; only the first time

Text supply_path(const Field& field);                  // how the duel of the supply lanes is won: "signal", "blockade" or not yet
inline float beacon_time(const Text& mission) { return float(goal_of(mission).seconds); }

}
