#include "rules/system/StellarArchitecture.h"

#include "base/numbers.h"
#include "base/random.h"

#include <algorithm>

namespace StellarArchitecture {

namespace {

constexpr double RATE = 0.00026;                       // radians per second, 1 AU around 1 solar mass
constexpr double YEAR = 31557600;
constexpr double MOON_RATE = RATE * YEAR / TAU * 0.0012407;   // just above an Earth-like planet, sped up alike
constexpr double MASSES[] = {1.05, 0.72, 0.4};
constexpr double PAIR_MASS = MASSES[0] + MASSES[1], TRIPLE_MASS = PAIR_MASS + MASSES[2];
constexpr double PAIR_OF_TRIPLE = 0.2;                 // its separation, in that of the third star
constexpr double DRAWN_PAIR = 0.42;

bool is_triple(const Text& id) { return id == "triple_system"; }

bool is_positive(double v) { return std::isfinite(v) && v > 0; }

double circling(double phase, double rate, double time, bool reduced) {
    return posmod(phase + (reduced ? 0 : time * rate), TAU);
}

Vec2 at(double angle, double distance) { return Vec2::from_angle(float(angle), float(distance)); }

double system_mass(const Text& id, double saved_mass = -1) {
    return is_positive(saved_mass) ? saved_mass : is_triple(id) ? TRIPLE_MASS : PAIR_MASS;
}

Axes physical_axes(const Text& id, double inner_planet_au) {
    if (!is_multiple(id) || !is_positive(inner_planet_au)) return {};
    double outer = 0.12 * inner_planet_au;
    return {outer, is_triple(id) ? PAIR_OF_TRIPLE * outer : outer};
}

}


bool is_multiple(const Text& id) { return id == "binary_system" || is_triple(id); }

// Two stars circle each other; a third circles the pair. The centre of all masses stays where it is.
std::vector<Component> components(const Text& id, int64_t seed, int64_t system, double time, double extent,
                                  bool reduced, bool diagram, double inner_planet_au, double total_mass) {
    Axes axes = physical_axes(id, inner_planet_au);
    if (axes.outer_au <= 0) return {};

    bool triple = is_triple(id);
    double scale = system_mass(id, total_mass) / (triple ? TRIPLE_MASS : PAIR_MASS);
    double first = MASSES[0] * scale, second = MASSES[1] * scale, third = triple ? MASSES[2] * scale : 0;
    double pair = first + second, all = pair + third, ratio = axes.inner_au / axes.outer_au;

    double start = double(posmod(hash_value(List::of(seed, system, id)), 628319)) / 100000;
    double t = reduced ? 0 : time;
    double outer_rate = RATE * std::sqrt(all / (axes.outer_au * axes.outer_au * axes.outer_au));
    double inner_rate = outer_rate * std::sqrt(pair / all / (ratio * ratio * ratio));

    extent = std::max(extent, 0.0);
    Vec2 between = at(std::fmod(start + t * inner_rate, TAU), extent * (triple && diagram ? DRAWN_PAIR : ratio));
    Vec2 outward = triple ? at(std::fmod(0.63 * start + t * outer_rate, TAU), extent) : Vec2();
    Vec2 centre = outward * float(-third / all);
    std::vector<Component> stars{{"star_g", first, centre - between * float(second / pair)},
                                 {"star_k", second, centre + between * float(first / pair)}};
    if (triple) stars.push_back({"star_m", third, outward * float(pair / all)});
    return stars;
}

double planet_angle(const Text& id, double phase, double orbit_au, double time, bool reduced, double total_mass) {
    if (!is_multiple(id) || !is_positive(orbit_au)) return phase;
    return circling(phase, RATE * std::sqrt(system_mass(id, total_mass) / (orbit_au * orbit_au * orbit_au)), time,
                    reduced);
}

double moon_angle(double phase, double separation_radii, double time, bool reduced) {
    if (!is_positive(separation_radii)) return phase;
    return circling(phase, MOON_RATE / std::pow(separation_radii, 1.5), time, reduced);
}

}
