// What the screens say about a mothership: her state, and the bonuses of her type with the conditions that they hang on.
#pragma once
#include "rules/vessa/VessaFleetLogic.h"

class Node;

namespace SisterTexts {

struct Bonus {
    Text condition;
    List effects;                                      // texts
    bool active = false;
};

struct Place {                                         // what she finds in the system that she holds
    bool held = false;
    Text system_type;
    List planet_types;
};
Place place_of(const VessaFleetLogic::Vessa& vessa);

Text state(const VessaFleetLogic::Vessa& vessa);
Text share(const Text& bonus, double value);           // "+12 %", or "+1" where whole things are counted
// kind: "star", "planet", "passive"
std::vector<Bonus> bonuses(const Text& type, const Text& kind, const Place& place, double factor = 1);

// All of them, under a heading for each kind.
void add_bonuses(Node& in, const Text& type, const Place& place, double factor = 1);

}
