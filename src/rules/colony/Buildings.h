// The building catalogue as production counts with it: numbers instead of records, looked up once.
#pragma once
#include "rules/colony/ColonyLogic.h"

#include <array>
#include <vector>

namespace ColonyLogic {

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
struct Work {
    double energy_gen = 0, energy_use = 0, storage = 0, defense = 0;
    double pop_cap = 0, life_cap = 0, growth = 0, workers = 0;
    double extract_mult = 1, science_mult = 1, ship_discount = 0;
    std::vector<Flow> yields, consumes;
};

struct Building {
    Text id;
    Size size;
    bool extraction = false, solar = false, reactor = false;
    double trickle = 0;
    std::vector<Flow> fuel;                            // burnt at every level alike
    std::vector<std::pair<Text, double>> adjacency;    // per cent
    std::array<Work, MAX_CC> levels;

    const Work& at(int64_t level) const;
};

const Building* find_building(Key id);                 // null when unknown


// A colony's buildings as they stand.
struct Site {
    struct Place {
        Text module;
        const Building* kind;                          // null when the catalogue lost it
        int64_t level;
        Cell at;
        bool rot, one_cell;
    };

    explicit Site(const Record& colony);

    std::vector<Place> places;                         // as stored
    std::array<int, GRID * GRID> covered;              // the place on each cell, -1 when free

    int on(Cell cell) const { return in_grid(cell) ? covered[size_t(cell.y * GRID + cell.x)] : -1; }
    double neighbor_bonus(const Building& kind, Cell anchor, bool rot, bool one_cell) const;
};

}
