#include "rules/system/SurveyLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/shop/ShopLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/core/places.h"
#include "rules/galaxy/SystemGen.h"

#include <algorithm>

namespace SurveyLogic {

namespace {

constexpr double FIRST_LEVEL_MODULES = 5;

Record deep_cfg() { return NativesLogic::data().record("survey").record("deep"); }

Record bio_cfg() { return NativesLogic::data().record("survey").record("bio"); }

// The root of the mass: large worlds take longer, but not as much as they weigh.
double size_of(int64_t system, int64_t body) {
    return std::sqrt(std::max(FleetLogic::body_mass(SystemGen::body({system, body})), 0.01));
}

Record make_entry(const Text& key) {
    if (!section().has(key))
        section().set(
            key, Record{{"deep", false}, {"flags", Record()}, {"bio_level", 0}, {"task_deep", 0}, {"task_bio", 0}});
    return section().record(key);
}

Text check_body(int64_t system, int64_t index) {
    if (!Sim::started()) return "no_game";
    Record body = SystemGen::body({system, index});
    if (body.empty()) return "no_body";
    if (body.flag("devoured") || body.flag("devouring")) return "destroyed";
    if (body.text("kind", "planet") != "planet") return "not_planet";
    if (!body.flag("scanned")) return "not_scanned";
    return system == GalaxyLogic::current_index() || FleetLogic::can_remote_survey() ? "" : "need_vessa";
}

void finish_deep(const Orders::Done& done) {
    Record entry = done.order;
    if (entry.flag("deep")) return;

    Place place = Place::of(done.at[0]);
    entry.set("deep", true);
    entry.set("richness", richness_roll(place.system, place.body));
    entry.ensure_record("flags").set("deep", true);
    Sim::add_resource("science", deep_reward());
    Sim::log_event("log.survey_deep", {{"name", SystemGen::body(place).text("name")}});
    Sim::state_changed("surveys");
}

void finish_bio(const Orders::Done& done) {
    const Text key = done.at[0];
    Record entry = done.order;
    if (entry.whole("bio_level") >= max_bio_level()) return;

    Place place = Place::of(key);
    Record reward = bio_reward(place.system, place.body);
    entry.add("bio_level", 1);
    Sim::add_resource("science", reward.real("science"));
    Sim::state().set("bio_points", bio_points() + reward.real("bio_points"));
    AncientLogic::bio_once("survey_bio:" + key, FIRST_LEVEL_MODULES, "survey_bio");
    Sim::log_event("log.survey_bio", {{"name", SystemGen::body(place).text("name")}, {"level", entry.whole("bio_level")}});
    WeeklyEvents::track("bio_survey");
    Sim::state_changed("surveys");
}

const Orders deep_surveys({DEEP_KIND}, "surveys.*.task_deep", finish_deep);
const Orders bio_surveys({BIO_KIND}, "surveys.*.task_bio", finish_bio);

const Orders& orders_of(const Text& kind) { return kind == DEEP_KIND ? deep_surveys : bio_surveys; }

Record start(const char* kind, const Text& key, double seconds, Record payload) {
    payload.set("key", key);
    make_entry(key);
    Record task = orders_of(kind).begin({kind, seconds, payload}, {}, {key});
    Sim::state_changed("surveys");
    return task;
}

}


Record section() { return Sim::started() ? Sim::state().ensure_record("surveys") : Record(); }

Record get_entry(const Text& key) { return section().record(key); }

Record active_task(const Text& key, const Text& kind) { return orders_of(kind).running({key}); }

double time_factor(const Text& kind) { return FleetLogic::survey_factor() * ShopLogic::speed_factor(kind); }


bool is_deep_done(int64_t system, int64_t body) { return get_entry(Place{system, body}.key()).flag("deep"); }

int64_t bio_level(int64_t system, int64_t body) {
    return get_entry(Place{system, body}.key()).whole("bio_level");
}

bool has_flag(int64_t system, int64_t body, const Text& flag) {
    return get_entry(Place{system, body}.key()).record("flags").flag(flag);
}

double richness(int64_t system, int64_t body) {
    Record entry = get_entry(Place{system, body}.key());
    return entry.flag("deep") ? entry.real("richness", 1) : 1;
}

double richness_roll(int64_t system, int64_t body) {
    Random rng(fmt("survey:rich:%d:%d:%d", Sim::seed(), system, body));
    return snapped(lerp(deep_cfg().real("richness_min", 0.6), deep_cfg().real("richness_max", 1.6), rng.real()), 0.01);
}

bool natives_revealed(int64_t system, int64_t body) {
    Text status = NativesLogic::status(Place{system, body}.key());
    return is_deep_done(system, body) || (status != "untouched" && status != "policy_pending");
}

bool has_life(int64_t system, int64_t index) {
    Record body = Sim::started() ? SystemGen::body({system, index}) : Record();
    if (body.empty() || body.text("kind", "planet") != "planet") return false;

    Text natives = NativesLogic::kind(system, index);
    int64_t habitability = Data::get_entry(body.text("id")).whole("habitability");
    return natives == "life" || natives == "civ" || habitability >= bio_cfg().whole("min_habitability", 3);
}


double bio_points() { return Sim::state().real("bio_points"); }

double bio_science_bonus() {
    int64_t complete = 0;
    for (auto [key, entry] : section()) complete += entry.record().whole("bio_level") >= max_bio_level();
    return std::min(double(complete) * bio_cfg().real("max_level_science_bonus", 0.05),
                    bio_cfg().real("science_bonus_cap", 0.25));
}


Record deep_cost(int64_t system, int64_t body) {
    Record base = deep_cfg().record("cost_base"), cost;
    if (base.missing()) base = Record{{"science", 120}};
    for (auto [resource, amount] : base) cost.set(resource, amount.real());
    if (cost.has("science"))
        cost.set("science",
                 nearest(cost.real("science") + deep_cfg().real("cost_per_mass_sqrt", 40) * size_of(system, body)));
    return cost;
}

double deep_seconds(int64_t system, int64_t body) {
    Record cfg = deep_cfg();
    double seconds = cfg.real("seconds_base", 1800) + cfg.real("seconds_per_mass_sqrt", 1200) * size_of(system, body);
    return nearest(std::min(seconds, cfg.real("seconds_max", 14400)) * time_factor(DEEP_KIND));
}

double deep_reward() { return deep_cfg().real("science_reward", 150); }

Text check_deep(int64_t system, int64_t body) {
    if (Text refusal = check_body(system, body); !refusal.empty()) return refusal;
    if (is_deep_done(system, body)) return "done";
    if (!active_task(Place{system, body}.key(), DEEP_KIND).empty()) return "busy";
    return Sim::can_afford(deep_cost(system, body)) ? "" : "resources";
}

Record start_deep(int64_t system, int64_t body) {
    if (!check_deep(system, body).empty() || !Sim::spend(deep_cost(system, body))) return {};
    return start(DEEP_KIND, Place{system, body}.key(), deep_seconds(system, body), {});
}


int64_t max_bio_level() { return bio_cfg().whole("max_level", 5); }

Record bio_cost(int64_t system, int64_t body) {
    Record each = bio_cfg().record("cost_per_level"), cost;
    if (each.missing()) each = Record{{"science", 100}};
    for (auto [resource, amount] : each) cost.set(resource, amount.real() * double(bio_level(system, body) + 1));
    return cost;
}

double bio_seconds(int64_t system, int64_t body) {
    return nearest(bio_cfg().real("seconds_per_level", 1200) * double(bio_level(system, body) + 1) *
                   time_factor(BIO_KIND));
}

Record bio_reward(int64_t system, int64_t body) {
    double level = double(bio_level(system, body) + 1), week = WeeklyEvents::mult("bio_survey_reward");
    double points = bio_cfg().real("points_per_level", 10) * level * (1 + NativesLogic::bio_bonus(system, body));
    return {{"science", bio_cfg().real("science_per_level", 60) * level * week}, {"bio_points", points * week}};
}

Text check_bio(int64_t system, int64_t body) {
    if (Text refusal = check_body(system, body); !refusal.empty()) return refusal;
    if (!has_life(system, body)) return "no_life";
    if (bio_level(system, body) >= max_bio_level()) return "max_level";
    if (!active_task(Place{system, body}.key(), BIO_KIND).empty()) return "busy";
    return Sim::can_afford(bio_cost(system, body)) ? "" : "resources";
}

Record start_bio(int64_t system, int64_t body) {
    if (!check_bio(system, body).empty() || !Sim::spend(bio_cost(system, body))) return {};
    return start(BIO_KIND, Place{system, body}.key(), bio_seconds(system, body),
                 {{"level", bio_level(system, body) + 1}});
}

}
