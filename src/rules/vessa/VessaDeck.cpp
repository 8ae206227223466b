// The deck of the Vessa: a grid of zones, and the modules that stand in them or are being built.
#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/table.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/stats/StatsLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace VessaLogic {

namespace {

constexpr const char* KIND = "vessa_build";
constexpr int64_t VERSION = 2;
constexpr double MIN_BUILD_TIME = 0.3;                 // after the bonuses of all motherships
constexpr double ROUNDING_SLACK = 0.0001, LEVEL_SECONDS = 3600;

// What modules that no longer exist had cost.
const Record OLD_COSTS{{"drill", Record{{"metal", 60}, {"energy", 20}}}, {"parts_store", Record{{"metal", 50}}}};

// Gains by their names in the catalogue.
constexpr std::pair<const char*, double Gains::*> GAINS[] = {
    {"pop_cap", &Gains::pop_cap},           {"life_cap", &Gains::life_cap},         {"defense", &Gains::defense},
    {"hangar", &Gains::hangar},             {"build_slots", &Gains::build_slots},   {"expedition_targets", &Gains::expedition_targets},
    {"science", &Gains::science},           {"build_speed", &Gains::build_speed},   {"colony_build", &Gains::colony_build},
    {"ship_build", &Gains::ship_build},     {"repair_mult", &Gains::repair_mult},   {"storage_protect", &Gains::storage_protect},
    {"capture_cut", &Gains::capture_cut},   {"research_cut", &Gains::research_cut}, {"travel_plasma_cut", &Gains::travel_plasma_cut}};

// Factors of a module's levels, unless the catalogue has others.
const Record LEVEL_FACTORS{{"cost", List::of(1, 2.5, 6)},
                           {"composite_pct", List::of(0, 0.02, 0.04)},
                           {"time", List::of(1, 3, 9)},
                           {"effect", List::of(1, 1.8, 2.6)},
                           {"use", List::of(1, 1.4, 1.8)}};
constexpr double MAX_STEP_SECONDS = 172800;

Record level_rules() { return catalogue()().record("module_levels"); }

double level_factor(const char* name, int64_t level) {
    const int64_t at = clamp(level, int64_t(1), MAX_MODULE_LEVEL) - 1;
    return level_rules().list(name).at(at).real(LEVEL_FACTORS.list(name).at(at).real());
}

void give(const Record& amounts, double share = 1) {
    for (auto [resource, amount] : amounts) Sim::add_resource(resource, std::floor(amount.real() * share));
}

Module read_module(const Record& row) {
    const Record effect = row.record("effect");
    const double usual = Clock::tier_duration(row.whole("build_tier", 1));
    Module module = {.id = row.text("id"), .zone = row.text("zone"), .need_tech = row.text("need_tech"), .size = CellSize::of(row),
                     .need_vessa = row.whole("need_vessa", 1), .seconds = row.real("seconds", usual),
                     .energy_use = effect.real("energy_use"), .cost = row.record("cost"), .storage = effect.real("storage"),
                     .storage_levels = effect.list("storage_levels")};
    for (auto [name, gain] : GAINS) module.gains.*gain = effect.real(name);
    module.gains.yield = effect.record("produces");
    for (Record scoop : effect.list("orbit_produces"))
        module.scoops.push_back({scoop.text("group"), scoop.text("res"), scoop.real("amount")});
    return module;
}

Level read_level(const Record& row) {
    return {.level = row.whole("level"), .planets = row.whole("planets", 2), .slots = row.whole("slots", 2),
            .module_max = row.whole("module_max", 1), .district_max = row.whole("district_max", 1), .tech = row.text("tech"),
            .modules = row.whole("modules"), .cost = row.record("cost"), .seconds = row.real("seconds", LEVEL_SECONDS)};
}

Table<Module>& module_table() {
    static Table<Module> table(catalogue(), "modules", read_module);
    return table;
}


// --- the section

Record start_modules() {
    Record placed;
    for (Record start : catalogue()().list("start"))
        placed.set(cell_key(start.whole("x"), start.whole("y")),
                   Record{{"module", start.text("module")}, {"rot", false}, {"level", 1}});
    return placed;
}

Record renames() { return catalogue()().record("renames"); }   // old id -> new id

// Modules that are gone are paid back, placed or under construction.
void upgrade(Record own) {
    const List removed = catalogue()().list("removed");
    for (Record holder : {own.record("mods"), own.record("pending")})
        for (auto [key, value] : holder) {
            Record module = value;
            const Text id = module.text("module");
            module.set("module", renames().text(id, id));
            module.set("level", 1);
            if (!removed.has(id)) continue;
            give(OLD_COSTS.record(id));
            holder.erase(key);
            Clock::cancel_task(Orders::task(key).whole("id", -1));
        }
    own.set("v", VERSION);
}


Built read_placed(const Text& anchor, const Record& placed) {
    return {placed.text("module"), parse_key(anchor), clamp(placed.whole("level", 1), int64_t(1), MAX_MODULE_LEVEL), placed.flag("rot")};
}


Record placed_modules() { return deck().record("mods"); }


// --- the end of a task

void raise(const BuildWork& work) {
    Record placed = placed_modules().record(work.at.key());
    if (placed.text("module") != work.module || read_placed(work.at.key(), placed).level >= work.level) return;

    placed.set("level", work.level);
    Sim::log_event("log.vessa_upgraded", {{"module", work.module}, {"module_tr", "vessa.m." + work.module}, {"level", work.level}});
    Sim::state_changed("vessa");
}

void place(const BuildWork& work) {
    Record placed = placed_modules();
    if (placed.has(work.at.key())) return;

    placed.set(work.at.key(), Record{{"module", work.module}, {"rot", work.turned}, {"level", 1}});
    Sim::log_event("log.vessa_built", {{"module", work.module}, {"module_tr", "vessa.m." + work.module}});
    StatsLogic::note(StatsLogic::Counter::BuildingsBuilt);
    Sim::state_changed("vessa");
}

// An order for a module that the catalogue has given up frees its slot.
void finish(const Orders::Done& done) {
    BuildWork work(done.order);
    work.module = renames().text(work.module, work.module);
    if (module_def(work.module).empty()) return;
    advance();                                         // so far the deck was as it was
    work.raises ? raise(work) : place(work);
}

const Orders crews({KIND}, "vessa.pending.#", finish);

Clock::Task order(const Built& module, bool upgrade) {
    double seconds = build_seconds(module.module, module.level);
    if (!Sim::spend(module_cost(module.module, module.level))) return {};

    Record wanted{{"cell", module.at.key()}, {"module", module.module}, {"rot", module.turned}, {"level", module.level}};
    if (upgrade) wanted.set("upgrade", true);
    Record payload = wanted.copy();
    wanted.set("task", 0);
    Clock::Task task = crews.begin({KIND, seconds, payload, "ship"}, wanted);
    Sim::state_changed("vessa");
    return task;
}

bool is_busy(Cell anchor) {
    const std::vector<BuildWork> all = orders();
    return std::any_of(all.begin(), all.end(), [&](const BuildWork& order) { return order.at == anchor; });
}

bool has_free_slot() { return int64_t(orders().size()) < slots(); }

bool covers(const Built& module, Cell cell) {
    const CellSize size = module_def(module.module).size.turned(module.turned);
    const int64_t x = cell.x - module.at.x, y = cell.y - module.at.y;
    return x >= 0 && y >= 0 && x < size.width && y < size.height;
}

template <class One> One covering(const std::vector<One>& all, Cell cell) {
    const auto there = std::find_if(all.begin(), all.end(), [&](const One& one) { return covers(one, cell); });
    return there != all.end() ? *there : One();
}

Text first_obstacle(Cell at, const Module& module, bool turned) {
    std::vector<Built> taken = modules_on_deck();
    for (const BuildWork& order : orders()) taken.push_back(order);
    const CellSize size = module.size.turned(turned);
    for (int64_t y = at.y; y < at.y + size.height; ++y)
        for (int64_t x = at.x; x < at.x + size.width; ++x) {
            const Text here = zone_at({x, y});
            if (here.empty()) return "shaft";
            if (here != module.zone) return "zone";
            if (std::any_of(taken.begin(), taken.end(), [&](const Built& one) { return covers(one, {x, y}); })) return "occupied";
        }
    return {};
}

}


Catalogue& catalogue() {
    static Catalogue file("data/vessa_deck.json");
    return file;
}

List layout() { return catalogue()().list("layout"); }

Record zones() { return catalogue()().record("zones"); }

const std::vector<Module>& modules() { return module_table().all(); }

const std::vector<Level>& levels() {
    static Table<Level> table(catalogue(), "levels", read_level);
    return table.all();
}

CellSize grid_size() { return {int64_t(layout().at(0).text().view().size()), int64_t(layout().size())}; }

Text zone_at(Cell at) {
    const Text row = layout().at(at.y);
    if (at.x < 0 || at.x >= int64_t(row.view().size()) || row.view()[size_t(at.x)] == '.') return {};
    return row.view().substr(size_t(at.x), 1);
}

Text zone_id(const Text& letter) { return zones().record(letter).text("id"); }

Colour zone_color(const Text& letter) {
    return Colour::from(zones().record(letter).text("color"), Colour::hex(0x888888));
}

const Module& module_def(const Text& id) { return module_table().find(id); }

const Level& level_def(int64_t level) {
    static const Level none;
    return levels().empty() ? none : levels()[size_t(clamp<int64_t>(level, 1, int64_t(levels().size())) - 1)];
}

int64_t max_planets() { return level_def(5).planets; }

int64_t level_for_planets(int64_t n) {
    for (const Level& level : levels())
        if (level.planets >= n) return level.level;
    return 5;
}

void Gains::add(const Gains& more, double mult) {
    for (auto [name, gain] : GAINS) this->*gain += more.*gain * mult;
    for (auto [resource, amount] : more.yield) yield.add(resource, amount.real() * mult);
}


Flagship flagship() {
    const Record ship = Sim::state().record("ship");
    return {ship.text("name"), ship.whole("population"), ship.real("velocity_c")};
}

// Only what is damaged is made anew: the sister ships live in here too.
Record deck() {
    Record state = Sim::state();
    if (!Sim::started() || state.empty()) return {};

    Record own = state.ensure_record("vessa");
    if (own.record("mods").missing()) {
        own.set("mods", start_modules());
        own.set("last_tick_at", Clock::base_seconds());
        own.set("v", VERSION);
    }
    own.ensure_record("pending");
    if (own.whole("v", 1) < VERSION) upgrade(own);
    return own;
}

int64_t vessa_level() { return Sim::started() ? VessaFleetLogic::main().level : 1; }

std::vector<Built> modules_on_deck() {
    std::vector<Built> all;
    for (auto [anchor, placed] : placed_modules()) all.push_back(read_placed(anchor, placed));
    return all;
}

std::vector<BuildWork> orders() { return BuildWork::all(deck().record("pending")); }

Built module_at(Cell cell) { return covering(modules_on_deck(), cell); }

BuildWork order_at(Cell cell) { return covering(orders(), cell); }

int64_t mod_level(Cell cell) { return std::max<int64_t>(module_at(cell).level, 1); }

int64_t module_max_level() { return level_def(vessa_level()).module_max; }

Record module_cost(const Text& id, int64_t level) {
    level = clamp(level, int64_t(1), MAX_MODULE_LEVEL);
    Record price = module_def(id).cost.copy();
    if (level == 1) return price;

    for (auto [resource, amount] : price)
        price.set(resource, to_whole(std::ceil(amount.real() * level_factor("cost", level) - ROUNDING_SLACK)));
    double composite = price.real("metal") * level_factor("composite_pct", level);
    if (composite > 0) price.add("composite", to_whole(std::ceil(composite - ROUNDING_SLACK)));
    return price;
}

Record module_total_cost(const Text& id, int64_t level) {
    Record total;
    for (int64_t step = 1; step <= level; ++step)
        for (auto [resource, amount] : module_cost(id, step)) total.add(resource, amount);
    return total;
}

double module_seconds(const Text& id, int64_t level) {
    double base = module_def(id).seconds;
    if (level <= 1) return base;
    return std::min(base * level_factor("time", level), level_rules().real("max_seconds", MAX_STEP_SECONDS));
}

double build_mult() {
    return (1 - std::min(total().build_speed, MAX_SPEEDUP)) *
           std::max(MIN_BUILD_TIME, 1 + VessaFleetLogic::global_bonus("build_time")) * PowerLogic::mult(PowerLogic::Build) *
           FleetLogic::speed_factor(KIND);
}

double build_seconds(const Text& id, int64_t level) { return module_seconds(id, level) * build_mult(); }

double effect_mult(int64_t level) { return level_factor("effect", level); }

double use_mult(int64_t level) { return level_factor("use", level); }

int64_t slots() {
    return level_def(vessa_level()).slots + to_whole(total().build_slots) + ShopLogic::colony_slots_bonus();
}


Text check_place(Cell at, const Text& id, bool turned) {
    if (!Sim::started()) return "no_game";
    const Module& module = module_def(id);
    if (module.empty()) return "unknown";
    if (Text obstacle = first_obstacle(at, module, turned); !obstacle.empty()) return obstacle;
    if (module.need_vessa > vessa_level()) return "vessa_level";
    if (!module.need_tech.empty() && !ResearchLogic::is_done(module.need_tech)) return "tech";
    if (!has_free_slot()) return "slots";
    return Sim::can_afford(module_cost(id)) ? "" : "resources";
}

Clock::Task start_build(Cell at, const Text& id, bool turned) {
    return check_place(at, id, turned).empty() ? order({id, at, 1, turned}, false) : Clock::Task();
}

Text check_upgrade(Cell at) {
    if (!Sim::started()) return "no_game";
    const Built placed = module_at(at);
    if (placed.empty()) return "no_module";
    const int64_t next = placed.level + 1;
    if (next > MAX_MODULE_LEVEL) return "max";
    if (next > module_max_level()) return "vessa_level";
    if (is_busy(placed.at)) return "busy";
    if (!has_free_slot()) return "slots";
    return Sim::can_afford(module_cost(placed.module, next)) ? "" : "resources";
}

Clock::Task start_upgrade(Cell at) {
    if (!check_upgrade(at).empty()) return {};
    Built raised = module_at(at);
    ++raised.level;
    return order(raised, true);
}

bool demolish(Cell at) {
    const Built placed = module_at(at);
    if (placed.empty() || is_busy(placed.at)) return false;

    advance();
    give(module_total_cost(placed.module, placed.level), REFUND);
    placed_modules().erase(placed.at.key());
    Sim::state_changed("vessa");
    return true;
}

}
