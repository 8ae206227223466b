// What works on a field: the harvester that brings deuterium, the engineer and the drones that build, the workshop, and
// the specialist of the world's people. Each takes its part of a frame.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace FieldEconomy {

void advance_harvester(Field& field, float dt);
void advance_specialist(Field& field, float dt);
void advance_workshop(Field& field, float dt);
void advance_construction(Field& field, float dt);

float construction_rate(const Field& field);           // seconds of work done in a second
float harvest_share(const Field& field);               // how much of its load the harvester has drilled, or still has to unload
int load_deuterium(Field& field);                      // what the harvester takes up; uses up a rich load

}
