#include "rules/colony/ColonyLogic.h"

#include "base/catalogue.h"
#include "base/translate.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionLogic.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <vector>

namespace ColonyLogic {

const Record FOUND_COST = {{"metal", 100}, {"water", 50}, {"energy", 50}};
const List CATEGORIES =
    List::of("settlement", "extraction", "life_support", "infrastructure", "research", "defense", "energy");

namespace {

constexpr int64_t VERSION = 2;

Record fresh_colony(Place at) {
    const Body body = SystemGen::body(at);
    const Text id = body.id();
    double now = Clock::base_seconds();
    return {{"key", at.key()},
            {"system", at.system},
            {"body_index", at.body},
            {"body_id", id},
            {"name", body.name()},
            {"role", role(id)},
            {"habitable", is_habitable(id) || PlanetControl::is_super(at)},
            {"control", word_of(PlanetControl::control_class(at))},
            {"founded_at", now},
            {"last_tick_at", now},
            {"grid_w", GRID},
            {"grid_h", GRID},
            {"cells", Record{{CENTER.key(), Record{{"module", CC_ID}, {"level", 1}}}}},
            {"pending", Record()},
            {"pop", START_POP},
            {"hired", 0}};
}


// Colonies of the first version had free cells of any number, several landing pads and a depot of their own.

void migrate_cells(const SavedColony& colony) {
    bool has_pad = false;
    for (auto [key, value] : colony.cells()) {
        Record cell = value.record();
        Text module = current_id(cell.text("module"));
        if (module == "landing_pad" && has_pad) module = "depot";
        has_pad |= module == "landing_pad";
        cell.set("module", module);
        if (!cell.has("level")) cell.set("level", 1);
        if (!cell.has("part_of") && building(module).size.cells() > 1) cell.set("legacy_fp", true);
    }
}

void migrate_pending(const SavedColony& colony) {
    for (auto [task, value] : colony.pending()) {
        Record order = value.record();
        Text module = order.text("module");
        if (current_id(module) == module) continue;

        order.set("module", current_id(module));
        order.set("legacy", true);
    }
}

void raise_center_to_hold(const SavedColony& colony) {
    int64_t used = int64_t(colony.cells().size() + colony.pending().size()), level = 1;
    while (level < MAX_CC && area_for(level) < used) ++level;

    Record center = colony.cells().record(CENTER.key());
    if (!center.missing()) center.set("level", std::max(center.whole("level", 1), level));
}

void empty_depot(Record colony) {
    for (auto [id, amount] : colony.record("depot"))
        if (amount.real() > 0) Sim::add_resource(id, amount.real());
    colony.erase("depot");
}

void migrate(const Record& colonies) {
    Record state = Sim::state();
    if (state.record("col").whole("v") >= VERSION) return;

    state.set("col", Record{{"v", VERSION}});
    for (auto [key, value] : colonies) {
        const SavedColony colony = value;
        if (colony.cells().missing()) continue;

        migrate_cells(colony);
        migrate_pending(colony);
        raise_center_to_hold(colony);
        empty_depot(colony);
    }
    if (MissionLogic::has_flag("colony_collected")) MissionLogic::set_flag("colony_depot");
}

Text named_in;                                         // the language of the colonies' names
const OnReset hook([] { named_in = Text(); });

// Colonies are called like their worlds, whose names follow the language.
void localize_names(const Record& colonies) {
    if (named_in == translations::locale()) return;

    named_in = translations::locale();
    for (auto [key, value] : colonies) {
        Record colony = value.record();
        const Text name = SystemGen::body(Place::of(key)).name();
        if (!name.empty()) colony.set("name", name);
    }
}

}


Text current_id(const Text& module) { return module == "transport_hub" ? Text("depot") : module; }

Record colonies() {
    Record state = Sim::state();
    if (state.empty()) return {};

    Record section = state.ensure_record("colonies");
    migrate(section);
    localize_names(section);
    return section;
}

void complete() {
    for (auto [key, value] : colonies()) {
        SavedColony colony = value;
        if (!colony.cells().empty()) continue;

        colony.erase("cells");
        heal(colony, fresh_colony(Place::of(key)));
    }
}

Record col_section() {
    Record state = Sim::state();
    if (state.empty()) return {};
    if (state.record("col").missing()) state.set("col", Record{{"v", VERSION}});
    return state.record("col");
}

SavedColony get_colony(Place at) { return colonies().record(at.key()); }

Places keys() {
    std::vector<std::pair<double, Place>> by_age;
    for (auto [key, colony] : colonies()) by_age.emplace_back(colony.record().real("founded_at"), Place::of(key));
    std::stable_sort(by_age.begin(), by_age.end(), [](auto& a, auto& b) { return a.first < b.first; });

    Places sorted;
    for (auto& [founded_at, at] : by_age) sorted.push_back(at);
    return sorted;
}


Text check_found(Place at, bool free) {
    if (!Sim::started()) return "no_game";

    const Body body = SystemGen::body(at);
    if (body.empty() || body.devoured() || body.flag("devouring")) return "no_body";
    if (Data::get_entry(body.id()).family() == Family::FreeFloating) return "no_land";
    if (PlanetRenewLogic::is_renewing(body)) return "renewing";
    if (colonies().has(at.key())) return "exists";
    if (!body.scanned() && !SystemLogic::is_scanned(at.system)) return "not_scanned";
    if (Text refusal = ControlLogic::can_take(at); !refusal.empty()) return refusal;
    if (!VessaOrbit::is_orbiting(at)) return "need_orbit";
    return free || Sim::can_afford(FOUND_COST) ? "" : "resources";
}

Text check_surface_found(Place at, bool free) {
    const bool giant = Data::get_entry(SystemGen::body(at).id()).family() == Family::GasGiant;
    return giant ? Text("no_land") : check_found(at, free);
}

Place found(Place at, bool free) {
    if (!check_found(at, free).empty()) return {};
    if (!free && !Sim::spend(FOUND_COST)) return {};

    col_section();
    const SavedColony colony = fresh_colony(at);
    colonies().set(at.key(), colony);
    deposits(at);
    Sim::log_event("log.colony_founded", {{"name", colony.name()}});
    Sim::state_changed("colonies");
    return at;
}

}
