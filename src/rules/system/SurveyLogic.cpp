#include "rules/system/SurveyLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/shop/ShopLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>

namespace SurveyLogic {

namespace {

constexpr double FIRST_LEVEL_MODULES = 5;

Record deep_cfg() { return NativesLogic::data().record("survey").record("deep"); }

Record bio_cfg() { return NativesLogic::data().record("survey").record("bio"); }

// The root of the mass: large worlds take longer, but not as much as they weigh.
double size_of(Place at) {
    return std::sqrt(std::max(FleetLogic::body_mass(SystemGen::body(at)), 0.01));
}

Text check_body(Place at) {
    if (!Sim::started()) return "no_game";
    Body body = SystemGen::body(at);
    if (body.empty()) return "no_body";
    if (body.devoured() || body.flag("devouring")) return "destroyed";
    if (!body.is_planet()) return "not_planet";
    if (!body.scanned()) return "not_scanned";
    return at.system == GalaxyLogic::current_index() || FleetLogic::can_remote_survey() ? "" : "need_vessa";
}

void finish_deep(const Orders::Done& done) {
    Survey entry = done.order.record();
    if (entry.deep()) return;

    Place place = Place::of(done.at[0]);
    entry.set("deep", true);
    entry.set("richness", richness_roll(place));
    entry.ensure_record("flags").set("deep", true);
    Sim::add_resource("science", deep_reward());
    Sim::log_event("log.survey_deep", {{"name", SystemGen::body(place).name()}});
    Sim::state_changed("surveys");
}

void finish_bio(const Orders::Done& done) {
    Survey entry = done.order.record();
    if (entry.bio_level() >= max_bio_level()) return;

    Place place = Place::of(done.at[0]);
    const Findings reward = bio_reward(place);
    entry.add("bio_level", 1);
    Sim::add_resource("science", reward.science);
    Sim::state().set("bio_points", bio_points() + reward.points);
    AncientLogic::bio_once("survey_bio:" + done.at[0], FIRST_LEVEL_MODULES, "survey_bio");
    Sim::log_event("log.survey_bio", {{"name", SystemGen::body(place).name()}, {"level", entry.bio_level()}});
    WeeklyEvents::track("bio_survey");
    Sim::state_changed("surveys");
}

const Orders deep_surveys({DEEP_KIND}, "surveys.*.task_deep", finish_deep);
const Orders bio_surveys({BIO_KIND}, "surveys.*.task_bio", finish_bio);

const Orders& orders_of(const Text& kind) { return kind == DEEP_KIND ? deep_surveys : bio_surveys; }

Clock::Task start(const char* kind, Place at, double seconds, Record payload) {
    payload.set("key", at.key());
    if (!section().has(at.key()))
        section().set(at.key(), Record{{"deep", false}, {"flags", Record()}, {"bio_level", 0}, {"task_deep", 0}, {"task_bio", 0}});
    Clock::Task task = orders_of(kind).begin({kind, seconds, payload}, {}, {at.key()});
    Sim::state_changed("surveys");
    return task;
}

}


Record section() { return Sim::started() ? Sim::state().ensure_record("surveys") : Record(); }

Survey get_entry(Place at) { return section().record(at.key()); }

Clock::Task active_task(Place at, const Text& kind) { return orders_of(kind).running({at.key()}); }

double time_factor(const Text& kind) { return FleetLogic::survey_factor() * ShopLogic::speed_factor(kind); }


bool is_deep_done(Place at) { return get_entry(at).deep(); }

int64_t bio_level(Place at) { return get_entry(at).bio_level(); }

double richness(Place at) { return is_deep_done(at) ? get_entry(at).real("richness", 1) : 1; }

double richness_roll(Place at) {
    Random rng(fmt("survey:rich:%d:%d:%d", Sim::seed(), at.system, at.body));
    return snapped(lerp(deep_cfg().real("richness_min", 0.6), deep_cfg().real("richness_max", 1.6), rng.real()), 0.01);
}

bool natives_revealed(Place at) {
    return is_deep_done(at) || NativesLogic::status(at) > NativesLogic::Relation::Pending;
}

bool has_life(Place at) {
    Body body = Sim::started() ? SystemGen::body(at) : Body();
    if (body.empty() || !body.is_planet()) return false;

    const NativesLogic::Life natives = NativesLogic::kind(at);
    const bool lived_in = natives == NativesLogic::Life::Wild || natives == NativesLogic::Life::People;
    return lived_in || Data::get_entry(body.id()).habitability() >= bio_cfg().whole("min_habitability", 3);
}


double bio_points() { return Sim::state().real("bio_points"); }

double bio_science_bonus() {
    int64_t complete = 0;
    for (auto [key, entry] : section()) complete += Survey(entry).bio_level() >= max_bio_level();
    return std::min(double(complete) * science_of_complete(), bio_cfg().real("science_bonus_cap", 0.25));
}

double science_of_complete() { return bio_cfg().real("max_level_science_bonus", 0.05); }


Record deep_cost(Place at) {
    const Record base = deep_cfg().record("cost_base");
    Record cost = base.missing() ? Record{{"science", 120}} : base.copy();
    if (cost.has("science")) cost.set("science", nearest(cost.real("science") + deep_cfg().real("cost_per_mass_sqrt", 40) * size_of(at)));
    return cost;
}

double deep_seconds(Place at) {
    Record cfg = deep_cfg();
    double seconds = cfg.real("seconds_base", 1800) + cfg.real("seconds_per_mass_sqrt", 1200) * size_of(at);
    return nearest(std::min(seconds, cfg.real("seconds_max", 14400)) * time_factor(DEEP_KIND));
}

double deep_reward() { return deep_cfg().real("science_reward", 150); }

Text check_deep(Place at) {
    if (Text refusal = check_body(at); !refusal.empty()) return refusal;
    if (is_deep_done(at)) return "done";
    if (!active_task(at, DEEP_KIND).empty()) return "busy";
    return Sim::can_afford(deep_cost(at)) ? "" : "resources";
}

Clock::Task start_deep(Place at) {
    if (!check_deep(at).empty() || !Sim::spend(deep_cost(at))) return {};
    return start(DEEP_KIND, at, deep_seconds(at), {});
}


int64_t max_bio_level() { return bio_cfg().whole("max_level", 5); }

Record bio_cost(Place at) {
    Record each = bio_cfg().record("cost_per_level"), cost;
    if (each.missing()) each = Record{{"science", 100}};
    for (auto [resource, amount] : each) cost.set(resource, amount.real() * double(bio_level(at) + 1));
    return cost;
}

double bio_seconds(Place at) {
    return nearest(bio_cfg().real("seconds_per_level", 1200) * double(bio_level(at) + 1) * time_factor(BIO_KIND));
}

Findings bio_reward(Place at) {
    double level = double(bio_level(at) + 1), week = WeeklyEvents::mult("bio_survey_reward");
    double points = bio_cfg().real("points_per_level", 10) * level * (1 + NativesLogic::bio_bonus(at));
    return {bio_cfg().real("science_per_level", 60) * level * week, points * week};
}

Text check_bio(Place at) {
    if (Text refusal = check_body(at); !refusal.empty()) return refusal;
    if (!has_life(at)) return "no_life";
    if (bio_level(at) >= max_bio_level()) return "max_level";
    if (!active_task(at, BIO_KIND).empty()) return "busy";
    return Sim::can_afford(bio_cost(at)) ? "" : "resources";
}

Clock::Task start_bio(Place at) {
    if (!check_bio(at).empty() || !Sim::spend(bio_cost(at))) return {};
    return start(BIO_KIND, at, bio_seconds(at), {{"level", bio_level(at) + 1}});
}

}
