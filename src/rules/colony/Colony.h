// A colony as it stands: its world, its buildings, and the work on them.
#pragma once
#include "base/typed_record.h"
#include "rules/colony/Buildings.h"
#include "rules/core/places.h"

namespace ColonyLogic {

constexpr int64_t GRID = 6;                            // columns and rows
constexpr int64_t START_POP = 10;

bool in_grid(Cell cell);
std::vector<Cell> grid();                              // all cells, row by row

// A colony as the saved game keeps it: whoever holds one sees what changes.
struct SavedColony : TypedRecord {
    using TypedRecord::TypedRecord;

    Text name() const { return text("name"); }
    Text body_id() const { return text("body_id"); }
    Text role() const { return text("role"); }
    int64_t system() const { return whole("system", -1); }
    Record cells() const { return record("cells"); }   // "2,0" -> {module, level}; those that a larger building covers say so
    Record pending() const { return record("pending"); }               // task -> order
    int64_t pop() const { return whole("pop", START_POP); }
    int64_t dry_minutes() const { return whole("dry_min"); }
    int64_t layer() const { return std::max<int64_t>(whole("layer", 1), 1); }          // of the ground that is dug
};

// How people live there, by the building that began it.
enum class Mode : uint8_t { None, Settlement, Dome, Cyborg };

struct Standing : Built {
    const Building* kind = nullptr;                    // an empty one when the catalogue lost it
    bool one_cell = false;                             // built when all of them were that small
    bool rising = false;                               // not there yet
    int64_t task = 0;                                  // that builds or raises it

    bool works() const { return !rising && !kind->empty(); }
    CellSize size() const;
    std::vector<Cell> cells() const;
};

struct Colony {
    Colony() { occupancy.fill(FREE); }
    Colony(Place place, const SavedColony& saved);

    Place place;
    Text name, body_id, role;
    bool habitable = false;
    Mode mode = Mode::None;
    std::vector<BuildWork> orders;
    std::vector<Standing> buildings;                   // those that rise come last
    int64_t built = 0, ordered = 0;                    // cells

    bool empty() const { return place.empty(); }
    bool is_free(Cell cell) const { return in_grid(cell) && occupancy[size_t(cell.y * GRID + cell.x)] == FREE; }
    const Standing* on(Cell cell) const;               // null when nothing is there
    bool has(const Text& building) const;              // stands or rises
    int64_t count_built(const Text& building) const;
    int64_t area_used() const { return built + ordered; }
    bool has_settlement() const { return mode != Mode::None; }
    double neighbor_bonus(const Standing& building) const;
    double fuel_units() const;                         // what it burns; who burns none isn't slowed without fuel

private:
    static constexpr int FREE = -1, LOST = -2;         // lost: part of something that is gone
    void cover(Cell cell, int building);

    std::array<int, GRID * GRID> occupancy;            // the building on each cell
};

Colony colony(Place at);                               // empty when there is none
Standing building_at(Place at, Cell cell);             // what stands or rises there; empty for nothing

}

template <> inline constexpr std::array WORDS<ColonyLogic::Mode>{"", "settlement", "dome", "cyborg"};
