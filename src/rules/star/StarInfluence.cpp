#include "rules/star/StarInfluence.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/steady.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"

#include <map>

namespace StarInfluence {

namespace {

Catalogue document("data/star_influence.json");

constexpr int64_t SCAN_HOURS = 72;
constexpr double MAX_SHIELD = 0.8;   // of what research takes off a loss

struct Factor {
    const char* name;
    double Factors::*value;
    double neutral, from, to;
};
constexpr Factor FACTORS[] = {
    {"energy", &Factors::energy, 1, 0.05, 3},    {"life", &Factors::life, 1, 0, 1.5},       {"hazard", &Factors::hazard, 1, 0.5, 4.5},
    {"flare", &Factors::flare, 0, 0, 0.5},       {"science", &Factors::science, 1, 0.8, 3.5}, {"plasma", &Factors::plasma, 1, 0.5, 3.5},
    {"travel", &Factors::travel, 1, 0.8, 2.5},   {"build", &Factors::build, 1, 0.8, 2.5},
};

// In the order of `Influence`.
constexpr double Factors::*OF[] = {&Factors::energy,  &Factors::life,  &Factors::plasma,
                                   &Factors::science, &Factors::build, &Factors::hazard};

double meta(Key name, double otherwise) { return config().record("meta").real(name, otherwise); }


void overlay(Record factors, const Record& with) {
    for (auto [name, value] : with) factors.set(name, value);
}


// What a hazard of the star, such as dust or strong gravity, does to its factors.
void adjust(Record factors, const Record& tag) {
    for (Key name : {"hazard", "flare", "science"}) factors.add(name, tag.real(name));
    factors.add("travel", tag.real("travel_add"));
    for (auto [name, by] : {std::pair{"life", "life_mult"}, {"plasma", "plasma_mult"}, {"energy", "energy_mult"}})
        factors.set(name, factors.real(name) * tag.real(by, 1));
}


Factors merged_factors(const Text& star_id) {
    Record merged = config().record("defaults").copy();
    for (auto& factor : FACTORS) merged.set(factor.name, merged.real(factor.name, factor.neutral));

    Record entry = Data::get_entry(star_id);
    overlay(merged, config().record("groups").record(entry.text("class")));
    overlay(merged, config().record("stars").record(star_id));
    for (Text tag : entry.list("hazards")) adjust(merged, config().record("tags").record(tag));

    Factors factors{.special = merged.text("special"), .about = merged.text("desc", "sun"), .events = merged.list("events"),
                    .period = merged.real("period"), .sweep = merged.real("sweep"),
                    .scorched = merged.real("scorch_frac", 0.8), .second_zone = merged.real("hz2_scale", 3)};
    for (auto& [name, value, neutral, from, to] : FACTORS) factors.*value = clamp(merged.real(name, neutral), from, to);
    if (const List zone = merged.list("hz_au"); zone.size() >= 2) {
        factors.zone_from = zone.at(0).real();
        factors.zone_to = zone.at(1).real();
    }
    return factors;
}


// Callers ask for them hundreds of times a tick.
Digest<std::map<Text, Factors>> known_factors(document, [](const Record&) { return std::map<Text, Factors>(); });
const OnReset hook([] { known_factors().clear(); });


double middle_of(const Zone& zone) { return std::max((zone.inner + zone.outer) / 2, 0.001); }


double orbit_of(Place at) {
    const Body body = SystemGen::body(at);
    return body.empty() ? -1 : std::max(body.orbit_au(), 0.01);
}


double fit(double au, double from, double to) {
    if (au < from) return steady::pow(clamp(au / std::max(from, 0.001), 0.0, 1.0), 2);
    if (au > to) return steady::pow(clamp(to / std::max(au, 0.001), 0.0, 1.0), 1.5);
    return 1;
}


// 1 in the middle of the zone.
double insolation_au(int64_t system, double au) {
    const double x = std::max(au, 0.01) / middle_of(hz(system));
    return 1 / (x * x);
}

double distance_factor(int64_t system, double au, Influence what) {
    if (what == Life) return life_zone_au(system, au);

    const double light = insolation_au(system, au);
    if (what == Energy) return clamp(std::sqrt(light), 0.25, 2.5);
    if (what == Defense) return clamp(steady::pow(light, 0.35), 0.7, 2.0);
    if (what == Plasma) return clamp(steady::pow(light, 0.15), 0.85, 1.3);
    return 1;
}


// Losses only: a mothership's type may deepen or soften them, research softens them.
double softened(int64_t system, const Weather& weather, double value) {
    const double bonus = ControlLogic::system_bonus(system, weather.is_sweep() ? "vantor_dmg" : "flare_dmg");
    const double loss = clamp((1 - value) * std::max(1 + bonus, 0.0), 0.0, 1.0);
    return 1 - loss * (1 - clamp(ResearchLogic::effect("magnetar_shield"), 0.0, MAX_SHIELD));
}


Random weather(int64_t system, int64_t slot, const Text& salt) {
    return Random(fmt("%d:%d:%d:%s", Sim::seed(), system, slot, salt));
}


Record event_table() { return config().record("events"); }

Weather event(const Text& kind, double starts_at, double ends_at) {
    const Record effects = event_table().record(kind).record("effects");
    return {kind, starts_at, ends_at, {effects.real("energy", 1), effects.real("life", 1), effects.real("plasma", 1)},
            effects.flag("shields_down")};
}


// The beam of a vantor comes round again and again, from a moment that the seed decides.
struct Sweeps {
    double period = 0, length = 0, phase = 0;

    Sweeps(int64_t system, const Factors& star) {
        const int64_t seconds = to_whole(star.period);
        if (star.special != SWEEP || seconds < 1) return;
        period = star.period;
        length = star.sweep;
        phase = double(weather(system, 0, "sweep").raw() % seconds);
    }

    explicit operator bool() const { return period > 0; }
    double last_start(double t) const { return phase + std::floor((t - phase) / period) * period; }
};


// At most one event an hour, somewhere inside it.
Weather event_of_hour(int64_t system, const Factors& star, int64_t hour) {
    if (star.events.empty() || star.flare <= 0) return {};

    Random random = weather(system, hour, "ev");
    if (random.real() >= star.flare) return {};

    const Text kind = star.events.at(random.raw() % int64_t(star.events.size()));
    const double seconds = event_table().record(kind).real("dur", 600);
    const double length = meta("hour_seconds", 3600);
    const double start = double(hour) * length + random.real() * std::max(length - seconds, 0.0);
    return event(kind, start, start + seconds);
}


int64_t hour_of(double t) { return to_whole(std::floor(t / std::max(meta("hour_seconds", 3600), 1.0))); }


// The current system first, then those with colonies.
List watched_systems() {
    List systems = List::of(GalaxyLogic::current_index());
    for (Place at : ColonyLogic::keys()) {
        const int64_t system = at.system;
        if (!systems.has(system)) systems.append(system);
    }
    return systems;
}

}


Catalogue& catalogue() { return document; }


Record config() { return document.get(); }


Text star_id(int64_t system) { return SystemGen::ensure(system).text("star_id", "star_m"); }



const Factors& factors_for(const Text& star_id) {
    std::map<Text, Factors>& known = known_factors();
    const auto found = known.find(star_id);
    return found != known.end() ? found->second : known.emplace(star_id, merged_factors(star_id)).first->second;
}


const Factors& factors(int64_t system) { return factors_for(star_id(system)); }


double base_mult(int64_t system, Influence what) { return factors(system).*OF[what]; }


double event_mult(int64_t system, Influence what, Place colony) {
    const Weather active = what <= Plasma ? active_event(system) : Weather();
    if (active.empty()) return 1;

    const double value = effect_value(active.effects[what], shielded(colony));
    return value < 1 ? softened(system, active, value) : value;
}


double colony_mult(int64_t system, Influence what, Place colony) {
    return base_mult(system, what) * event_mult(system, what, colony);
}


double body_mult(Place at, Influence what, Place colony) {
    const double au = orbit_of(at);
    const double here = colony_mult(at.system, what, colony);
    return au < 0 ? here : here * distance_factor(at.system, au, what);
}


double orbit_time_mult(int64_t system) { return factors(system).travel; }


Zone hz(int64_t system) {
    if (const Factors& star = factors(system); star.zone_to > 0) return {star.zone_from, star.zone_to};

    const double light = SystemGen::ensure(system).star().light();
    if (light <= 0) return {};
    return {std::sqrt(light / meta("hz_inner_lum", 1.1)), std::sqrt(light / meta("hz_outer_lum", 0.53))};
}


double insolation(Place at) {
    const double au = orbit_of(at);
    return au < 0 ? -1 : insolation_au(at.system, au);
}


double scorch_au(int64_t system) {
    const Factors& star = factors(system);
    return star.special == "scorch" ? hz(system).inner * star.scorched : 0;
}


bool is_scorched(Place at) {
    const double au = orbit_of(at);
    return au >= 0 && au < scorch_au(at.system);
}


double life_zone_au(int64_t system, double au) {
    if (au < scorch_au(system)) return 0;

    const Zone zone = hz(system);
    const Factors& star = factors(system);
    double best = fit(au, zone.inner, zone.outer);
    if (star.special != "binary") return best;

    // Two suns have a second zone, farther out, and a restless belt between the two.
    const double far = star.second_zone;
    best = std::max(best, fit(au, zone.inner * far, zone.outer * far));
    return au > zone.outer && au < zone.inner * far ? best / 2 : best;
}


Text zone_label(Place at) {
    const double au = orbit_of(at);
    if (au < 0) return "zone";
    if (au < scorch_au(at.system)) return "scorched";

    const Zone zone = hz(at.system);
    return au < zone.inner ? "hot" : au > zone.outer ? "cold" : "zone";
}


Weather event_at(int64_t system, double t) {
    const Factors& star = factors(system);
    if (Sweeps sweeps(system, star); sweeps) {
        const double start = sweeps.last_start(t);
        if (t < start + sweeps.length) return event(SWEEP, start, start + sweeps.length);
    }

    const Weather hourly = event_of_hour(system, star, hour_of(t));
    return t >= hourly.starts_at && t < hourly.ends_at ? hourly : Weather();
}


Weather active_event(int64_t system) { return event_at(system, Clock::base_seconds()); }


double next_event_in(int64_t system) {
    const double now = Clock::base_seconds();
    const Factors& star = factors(system);
    double best = -1;
    if (Sweeps sweeps(system, star); sweeps) best = sweeps.last_start(now) + sweeps.period - now;

    for (int64_t hour = hour_of(now), last = hour + SCAN_HOURS; hour < last; ++hour) {
        const Weather next = event_of_hour(system, star, hour);
        const double wait = next.starts_at - now;
        if (!next.empty() && wait > 0) return best < 0 ? wait : std::min(best, wait);
    }
    return best;
}


bool shielded(Place at) {
    const ColonyLogic::Colony colony = ColonyLogic::colony(at);
    if (colony.count_built(config().record("meta").text("shield_building", "shield_gen")) == 0) return false;
    return !active_event(colony.place.system).shields_down;
}


double effect_value(double effect, bool protected_) { return protected_ ? 1 + (effect - 1) * meta("shield_factor", 0.5) : effect; }



Record state() {
    Record section = Sim::state().ensure_record("star_events");
    section.ensure_record("logged");
    return section;
}


int64_t advance() {
    if (!Sim::started()) return 0;

    int64_t written = 0;
    Record logged = state().record("logged");
    for (Value watched : watched_systems()) {
        const int64_t system = watched.whole();
        if (system < 0) continue;
        const Weather active = active_event(system);
        const Text key = fmt("%d", system);
        if (active.empty() || logged.real(key, -1) >= active.starts_at) continue;

        logged.set(key, active.starts_at);
        const Text name = SystemGen::ensure(system).text("name", fmt("Sys-%d", system));
        Sim::log_event("log.starinf.event", {{"event_tr", "starinf.ev." + active.kind}, {"system", name}});
        ++written;
    }
    return written;
}

}
