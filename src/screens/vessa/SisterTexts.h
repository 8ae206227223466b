// What the screens say about a mothership: her state, and the bonuses of her type with the conditions that they hang on.
#pragma once
#include "rules/vessa/VessaFleetLogic.h"

class Node;

namespace SisterTexts {

struct Place {                                         // what she finds in the system that she holds
    bool held = false;
    Text system_type;
    List planet_types;
};
Place place_of(const VessaFleetLogic::Vessa& vessa);

Text state(const VessaFleetLogic::Vessa& vessa);
Text share(const Text& bonus, double value);           // "+12 %", or "+1" where whole things are counted
void add_bonuses(Node& in, const Text& type, const Place& place, double factor = 1);

}
