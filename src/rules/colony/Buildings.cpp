#include "rules/colony/Buildings.h"

#include "rules/economy/StorageLogic.h"
#include "rules/fuel/FuelLogic.h"

#include "base/numbers.h"

#include <algorithm>

namespace ColonyLogic {

namespace {

constexpr const char* SYNTH = "quanta_synth";
constexpr const char* SOLAR = "power_solar";

struct Numbers {
    Record by_id;
    std::vector<Text> ids;
};

Numbers& numbers() {
    static Numbers all;
    if (all.ids.empty())
        for (Record resource : StorageLogic::catalogue()().list("resources")) {
            all.by_id.set(resource.text("id"), int64_t(all.ids.size()));
            all.ids.push_back(resource.text("id"));
        }
    return all;
}

// The synthesiser takes its numbers from the fuel catalogue.
Record with_fuel_numbers(Record entry) {
    Record synth = FuelLogic::synth_def();
    if (entry.text("id") != SYNTH || synth.empty()) return entry;

    for (const char* name : {"step", "max_level", "time", "cost"})
        if (synth.has(name)) entry.set(name, synth.get(name));
    entry.set("effect", Record{{"mat_produces", synth.record("produces")},
                               {"energy_use", synth.real("energy_use")},
                               {"workers", synth.whole("workers")},
                               {"fuel", synth.record("inputs")}});
    return entry;
}

void add_flows(std::vector<Flow>& flows, const Record& amounts, bool material = false) {
    for (auto [id, amount] : amounts) flows.push_back({number_of(id), amount.real(), material});
}

Work work_of(const Record& effect) {
    Work work;
    work.energy_gen = effect.real("energy_gen");
    work.energy_use = effect.real("energy_use");
    work.storage = effect.real("storage");
    work.defense = effect.real("defense");
    work.pop_cap = effect.real("pop_cap");
    work.life_cap = effect.real("life_cap");
    work.growth = effect.real("growth");
    work.workers = effect.real("workers");
    work.extract_mult = effect.real("extract_mult", 1);
    work.science_mult = effect.real("science_mult", 1);
    work.ship_discount = effect.real("ship_discount");
    add_flows(work.yields, effect.record("produces"));
    add_flows(work.yields, effect.record("mat_produces"), true);
    add_flows(work.consumes, effect.record("consumes"));
    return work;
}

Building building_of(const Record& entry) {
    Building kind;
    Record effect = entry.record("effect");
    kind.id = entry.text("id");
    kind.size = footprint(kind.id);
    kind.extraction = entry.text("category") == "extraction";
    kind.solar = kind.id == SOLAR;
    kind.reactor = FuelLogic::is_reactor(kind.id);
    kind.trickle = effect.real("deposit_trickle");
    add_flows(kind.fuel, effect.record("fuel"));
    for (auto [id, percent] : entry.record("adjacency")) kind.adjacency.emplace_back(id, percent.real());
    for (size_t i = 0; i < kind.levels.size(); ++i) kind.levels[i] = work_of(effect_at(kind.id, int64_t(i) + 1));
    return kind;
}

// The entries, and the numbers made from them when they are first needed.
struct Table {
    int64_t catalogue = -1, fuel = -1;
    List entries, offered, offered_without_fuel;
    Record places;
    std::vector<Building> kinds;
};

Table& table() {
    static Table all;
    catalogue().get();
    FuelLogic::catalogue().get();
    if (all.catalogue == catalogue().version() && all.fuel == FuelLogic::catalogue().version()) return all;

    all = {catalogue().version(), FuelLogic::catalogue().version(), {}, {}, {}, {}, {}};
    for (Record raw : catalogue()().list("buildings")) {
        if (!raw.has("id")) continue;

        Record entry = with_fuel_numbers(raw.copy());
        all.places.set(entry.text("id"), int64_t(all.entries.size()));
        all.entries.append(entry);
        if (entry.flag("hidden")) continue;
        all.offered.append(entry);
        if (entry.text("requires_flag") != "fuel") all.offered_without_fuel.append(entry);
    }
    for (const List& list : {all.entries, all.offered, all.offered_without_fuel}) freeze(list);
    return all;
}

}


int number_of(const Text& resource) {
    Numbers& all = numbers();
    if (!all.by_id.has(resource)) {
        all.by_id.set(resource, int64_t(all.ids.size()));
        all.ids.push_back(resource);
    }
    return int(all.by_id.whole(resource));
}

Text resource_of(int number) { return numbers().ids[size_t(number)]; }

int resource_count() { return int(numbers().ids.size()); }

const Work& Building::at(int64_t level) const { return levels[size_t(clamp<int64_t>(level, 1, MAX_CC) - 1)]; }

const Building* find_building(Key id) {
    Table& all = table();
    if (all.kinds.empty())
        for (Record entry : all.entries) all.kinds.push_back(building_of(entry));

    int64_t place = all.places.whole(id, -1);
    return place < 0 ? nullptr : &all.kinds[size_t(place)];
}


Catalogue& catalogue() {
    static Catalogue file("data/colony_buildings.json");
    return file;
}

List buildings(bool include_hidden) {
    if (include_hidden) return table().entries;
    return FuelLogic::enabled() ? table().offered : table().offered_without_fuel;
}

List buildings_of(const Text& category) {
    List found;
    for (Record entry : buildings())
        if (entry.text("category") == category) found.append(entry);
    return found;
}

Record building(const Text& id) { return table().entries.at(table().places.whole(id, -1)).record(); }

Value effect(const Text& id, Key name, const Value& otherwise) {
    Record effects = building(id).record("effect");
    return effects.has(name) ? effects.get(name) : otherwise;
}

Record dep_cfg() { return catalogue()().record("deposits"); }

Record upkeep_cfg() { return catalogue()().record("life_upkeep"); }


Site::Site(const Record& colony) {
    covered.fill(-1);
    for (auto [key, value] : colony.record("cells")) {
        Record cell = value.record();
        if (cell.has("part_of")) continue;

        Text module = cell.text("module");
        const Building* kind = find_building(module);
        Cell at = parse_cell(key);
        bool rot = cell.flag("rot"), one_cell = cell.flag("legacy_fp") || !kind;
        Size size = one_cell ? Size() : kind->size;
        if (rot) std::swap(size.width, size.height);
        for (int64_t y = at.y; y < at.y + size.height; ++y)
            for (int64_t x = at.x; x < at.x + size.width; ++x)
                if (in_grid({x, y})) covered[size_t(y * GRID + x)] = int(places.size());
        places.push_back({module, kind, cell.whole("level", 1), at, rot, one_cell});
    }
}

double Site::neighbor_bonus(const Building& kind, Cell anchor, bool rot, bool one_cell) const {
    if (kind.adjacency.empty()) return 0;

    Size size = one_cell ? Size() : kind.size;
    if (rot) std::swap(size.width, size.height);
    double percent = 0;
    std::vector<int> met;
    auto meet = [&](Cell cell) {
        int place = on(cell);
        if (place < 0 || std::find(met.begin(), met.end(), place) != met.end()) return;

        met.push_back(place);
        for (auto& [id, bonus] : kind.adjacency)
            if (id == places[size_t(place)].module) percent += bonus;
    };
    for (int64_t x = anchor.x; x < anchor.x + size.width; ++x) {
        meet({x, anchor.y - 1});
        meet({x, anchor.y + size.height});
    }
    for (int64_t y = anchor.y; y < anchor.y + size.height; ++y) {
        meet({anchor.x - 1, y});
        meet({anchor.x + size.width, y});
    }
    return percent / 100;
}

}
