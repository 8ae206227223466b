// What the colony screens say about buildings: names, effects, costs and why something can't be done.
#pragma once
#include "kit/Navigator.h"
#include "kit/Refusals.h"
#include "rules/colony/Production.h"
#include "rules/core/places.h"

struct Shortage;

namespace ColonyTexts {

Text building(const Text& id);
Text description(const Text& id);
Text tech(const Text& id);
Text refusal(const Text& code);
Refusal founding_refusal(Place at, const Text& code);
Text step(const ColonyLogic::Step& step);              // "Upgrade: Depot, level 3"
Text order(const BuildWork& order);
Text role_emoji(const Text& role);                     // what a world is good for

Text amount(double value);                             // "2", "2.1", "0.25"
Text change(double value);                             // the same with its sign

// What a building gives in its colony at full work, and what it takes to run.
using Here = ColonyLogic::Prospects;                   // made of a colony's key
List gives(const Here& here, const Built& one);
List needs(const Here& here, const Built& one);
List effects(const Here& here, const Built& one);      // both, in the order of the catalogue
List changes(const Here& here, const Built& one, int64_t to);          // from its level to a higher one
List growth(int64_t from, int64_t to);                 // what a higher command centre opens up
Text gives_line(const Here& here, const Built& one);
Text finished_label(const Here& here, const Built& one);               // floats up where the work is done
Text neighbours(const Text& id);
List neighbourhood(const Text& id);                    // who helps it next door, and whom it helps
List opens(Place colony, const Text& id);              // what can be built once it stands, and what it still waits for

// Codes of ColonyLogic in words.
bool is_locked(const Text& code);                      // this colony can't have it yet
bool is_final(const Text& code);                       // no colony will ever stand on that world
bool is_blocked(const Text& code);                     // or there is no room or crew for it
Refusal lock_reason(const Text& id, const Text& code);
Refusal block_reason(Place colony, const Text& id, const Text& code);
Text upgrade_refusal(Place at, const Text& id, const Text& code);
std::vector<Shortage> shortages(Place at, const Record& cost);

}
