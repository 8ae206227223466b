#include "later/HomeGen.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"

#include "base/numbers.h"
#include "base/steady.h"
#include "base/text.h"

#include <algorithm>
#include <optional>
#include <set>

namespace HomeGen {

namespace {

constexpr double VALUE_TOL = 0.1, TUNE_TOL = 0.03;     // from the reference value
constexpr int64_t TUNE_STEPS = 300, MAX_ATTEMPTS = 40;
constexpr size_t MIN_PLANETS = 7, MAX_PLANETS = 10, MIN_TYPES = 5;
constexpr double OUTERMOST = 36, INNERMOST = 0.06;     // AU
constexpr double COLD_FROM = 1.8;                      // orbit / √luminosity where the giants may lie
constexpr double ENERGY_WORTH = 30000;
const Record USUAL_WORTH{{"metal", 150000}, {"water", 120000}, {"volatiles", 100000}, {"he3", 40000}, {"exotic", 15000}};
const char* const EARTH = "b_earthlike";
const char* const GIANT = "b_cold_jovian";
const char* const ICE_GIANT = "b_ice_giant";

const std::vector<Weight> STARS{{"star_g", 50}, {"star_k", 30}, {"star_f", 20}};

constexpr std::array BANNED{"b_chthonian", "b_hot_jupiter", "b_puffy",   "d_dwarf_planet", "b_eyeball",
                            "b_rogue",     "b_diamond",     "b_machine", "b_helium",       "b_earthlike"};

// Every choice of a home comes from a text with its seed.
Random generator(const Text& lot) { return Random(hash_text(lot) & 2147483647); }


// One attempt at a home: a star, its planets, and perhaps a belt and a comet.
class Plan {
public:
    static std::optional<Plan> draw(const Text& star_id, Random& rng);

    void tune(Random& rng);   // changes free planets until the system is worth what it should be
    List build(const Text& name) const;
    Star star() const { return star_; }

private:
    struct Planet { double au = 0, radius = 0; Text type; bool locked = false; };
    struct Extra { double au = -1, radius = 1; };      // none below 0

    bool draw_orbits(Random& rng);
    bool place_giants(Random& rng);
    void draw_worlds(Random& rng);
    void draw_belt_and_comet(Random& rng);
    Text pick_type(double au, Random& rng) const;
    size_t types() const;

    Star star_;
    double root_ = 1;                                  // √luminosity
    std::vector<Planet> planets_;
    size_t earth_ = 1;
    int64_t moon_seed_ = 0;
    Extra belt_, comet_;
};

double deviation(double value) { return std::fabs(value / VALUE_REF - 1); }

double radius_of(const Text& type, Random& rng) {
    return type == EARTH ? snapped(rng.real(0.9, 1.2), 0.01) : SystemGen::radius_for(rng, type);
}


std::optional<Plan> Plan::draw(const Text& star_id, Random& rng) {
    Plan plan;
    plan.planets_.resize(MIN_PLANETS + size_t(rng.weighted(List::of(30, 30, 25, 15))));
    plan.star_ = SystemGen::make_star(star_id, rng);
    plan.root_ = std::sqrt(std::max(plan.star_.light(), 0.0001));
    if (!plan.draw_orbits(rng) || !plan.place_giants(rng)) return {};

    plan.draw_worlds(rng);
    plan.moon_seed_ = rng.raw() & 2147483647;
    plan.draw_belt_and_comet(rng);
    return plan;
}

// From the earth-like planet inward and outward.
bool Plan::draw_orbits(Random& rng) {
    SystemGen::HabitableZone zone = SystemGen::hz_of(star_);
    if (zone.outer <= 0) return false;

    earth_ = size_t(rng.whole(1, 3));
    double home = planets_[earth_].au = lerp(zone.inner, zone.outer, rng.real(0.2, 0.7));
    for (size_t i = earth_; i > 0; --i) planets_[i - 1].au = planets_[i].au / rng.real(1.4, 1.85);
    for (size_t i = earth_ + 1; i < planets_.size(); ++i) planets_[i].au = planets_[i - 1].au * rng.real(1.4, 1.85);

    if (double last = planets_.back().au; last > OUTERMOST) {
        double squeeze = steady::ln(OUTERMOST / home) / steady::ln(last / home);
        for (size_t i = earth_ + 1; i < planets_.size(); ++i)
            planets_[i].au = home * steady::pow(planets_[i].au / home, squeeze);
    }
    if (planets_.front().au < INNERMOST) return false;
    for (Planet& planet : planets_) planet.au = snapped(planet.au, 0.001);
    return true;
}

// The earth-like planet is settled; further out lie a gas giant and, beyond it, an ice giant.
bool Plan::place_giants(Random& rng) {
    std::vector<size_t> cold;
    for (size_t i = earth_ + 1; i < planets_.size(); ++i)
        if (planets_[i].au / root_ >= COLD_FROM) cold.push_back(i);
    if (cold.size() < 2) return false;

    int64_t last = int64_t(cold.size()) - 1, giant = rng.whole(0, std::min<int64_t>(1, last - 1));
    int64_t ice_giant = rng.whole(giant + 1, last);
    auto settle = [&](size_t planet, const char* type) {
        planets_[planet].type = type;
        planets_[planet].locked = true;
    };
    settle(earth_, EARTH);
    settle(cold[size_t(giant)], GIANT);
    settle(cold[size_t(ice_giant)], ICE_GIANT);
    return true;
}

void Plan::draw_worlds(Random& rng) {
    for (Planet& planet : planets_) {
        if (!planet.locked) planet.type = pick_type(planet.au, rng);
        planet.radius = radius_of(planet.type, rng);
    }
}

void Plan::draw_belt_and_comet(Random& rng) {
    if (rng.chance(0.85)) {
        size_t inside = size_t(rng.whole(int64_t(earth_) - 1, int64_t(planets_.size()) - 2));
        belt_.au = snapped(std::sqrt(planets_[inside].au * planets_[inside + 1].au), 0.001);
    }
    double last = planets_.back().au;
    if (rng.chance(0.7) && last * 1.25 <= SystemGen::A_MAX)
        comet_.au = snapped(std::min(last * rng.real(1.25, 1.6), SystemGen::A_MAX - 0.5), 0.001);
    comet_.radius = snapped(rng.real(0.05, 0.2), 0.01);
}

Text Plan::pick_type(double au, Random& rng) const {
    return SystemGen::draw_world(au / root_, rng, [](const Text& id) { return is_one_of(id, BANNED) ? 0 : 1; });
}

size_t Plan::types() const {
    std::set<Text> all;
    for (const Planet& planet : planets_) all.insert(planet.type);
    return all.size();
}


void Plan::tune(Random& rng) {
    std::vector<Planet*> free;
    for (Planet& planet : planets_)
        if (!planet.locked) free.push_back(&planet);

    double off = deviation(system_value_of(build("")));
    for (int64_t step = 0; step < TUNE_STEPS && off > TUNE_TOL && !free.empty(); ++step) {
        Planet& planet = *free[size_t(rng.whole(0, int64_t(free.size()) - 1))];
        Planet before = planet;
        if (rng.chance(0.5)) planet.type = pick_type(planet.au, rng);
        planet.radius = radius_of(planet.type, rng);

        double now = deviation(system_value_of(build("")));
        if (now < off && types() >= MIN_TYPES) off = now;
        else planet = before;
    }
}

List Plan::build(const Text& name) const {
    using SystemGen::NewBody;
    std::vector<NewBody> bodies;
    for (const Planet& planet : planets_) bodies.push_back({planet.type, {}, planet.au, planet.radius, 0});
    if (belt_.au > 0) bodies.push_back({"s_belt_c", {}, belt_.au, belt_.radius, 0, BodyKind::Belt});
    if (comet_.au > 0) bodies.push_back({"s_comet", {}, comet_.au, comet_.radius, 0});
    std::stable_sort(bodies.begin(), bodies.end(), [](const NewBody& a, const NewBody& b) { return a.orbit_au < b.orbit_au; });

    List planets;
    for (NewBody& body : bodies) {
        body.name = SystemGen::planet_name(name, planets.size());
        planets.append(SystemGen::new_body(body));
    }
    int64_t beyond_usual = int64_t(bodies.size()) - SystemGen::MAX_PLANETS;
    return SystemGen::with_moons(planets, moon_seed_, 0, std::max<int64_t>(beyond_usual, 0));
}


// Everything starts somewhere on its way round.
Record finished(const Text& name, const Star& star, const List& bodies, double value, const Text& lot) {
    Random rng = generator(lot);
    for (Record body : bodies) body.set("phase", SystemGen::any_phase(rng));
    return {{"name", name},
            {"star_id", star.id()},
            {"star", star},
            {"bodies", bodies},
            {"scanned", false},
            {"moons_v", SystemGen::MOONS_V},
            {"gen_v", SystemGen::GEN_V},
            {"home", true},
            {"value", value},
            {"value_ref", VALUE_REF}};
}

double body_value(const Body& body) {
    const Record cfg = ColonyLogic::dep_cfg(), amounts = cfg.record("base");
    double worth = 0;
    for (Text group : ColonyLogic::body_groups(body.id()))
        worth += group == "energy" ? ENERGY_WORTH : amounts.real(group, USUAL_WORTH.real(group));

    const double size = clamp(std::sqrt(std::max(FleetLogic::body_mass(body), 0.0)), cfg.real("size_min", 0.35),
                              cfg.real("size_max", 3));
    const double factor = ColonyLogic::is_earthlike_body(body.id()) ? cfg.record("earthlike").real("size_mult", 1) : 1;
    return worth * size * factor / 1000;
}

}


Text star_id_for(int64_t seed) {
    Random rng = generator(fmt("home_star:%d", seed));
    return weighted(STARS, rng);
}

Record generate(int64_t seed, const Text& name) {
    Record nearest;
    double least = 0;
    for (int64_t attempt = 0; attempt < MAX_ATTEMPTS; ++attempt) {
        Random rng = generator(fmt("home:%d:%d", seed, attempt));
        std::optional<Plan> plan = Plan::draw(star_id_for(seed), rng);
        if (!plan) continue;

        plan->tune(rng);
        List bodies = plan->build(name);
        double value = system_value_of(bodies), off = deviation(value);
        Record home = finished(name, plan->star(), bodies, value, fmt("home_phase:%d:%d", seed, attempt));
        if (off <= VALUE_TOL && validate(home).empty()) return home;
        if (!nearest.empty() && off >= least) continue;
        nearest = home;
        least = off;
    }
    return nearest;
}


double system_value_of(const List& bodies) {
    double value = 0;
    for (Body body : bodies) value += body_value(body);
    return snapped(value, 0.01);
}


List validate(const StarSystem& system) {
    List errors;
    Star star = system.star();
    bool known = std::any_of(STARS.begin(), STARS.end(), [&](const Weight& s) { return s.id == system.star_id(); });
    if (!known || star.kind() != StarKind::Ordinary) errors.append("star");

    SystemGen::HabitableZone zone = SystemGen::hz_of(star);
    std::set<Text> types;
    size_t planets = 0, earths = 0;
    double previous = 0;
    for (Body body : system.bodies()) {
        const Text id = body.id();
        const Family type = Data::get_entry(id).family();
        if (body.is_moon()) continue;

        double au = body.orbit_au();
        if (au < SystemGen::A_MIN - 1e-6 || au > SystemGen::A_MAX + 1e-6 || au <= previous) errors.append("orbit");
        previous = au;
        if (!body.is_planet() || (type != Family::Terrestrial && type != Family::GasGiant)) continue;

        ++planets;
        types.insert(id);
        if (!ColonyLogic::is_earthlike_body(id)) continue;
        ++earths;
        if (au < zone.inner || au > zone.outer) errors.append("earth_not_in_hz");
    }
    if (planets < MIN_PLANETS || planets > MAX_PLANETS) errors.append("planets");
    if (types.size() < MIN_TYPES) errors.append("types");
    if (earths != 1) errors.append("earthlike");
    if (int64_t(system.bodies().size()) > SystemGen::MAX_BODIES) errors.append("bodies");
    return errors;
}

}
