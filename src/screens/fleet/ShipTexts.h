// What the shipyard says about one type of ship: its name, what it can do, how many there are, and why it can't be built.
#pragma once
#include "base/values.h"

#include <vector>

namespace ShipTexts {

// A value with an icon and what it counts. `marked`: a worrying one among the counts.
struct Fact {
    Text icon, value, caption;
    bool marked = false;
};
using Facts = std::vector<Fact>;
Text told(const Facts& facts);                         // all in one line, to see whether they have changed

Text name(const Text& id);
Text number(double value);                             // "3", "3.5"
Text rates(const Record& by_resource);                 // "Metal +3, Water +0.5"

Text refusal(const Text& id, const Text& code);        // of FleetLogic::check_build
bool must_grow(const Text& id, const Text& code);        // from the devourer that there is
Text repair_note(const Text& id);                      // when the yard will repair it by itself, or what that waits for
Record price(const Text& id);                          // resources and materials

Facts effects(const Text& id);
Facts strengths(const Text& id);                       // in battle, and its upkeep
Facts highlights(const Text& id);                      // the three that tell it from others
Facts counts(const Text& id);                          // owned, ordered, damaged…

Text mission(const Text& id);                          // what it is for, in numbers
Text service(const Text& id);                          // time and price of a repair

}
