// The star and the bodies of one system, made on the first visit of any caller and kept from then on.
// Owner of the section `systems`. A body's place in its list never changes: colonies, surveys and moons hang on it.
#pragma once
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"
#include "rules/galaxy/Weights.h"

#include <functional>

// Of planets, by the moons that they have.
enum class PlanetClass : uint8_t { None, Rocky, Earthlike, SuperEarth, MiniNeptune, IceGiant, GasGiant, HotJupiter, Dwarf };
enum class Richness : uint8_t { Poor, Normal, Rich, Lavish, Seam };
template <> inline constexpr std::array WORDS<Richness>{"poor", "normal", "rich", "lavish", "seam"};

namespace SystemGen {

constexpr int64_t MAX_BODIES = 50;
constexpr int64_t MAX_PLANETS = 9;
constexpr int64_t MAX_MOONS_PER_PLANET = 12;
constexpr int64_t MAX_MOONS_PER_SYSTEM = 41;
constexpr int64_t GEN_V = 2;
constexpr int64_t MOONS_V = 2;
constexpr int64_t GIANT_MOONS_V = 1;
constexpr double A_MIN = 0.05, A_MAX = 40;             // orbits, AU
constexpr double EARTH_KM = 6371;

// The worlds that an orbit may have, by its distance / √luminosity.
const std::vector<Weight>& worlds_at(double scaled_orbit);
Text draw_world(double scaled_orbit, Random& rng, const std::function<double(const Text&)>& favour);   // 0: never

Text planet_name(const Text& system, size_t orbit);    // "Wolf-7 b", "Wolf-7 c" ...

StarSystem ensure(int64_t index);                      // the stored record itself
Body body(Place place);                                // empty when there is none
StarSystem generate(int64_t seed, int64_t index, const Text& star_id, const Text& name, const Text& landmark = {});
Random system_rng(int64_t seed, int64_t index, int64_t salt = 0);

// Stars.
struct HabitableZone { double inner = 0, outer = 0; }; // AU; 0, 0 for stars without one
Star make_star(const Text& star_id, Random& rng);
StarKind star_kind(const Text& star_id);
HabitableZone hz_of(const Star& star);
Star display_star(const StarSystem& system, int64_t index);

// Bodies.
struct NewBody {
    Text id, name;
    double orbit_au, radius, phase;
    BodyKind kind = BodyKind::Planet;
    int64_t parent = -1;
};
Body new_body(const NewBody& made);                    // braces draw its numbers in their order
double any_phase(Random& rng);
double radius_for(Random& rng, const Text& id);        // Earth radii
bool is_belt(const Text& id);
Text tr_belt(const Text& base);

// Moons.
Random moon_rng(int64_t seed, Place planet);
PlanetClass moon_planet_class(const Body& body);            // None for those without moons
List generate_moons(const Body& planet, Random rng);
void trim_moons(std::vector<List>& moons, int64_t existing = 0);
List with_moons(const List& planets, int64_t seed, int64_t system, int64_t existing = 0);
int64_t moon_class(const Body& body);                  // 1 to 5 by size, 0 for a body that is no moon
void retro_fill_moons(StarSystem system, int64_t seed, int64_t index);
void top_up_giant_moons(StarSystem system, int64_t seed, int64_t index);

// Richness of moons: computed from the seed, never stored.
Record moons_config();
List rich_tiers();
Richness moon_richness(int64_t seed, Place moon);
Text rich_id(Richness richness);
double rich_mult(Richness richness);                    // times that of a normal moon

}
