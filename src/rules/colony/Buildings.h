// The buildings that colonies know, read once from data/colony_buildings.json.
#pragma once
#include "base/catalogue.h"
#include "base/terms.h"
#include "rules/colony/Cells.h"

namespace ColonyLogic {

constexpr int64_t MAX_CC = 5;                          // the highest level of a command centre, and of all else

// Resources have numbers while minutes are settled. They hold until the program ends.
int number_of(const Text& resource);
Text resource_of(int number);
int resource_count();

struct Flow {
    int resource;
    double amount;                                     // a minute
    bool material = false;                             // grows with the bonuses of materials
};

// A building at one level.
struct Level {
    Record cost;                                       // of this step alone, before discounts
    double seconds = 0;
    double energy_gen = 0, energy_use = 0, storage = 0, defense = 0;
    double pop_cap = 0, life_cap = 0, growth = 0, workers = 0;
    double extract_mult = 1, science_mult = 1, ship_discount = 0;
    std::vector<Flow> yields, consumes;

    Text tech;                                         // the command centre's alone: what its next level asks for
    int64_t need_count = 0, need_level = 0;            // other buildings
};

// What it asks of its colony, by the refusal where that is missing.
enum class Need : uint8_t { Habitable, Settlement, Lifeless, Life };

struct Building {
    Text id, category, needs_group, tech;
    CellSize size;
    int64_t step = 1, max_level = MAX_CC;              // step: the command level that it asks for
    std::vector<Need> needs;
    List exclusive_with;
    bool unique = false, unique_system = false, hidden = false, by_fuel_rules = false;
    bool solar = false, reactor = false;
    double trickle = 0;                                // what it still gets out of an empty seam, as a share
    std::vector<Flow> fuel;                            // burnt at every level alike
    std::vector<std::pair<Text, double>> adjacency;    // per cent
    std::array<Level, MAX_CC> levels;

    bool empty() const { return id.empty(); }
    bool digs() const { return category == "extraction"; }
    const Level& effect_at(int64_t level) const;
};
using Buildings = std::vector<std::reference_wrapper<const Building>>;

Catalogue& catalogue();                                // tests replace it
const Building& building(Key id);                      // empty when unknown
const Buildings& buildings(bool include_hidden = false);
Buildings buildings_of(const Text& category);

}

template <> inline constexpr std::array WORDS<ColonyLogic::Need>{"need_habitable", "need_settlement", "need_lifeless", "need_life"};
