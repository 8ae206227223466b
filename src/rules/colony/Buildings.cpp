#include "rules/colony/Buildings.h"

#include "rules/core/Clock.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fuel/FuelLogic.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace ColonyLogic {

namespace {

constexpr const char *SYNTH = "quanta_synth", *SOLAR = "power_solar";

// What a level adds to the one before it.
constexpr double COST_GROWTH = 1.8, TIME_GROWTH = 2.5;
constexpr std::array<double, MAX_CC> TIME_FLOOR = {0, 0, 300, 1800, 7200};
constexpr double TIME_CEIL = 72 * 3600;
constexpr double EFF_STEP = 0.75, USE_STEP = 0.5, WORK_STEP = 0.25, UNIQUE_STEP = 0.05;

// High levels also want rarer materials, as a share of their metal.
struct Surcharge {
    int64_t level;
    const char* material;
    double share;
};
constexpr Surcharge SURCHARGES[] = {{3, "titanium", 0.02},
                                    {4, "titanium", 0.02},
                                    {4, "composite", 0.005},
                                    {5, "tungsten", 0.02},
                                    {5, "composite", 0.01}};

struct Numbers {
    Record by_id;
    std::vector<Text> ids;

    void add(const Text& id) {
        by_id.set(id, int64_t(ids.size()));
        ids.push_back(id);
    }
};

Numbers& numbers() {
    static Numbers all;
    if (all.ids.empty())
        for (const StorageLogic::Resource& resource : StorageLogic::all()) all.add(resource.id);
    return all;
}

// The synthesiser takes its numbers from the fuel catalogue.
Record with_fuel_numbers(Record entry) {
    const Record synth = FuelLogic::synth_def();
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

double round_to_5(double amount) { return amount < 25 ? nearest(amount) : nearest(amount / 5) * 5; }

Record grown_cost(const Record& first, int64_t level) {
    Record cost;
    for (auto [id, amount] : first)
        if (amount.real() > 0) cost.set(id, round_to_5(amount.real() * std::pow(COST_GROWTH, double(level - 1))));

    double metal = cost.real("metal");
    for (const Surcharge& extra : SURCHARGES)
        if (extra.level == level && metal > 0)
            cost.add(extra.material, std::max(std::ceil(metal * extra.share - 0.000001), 1.0));
    return cost;
}

double grown_time(double first, int64_t level) {
    return std::min(std::max(first * std::pow(TIME_GROWTH, double(level - 1)), TIME_FLOOR[size_t(level - 1)]), TIME_CEIL);
}

// What a row costs, and what it does: by itself, or as its effect says.
Level read_level(const Record& row, const Record& effect) {
    Level level = {.cost = row.record("cost"), .seconds = row.real("time"),
                   .energy_gen = effect.real("energy_gen"), .energy_use = effect.real("energy_use"),
                   .storage = effect.real("storage"), .defense = effect.real("defense"),
                   .pop_cap = effect.real("pop_cap"), .life_cap = effect.real("life_cap"),
                   .growth = effect.real("growth"), .workers = effect.real("workers"),
                   .extract_mult = effect.real("extract_mult", 1), .science_mult = effect.real("science_mult", 1),
                   .ship_discount = effect.real("ship_discount")};
    add_flows(level.yields, effect.record("produces"));
    add_flows(level.yields, effect.record("mat_produces"), true);
    add_flows(level.consumes, effect.record("consumes"));
    return level;
}

Level grown(const Level& first, int64_t number, bool unique) {
    const double steps = double(number - 1), output = 1 + EFF_STEP * steps;
    Level level = first;
    level.cost = grown_cost(first.cost, number);
    level.seconds = grown_time(first.seconds, number);
    for (double* gain : {&level.energy_gen, &level.pop_cap, &level.life_cap, &level.defense, &level.growth}) *gain *= output;
    for (Flow& flow : level.yields) flow.amount *= output;
    level.storage *= std::pow(COST_GROWTH, steps);
    level.energy_use *= 1 + USE_STEP * steps;
    level.workers = nearest(level.workers * (1 + WORK_STEP * steps));
    level.ship_discount *= 1 + steps;
    for (double* factor : {&level.extract_mult, &level.science_mult})
        if (unique && *factor != 1) *factor *= 1 + UNIQUE_STEP * std::min(steps, 2.0);
    return level;
}

Level center_level(const Record& row, int64_t number) {
    Level level = read_level(row, row);
    level.yields = {{number_of("metal"), row.real("metal")}};
    level.tech = row.text("tech");
    level.need_count = row.whole("need_count", 3);
    level.need_level = row.whole("need_level", number - 1);
    return level;
}

Building read_building(const Record& entry) {
    const Record effect = entry.record("effect");
    Building kind = {.id = entry.text("id"), .category = entry.text("category"), .needs_group = entry.text("needs_group"),
                     .tech = entry.text("tech"), .size = CellSize::of(entry), .step = entry.whole("step", 1),
                     .max_level = entry.whole("max_level", MAX_CC), .exclusive_with = entry.list("exclusive_with"),
                     .unique = entry.flag("unique"), .unique_system = entry.flag("unique_system"), .hidden = entry.flag("hidden"),
                     .by_fuel_rules = entry.text("requires_flag") == "fuel", .trickle = effect.real("deposit_trickle")};
    kind.solar = kind.id == SOLAR;
    kind.reactor = FuelLogic::is_reactor(kind.id);
    for (size_t i = 0; i < WORDS<Need>.size(); ++i)
        if (entry.flag(text::replace(WORDS<Need>[i], "need_", "needs_"))) kind.needs.push_back(Need(i));
    add_flows(kind.fuel, effect.record("fuel"));
    for (auto [id, percent] : entry.record("adjacency")) kind.adjacency.emplace_back(id, percent.real());

    const List rows = entry.list("levels");            // the command centre's; all others grow
    kind.levels[0] = read_level(entry, effect);
    if (!entry.has("time")) kind.levels[0].seconds = Clock::tier_duration(entry.whole("build_tier", 1));
    for (int64_t i = 0; i < MAX_CC; ++i) {
        Level& level = kind.levels[size_t(i)];
        if (!rows.empty()) level = center_level(rows.at(i), i + 1);
        else if (i > 0) level = grown(kind.levels[0], i + 1, kind.unique);
    }
    return kind;
}

struct Table {
    int64_t version = -1, fuel = -1;
    std::vector<Building> kinds;
    Record places;
    Buildings all, offered, offered_without_fuel;
};

const Table& table() {
    static Table table;
    const Record& content = catalogue().get();
    FuelLogic::catalogue().get();
    if (table.version == catalogue().version() && table.fuel == FuelLogic::catalogue().version()) return table;

    table = {catalogue().version(), FuelLogic::catalogue().version(), {}, {}, {}, {}, {}};
    for (Record row : content.list("buildings")) {
        const Record entry = with_fuel_numbers(row.copy());
        freeze(entry);
        table.places.set(entry.text("id"), int64_t(table.kinds.size()));
        table.kinds.push_back(read_building(entry));
    }
    for (const Building& kind : table.kinds) {
        table.all.push_back(kind);
        if (kind.hidden) continue;
        table.offered.push_back(kind);
        if (!kind.by_fuel_rules) table.offered_without_fuel.push_back(kind);
    }
    return table;
}

}


int number_of(const Text& resource) {
    Numbers& all = numbers();
    if (!all.by_id.has(resource)) all.add(resource);
    return int(all.by_id.whole(resource));
}

Text resource_of(int number) { return numbers().ids[size_t(number)]; }

int resource_count() { return int(numbers().ids.size()); }

const Level& Building::effect_at(int64_t level) const { return levels[size_t(clamp<int64_t>(level, 1, MAX_CC) - 1)]; }


Catalogue& catalogue() {
    static Catalogue file("data/colony_buildings.json");
    return file;
}

const Building& building(Key id) {
    static const Building unknown;
    const int64_t place = table().places.whole(id, -1);
    return place < 0 ? unknown : table().kinds[size_t(place)];
}

const Buildings& buildings(bool include_hidden) {
    if (include_hidden) return table().all;
    return FuelLogic::enabled() ? table().offered : table().offered_without_fuel;
}

Buildings buildings_of(const Text& category) {
    Buildings found = buildings();
    std::erase_if(found, [&](const Building& kind) { return kind.category != category; });
    return found;
}

}
