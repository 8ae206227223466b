#include "rules/system/SystemLogic.h"

#include "rules/body/BodyPresets.h"
#include "rules/body/PlanetTextures.h"
#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/WormholeLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/system/PlanetRenewLogic.h"

#include "base/random.h"
#include "base/text.h"

namespace SystemLogic {

namespace {

double scan_seconds() {
    return Clock::tier_duration(1) * (1 - FleetLogic::scan_bonus()) * ShopLogic::speed_factor(TASK_KIND);
}

void reveal(StarSystem system) {
    for (Body body : system.bodies()) body.set("scanned", true);
    system.set("scanned", true);
    system.erase("scan_task");
}

// The reward comes with the first completion only: several listeners may bring the same one.
bool complete_scan(int64_t index) {
    StarSystem system = SystemGen::ensure(index);
    if (system.missing() || system.scanned()) return false;

    reveal(system);
    size_t bodies = system.bodies().size();
    Sim::add_resource("science", SCIENCE_PER_BODY * double(bodies));
    Sim::log_event("log.system_scanned", {{"system", system.name()}, {"bodies", bodies}});
    WeeklyEvents::track("scans", 1);
    Sim::state_changed("systems");
    return true;
}

void finish(const Orders::Done& done) {
    complete_scan(system_index(done.at[0]));
    WormholeLogic::on_system_scanned(done.task);
}

const Orders scans({TASK_KIND}, "systems.*.scan_task", finish);

// Fixed for handmade worlds, else spread over the worlds of the system. "" when there is none to wear.
Text texture_of(const List& bodies, int64_t index) {
    Body body = bodies.at(index);
    if (body.has("texture_id")) return body.text("texture_id");
    if (!Data::has_entry(body.id())) return {};

    Text preset = BodyPresets::preset_name(Data::get_entry(body.id()));
    Text texture = PlanetTextures::system_id(bodies, index, preset);
    if (texture.empty()) return {};
    body.set("tex", texture);
    body.set("tex_p", preset);
    return texture;
}

}


bool is_scanned(int64_t index) { return SystemGen::ensure(index).scanned(); }

Clock::Task active_scan(int64_t index) { return scans.running({text::number(index)}); }


Clock::Task start_scan(int64_t index) {
    StarSystem system = SystemGen::ensure(index);
    if (system.missing() || system.scanned() || !active_scan(index).empty()) return {};

    Clock::Task task = scans.begin({TASK_KIND, scan_seconds(), {{"system", index}}, "ship"}, {}, {text::number(index)});
    Sim::state_changed("systems");
    return task;
}

int64_t finish_scan(const Clock::Task& task) {
    int64_t index = task.payload().whole("system", -1);
    return task.kind() == TASK_KIND && index >= 0 && complete_scan(index) ? index : -1;
}


// A name that follows the language gives its key instead, or worlds would change with it.
int64_t body_seed(const Body& body, int64_t index) {
    Text name = body.text("name_key", body.text("name_base", body.name()));
    return hash_text(fmt("%s|%s|%s|%d", name, body.id(), body.real("phase"), index));
}

bool select_body(Place at) {
    Bodies bodies = SystemGen::ensure(at.system).bodies();
    if (at.body < 0 || at.body >= int64_t(bodies.size())) return false;

    Body body = bodies.at(at.body);
    Record shown = Sim::state().ensure_record("body");
    shown.ensure_record("scanned");
    shown.set("current_id", PlanetRenewLogic::visual_id(body));
    shown.set("name", body.name());
    shown.set("system", at.system);
    shown.set("index", at.body);
    shown.set("visual_seed", body_seed(body, at.body));

    bool glows = shown.text("current_id") != body.id();
    Text texture = glows ? Text() : texture_of(bodies, at.body);
    if (texture.empty()) shown.erase("texture_id");
    else shown.set("texture_id", texture);
    Sim::state_changed("body");
    return true;
}

void debug_mark_scanned(int64_t index) { reveal(SystemGen::ensure(index)); }

}
