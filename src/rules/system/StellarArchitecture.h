// Motion of double and triple stars and of the planets and moons around them. Masses count in suns; that of a system below 0
// is unknown.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <vector>

namespace StellarArchitecture {

struct Component {
    Text id;
    double mass = 0;
    Vec2 offset;                                       // from the centre of the system, in pixels
};

bool is_multiple(const Text& id);

// `extent` is the drawn radius of the outer orbit. The close pair of a triple is drawn wider than it is.
std::vector<Component> components(const Text& id, double mass, int64_t system, double time, double extent, double inner_planet_au);
double planet_angle(const Text& id, double mass, double phase, double orbit_au, double time);
double moon_angle(double phase, double separation_radii, double time);

}
