#include "rules/system/StellarArchitecture.h"

#include "base/numbers.h"
#include "base/random.h"
#include "rules/core/Sim.h"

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

double system_mass(const Text& id, double known) { return known > 0 ? known : is_triple(id) ? TRIPLE_MASS : PAIR_MASS; }

Vec2 at(double angle, double distance) { return Vec2::from_angle(float(angle), float(distance)); }

}


bool is_multiple(const Text& id) { return id == "binary_system" || is_triple(id); }

// Two stars circle each other; a third circles the pair. The centre of all masses stays where it is.
std::vector<Component> components(const Text& id, double mass, int64_t system, double time, double extent, double inner_planet_au) {
    const bool triple = is_triple(id);
    const double scale = system_mass(id, mass) / (triple ? TRIPLE_MASS : PAIR_MASS);
    const double first = MASSES[0] * scale, second = MASSES[1] * scale, third = triple ? MASSES[2] * scale : 0;
    const double pair = first + second, all = pair + third, outer_au = 0.12 * inner_planet_au, ratio = triple ? PAIR_OF_TRIPLE : 1;

    const double start = double(posmod(hash_value(List::of(Sim::seed(), system, id)), 628319)) / 100000;
    const double outer_rate = RATE * std::sqrt(all / (outer_au * outer_au * outer_au));
    const double inner_rate = outer_rate * std::sqrt(pair / all / (ratio * ratio * ratio));

    Vec2 between = at(std::fmod(start + time * inner_rate, TAU), triple ? extent * DRAWN_PAIR : extent);
    Vec2 outward = triple ? at(std::fmod(0.63 * start + time * outer_rate, TAU), extent) : Vec2();
    Vec2 centre = outward * float(-third / all);
    std::vector<Component> stars{{"star_g", first, centre - between * float(second / pair)},
                                 {"star_k", second, centre + between * float(first / pair)}};
    if (triple) stars.push_back({"star_m", third, outward * float(pair / all)});
    return stars;
}

double planet_angle(const Text& id, double mass, double phase, double orbit_au, double time) {
    if (orbit_au <= 0) return phase;
    return posmod(phase + time * (RATE * std::sqrt(system_mass(id, mass) / (orbit_au * orbit_au * orbit_au))), TAU);
}

double moon_angle(double phase, double separation_radii, double time) {
    return separation_radii > 0 ? posmod(phase + time * (MOON_RATE / std::pow(separation_radii, 1.5)), TAU) : phase;
}

}
