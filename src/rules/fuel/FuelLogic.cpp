#include "rules/fuel/FuelLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"

#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace FuelLogic {

namespace {

constexpr double FRESH_SECONDS = 120;   // how long the last burning tells how a consumer does
constexpr const char* DEUTERIUM = "deuterium";

int64_t& forced() {
    static int64_t value = DebugArgs::has("--fuel") ? 1 : -1;
    return value;
}

// Read without making or mending anything.
Record saved() { return Sim::state().record("fuel"); }

void decay(Record section) {
    if (!section.has("decay_at")) return;

    double now = Clock::base_seconds(), elapsed = now - section.real("decay_at");
    if (elapsed >= 0 && elapsed < doc().real("decay_min_step_s", 60)) return;

    section.set("decay_at", now);
    Record wallet = Sim::state().record("resources");
    for (Text id : fuel_ids()) {
        double rate = def(id).decay_per_day(), stock = wallet.real(res_of(id));
        if (elapsed > 0 && rate > 0 && stock > 0) wallet.set(res_of(id), stock * std::pow(1 - rate, elapsed / 86400));
    }
}

struct Burning {
    double burned = 0, power = 1;
    bool starved = false;
};

double power_of(const Text& id) { return def(id).power(); }

// Burns for the minutes after the grace period; a short stock gives part of the power.
Burning burn(const Text& fuel, double minutes, double units) {
    if (fuel.empty()) return {0, eco_share(), true};

    double need = def(fuel).burn_per_min() * minutes * units;
    double cover = need > 0 ? clamp(Sim::get_resource(res_of(fuel)) / need, 0.0, 1.0) : 1;
    if (need * cover > 0) Sim::add_resource(res_of(fuel), -need * cover);
    return {need * cover, cover * power_of(fuel) + (1 - cover) * eco_share(), cover < 1};
}

Text shown_fuel(const Text& consumer, const Text& fuel) {
    Text chosen = selection(consumer);
    return fuel.empty() && chosen != AUTO ? chosen : fuel;
}

Text fuel_of_res(const Text& resource) {
    for (Text id : fuel_ids())
        if (res_of(id) == resource) return id;
    return {};
}

double grace_seconds() { return std::max(doc().real("grace_hours", 24), 0.0) * 3600; }

}


Catalogue& catalogue() {
    static Catalogue file("data/fuel.json");
    return file;
}

Record doc() { return catalogue()(); }

Record section_cfg(Key name) { return doc().record(name); }

void set_override(int64_t value) { forced() = value; }

bool enabled() { return forced() >= 0 ? forced() == 1 : doc().flag("enabled"); }

List fuel_ids() { return doc().list("order"); }

Fuel def(const Text& id) { return doc().record("fuels").record(id); }

Text res_of(const Text& id) { return def(id).res(); }

bool is_reactor(const Text& building) { return doc().list("reactor_ids").has(building); }

double eco_share() { return clamp(doc().real("eco_share", 0.5), 0.0, 1.0); }


Record section() {
    if (!Sim::started()) return {};

    Record section = Sim::state().ensure_record("fuel");
    section.set("v", 1);
    if (section.list("known").missing()) {
        List known;
        for (Text id : fuel_ids())
            if (def(id).known()) known.append(id);
        section.set("known", known);
    }
    for (const char* name : {"sel", "wear", "last"}) section.ensure_record(name);
    return section;
}

bool is_known(const Text& id) {
    List known = saved().list("known");
    return known.missing() ? def(id).known() : known.has(id);
}

List known_ids() {
    List known;
    for (Text id : fuel_ids())
        if (is_known(id)) known.append(id);
    return known;
}

bool discover(const Text& id) {
    if (def(id).missing() || !Sim::started() || is_known(id)) return false;

    section().list("known").append(id);
    Sim::state_changed("fuel");
    return true;
}

bool visible_resource(const Text& resource) {
    if (!enabled()) return false;

    Text fuel = fuel_of_res(resource);
    return fuel.empty() || is_known(fuel);
}

double stock(const Text& id) {
    if (enabled()) start_clock();
    return std::max(Sim::get_resource(res_of(id)), 0.0);
}

// The first use of fuel starts the grace period and brings a little to begin with.
void start_clock() {
    Record section = FuelLogic::section();
    if (section.missing() || !Sim::started()) return;

    if (!section.flag("started")) {
        section.set("started", true);
        section.set("t0", Clock::base_seconds());
        section.set("decay_at", Clock::base_seconds());
        double gift = doc().real("start_deuterium");
        if (gift > 0 && !res_of(DEUTERIUM).empty()) Sim::add_resource(res_of(DEUTERIUM), gift);
    }
    decay(section);
}


Text colony_consumer(Place at) { return "colony:" + at.key(); }

double colony_base_units(int64_t cc_level) {
    double per_level = doc().real("colony_base_per_cc") * double(std::max<int64_t>(cc_level - 1, 0));
    return std::max(doc().real("colony_base_units") + per_level, 0.0);
}

Text selection(const Text& consumer) {
    Text chosen = saved().record("sel").text(consumer, AUTO);
    return is_known(chosen) ? chosen : Text(AUTO);
}

bool set_selection(const Text& consumer, const Text& fuel) {
    if (!Sim::started() || (fuel != AUTO && (def(fuel).missing() || !is_known(fuel)))) return false;

    section().record("sel").set(consumer, fuel);
    section().record("last").erase(consumer);
    Sim::state_changed("fuel");
    return true;
}

Text resolve(const Text& consumer) {
    auto in_stock = [](const Text& id) { return Sim::get_resource(res_of(id)) > 0; };
    Text chosen = selection(consumer);
    if (chosen != AUTO) return in_stock(chosen) ? chosen : Text();

    for (Text id : fuel_ids())
        if (def(id).automatic() && is_known(id) && in_stock(id)) return id;
    return {};
}

bool in_grace() {
    Record section = saved();
    return !section.has("t0") || Clock::base_seconds() < section.real("t0") + grace_seconds();
}

Supply preview(const Text& consumer) {
    if (!enabled() || !Sim::started()) return {};

    start_clock();
    Record last = saved().record("last").record(consumer);
    if (!last.missing() && Clock::base_seconds() - last.real("at", -1e18) < FRESH_SECONDS)
        return {last.real("power", 1), last.flag("starved")};

    const Text fuel = resolve(consumer);
    if (!fuel.empty()) return {power_of(fuel)};
    return in_grace() ? Supply() : Supply{eco_share(), true};
}

void consume(const Text& consumer, double minutes, double units) {
    if (!enabled() || !Sim::started() || minutes <= 0 || units <= 0) return;

    start_clock();
    Text fuel = resolve(consumer);
    double end = Clock::base_seconds(), grace_end = section().real("t0") + grace_seconds();
    double graced = clamp((grace_end - (end - minutes * 60)) / 60, 0.0, minutes), paid = minutes - graced;
    Burning burning = paid > 0 ? burn(fuel, paid, units) : Burning();
    double full = fuel.empty() ? 1 : power_of(fuel), power = (graced * full + paid * burning.power) / minutes;
    double wear = def(fuel).wear() * burning.burned;
    if (wear > 0) section().record("wear").add(consumer, wear);

    section().record("last").set(
        consumer, Record{{"fuel", shown_fuel(consumer, fuel)}, {"power", power}, {"starved", burning.starved}, {"at", end}});
}

}
