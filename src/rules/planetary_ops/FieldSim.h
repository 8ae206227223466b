// The clock of a sortie: how it is set up, what a frame of it does, and when it is over. It has no chance in it: the same
// orders at the same time bring the same end.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace FieldSim {

// What a mission asks for. These few numbers decide how long sorties last.
struct Goal { int seconds = 0, loads = 0, structures = 0; };   // the relay held, deuterium brought home, anything built
const Goal& goal_of(Landing::Mission mission);

void configure(Field& field, const Landing::Dossier& dossier, Landing::Mission mission, const Landing::Choices& choices);   // a fresh one
void set_army(Field& field, const Value& units, const Value& bonuses);         // as research or a checkpoint tells it
Record bonuses_of(const Field& field);                 // the same again
int benefit(Landing::Branch branch, int rank);         // what a rank of the expedition's research gives, per cent
void advance(Field& field, double dt);                 // one frame, of which at most 0.1 s count
void end(Field& field, Landing::Outcome outcome);           // "victory", "defeat" or "evacuated"; only the first time

inline float beacon_time(Landing::Mission mission) { return float(goal_of(mission).seconds); }

}
