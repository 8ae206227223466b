// The tech tree: what is researched, what that gives, what the next step costs and how it runs.
// Owner of the section `research` of the saved game.
#pragma once
#include "base/catalogue.h"
#include "rules/core/Clock.h"
#include "rules/core/Destination.h"

#include <optional>
#include <vector>

namespace ResearchLogic {

struct Tech {
    struct Repeat { double cost_growth = 1, time_growth = 1, decay = 0.8; };
    struct Unlocks {
        List buildings, ships, vessas, ship_tiers;
        int64_t nav = 0;                               // how far the mothership finds her way
    };

    Text id, branch, name_key, desc_key;
    int64_t tier = 1, min_day = 0;
    double seconds = 0;
    Record cost, effects;                              // by id, before discounts and for the first level
    List needs;                                        // other techs
    Unlocks unlocks;
    std::optional<Repeat> repeat;
    bool secret = false;
    Text reveal, blueprint;                            // what brings a secret one to light; what an army has to find first
    List legacy;                                       // the old levels that it stands for: "base:1"

    bool empty() const { return id.empty(); }
    bool has_unlocks() const;
};

// The catalogue, in file order.
Catalogue& tree();                                     // data/tech_tree.json
const std::vector<Tech>& techs();
List branches();
const Tech& node(const Text& id);                      // empty when unknown
std::vector<Tech> nodes_of(const Text& branch);        // by tier
int64_t tier_gate(int64_t tier);                       // finished techs that open a tier
int64_t base_slots();
int64_t max_slots();
List legacy_list(const Text& direction);               // the techs behind one of the ten directions

// The section.
Record data();                                         // upgraded, with the techs of levels that others wrote; empty without a game
void migrate(const Record& state);
void recompute(const Record& section);                 // after `done` was written directly
List finished();                                       // ids of techs, as they came
bool is_done(const Text& id);
int64_t done_count();
int64_t day();                                         // of the game, from 1
struct Legacy { Text direction; int64_t level = 0; };                 // as saved games once counted research
inline constexpr const char* ALL_DIRECTIONS = "all";   // as a direction: their levels together
int64_t legacy_level(const Text& direction);
Text legacy_next(const Text& direction);               // the first tech of a direction that is still open
Legacy legacy_of(const Text& id);
Text level_needed(const Text& direction, int64_t level);               // "Hybrids: 1 of 2, next Shared Skin"
Destination way_to_level(const Text& direction);       // to that tech
Text missing_level(const Record& levels);              // the first direction that is not as far as these ask
Text nav_tech(int64_t level);                          // that is still open for this level of navigation
Text plan_for(const Text& target, const List& excluded_filler_branches = {});   // the next step towards a tech

// What the finished techs give.
double effect(Key id);                                 // the sum over all finished techs
Text effect_value(const Text& id, double value);       // "+10%"; empty for what a tech just makes possible
Text effect_text(const Text& id, double value);        // "Metal +10%"
bool repeatable(const Text& id);
std::optional<Tech::Repeat> repeat_config(const Tech& tech);       // nothing for what is researched only once
int64_t max_level(const Text& id);                     // 0 without a limit
bool at_max_level(const Text& id);
int64_t level_of(const Text& id);
double next_gain(const Text& id);                       // of its next level, as a share of the first; after the last, of all together
double repeat_mult(const Text& id, double Tech::Repeat::* growth); // of its next level
int64_t nav_level();                                   // 1 to 6
int64_t slots();
Text tech_of_building(const Text& id);                 // the first that names it; "" when it is open from the start
bool unlocked_building(const Text& id);

// Research under way, in the mothership's own time.
extern std::function<bool(const Text&)> reveal_hook;   // when set, decides whether a secret tech is seen
bool revealed(const Text& id);
List missing_requires(const Text& id);
Record cost_of(const Text& id);
constexpr double MIN_TIME_MULT = 0.7;                  // whatever helps
double time_mult();
double duration(const Text& id);
List running_tasks();
Text task_tech(const Clock::Task& task);
List running_ids();
Clock::Task task_of(const Text& id);
Text check_open(const Text& id);                       // "" or what locks it, however many places are free
Text check_start(const Text& id);                      // "" or the code of the refusal
Clock::Task start(const Text& id);                     // the task; empty when refused
bool complete(const Text& id);
bool grant(const Text& id);                            // without task or payment

// The last tech of the cybernetics branch once had a research of its own.
bool settle_singularity();

}
