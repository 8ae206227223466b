// How every kind of star, world, moon and black hole looks in 3D, as `data/body_presets.json` tells it. Lengths count in
// body radii, angles in degrees.
#pragma once
#include "rules/body/PlanetStyle.h"
#include "rules/galaxy/StarSystem.h"

struct BodyPreset {
    enum class Kind : uint8_t { Rocky, Gas, Star, BlackHole };

    struct Air {
        Colour colour, sunset;
        float strength = 0, height = 0, falloff = 0, night_floor = 0;
    };
    struct Moon {
        double distance = 0, size = 0, speed = 0, phase = 0, lean = 0;
        Colour colour;
        Record surface;
    };
    struct Tail {                                      // of a comet
        Colour ion, dust;
        float length = 0;
    };

    Text name, id;                                     // of the look, and of the kind
    Kind kind = Kind::Rocky;
    double seed = 0, spin = 0;
    double tilt = 0, forward = 0;                      // forward: toward the viewer
    double view_radius = 1;                            // that should be seen
    double light = 0, ambient = 0;
    double host_k = 0, second_host_k = 0;              // of the suns; 0: none
    double map_glow = 0;                               // where a painted map is bright
    Record surface, clouds, star, hole;                // settings of the shaders that draw them, by their names there
    Air air;
    Rings rings;
    Tail tail;
    std::vector<Moon> moons;

    bool solid() const { return kind == Kind::Rocky || kind == Kind::Gas; }
};

template <> inline constexpr std::array WORDS<BodyPreset::Kind>{"rocky", "gas", "star", "black_hole"};

namespace BodyPresets {

constexpr double SUN_K = 5778;                         // what shines on most worlds

Text preset_name(const Record& entry);                 // of an entry of the star and body catalogue
BodyPreset preset_for(const Record& entry);
void attach_moons(BodyPreset& preset, const Bodies& moons);
Bodies preview_moons(const BodyPreset& preset);        // for a giant that belongs to no system

Colour blackbody(double t_k);
Colour star_display_color(double t_k);                 // the same hue, richer
double entry_temperature(const Record& entry, double fallback = SUN_K);
bool is_stellar(const Record& entry);

}
