/*
 * Treats every system as having a single star: no components, default axes and a mass of 1. The
 * angle functions return the phase they are given, so the remaining arguments do not move a planet
 * or moon.
 */
#include "rules/system/StellarArchitecture.h"

// Not built yet.
namespace StellarArchitecture {

bool is_multiple(const Text&) { return false; }
double system_mass(const Text&, double) { return 1; }
Axes physical_axes(const Text&, double) { return {}; }
std::vector<Component> components(const Text&, int64_t, int64_t, double, double, bool, bool, double, double) { return {}; }
double planet_angle(const Text&, double phase, double, double, bool, double) { return phase; }
double moon_angle(double phase, double, double, bool) { return phase; }

}
