#include "rules/colony/Production.h"

#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SurveyLogic.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace ColonyLogic {

namespace {

const List NON_DEPOSIT = List::of("energy", "science", "plasma");

Record layers_cfg() { return dep_cfg().record("layers"); }

Deposit read(const Text& resource, const Record& saved) { return {resource, saved.real("total"), saved.real("left")}; }

Record fresh_deposit(double size) { return {{"total", size}, {"left", size}}; }

int64_t renewals(Place at) { return PlanetRenewLogic::era(SystemGen::body(at)); }

// A renewed world rolls other deposits.
Text seed_text(const char* pattern, Place at, const Value& what) {
    return fmt(pattern, Sim::seed(), at.system, at.body, what);
}

bool is_endless(Place at, const Text& resource) {
    return dep_cfg().list("infinite_on_gas").has(resource) && PlanetControl::control_class(at) == WorldClass::Gas;
}

List with_deposits(const List& groups) {
    List found;
    for (const Building& kind : buildings(true))
        if (kind.digs() && groups.has(kind.needs_group))
            for (const Flow& flow : kind.effect_at(1).yields)
                if (Text id = resource_of(flow.resource); !NON_DEPOSIT.has(id) && !found.has(id)) found.append(id);
    return found;
}

std::vector<Deposit> finite_deposits(const Text& key) {
    std::vector<Deposit> found = ground(key);
    std::erase_if(found, [](const Deposit& deposit) { return deposit.endless(); });
    return found;
}

double growth_over_layers(Key name, double otherwise, int64_t layer) {
    return std::pow(layers_cfg().real(name, otherwise), double(layer - 1));
}

}


// The same for all worlds of a kind, so it is worked out once for each.
List deposit_resources(const Text& key) {
    static Digest<Record> known(catalogue(), [](const Record&) { return Record(); });
    Text place = get_colony(key).body_id() + (control_class(key) == WorldClass::Super ? "*" : "");
    if (!known().has(place)) known().set(place, with_deposits(colony_groups(key)));
    return known().list(place);
}

double roll_deposit(Place at, const Text& resource, int64_t layer) {
    if (is_endless(at, resource)) return dep_cfg().real("infinite_amount", 1e12);

    const Record cfg = dep_cfg();
    const Body body = SystemGen::body(at);
    const Text id = body.id();
    double size = cfg.record("base").real(resource, 10000) * rich_of(id, resource);
    if (is_earthlike_body(id)) size *= cfg.record("earthlike").real("size_mult", 1);

    double mass = std::sqrt(std::max(FleetLogic::body_mass(body), 0.0));
    size *= clamp(mass, cfg.real("size_min", 0.35), cfg.real("size_max", 3));

    Text seed = seed_text("deposit:%d:%d:%d:%s", at, resource);
    if (int64_t era = renewals(at); era != 0) seed = seed + fmt(":e%d", era);
    double jitter = 1 + cfg.real("spread", 0.25) * (2 * Random(seed.view()).real() - 1);
    double layers = growth_over_layers("growth", 1.3, std::max<int64_t>(layer, 1));
    return nearest(size * SurveyLogic::richness_roll(at) * jitter * layers);
}

Record deposits(const Text& key) {
    Record colony = get_colony(key);
    if (colony.empty()) return {};

    Record known = colony.ensure_record("deposits");
    for (Text resource : deposit_resources(key))
        if (!known.has(resource))
            known.set(resource, fresh_deposit(roll_deposit(Place::of(key), resource, layer_of(key))));
    return known;
}

Record peek_deposit(const Text& key, const Text& resource) {
    const SavedColony colony = Sim::state().record("colonies").record(key);
    const Record known = colony.record("deposits").record(resource);
    if (!known.missing()) return known.copy();
    if (colony.empty() || !deposit_resources(key).has(resource)) return {};
    return fresh_deposit(roll_deposit(Place::of(key), resource, colony.layer()));
}

double Deposit::share() const { return total > 0 ? clamp(left / total, 0.0, 1.0) : 0; }

std::vector<Deposit> ground(const Text& key) {
    std::vector<Deposit> all;
    for (auto [resource, saved] : deposits(key)) all.push_back(read(resource, saved));
    return all;
}

Deposit deposit(const Text& key, const Text& resource) { return read(resource, deposits(key).record(resource)); }

double deposit_factor(const Text& key, const Text& resource, double trickle) {
    Record deposit = deposits(key).record(resource);
    return deposit.missing() ? 1
                             : std::max(Ground().yield_of({{}, deposit.real("left"), deposit.real("total")}), trickle);
}


bool has_layers(const Text& key) { return !finite_deposits(key).empty(); }

int64_t layers_total(const Text& key) {
    if (!has_layers(key)) return 0;

    const Place at = Place::of(key);
    const int64_t least = layers_cfg().whole("layers_min", 3), most = std::max(layers_cfg().whole("layers_max", 5), least);
    return Random(seed_text("layers:%d:%d:%d:%d", at, renewals(at)).view()).whole(least, most);
}

int64_t layer_of(const Text& key) {
    scan_finish_due(key);
    return get_colony(key).layer();
}

bool layer_exhausted(const Text& key) {
    bool any_empty = false;
    List untouched;
    for (const Deposit& deposit : finite_deposits(key)) {
        if (deposit.left > 0 && deposit.left < deposit.total) return false;
        if (deposit.left > 0) untouched.append(deposit.resource);
        else any_empty = true;
    }
    if (!any_empty || untouched.empty()) return any_empty;

    Record raw = stats(key).extract_raw;
    for (Text resource : untouched)
        if (raw.real(resource) > 0) return false;
    return true;
}

double layer_stock(const Text& key) {
    Deposit sum;
    for (const Deposit& deposit : finite_deposits(key)) {
        sum.left += deposit.left;
        sum.total += deposit.total;
    }
    return sum.share();
}

double next_layer_mult() { return layers_cfg().real("growth", 1.3); }


bool scan_active(const Text& key) {
    scan_finish_due(key);
    return !get_colony(key).record("scan").missing();
}

double scan_left_seconds(const Text& key) {
    return std::max(get_colony(key).record("scan").real("ends_at") - Clock::base_seconds(), 0.0);
}

Record scan_cost(const Text& key) {
    double growth = growth_over_layers("scan_cost_growth", 1.8, layer_of(key));
    Record cost;
    for (auto [id, amount] : layers_cfg().record("scan_cost")) cost.set(id, nearest(amount.real() * growth));
    return cost;
}

double scan_seconds(const Text& key) {
    return layers_cfg().real("scan_minutes", 10) * 60 * growth_over_layers("scan_time_growth", 2, layer_of(key));
}

Text check_scan(const Text& key) {
    if (!has_layers(key)) return "no_layers";
    if (scan_active(key)) return "busy";
    if (layer_of(key) >= layers_total(key)) return "last_layer";
    if (!layer_exhausted(key)) return "not_exhausted";
    return Sim::can_afford(scan_cost(key)) ? "" : "resources";
}

Record start_scan(const Text& key) {
    Record cost = scan_cost(key);
    if (!check_scan(key).empty() || !Sim::spend(cost)) return {};

    SavedColony colony = get_colony(key);
    int64_t to = colony.layer() + 1;
    Record scan{{"to", to}, {"ends_at", Clock::base_seconds() + scan_seconds(key)}, {"cost", cost}};
    colony.set("scan", scan);
    Sim::log_event("log.layer.scan_start", {{"colony", colony.name()}, {"layer", to}});
    Sim::state_changed("colonies");
    return scan;
}

bool scan_finish_due(const Text& key) {
    SavedColony colony = get_colony(key);
    const Record scan = colony.record("scan");
    if (scan.missing() || Clock::base_seconds() < scan.real("ends_at")) return false;

    const int64_t to = std::max(scan.whole("to", colony.layer() + 1), colony.layer());
    colony.erase("scan");
    colony.set("layer", to);
    Record known = colony.record("deposits");
    for (auto [resource, deposit] : known)
        if (!read(resource, deposit).endless()) known.set(resource, fresh_deposit(roll_deposit(Place::of(key), resource, to)));
    Sim::log_event("log.layer.scan_done", {{"colony", colony.name()}, {"layer", to}, {"of", layers_total(key)}});
    Sim::state_changed("colonies");
    return true;
}

}
