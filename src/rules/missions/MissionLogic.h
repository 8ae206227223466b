// The chain of missions that leads a player into the game: what the crew asks for next, when it counts as done, and what
// it brings. Owner of the section `missions`.
#pragma once
#include "base/catalogue.h"
#include "base/typed_record.h"
#include "rules/core/Reward.h"

#include <vector>

namespace MissionLogic {

constexpr const char* START_MISSION = "first_base";

extern Signal<Text, int64_t> step_changed;  // the active mission and its step; after the last mission "" and 0

// What a step asks for, as its catalogue has it; most kinds need only some of these.
struct Condition : TypedRecord {
    using TypedRecord::TypedRecord;

    Text type() const { return text("type"); }
    Text id() const { return text("id"); }
    Text name() const { return text("name"); }         // of a flag
    Text landmark() const { return text("name", "nexus"); }
    Text category() const { return text("category"); }
    Text role() const { return text("role"); }
    List roles() const { return list("roles"); }
    int64_t least(int64_t usual = 1) const { return whole("min", usual); }
    bool but_the_first() const { return flag("other_than_first") || text("scope") == "not_first"; }
    Text ground() const { return text("ground"); }     // that a new colony had better have; any other counts, too
    List parts() const { return list("conditions"); }
};

struct Step {
    Text title_key, text_key, hint_key;
    Text speaker;                          // of the crew
    Condition condition;
    Reward reward;

    bool empty() const { return condition.empty(); }
};
struct Mission {
    Text id, name_key, next;
    std::vector<Step> steps;

    bool empty() const { return id.empty(); }
};
struct Member {
    Text id, name_key, role_key, direction;            // the last: of research
    Record remarks;                        // by occasion

    bool empty() const { return id.empty(); }
};

// Catalogues. What is unknown is empty.
Catalogue& catalogue();                    // data/missions.json; tests replace it
const std::vector<Mission>& all_missions();
const Mission& mission(const Text& id);
const std::vector<Member>& roster();       // the crew, in the order of data/crew.json
const Member& crew(const Text& id);

// State.
Record ensure();
const Mission& active_mission();
Step active_step();                        // empty when there is nothing to do
struct Progress { int64_t step = 0, total = 0; };      // the step counted from 1
Progress progress();
bool is_done(const Text& id);

void set_flag(const Text& name);
bool has_flag(const Text& name);
Text step_flag(const char* what);          // of the active step: "ack_first_base_0"
void ack();                                // the player has read and understood the step
void mark_seen();
bool is_seen();

// Progress.
bool check_condition(const Condition& condition);
List buildings(bool but_the_first_colony = false);     // their ids, one for each that stands
int64_t system_of(const Text& landmark);   // -1 when there is none
bool evaluate();                           // true when at least one step was finished

}
