// Survey and buildings of moons.
#include "rules/moons/MoonLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/steady.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/system/SurveyBenefit.h"

#include <algorithm>

namespace MoonLogic {

namespace {

constexpr double EARTH_KM = 6371;
constexpr double UNKNOWN_KM = 100;   // of a body without a size
constexpr double LEAST_HASTE = 0.7;
constexpr double REFUND = 0.5;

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


int64_t tier_of(const Text& id) {
    List tiers = SystemGen::rich_tiers();
    for (int64_t i = 0; i < int64_t(tiers.size()); ++i)
        if (tiers.at(i).record().text("id") == id) return i;
    return 0;
}


int64_t level_in(const Record& entry, const Text& id) {
    return (id == TERMINAL ? entry.record("terminal") : entry.record("b").record(id)).whole("level");
}


int64_t pad_level(const Text& colony) {
    int64_t best = 0;
    for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
        if (!building.rising && building.module == "landing_pad") best = std::max(best, building.level);
    return best;
}


void finish_survey(const Orders::Done& done) {
    const Text key = done.at[0];
    Record entry = get_entry(key);
    if (entry.flag("surveyed")) return;

    entry.set("composition", composition(Place::of(key)));
    entry.set("surveyed", true);
    entry.erase("survey_task");
    Sim::log_event("log.moon_surveyed", {{"name", body_of(key).text("name")}});
    Sim::state_changed("moons");
}


void log_building(const Text& key, const Text& id, int64_t level) {
    const Text moon = body_of(key).text("name");
    if (id == TERMINAL)
        Sim::log_event("log.moon_terminal", {{"name", moon}, {"level", level}});
    else
        Sim::log_event("log.moon_built",
                       {{"name", tr(building(id).text("name_key", id))}, {"level", level}, {"moon", moon}});
}


void finish_building(const Orders::Done& done) {
    const Text key = done.at[0], id = done.at[1];
    const int64_t level = done.order.record().whole("target", 1);
    Record entry = get_entry(key);
    entry.record("bt").erase(id);
    if (level_in(entry, id) >= level) return;

    advance(key);   // what was mined until now, at the old level
    if (id == TERMINAL) entry.record("terminal").set("last_tick_at", Clock::base_seconds());
    (id == TERMINAL ? entry.record("terminal") : entry.record("b").ensure_record(id)).set("level", level);
    log_building(key, id, level);
    Sim::state_changed("moons");
}


const Orders surveys({SURVEY_KIND}, "moons.*.survey_task", finish_survey);
const Orders crews({BUILD_KIND, TERMINAL_KIND}, "moons.*.bt.*.task", finish_building);


Text richness_id(Place at) { return SystemGen::rich_id(richness(at)); }

double survey_duration() { return Clock::tier_duration(1) * 2 * ShopLogic::speed_factor(SURVEY_KIND); }

double radius_km(Place at) {
    Record moon = SystemGen::body(at);
    if (moon.text("kind") == "moon" && moon.has("radius_rel")) return moon.real("radius_rel") * EARTH_KM;

    Record entry = Data::get_entry(moon.text("id"));
    List mass = entry.list("mass_earth");
    if (entry.text("class") != "moon" || mass.size() != 2) return UNKNOWN_KM;
    return steady::pow(std::max((mass.at(0).real() + mass.at(1).real()) / 2, 0.0001), 0.3) * EARTH_KM;
}

}


Record section() { return Sim::started() ? Sim::state().ensure_record("moons") : Record(); }


Record body_of(const Text& key) { return SystemGen::body(Place::of(key)); }


Record get_entry(const Text& key) {
    Record entry = section().record(key);
    if (entry.missing()) return entry;
    heal(entry, FRESH);
    move_old_task(entry);
    return entry;
}


bool is_target(const Record& b) {
    if (b.empty()) return false;
    const Text kind = b.text("kind", "planet");
    if (kind == "moon" || kind == "belt") return kind == "moon";
    const Text body_class = Data::get_entry(b.text("id")).text("class");
    return body_class == "moon" || body_class == "small_body";
}


// --- richness and survey

int64_t richness(Place at) {
    Record moon = SystemGen::body(at);
    if (moon.text("kind") != "moon") return tier_of("normal");

    const int64_t level = SystemGen::moon_richness(Sim::seed(), at.system, at.body);
    return moon.flag("minor") ? std::min(level, tier_of("poor")) : level;
}


double richness_mult(Place at) { return SystemGen::rich_mult(richness(at)); }


Text richness_text(Place at) {
    Record moon = SystemGen::body(at);
    if (moon.text("kind") != "moon" || !moon.flag("scanned")) return {};
    return fill(tr("moon.rich.line"), {{"name", tr("moon.rich." + richness_id(at))},
                                       {"mult", text::fixed(richness_mult(at), 1)}});
}


Text richness_short(Place at) {
    Record moon = SystemGen::body(at);
    return moon.text("kind") == "moon" && moon.flag("scanned") ? tr("moon.rich.s_" + richness_id(at)) : Text();
}


bool is_surveyed(const Text& key) { return get_entry(key).flag("surveyed"); }


int64_t terminal_level(const Text& key) { return get_entry(key).record("terminal").whole("level"); }


bool in_use(const Text& key) { return slots_used(key) > 0; }


Record active_task(const Text& kind, const Text& key) {
    for (Record task : Clock::tasks_of_kind(kind))
        if (task.record("payload").text("key") == key) return task;
    return {};
}


Record start_survey(Place at) {
    const Text key = at.key();
    if (!Sim::started() || !is_target(body_of(key)) || is_surveyed(key)) return {};
    if (!active_task(SURVEY_KIND, key).empty()) return {};

    healed(section(), key, FRESH);
    Record task = surveys.begin({SURVEY_KIND, survey_duration(), {{"key", key}}, "ship"}, {}, {key});
    Sim::state_changed("moons");
    return task;
}


Record composition(Place at) {
    List groups = ColonyLogic::body_groups(SystemGen::body(at).text("id"));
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


Record building(const Text& id) { return row_with(id, buildings()); }


List building_ids() {
    List ids;
    for (Record building : buildings()) ids.append(building.text("id"));
    return ids;
}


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


int64_t slots_used(const Text& key) {
    Record entry = get_entry(key), under_way = entry.record("bt");
    if (under_way.empty() && entry.record("b").empty() && level_in(entry, TERMINAL) <= 0) return 0;

    int64_t used = 0;
    for (Record building : buildings()) {
        const Text id = building.text("id");
        used += level_in(entry, id) > 0 || under_way.record(id).whole("target") > 0;
    }
    return used;
}


int64_t b_level(const Text& key, const Text& id) { return level_in(get_entry(key), id); }


int64_t b_target(const Text& key, const Text& id) { return get_entry(key).record("bt").record(id).whole("target"); }


int64_t parent_of(Place at) { return SystemGen::body(at).whole("parent", -1); }


Text parent_colony(Place at) {
    const int64_t parent = parent_of(at);
    if (parent < 0) return {};
    const Text key = Place{at.system, parent}.key();
    return ColonyLogic::get_colony(key).empty() ? Text() : key;
}


int64_t spaceport_level(Place planet) {
    if (planet.body >= 0) return pad_level(planet.key());

    int64_t best = 0;
    for (Text colony : StationLogic::colonies_in(planet.system)) best = std::max(best, pad_level(colony));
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
           std::max(LEAST_HASTE, ShopLogic::speed_factor(StationLogic::SPEED_KIND)) *
           SurveyBenefit::factor(at, "moon");
}


Text check_building(Place at, const Text& id) {
    const Text key = at.key();
    Record moon = body_of(key), plan = building(id);
    if (!Sim::started() || !is_target(moon)) return "not_moon";
    if (!is_surveyed(key)) return "not_surveyed";
    if (moon.flag("devoured") || moon.flag("devouring")) return "devoured";
    if (plan.empty()) return "unknown";
    if (!ResearchLogic::unlocked_building(id)) return "tech";

    const int64_t pad = spaceport_level({at.system, parent_of(at)});
    if (pad < 1) return "spaceport";
    if (const int64_t needed = plan.whole("min_parent_cc"); needed > 0) {
        const Text colony = parent_colony(at);
        if (colony.empty() || ColonyLogic::cc_level(colony) < needed) return "parent_cc";
    }

    const int64_t level = b_level(key, id);
    if (b_target(key, id) > 0) return "building";
    if (level >= max_level(id, at)) return "max";
    if (level + 1 > pad) return "pad_level";
    if (level == 0 && slots_used(key) >= slots_total(at)) return "slots";
    return Sim::can_afford(building_cost(id, level + 1)) ? "" : "cost";
}


Record start_building(Place at, const Text& id) {
    if (!check_building(at, id).empty()) return {};

    const Text key = at.key();
    const int64_t next = b_level(key, id) + 1;
    if (!Sim::spend(building_cost(id, next))) return {};

    Record task = crews.begin({BUILD_KIND, build_seconds(id, next, at), {{"key", key}, {"id", id}, {"level", next}}},
                              Record{{"task", 0}, {"target", next}}, {key, id});
    Sim::state_changed("moons");
    return task;
}


bool demolish(Place at, const Text& id) {
    const Text key = at.key();
    const int64_t level = b_level(key, id);
    if (level <= 0 || b_target(key, id) > 0) return false;

    for (auto [resource, amount] : building_cost(id, level))
        Sim::add_resource(resource, std::floor(amount.real() * REFUND));
    Record entry = get_entry(key);
    if (id == TERMINAL)
        entry.record("terminal").set("level", 0);
    else
        entry.record("b").erase(id);
    Sim::state_changed("moons");
    return true;
}


Text check_terminal(Place at) { return check_building(at, TERMINAL); }


Record place_terminal(Place at) { return start_building(at, TERMINAL); }

}
