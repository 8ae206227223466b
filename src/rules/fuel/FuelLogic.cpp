#include "rules/fuel/FuelLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"

#include "base/numbers.h"
#include "base/table.h"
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

Fuel read_fuel(const Record& row) {
    return {.id = row.text("id"), .resource = row.text("res"), .known = row.flag("known"), .automatic = row.flag("auto"),
            .power = row.real("power", 1), .burn = row.real("burn_per_min"), .wear = row.real("wear"),
            .decay = clamp(row.real("decay_per_day"), 0.0, 1.0), .flight_time = row.real("flight_time", 1),
            .flight_cost = row.real("flight_cost", 1), .per_knowledge = row.real("per_knowledge")};
}

Table<Fuel>& table() {
    static Table<Fuel> fuels(catalogue(), "fuels", read_fuel);
    return fuels;
}

// Read without making or mending anything.
Record saved() { return Sim::state().record("fuel"); }

void decay(Record section) {
    if (!section.has("decay_at")) return;

    double now = Clock::base_seconds(), elapsed = now - section.real("decay_at");
    if (elapsed >= 0 && elapsed < catalogue()().real("decay_min_step_s", 60)) return;

    section.set("decay_at", now);
    Record wallet = Sim::state().record("resources");
    for (const Fuel& fuel : all()) {
        const double stock = wallet.real(fuel.resource);
        if (elapsed > 0 && fuel.decay > 0 && stock > 0) wallet.set(fuel.resource, stock * std::pow(1 - fuel.decay, elapsed / 86400));
    }
}

struct Burning {
    double burned = 0, power = 1;
    bool starved = false;
};

// Burns for the minutes after the grace period; a short stock gives part of the power.
Burning burn(const Fuel& fuel, double minutes, double units) {
    if (fuel.empty()) return {0, eco_share(), true};

    double need = fuel.burn * minutes * units;
    double cover = need > 0 ? clamp(Sim::get_resource(fuel.resource) / need, 0.0, 1.0) : 1;
    if (need * cover > 0) Sim::add_resource(fuel.resource, -need * cover);
    return {need * cover, cover * fuel.power + (1 - cover) * eco_share(), cover < 1};
}

Text shown_fuel(const Text& consumer, const Text& fuel) {
    Text chosen = selection(consumer);
    return fuel.empty() && chosen != AUTO ? chosen : fuel;
}

double grace_seconds() { return std::max(catalogue()().real("grace_hours", 24), 0.0) * 3600; }

}


Catalogue& catalogue() {
    static Catalogue file("data/fuel.json");
    return file;
}

const std::vector<Fuel>& all() { return table().all(); }

const Fuel& def(const Text& id) { return table().find(id); }

void set_override(int64_t value) { forced() = value; }

bool enabled() { return forced() >= 0 ? forced() == 1 : catalogue()().flag("enabled"); }


Record section() {
    if (!Sim::started()) return {};

    Record section = Sim::state().ensure_record("fuel");
    section.set("v", 1);
    if (section.list("known").missing()) {
        List known;
        for (const Fuel& fuel : all())
            if (fuel.known) known.append(fuel.id);
        section.set("known", known);
    }
    for (const char* name : {"sel", "wear", "last"}) section.ensure_record(name);
    return section;
}

bool is_known(const Text& id) {
    List known = saved().list("known");
    return known.missing() ? def(id).known : known.has(id);
}

List known_ids() {
    List known;
    for (const Fuel& fuel : all())
        if (is_known(fuel.id)) known.append(fuel.id);
    return known;
}

bool discover(const Text& id) {
    if (def(id).empty() || !Sim::started() || is_known(id)) return false;

    section().list("known").append(id);
    Sim::state_changed("fuel");
    return true;
}

bool visible_resource(const Text& resource) {
    if (!enabled()) return false;

    for (const Fuel& fuel : all())
        if (fuel.resource == resource) return is_known(fuel.id);
    return true;
}

double stock(const Text& id) {
    if (enabled()) start_clock();
    return std::max(Sim::get_resource(def(id).resource), 0.0);
}

// The first use of fuel starts the grace period and brings a little to begin with.
void start_clock() {
    Record section = FuelLogic::section();
    if (section.missing() || !Sim::started()) return;

    if (!section.flag("started")) {
        section.set("started", true);
        section.set("t0", Clock::base_seconds());
        section.set("decay_at", Clock::base_seconds());
        Sim::add_resource(def(DEUTERIUM).resource, catalogue()().real("start_deuterium"));
    }
    decay(section);
}


Text colony_consumer(const Text& key) { return "colony:" + key; }

double colony_base_units(int64_t cc_level) {
    const double per_level = catalogue()().real("colony_base_per_cc") * double(std::max<int64_t>(cc_level - 1, 0));
    return catalogue()().real("colony_base_units") + per_level;
}

Text selection(const Text& consumer) {
    Text chosen = saved().record("sel").text(consumer, AUTO);
    return is_known(chosen) ? chosen : Text(AUTO);
}

bool set_selection(const Text& consumer, const Text& fuel) {
    if (!Sim::started() || (fuel != AUTO && (def(fuel).empty() || !is_known(fuel)))) return false;

    section().record("sel").set(consumer, fuel);
    section().record("last").erase(consumer);
    Sim::state_changed("fuel");
    return true;
}

Text resolve(const Text& consumer) {
    const Text chosen = selection(consumer);
    for (const Fuel& fuel : all()) {
        const bool wanted = chosen == AUTO ? fuel.automatic && is_known(fuel.id) : fuel.id == chosen;
        if (wanted && Sim::get_resource(fuel.resource) > 0) return fuel.id;
    }
    return {};
}

double eco_share() { return clamp(catalogue()().real("eco_share", 0.5), 0.0, 1.0); }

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

    if (const Text fuel = resolve(consumer); !fuel.empty()) return {def(fuel).power};
    return in_grace() ? Supply() : Supply{eco_share(), true};
}

void consume(const Text& consumer, double minutes, double units, double ended_ago) {
    if (!enabled() || !Sim::started() || minutes <= 0 || units <= 0) return;

    start_clock();
    const Fuel& fuel = def(resolve(consumer));
    double end = Clock::base_seconds() - ended_ago * 60, grace_end = section().real("t0") + grace_seconds();
    double graced = clamp((grace_end - (end - minutes * 60)) / 60, 0.0, minutes), paid = minutes - graced;
    Burning burning = paid > 0 ? burn(fuel, paid, units) : Burning();
    double power = (graced * fuel.power + paid * burning.power) / minutes;
    if (double wear = fuel.wear * burning.burned; wear > 0) section().record("wear").add(consumer, wear);
    section().record("last").set(
        consumer, Record{{"fuel", shown_fuel(consumer, fuel.id)}, {"power", power}, {"starved", burning.starved}, {"at", end}});
}

}
