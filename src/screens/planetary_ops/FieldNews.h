// What there is to say of a sortie: how far its mission is, the most pressing news, and what its machines are called.
#pragma once
#include "base/colour.h"
#include "rules/planetary_ops/Field.h"

namespace FieldNews {

struct Goal { Text text; float share; Colour colour; };       // share: 0 to 1 of the way
Goal goal(const Field& field);

struct Message { Text text; Colour colour = Colour::hex(0xcfe4ec); bool alarm = false; };
Message latest(const Field& field);

Text name(const Field& field, Landing::Unit unit);
Text of_world(const char* family, const Field& field); // "specialist", "ability" or "effect"
Text supply_order(const Field& field);                 // against a rival's lane: first the convoy, then the node
int whole_up(float value);

}
