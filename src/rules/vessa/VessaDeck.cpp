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
#include "rules/vessa/deck_totals.h"

#include <algorithm>

namespace VessaLogic {

namespace {

constexpr const char* KIND = "vessa_build";
constexpr int64_t VERSION = 2;
constexpr double MIN_BUILD_TIME = 0.3;                 // after the bonuses of all motherships
constexpr double ROUNDING_SLACK = 0.0001, LEVEL_SECONDS = 3600;

// What modules that no longer exist had cost.
const Record OLD_COSTS{{"drill", Record{{"metal", 60}, {"energy", 20}}}, {"parts_store", Record{{"metal", 50}}}};

// Factors of a module's levels, unless the catalogue has others.
const Record LEVEL_FACTORS{{"cost", List::of(1, 2.5, 6)},
                           {"composite_pct", List::of(0, 0.02, 0.04)},
                           {"time", List::of(1, 3, 9)},
                           {"effect", List::of(1, 1.8, 2.6)},
                           {"use", List::of(1, 1.4, 1.8)}};
constexpr double MAX_STEP_SECONDS = 172800;

double level_factor(const char* name, int64_t level) {
    int64_t at = clamp(level, int64_t(1), MAX_MODULE_LEVEL) - 1;
    Value given = catalogue()().record("module_levels").list(name).at(at);
    return given.is_number() ? given.real() : LEVEL_FACTORS.list(name).at(at).real();
}

void give(const Record& amounts, double share = 1) {
    for (auto [resource, amount] : amounts) Sim::add_resource(resource, std::floor(amount.real() * share));
}

Module read_module(const Record& row) {
    const double usual = Clock::tier_duration(row.whole("build_tier", 1));
    return {.id = row.text("id"), .zone = row.text("zone"), .need_tech = row.text("need_tech"), .size = CellSize::of(row),
            .need_vessa = row.whole("need_vessa", 1), .seconds = row.real("seconds", usual), .cost = row.record("cost"),
            .effect = row.record("effect")};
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

Text current_id(const Text& module) { return renames().text(module, module); }


// --- the section

Record start_modules() {
    Record placed;
    for (Record start : catalogue()().list("start"))
        placed.set(Cell{start.whole("x"), start.whole("y")}.key(),
                   Record{{"module", start.text("module")}, {"rot", false}, {"level", 1}});
    return placed;
}

// Modules that are gone are paid back, placed or under construction.
void upgrade(Record own) {
    List removed = catalogue()().list("removed");
    Record placed = own.record("mods"), pending = own.record("pending");
    auto renew = [&](Record holder, const Text& key, Record module) {
        Text id = module.text("module");
        if (removed.has(id)) {
            give(OLD_COSTS.record(id));
            holder.erase(key);
            return false;
        }
        module.set("module", current_id(id));
        module.set("level", 1);
        return true;
    };
    for (auto [anchor, module] : placed) renew(placed, anchor, module);
    for (auto [task, order] : pending)
        if (!renew(pending, task, order)) Clock::cancel_task(Orders::task(task).whole("id", -1));
    own.set("v", VERSION);
}


Built read_module_at(const Text& anchor, const Record& placed) {
    return {placed.text("module"), Cell::of(anchor), clamp(placed.whole("level", 1), int64_t(1), MAX_MODULE_LEVEL), placed.flag("rot")};
}


// --- the end of a task

void raise(const Text& anchor, const Text& module, int64_t level) {
    Record placed = deck().record("mods").record(anchor);
    if (placed.text("module") != module || read_module_at(anchor, placed).level >= level) return;

    placed.set("level", level);
    Sim::log_event("log.vessa_upgraded", {{"module", module}, {"module_tr", "vessa.m." + module}, {"level", level}});
    Sim::state_changed("vessa");
}

void place(const Text& anchor, const Text& module, bool rot) {
    Record placed = deck().record("mods");
    if (placed.has(anchor)) return;

    placed.set(anchor, Record{{"module", module}, {"rot", rot}, {"level", 1}});
    Sim::log_event("log.vessa_built", {{"module", module}, {"module_tr", "vessa.m." + module}});
    StatsLogic::note("buildings_built");
    Sim::state_changed("vessa");
}

// An order for a module that the catalogue has given up frees its slot. Without a catalogue it waits.
void finish(const Orders::Done& done) {
    Record order = done.order;
    Text module = current_id(order.text("module")), anchor = order.text("cell");
    if (modules().empty()) return deck().record("pending").set(done.key, order);

    if (module_def(module).empty()) return;
    advance();                                         // so far the deck was as it was
    if (order.flag("upgrade")) raise(anchor, module, order.whole("level", 1));
    else place(anchor, module, order.flag("rot"));
}

const Orders crews({KIND}, "vessa.pending.#", finish);

Record order(const Built& module, bool upgrade) {
    double seconds = build_seconds(module.module, module.level);
    if (!Sim::spend(module_cost(module.module, module.level))) return {};

    Record wanted{{"cell", module.at.key()}, {"module", module.module}, {"rot", module.turned}, {"level", module.level}};
    if (upgrade) wanted.set("upgrade", true);
    Record payload = wanted.copy();
    wanted.set("task", 0);
    Record task = crews.begin({KIND, seconds, payload, "ship"}, wanted);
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

Record renames() { return catalogue()().record("renames"); }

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

int64_t vessa_level() { return Sim::started() ? VessaFleetLogic::level_of(VessaFleetLogic::MAIN_ID) : 1; }

std::vector<Built> modules_on_deck() {
    std::vector<Built> all;
    for (auto [anchor, placed] : deck().record("mods")) all.push_back(read_module_at(anchor, placed));
    return all;
}

std::vector<BuildWork> orders() { return BuildWork::all(deck().record("pending")); }

Built module_at(Cell cell) {
    for (const Built& module : modules_on_deck())
        if (covers(module, cell)) return module;
    return {};
}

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
    double most = catalogue()().record("module_levels").real("max_seconds", MAX_STEP_SECONDS);
    return std::min(base * level_factor("time", level), most);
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
    return level_def(vessa_level()).slots + total().fx.whole("build_slots") +
           ShopLogic::colony_slots_bonus();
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

Record start_build(Cell at, const Text& id, bool turned) {
    return check_place(at, id, turned).empty() ? order({id, at, 1, turned}, false) : Record();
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

Record start_upgrade(Cell at) {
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
    deck().record("mods").erase(placed.at.key());
    Sim::state_changed("vessa");
    return true;
}

}
