#include "rules/colony/Production.h"

#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/orbital/OrbitalLogic.h"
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

std::vector<Deposit> finite_deposits(Place at) {
    std::vector<Deposit> found = ground(at);
    std::erase_if(found, [](const Deposit& deposit) { return deposit.endless(); });
    return found;
}

double growth_over_layers(Key name, double otherwise, int64_t layer) {
    return std::pow(layers_cfg().real(name, otherwise), double(layer - 1));
}

}


// The same for all worlds of a kind, so it is worked out once for each.
List deposit_resources(Place at) {
    static Digest<Record> known(catalogue(), [](const Record&) { return Record(); });
    Text place = get_colony(at).body_id() + (control_class(at) == WorldClass::Super ? "*" : "");
    if (!known().has(place)) known().set(place, with_deposits(colony_groups(at)));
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

Record deposits(Place at) {
    Record colony = get_colony(at);
    if (colony.empty()) return {};

    Record known = colony.ensure_record("deposits");
    for (Text resource : deposit_resources(at))
        if (!known.has(resource))
            known.set(resource, fresh_deposit(roll_deposit(at, resource, layer_of(at))));
    return known;
}

Record peek_deposit(Place at, const Text& resource) {
    const SavedColony colony = Sim::state().record("colonies").record(at.key());
    const Record known = colony.record("deposits").record(resource);
    if (!known.missing()) return known.copy();
    if (colony.empty() || !deposit_resources(at).has(resource)) return {};
    return fresh_deposit(roll_deposit(at, resource, colony.layer()));
}

double Deposit::share() const { return total > 0 ? clamp(left / total, 0.0, 1.0) : 0; }

std::vector<Deposit> ground(Place at) {
    std::vector<Deposit> all;
    for (auto [resource, saved] : deposits(at)) all.push_back(read(resource, saved));
    return all;
}

Deposit deposit(Place at, const Text& resource) { return read(resource, deposits(at).record(resource)); }

double deposit_factor(Place at, const Text& resource, double trickle) {
    Record deposit = deposits(at).record(resource);
    return deposit.missing() ? 1
                             : std::max(Ground().yield_of({{}, deposit.real("left"), deposit.real("total")}), trickle);
}

// Near its end the mines bring up less and less, while a station above takes as much as ever.
double deposit_minutes(Place at, const Deposit& deposit, double raw) {
    const Ground ground;
    const double rich = deposit.total * ground.taper_below, end = deposit.total * ground.exhaust_below;
    const double above = OrbitalLogic::rate_per_hour(at).real(deposit.resource) / 60;
    const double dug = raw * ControlLogic::bonuses_at(at).depletion();
    const double full = std::max(deposit.left - rich, 0.0) / (dug + above);

    const double rest = std::min(deposit.left, rich), slowing = dug / rich;
    return rest <= end ? full : full + std::log((slowing * rest + above) / (slowing * end + above)) / slowing;
}


bool has_layers(Place at) { return !finite_deposits(at).empty(); }

int64_t layers_total(Place at) {
    if (!has_layers(at)) return 0;

    const int64_t least = layers_cfg().whole("layers_min", 3), most = std::max(layers_cfg().whole("layers_max", 5), least);
    return Random(seed_text("layers:%d:%d:%d:%d", at, renewals(at)).view()).whole(least, most);
}

int64_t layer_of(Place at) {
    scan_finish_due(at);
    return get_colony(at).layer();
}

// What only a station above takes from holds nobody up.
bool layer_exhausted(Place at) {
    const bool shared = OrbitalLogic::exists(at);
    bool any_empty = false;
    List untouched;
    for (const Deposit& deposit : finite_deposits(at)) {
        if (deposit.left > 0 && deposit.left < deposit.total && !shared) return false;
        if (deposit.left > 0) untouched.append(deposit.resource);
        else any_empty = true;
    }
    if (!any_empty || untouched.empty()) return any_empty;

    Record raw = stats(at).extract_raw;
    for (Text resource : untouched)
        if (raw.real(resource) > 0) return false;
    return true;
}

double layer_stock(Place at) {
    Deposit sum;
    for (const Deposit& deposit : finite_deposits(at)) {
        sum.left += deposit.left;
        sum.total += deposit.total;
    }
    return sum.share();
}

double next_layer_mult() { return layers_cfg().real("growth", 1.3); }


bool scan_active(Place at) {
    scan_finish_due(at);
    return !get_colony(at).record("scan").missing();
}

double scan_left_seconds(Place at) {
    return std::max(get_colony(at).record("scan").real("ends_at") - Clock::base_seconds(), 0.0);
}

Record scan_cost(Place at) {
    double growth = growth_over_layers("scan_cost_growth", 1.8, layer_of(at));
    Record cost;
    for (auto [id, amount] : layers_cfg().record("scan_cost")) cost.set(id, nearest(amount.real() * growth));
    return cost;
}

double scan_seconds(Place at) {
    return layers_cfg().real("scan_minutes", 10) * 60 * growth_over_layers("scan_time_growth", 2, layer_of(at));
}

Text check_scan(Place at) {
    if (!has_layers(at)) return "no_layers";
    if (scan_active(at)) return "busy";
    if (layer_of(at) >= layers_total(at)) return "last_layer";
    if (!layer_exhausted(at)) return "not_exhausted";
    return Sim::can_afford(scan_cost(at)) ? "" : "resources";
}

Record start_scan(Place at) {
    Record cost = scan_cost(at);
    if (!check_scan(at).empty() || !Sim::spend(cost)) return {};

    SavedColony colony = get_colony(at);
    int64_t to = colony.layer() + 1;
    Record scan{{"to", to}, {"ends_at", Clock::base_seconds() + scan_seconds(at)}, {"cost", cost}};
    colony.set("scan", scan);
    Sim::log_event("log.layer.scan_start", {{"colony", colony.name()}, {"layer", to}});
    Sim::state_changed("colonies");
    return scan;
}

bool scan_finish_due(Place at) {
    SavedColony colony = get_colony(at);
    const Record scan = colony.record("scan");
    if (scan.missing() || Clock::base_seconds() < scan.real("ends_at")) return false;

    const int64_t to = std::max(scan.whole("to", colony.layer() + 1), colony.layer());
    colony.erase("scan");
    colony.set("layer", to);
    Record known = colony.record("deposits");
    for (auto [resource, deposit] : known)
        if (!read(resource, deposit).endless()) known.set(resource, fresh_deposit(roll_deposit(at, resource, to)));
    Sim::log_event("log.layer.scan_done", {{"colony", colony.name()}, {"layer", to}, {"of", layers_total(at)}});
    Sim::state_changed("colonies");
    return true;
}

}
