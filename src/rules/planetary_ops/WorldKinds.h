// The kinds of worlds on which expeditions land. What a world is like decides who lives on it, who speaks for them, who
// holds the power, what can be won, and what its specialist does.
#pragma once
#include "base/geometry.h"
#include "rules/planetary_ops/Landing.h"

namespace WorldKinds {

enum { MARS, ICE, EARTHLIKE, VANTOR_PLANET, IRON, EYEBALL, DIAMOND, COUNT };

struct Reward { const char* id; int amount; };

struct WorldKind {
    const char* id;
    std::initializer_list<const char*> bodies;         // of the catalogue; mars also takes all that stand nowhere
    std::initializer_list<const char*> peoples;
    const char *council, *power, *trophy, *blueprint;
    std::initializer_list<Reward> rewards;             // of a first victory
    float drilling;                                    // seconds for a load of deuterium
    Vec2 place;                                        // where the specialist does what only it can
    int aid;                                           // what that brings: seconds, alloy or deuterium
};

const WorldKind& of(int biome);
int named(const Text& body_id);
Landing::Service service_of(const Text& people);       // what they do for an expedition

}
