#include "rules/body/BodyLogic.h"

#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/ShopLogic.h"

namespace BodyLogic {

namespace {

constexpr const char *KIND = "scan", *DEFAULT_ID = "b_earthlike";

Record own() { return Sim::state().record("body"); }

void finish(const Orders::Done& done) {
    Text id = done.order.record().text("body");
    if (!Data::has_entry(id) || is_scanned(id)) return;

    double science = science_value(id);
    Sim::add_resource("science", science);
    section().record("scanned").set(id, Record{{"t", Clock::base_seconds()}, {"science", science}, {"task", done.task.id()}});
    WeeklyEvents::track("scans");
    Sim::state_changed("body");
}

const Orders scans({KIND}, "", finish);

}


Text Shown::name() const {
    const int64_t i = index();
    const Bodies bodies = i < 0 ? Bodies() : SystemGen::ensure(system()).bodies();
    return i >= 0 && i < int64_t(bodies.size()) ? bodies.at(i).name() : text("name");
}

int64_t Shown::system() const { return whole("system", GalaxyLogic::current_index()); }


Shown section() {
    Record state = Sim::state();
    if (state.empty()) return {{"current_id", ""}, {"scanned", Record()}};

    Record section = state.ensure_record("body");
    if (!section.has("current_id")) section.set("current_id", "");
    section.ensure_record("scanned");
    return section;
}

Text current_id() {
    Text id = own().text("current_id");
    return Data::has_entry(id) ? id : Text(DEFAULT_ID);
}

// Another kind is no longer the body that was picked in a system.
void set_current(const Text& id) {
    Record shown = section();
    if (!Data::has_entry(id) || shown.text("current_id") == id) return;

    shown.set("current_id", id);
    for (const char* of_the_body : {"visual_seed", "index", "texture_id"}) shown.erase(of_the_body);
    Sim::state_changed("body");
}

double science_value(const Text& id) { return Data::get_entry(id).real("science_value", 1); }

bool is_scanned(const Text& id) { return own().record("scanned").has(id); }

Clock::Task active_scan(const Text& id) {
    for (Clock::Task task : Clock::tasks_of_kind(KIND))
        if (is_scan_of(task, id)) return task;
    return {};
}

bool is_scan_of(const Clock::Task& task, const Text& id) {
    return task.kind() == KIND && task.payload().text("body") == id;
}

Clock::Task start_scan(const Text& id) {
    if (!Data::has_entry(id) || is_scanned(id) || !active_scan(id).empty()) return {};

    double seconds = Clock::tier_duration(1) * (1 - FleetLogic::scan_bonus()) * ShopLogic::speed_factor(KIND);
    return scans.begin({KIND, seconds, {{"body", id}}, "ship"});
}

}
