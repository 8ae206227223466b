// The chain of missions that leads a player into the game: what the crew asks for next, when it counts as done, and what
// it brings. Owner of the section `missions`.
#pragma once
#include "base/catalogue.h"
#include "base/signal.h"

namespace MissionLogic {

constexpr const char* START_MISSION = "first_base";

extern Signal<Text, int64_t> step_changed;  // the active mission and its step; after the last mission "" and 0

// Catalogues.
Catalogue& catalogue();                    // data/missions.json; tests replace it
List all_missions();
Record mission(const Text& id);
List roster();                             // the crew, in the order of data/crew.json
Record crew(const Text& id);

// State.
Record ensure();
Record active_mission();
Record active_step();                      // empty when there is nothing to do
struct Progress { int64_t step = 0, total = 0; };      // the step counted from 1
Progress progress();
bool is_done(const Text& id);

void set_flag(const Text& name, bool value = true);
bool has_flag(const Text& name);
void ack();                                // the player has read and understood the step
void mark_seen();
bool is_seen();

// Progress.
bool check_condition(const Record& condition);
List buildings(bool but_the_first_colony = false);     // their ids, one for each that stands
bool evaluate();                           // true when at least one step was finished
Text reward_text(const Record& step);      // "+100 Metal, +50 Water"

}
