// Survey and buildings of moons.
#include "rules/moons/MoonLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/steady.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Data.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/system/SurveyBenefit.h"

#include <algorithm>

namespace MoonLogic {

namespace {

constexpr double UNKNOWN_KM = 100;   // of a body without a size
constexpr double LEAST_HASTE = 0.7;

Record catalogue() { return StationLogic::config().record("moon"); }


const Record FRESH = frozen({{"surveyed", false}, {"composition", Record()},
                             {"terminal", Record{{"level", 0}, {"last_tick_at", 0.0}}}, {"b", Record()}, {"bt", Record()}});


// Older games kept the terminal's task beside the terminal.
void move_old_task(Record entry) {
    if (!entry.has("terminal_task")) return;
    const int64_t task = entry.whole("terminal_task");
    if (task > 0)
        entry.record("bt").set(TERMINAL, Record{{"task", task}, {"target", entry.whole("terminal_target", 1)}});
    entry.erase("terminal_task");
    entry.erase("terminal_target");
}


int64_t pad_level(Place colony) {
    int64_t best = 0;
    for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
        if (!building.rising && building.module == "landing_pad") best = std::max(best, building.level);
    return best;
}


void finish_survey(const Orders::Done& done) {
    const Place at = Place::of(done.at[0]);
    Moon entry = get_entry(Place::of(done.at[0]));
    if (entry.surveyed()) return;

    entry.set("composition", composition(at));
    entry.set("surveyed", true);
    entry.erase("survey_task");
    Sim::log_event("log.moon_surveyed", {{"name", SystemGen::body(at).name()}});
    Sim::state_changed("moons");
}


void log_building(Place at, const Text& id, int64_t level) {
    const Text moon = SystemGen::body(at).name();
    if (id == TERMINAL)
        Sim::log_event("log.moon_terminal", {{"name", moon}, {"level", level}});
    else
        Sim::log_event("log.moon_built", {{"name_tr", building(id).name_key()}, {"level", level}, {"moon", moon}});
}


void finish_building(const Orders::Done& done) {
    const Place at = Place::of(done.at[0]);
    const Text id = done.at[1];
    const int64_t level = done.order.record().whole("target", 1);
    const Moon entry = get_entry(at);
    entry.orders().erase(id);
    if (entry.b_level(id) >= level) return;

    advance(at);   // what was mined until now, at the old level
    if (id == TERMINAL) entry.terminal().set("last_tick_at", Clock::base_seconds());
    (id == TERMINAL ? entry.terminal() : entry.buildings().ensure_record(id)).set("level", level);
    log_building(at, id, level);
    Sim::state_changed("moons");
}


const Orders surveys({SURVEY_KIND}, "moons.*.survey_task", finish_survey);
const Orders crews({BUILD_KIND, TERMINAL_KIND}, "moons.*.bt.*.task", finish_building);


double radius_km(Place at) {
    const Body moon = SystemGen::body(at);
    if (moon.is_moon() && moon.has("radius_rel")) return moon.radius() * SystemGen::EARTH_KM;

    const Data::Entry entry = Data::get_entry(moon.id());
    List mass = entry.list("mass_earth");
    if (entry.family() != Family::Moon || mass.size() != 2) return UNKNOWN_KM;
    return steady::pow(std::max((mass.at(0).real() + mass.at(1).real()) / 2, 0.0001), 0.3) * SystemGen::EARTH_KM;
}

// The words for how rich a moon is; none for those that nobody has scanned.
Text told_richness(Place at, const char* family) {
    const Body moon = SystemGen::body(at);
    return moon.is_moon() && moon.scanned() ? tr(family + SystemGen::rich_id(richness(at))) : Text();
}

}


Record section() { return Sim::started() ? Sim::state().ensure_record("moons") : Record(); }


Moon get_entry(Place at) {
    Record entry = section().record(at.key());
    if (entry.missing()) return entry;
    heal(entry, FRESH);
    move_old_task(entry);
    return entry;
}


bool is_target(const Body& body) {
    if (body.empty() || !body.is_planet()) return body.is_moon();
    return is_one_of(Data::get_entry(body.id()).text("class"), {"moon", "small_body"});
}


// --- richness and survey

Richness richness(Place at) {
    const Body moon = SystemGen::body(at);
    if (!moon.is_moon()) return Richness::Normal;
    return moon.flag("minor") ? Richness::Poor : SystemGen::moon_richness(Sim::seed(), at);
}


double richness_mult(Place at) { return SystemGen::rich_mult(richness(at)); }


Text richness_text(Place at) {
    const Text name = told_richness(at, "moon.rich.");
    return name.empty() ? name : fill(tr("moon.rich.line"), {{"name", name}, {"mult", text::fixed(richness_mult(at), 1)}});
}


Text richness_short(Place at) { return told_richness(at, "moon.rich.s_"); }


bool is_surveyed(Place at) { return get_entry(at).surveyed(); }


int64_t terminal_level(Place at) { return get_entry(at).b_level(TERMINAL); }


bool in_use(Place at) { return slots_used(at) > 0; }


Clock::Task active_task(const Text& kind, Place at) {
    for (Clock::Task task : Clock::tasks_of_kind(kind))
        if (task.payload().text("key") == at.key()) return task;
    return kind == TERMINAL_KIND ? active_task(BUILD_KIND, at) : Clock::Task();
}


Clock::Task building_task(Place at, const Text& id) { return crews.running({at.key(), id}); }


Clock::Task start_survey(Place at) {
    if (!Sim::started() || !is_target(SystemGen::body(at)) || is_surveyed(at) || !active_task(SURVEY_KIND, at).empty()) return {};

    healed(section(), at.key(), FRESH);
    const double seconds = Clock::tier_duration(1) * 2 * ShopLogic::speed_factor(SURVEY_KIND);
    Clock::Task task = surveys.begin({SURVEY_KIND, seconds, {{"key", at.key()}}, "ship"}, {}, {at.key()});
    Sim::state_changed("moons");
    return task;
}


Record composition(Place at) {
    List groups = ColonyLogic::body_groups(SystemGen::body(at).id());
    if (groups.empty()) groups = List::of("metal");

    struct Share {
        Text group;
        double exact;
        int64_t percent;
    };
    std::vector<Share> shares;
    Random random(fmt("%d:%d:%d", Sim::seed(), at.system, at.body));
    double sum = 0;
    for (Text group : groups) {
        const double weight = random.real(1, 3) * (shares.empty() ? 1.6 : 1);
        shares.push_back({group, weight, 0});
        sum += weight;
    }

    int64_t rest = 100;
    for (Share& share : shares) {
        share.exact = share.exact / sum * 100;
        share.percent = to_whole(share.exact);
        rest -= share.percent;
    }
    std::vector<Share*> by_fraction;
    for (Share& share : shares) by_fraction.push_back(&share);
    std::stable_sort(by_fraction.begin(), by_fraction.end(), [](const Share* a, const Share* b) {
        return a->exact - double(a->percent) > b->exact - double(b->percent);
    });
    for (size_t i = 0; rest > 0; ++i, --rest) ++by_fraction[i % by_fraction.size()]->percent;

    Record result;
    for (const Share& share : shares) result.set(share.group, share.percent);
    return result;
}


// --- buildings

List buildings() { return catalogue().list("buildings"); }


List building_ids() {
    List ids;
    for (Building building : buildings()) ids.append(building.id());
    return ids;
}


Building building(const Text& id) { return row_with(id, buildings()); }


int64_t max_level(const Text& id, Place at) {
    const int64_t most = building(id).whole("max_level", 1);
    if (id != "moon_cyborg_dome" || at.system < 0) return most;
    return most + to_whole(ControlLogic::planet_bonus(at, "cyborg_dome_lvl"));
}


Text size_class(Place at) {
    Record from = catalogue().record("size_km");
    const double radius = radius_km(at);
    if (radius > from.real("large", 1500)) return "large";
    return radius >= from.real("medium", 500) ? "medium" : "small";
}


int64_t slots_total(Place at) { return catalogue().record("slots").whole(size_class(at), 2); }


int64_t slots_used(Place at) {
    const Moon entry = get_entry(at);
    if (entry.orders().empty() && entry.buildings().empty() && entry.b_level(TERMINAL) <= 0) return 0;

    int64_t used = 0;
    for (Text id : building_ids()) used += entry.b_level(id) > 0 || entry.b_target(id) > 0;
    return used;
}


Place parent_of(Place at) { return {at.system, SystemGen::body(at).parent()}; }


Place parent_colony(Place at) {
    const Place world = parent_of(at);
    return ColonyLogic::get_colony(world).empty() ? Place() : world;
}


int64_t spaceport_level(Place planet) {
    if (planet.body >= 0) return pad_level(planet);

    int64_t best = 0;
    for (Place colony : StationLogic::colonies_in(planet.system)) best = std::max(best, pad_level(colony));
    return best;
}


Record building_cost(const Text& id, int64_t level) {
    Record cost;
    for (auto [resource, amount] : StationLogic::scaled_cost(building(id).record("cost"), level))
        if (Sim::is_resource(resource)) cost.set(resource, amount);
    return cost;
}


double build_seconds(const Text& id, int64_t level, Place at) {
    return StationLogic::scaled_time(building(id).real("time"), level) * PowerLogic::mult(PowerLogic::Build) *
           std::max(LEAST_HASTE, ShopLogic::speed_factor(StationLogic::SPEED_KIND)) * SurveyBenefit::factor(at, SurveyBenefit::Kind::Moon);
}


// Whatever is built there comes up from the planet, and nobody stands on a giant.
bool is_out_of_reach(Place at) {
    const Place planet = parent_of(at);
    return planet.body >= 0 && parent_colony(at).empty() && ColonyLogic::check_surface_found(planet, true) == "no_land";
}


Text check_building(Place at, const Text& id) {
    const Body body = SystemGen::body(at);
    const Building plan = building(id);
    const Moon entry = get_entry(at);
    if (!Sim::started() || !is_target(body)) return "not_moon";
    if (is_out_of_reach(at)) return "no_land";
    if (!entry.surveyed()) return "not_surveyed";
    if (body.devoured() || body.flag("devouring")) return "devoured";
    if (plan.empty()) return "unknown";
    if (!ResearchLogic::unlocked_building(id)) return "tech";

    const int64_t pad = spaceport_level(parent_of(at));
    if (pad < 1) return "spaceport";
    if (plan.core_needed() > 0 && ColonyLogic::cc_level(parent_colony(at)) < plan.core_needed()) return "parent_cc";

    const int64_t level = entry.b_level(id);
    if (entry.b_target(id) > 0) return "building";
    if (level >= max_level(id, at)) return "max";
    if (level + 1 > pad) return "pad_level";
    if (level == 0 && slots_used(at) >= slots_total(at)) return "slots";
    return Sim::can_afford(building_cost(id, level + 1)) ? "" : "cost";
}


Clock::Task start_building(Place at, const Text& id) {
    if (!check_building(at, id).empty()) return {};

    const int64_t next = get_entry(at).b_level(id) + 1;
    if (!Sim::spend(building_cost(id, next))) return {};

    Clock::Task task = crews.begin({BUILD_KIND, build_seconds(id, next, at), {{"key", at.key()}, {"id", id}, {"level", next}}},
                              Record{{"task", 0}, {"target", next}}, {at.key(), id});
    Sim::state_changed("moons");
    return task;
}

}
