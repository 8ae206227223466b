// Harvesters, and the asteroids that a scope finds one by one.
#include "rules/asteroids/AsteroidLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"

#include <algorithm>
#include <array>

namespace AsteroidLogic {

namespace {

constexpr double DISCOVER_SECONDS = 1200, DEBRIS_PER_HOUR = 150;
constexpr int64_t MIN_FIELD = 4, MAX_FIELD = 9;
constexpr std::array BASE_RES = {"metal", "water", "volatiles"};
constexpr std::array MATERIALS = {"iridium", "tungsten", "titanium", "neodymium", "carbon", "diamond"};
constexpr double RARE_CHANCE = 0.01;

Text ship_of(int64_t tier) { return fmt("harvester_%d", tier); }


template <class Count>
int64_t over_tiers(Count count) {
    int64_t sum = 0;
    for (int64_t tier = 1; tier <= MAX_TIER; ++tier) sum += count(tier);
    return sum;
}


Random field_random(int64_t system) { return Random(fmt("asteroids:%d:%d", Sim::seed(), system)); }


int64_t field_size(int64_t system) { return field_random(system).whole(MIN_FIELD, MAX_FIELD); }


bool has_scope_in(Place colony) { return ColonyLogic::colony(colony).count_built(SCOPE_BUILDING) > 0; }


// How many more its scope has found since the last look.
int64_t discover(int64_t system) {
    Record known = field_entry(system);
    if (known.real("since") < 0) known.set("since", Clock::base_seconds());

    List found = known.list("found");
    const int64_t before = int64_t(found.size());
    const int64_t due = to_whole(std::floor((Clock::base_seconds() - known.real("since")) / DISCOVER_SECONDS));
    if (due <= before) return 0;

    const int64_t all = std::min(due, field_size(system));
    for (int64_t id = before; id < all; ++id) found.append(id);
    return std::max<int64_t>(all - before, 0);
}

}


// --- harvesters

int64_t harvesters_of(int64_t tier) { return FleetLogic::active(ship_of(tier)); }


int64_t harvesters() { return over_tiers(harvesters_of); }


double speed_of(int64_t tier, int64_t system) {
    return std::max(FleetLogic::ship(ship_of(tier)).harvest_speed, 0.1) * (1 + ResearchLogic::effect("harvest_speed")) *
           StationLogic::harvest_mult(system);
}


double clearing_rate(int64_t tier, int64_t system) { return DEBRIS_PER_HOUR * speed_of(tier, system); }


double harvester_loot(int64_t tier) { return FleetLogic::ship(ship_of(tier)).harvest_loot; }


int64_t busy_of(int64_t tier) {
    int64_t busy = 0;
    for (auto [system, known] : section())
        for (auto [task, harvest] : known.record().record("pending")) busy += harvest.record().whole("tier", 1) == tier;
    for (auto [task, harvest] : harvest_tasks())
        if (harvest.record().whole("tier", 1) == tier) busy += harvest.record().whole("n", 1);
    return busy;
}


int64_t busy_harvesters() { return over_tiers(busy_of); }


static int64_t free_of(int64_t tier) { return std::max<int64_t>(harvesters_of(tier) - busy_of(tier), 0); }


int64_t free_harvesters() { return over_tiers(free_of); }


int64_t best_free_tier() {
    int64_t tier = MAX_TIER;
    while (tier > 0 && free_of(tier) == 0) --tier;
    return tier;
}


Text check_build_harvester(int64_t tier) { return Sim::started() ? FleetLogic::check_build(ship_of(tier)) : Text("no_game"); }


Clock::Task build_harvester(int64_t tier) {
    const Clock::Task task = FleetLogic::start_build(ship_of(tier));
    if (!task.empty()) Sim::state_changed("asteroids");
    return task;
}


List harvester_build_tasks() {
    List tasks = Clock::tasks_of_kind("harvester_build").shallow_copy();
    const Record pending = FleetLogic::pending();
    for (Clock::Task task : Clock::tasks_of_kind("fleet_build"))
        if (text::starts(pending.text(text::number(task.id())), "harvester_")) tasks.append(task);
    return tasks;
}


// --- fields

Record section() { return Sim::started() ? Sim::state().ensure_record("asteroids") : Record(); }


Record field_entry(int64_t system) {
    static const Record FRESH =
        frozen({{"since", -1.0}, {"found", List()}, {"harvested", List()}, {"pending", Record()}, {"loot", Record()}});
    return healed(section(), text::number(system), FRESH);
}


Record seen_field(int64_t system) { return section().record(text::number(system)); }


std::vector<Rock> field(int64_t system) {
    const Record seen = seen_field(system);
    const List found = seen.list("found"), harvested = seen.list("harvested");
    Random random = field_random(system);
    const int64_t size = random.whole(MIN_FIELD, MAX_FIELD);
    std::vector<Rock> rocks;
    std::vector<int64_t> numbers;
    for (int64_t id = 0; id < size; ++id) {
        int64_t number = random.whole(100, 999);
        while (std::count(numbers.begin(), numbers.end(), number)) number = number < 999 ? number + 1 : 100;
        numbers.push_back(number);
        const int64_t extent = random.whole(1, 3), richness = random.whole(1, 3);
        rocks.push_back({id, extent, richness, fmt("A-%d", number), found.has(id), harvested.has(id)});
    }
    return rocks;
}


Rock asteroid(int64_t system, int64_t id) {
    const std::vector<Rock> rocks = field(system);
    return id >= 0 && id < int64_t(rocks.size()) ? rocks[size_t(id)] : Rock();
}


bool has_scope(int64_t system) {
    for (Place colony : StationLogic::colonies_in(system))
        if (has_scope_in(colony)) return true;
    return false;
}


std::vector<Rock> discovered(int64_t system) {
    std::vector<Rock> rocks = field(system);
    std::erase_if(rocks, [](const Rock& rock) { return !rock.is_found; });
    return rocks;
}


int64_t hidden_count(int64_t system) {
    return std::max<int64_t>(field_size(system) - int64_t(seen_field(system).list("found").size()), 0);
}


double next_discovery_in(int64_t system) {
    Record known = seen_field(system);
    const double since = known.real("since", -1);
    if (since < 0 || hidden_count(system) == 0 || !has_scope(system)) return -1;
    return std::max(since + DISCOVER_SECONDS * double(known.list("found").size() + 1) - Clock::base_seconds(), 0.0);
}


int64_t advance() {
    List watched;
    for (Place colony : ColonyLogic::keys()) {
        const int64_t system = colony.system;
        if (!watched.has(system) && has_scope_in(colony)) watched.append(system);
    }
    int64_t news = 0;
    for (Value system : watched) news += discover(system.whole());
    if (news > 0) Sim::state_changed("asteroids");
    return news;
}


// --- loot

Record roll_loot(int64_t system, int64_t id, int64_t tier) {
    Record loot;
    const Rock rock = asteroid(system, id);
    if (rock.empty()) return loot;

    const double richness = double(rock.size * rock.richness) * harvester_loot(tier);
    Random random(fmt("asteroid_loot:%d:%d:%d", Sim::seed(), system, id));
    for (const char* resource : BASE_RES) loot.set(resource, nearest(random.real(20, 60) * richness));

    std::vector<Text> pool(MATERIALS.begin(), MATERIALS.end());
    for (int64_t n = random.whole(2, 3); n > 0; --n) {
        const auto taken = pool.begin() + random.whole(0, int64_t(pool.size()) - 1);
        loot.set(*taken, std::max(nearest(random.real(1, 4) * richness), 1.0));
        pool.erase(taken);
    }
    if (random.real() < RARE_CHANCE) loot.set("dark_matter", 1.0);
    return loot;
}


Record last_loot(int64_t system, int64_t id) { return seen_field(system).record("loot").record(text::number(id)); }

}
