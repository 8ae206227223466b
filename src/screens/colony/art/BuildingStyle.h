// How buildings are painted: dark plates with lines of light, or the warm enamel of a works. The player's choice; it
// changes the look, not the work.
#pragma once
#include "base/colour.h"

namespace BuildingStyle {

extern const List ALL;                                 // the first one until something else is chosen
Text current();
void choose(const Text& style);
bool is_plain();                                       // nothing needs to be painted over
Colour paint(const Colour& colour);                    // as the chosen style has it

}
