// Motion of double and triple stars and of the planets and moons around them.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <vector>

namespace StellarArchitecture {

struct Component {
    Text id;
    double mass = 0;                                   // solar masses
    Vec2 offset;                                       // from the centre of the system, in pixels
};

struct Axes { double outer_au = 0, inner_au = 0; };    // 0, 0 for single stars

bool is_multiple(const Text& id);

// `extent` is the drawn radius of the outer orbit; `diagram` draws the close pair of a triple wider than it is.
std::vector<Component> components(const Text& id, int64_t seed, int64_t system, double time, double extent,
                                  bool reduced, bool diagram = false, double inner_planet_au = 1,
                                  double total_mass = -1);

double planet_angle(const Text& id, double phase, double orbit_au, double time, bool reduced, double total_mass = -1);
double moon_angle(double phase, double separation_radii, double time, bool reduced);

}
