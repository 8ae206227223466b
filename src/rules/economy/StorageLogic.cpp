#include "rules/economy/StorageLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/Registry.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"
#include "base/table.h"
#include "base/translate.h"

#include <cmath>
#include <limits>

namespace StorageLogic {

namespace {

constexpr double MIN_MULTIPLIER = 0.1;
constexpr double PROTECT_BASE = 0.1;
constexpr double PROTECT_MAX = 0.3;

Resource read_resource(const Record& row) {
    Resource resource = {.id = row.text("id"), .icon = row.text("icon"), .name_key = row.text("name_key"), .desc_key = row.text("desc_key"),
                         .desc_key_fuel = row.text("desc_key_fuel"), .tier = row.whole("tier", -1),
                         .sources = row.list("sources"), .uses = row.list("uses"),
                         .by_fuel_rules = row.has("flag"), .needs_discovery = row.flag("needs_discovery")};
    resource.color = Colour::from(row.text("color"), resource.color);
    return resource;
}

Tier read_tier(const Record& row) {
    return {row.whole("tier"), Colour::from(row.text("color"), Tier().color), row.real("cap_factor", -1)};
}

Table<Resource>& table() {
    static Table<Resource> resources(catalogue(), "resources", read_resource);
    return resources;
}

Registry<Source>& storage_sources() {
    static Registry<Source> all;
    return all;
}

// The capacity is asked for at every gain, so it is kept until some section of the game changes.
std::optional<double>& known_capacity() {
    static std::optional<double> known;
    static bool listens = false;
    if (!listens) {
        listens = true;
        Sim::state_changed.connect([] { known.reset(); });
        OnReset([] { known.reset(); });
    }
    return known;
}

double summed_capacity() {
    double sum = TRUNK;
    for (auto [id, amount] : sources()) sum += amount.real();
    return sum * multiplier();
}

void add_per_minute(Record income, const Record& rates, double times = 60) {
    for (auto [id, rate] : rates) income.add(id, rate.real() * times);
}

void add_colony(Record income, const ColonyLogic::Stats& colony) {
    add_per_minute(income, colony.yield);
    add_per_minute(income, colony.mat_yield);
    add_per_minute(income, colony.consumes, -60);
    for (auto [id, rate] : colony.fuel)
        if (Sim::get_resource(id) > 0) income.add(id, rate.real() * -60);
}

Record summed_income() {
    Record income;
    if (!Sim::started()) return income;

    for (const ColonyLogic::Stats& colony : ColonyLogic::all_stats()) add_colony(income, colony);
    for (const Record& rates : {VessaLogic::stats().yield, FleetLogic::income_per_min(), MoonLogic::income_per_min(),
                                StationLogic::income_per_min(), HalfRingLogic::income_per_min(), NativesLogic::income_per_min()})
        add_per_minute(income, rates);
    add_per_minute(income, OrbitalLogic::income_per_hour(), 1);
    income.set("energy", 60 * EnergyLogic::balance_per_min());         // what is made less what is used
    return income;
}

}


Catalogue& catalogue() {
    static Catalogue file("data/resources.json");
    return file;
}

const std::vector<Resource>& all() { return table().all(); }

std::vector<Resource> all_defs() {
    std::vector<Resource> shown;
    for (const Resource& resource : all())
        if (!resource.by_fuel_rules || FuelLogic::visible_resource(resource.id)) shown.push_back(resource);
    return shown;
}

const Resource& def(const Text& id) { return table().find(id); }

Tier tier_def(int64_t number) {
    static Table<Tier> tiers(catalogue(), "tiers", read_tier);
    for (const Tier& tier : tiers.all())
        if (tier.number == number) return tier;
    return {};
}

Colour tier_color(int64_t tier) { return tier_def(tier).color; }

Colour color(const Text& id) { return def(id).color; }

Text icon(const Text& id) { return def(id).icon.empty() ? id : def(id).icon; }

Text name_key(const Text& id) { return def(id).name_key.empty() ? "res." + id : def(id).name_key; }

Text name_of(const Text& id) {
    const Text key = name_key(id);
    return has_tr(key) ? tr(key) : text::id_to_words(id);
}

Text desc_of(const Text& id) {
    const Resource& resource = def(id);
    return tr_or(!resource.desc_key_fuel.empty() && FuelLogic::enabled() ? resource.desc_key_fuel : resource.desc_key);
}

List header_ids(bool narrow) { return catalogue()().list(narrow ? "header_narrow" : "header"); }

int64_t tier(const Text& id) { return def(id).tier; }

List ids(int64_t tier_filter) {
    List found;
    for (const Resource& resource : all_defs())
        if (resource.tier >= 1 && (tier_filter == 0 || resource.tier == tier_filter)) found.append(resource.id);
    return found;
}


void register_source(const Text& id, Source source) {
    storage_sources().put(id, std::move(source));
    known_capacity().reset();
}

void unregister_source(const Text& id) {
    storage_sources().remove(id);
    known_capacity().reset();
}

Record sources() {
    Record amounts;
    for (auto& [id, source] : storage_sources())
        if (source) amounts.set(id, std::max(source(), 0.0));
    return amounts;
}

double multiplier() { return Sim::started() ? std::max(1 + ResearchLogic::effect("storage_mult"), MIN_MULTIPLIER) : 1; }

double capacity() {
    static Economy::OncePerTick<double> capacity;
    return capacity.get([] {
        std::optional<double>& known = known_capacity();
        if (!known) known = summed_capacity();
        return *known;
    });
}

double cap(const Text& id) {
    int64_t tier = StorageLogic::tier(id);
    double share = tier < 1 ? -1 : tier_def(tier).cap_factor;
    return share < 0 ? -1 : std::floor(capacity() * share);
}

double room(const Text& id) {
    double most = cap(id);
    return most < 0 ? std::numeric_limits<double>::infinity() : std::max(most - Sim::get_resource(id), 0.0);
}

double fill(const Text& id) {
    double most = cap(id);
    if (most < 0) return -1;
    return most == 0 ? 1 : Sim::get_resource(id) / most;
}

double protected_share() {
    if (!Sim::started()) return PROTECT_BASE;

    double bonus = VessaLogic::storage_protect() + ResearchLogic::effect("storage_protect");
    return clamp(PROTECT_BASE + bonus, PROTECT_BASE, PROTECT_MAX);
}

double protected_amount(const Text& id) {
    double stock = std::max(Sim::get_resource(id), 0.0), most = cap(id);
    return most < 0 ? stock : std::min(stock, std::floor(most * protected_share()));
}


Record income_all() {
    const Economy::Look look;
    static Economy::OncePerLook<Record> known;
    return known.get(summed_income).shallow_copy();                    // callers may go on counting in it
}

double income_per_hour(const Text& id) { return income_all().real(id); }

double minutes_to_full(const Text& id, std::optional<double> per_hour) {
    double most = cap(id);
    if (most < 0) return -1;

    double left = most - Sim::get_resource(id);
    if (left <= 0) return 0;

    double income = per_hour ? *per_hour : income_per_hour(id);
    return income > 0 ? left / income * 60 : -1;
}


void note_full(const Text& id) {
    if (!Sim::started()) return;

    Record told = res_state().record("full_at");
    if (told.has(id)) return;

    told.set(id, Clock::base_seconds());
    Sim::log_event("log.storage_full", {{"res", id}, {"name_tr", name_key(id)}});
}

// What is used up each minute makes a little room at once, so only a good deal of it counts.
void advance() {
    Record told = res_state().record("full_at");
    for (auto [id, at] : told)
        if (fill(id) < WARN_FILL) told.erase(id);
}

Record res_state() {
    Record section = Sim::state();
    if (section.missing()) return section;

    section = section.ensure_record("res");
    if (!section.has("v")) section.set("v", 1);
    section.ensure_record("full_at");
    return section;
}

}
