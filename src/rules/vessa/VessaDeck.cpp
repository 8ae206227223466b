// The deck of the Vessa: a grid of zones, and the modules that stand in them or are being built.
#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/rows.h"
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
constexpr double ROUNDING_SLACK = 0.0001;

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

Text current_id(const Text& module) { return renames().text(module, module); }


// --- the section

Record start_modules() {
    Record placed;
    for (Record start : catalogue()().list("start"))
        placed.set(cell_key(start.whole("x"), start.whole("y")),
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


// --- the end of a task

void raise(const Text& anchor, const Text& module, int64_t level) {
    Record placed = deck().record("mods").record(anchor);
    if (placed.text("module") != module || mod_level(anchor) >= level) return;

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

    if (module_def(module).missing()) return;
    advance();                                         // so far the deck was as it was
    if (order.flag("upgrade")) raise(anchor, module, order.whole("level", 1));
    else place(anchor, module, order.flag("rot"));
}

const Orders crews({KIND}, "vessa.pending.#", finish);

Record order(const Text& anchor, const Text& module, bool rot, int64_t level, bool upgrade) {
    Record cost = module_cost(module, level);
    double seconds = build_seconds(module, level);
    if (!Sim::spend(cost)) return {};

    Record wanted{{"cell", anchor}, {"module", module}, {"rot", rot}, {"level", level}};
    if (upgrade) wanted.set("upgrade", true);
    Record payload = wanted.copy();
    wanted.set("task", 0);
    Record task = crews.begin({KIND, seconds, payload, "ship"}, wanted);
    Sim::state_changed("vessa");
    return task;
}

bool is_busy(const Text& anchor) {
    for (auto [task, order] : deck().record("pending"))
        if (order.record().text("cell") == anchor) return true;
    return false;
}

bool has_free_slot() { return int64_t(deck().record("pending").size()) < slots(); }

Text first_obstacle(int64_t x, int64_t y, const Text& id, bool rot) {
    Record taken = occupancy();
    Text zone = module_def(id).text("zone");
    Size size = footprint(id, rot);
    for (int64_t row = y; row < y + size.h; ++row)
        for (int64_t column = x; column < x + size.w; ++column) {
            Text here = zone_at(column, row);
            if (here.empty()) return "shaft";
            if (here != zone) return "zone";
            if (taken.has(cell_key(column, row))) return "occupied";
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

List modules() { return catalogue()().list("modules"); }

List levels() { return catalogue()().list("levels"); }

Record renames() { return catalogue()().record("renames"); }

Size grid_size() { return {int64_t(layout().at(0).text().view().size()), int64_t(layout().size())}; }

Text zone_at(int64_t x, int64_t y) {
    Text row = layout().at(y);
    if (x < 0 || x >= int64_t(row.view().size()) || row.view()[size_t(x)] == '.') return {};
    return row.view().substr(size_t(x), 1);
}

Text zone_id(const Text& letter) { return zones().record(letter).text("id"); }

Colour zone_color(const Text& letter) {
    return Colour::from(zones().record(letter).text("color"), Colour::hex(0x888888));
}

Record module_def(const Text& id) {
    static Rows rows(catalogue(), "modules");
    return rows.find(id);
}

Size footprint(const Text& id, bool rot) {
    List size = module_def(id).list("size");
    Size cells{size.at(0).whole(1), size.at(1).whole(1)};
    return rot ? Size{cells.h, cells.w} : cells;
}

Text cell_key(int64_t x, int64_t y) { return std::to_string(x) + "," + std::to_string(y); }

Cell parse_key(const Text& key) {
    std::vector<Text> parts = text::split(key, ",");
    Cell cell;
    text::read_whole(parts[0], cell.x);
    if (parts.size() > 1) text::read_whole(parts[1], cell.y);
    return cell;
}

Record level_def(int64_t level) { return levels().at(clamp<int64_t>(level, 1, int64_t(levels().size())) - 1); }

int64_t max_planets() { return level_def(5).whole("planets", 5); }

int64_t level_for_planets(int64_t n) {
    for (Record level : levels())
        if (level.whole("planets") >= n) return level.whole("level");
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

Record occupancy() {
    Record taken;
    auto cover = [&](const Text& anchor, const Record& module) {
        Cell at = parse_key(anchor);
        Size size = footprint(module.text("module"), module.flag("rot"));
        for (int64_t y = at.y; y < at.y + size.h; ++y)
            for (int64_t x = at.x; x < at.x + size.w; ++x) taken.set(cell_key(x, y), anchor);
    };
    Record own = deck();
    for (auto [anchor, module] : own.record("mods")) cover(anchor, module);
    for (auto [task, order] : own.record("pending")) cover(order.record().text("cell"), order);
    return taken;
}

int64_t mod_level(const Text& anchor) {
    return clamp(deck().record("mods").record(anchor).whole("level", 1), int64_t(1), MAX_MODULE_LEVEL);
}

int64_t module_max_level() { return level_def(vessa_level()).whole("module_max", 1); }

Record module_cost(const Text& id, int64_t level) {
    level = clamp(level, int64_t(1), MAX_MODULE_LEVEL);
    Record price = module_def(id).record("cost").copy();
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
    Record module = module_def(id);
    double base = module.real("seconds", Clock::tier_duration(module.whole("build_tier", 1)));
    if (level <= 1) return base;
    double most = catalogue()().record("module_levels").real("max_seconds", MAX_STEP_SECONDS);
    return std::min(base * level_factor("time", level), most);
}

double build_mult() {
    return (1 - std::min(total().build_speed, MAX_SPEEDUP)) *
           std::max(MIN_BUILD_TIME, 1 + VessaFleetLogic::global_bonus("build_time")) * PowerLogic::mult("build") *
           FleetLogic::speed_factor(KIND);
}

double build_seconds(const Text& id, int64_t level) { return module_seconds(id, level) * build_mult(); }

double effect_mult(int64_t level) { return level_factor("effect", level); }

double use_mult(int64_t level) { return level_factor("use", level); }

int64_t slots() {
    return level_def(vessa_level()).whole("slots", 2) + total().fx.whole("build_slots") +
           ShopLogic::colony_slots_bonus();
}


Text check_place(int64_t x, int64_t y, const Text& id, bool rot) {
    if (!Sim::started()) return "no_game";
    Record module = module_def(id);
    if (module.missing()) return "unknown";
    if (Text obstacle = first_obstacle(x, y, id, rot); !obstacle.empty()) return obstacle;
    if (module.whole("need_vessa", 1) > vessa_level()) return "vessa_level";
    Text tech = module.text("need_tech");
    if (!tech.empty() && !ResearchLogic::is_done(tech)) return "tech";
    if (!has_free_slot()) return "slots";
    return Sim::can_afford(module_cost(id)) ? "" : "resources";
}

Record start_build(int64_t x, int64_t y, const Text& id, bool rot) {
    return check_place(x, y, id, rot).empty() ? order(cell_key(x, y), id, rot, 1, false) : Record();
}

Text check_upgrade(const Text& anchor) {
    if (!Sim::started()) return "no_game";
    Record placed = deck().record("mods").record(anchor);
    if (placed.missing()) return "no_module";
    int64_t next = mod_level(anchor) + 1;
    if (next > MAX_MODULE_LEVEL) return "max";
    if (next > module_max_level()) return "vessa_level";
    if (is_busy(anchor)) return "busy";
    if (!has_free_slot()) return "slots";
    return Sim::can_afford(module_cost(placed.text("module"), next)) ? "" : "resources";
}

Record start_upgrade(const Text& anchor) {
    if (!check_upgrade(anchor).empty()) return {};
    Record placed = deck().record("mods").record(anchor);
    return order(anchor, placed.text("module"), placed.flag("rot"), mod_level(anchor) + 1, true);
}

bool demolish(const Text& anchor) {
    Record placed = deck().record("mods").record(anchor);
    if (placed.missing() || is_busy(anchor)) return false;

    advance();
    give(module_total_cost(placed.text("module"), mod_level(anchor)), REFUND);
    deck().record("mods").erase(anchor);
    Sim::state_changed("vessa");
    return true;
}

}
