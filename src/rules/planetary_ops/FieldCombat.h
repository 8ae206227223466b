// The fights of a sortie: raiders that come in turn against guard, turret and the workshop's vehicle, or the duel with a
// rival's supply lane.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace FieldCombat {

void advance(Field& field, float dt);                  // the headquarters may be at 0 afterwards
void notice_rival(Field& field);                       // what the expedition sees of the lane
bool relay_contested(const Field& field);
bool under_pressure(const Field& field);               // the rival fires at the headquarters from the relay

bool foundry_near(const Field& field);                 // the workshop's vehicle mends the headquarters
float raid_speed(Landing::Raider kind);

}
