#include "rules/core/SkyLogic.h"

#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/galaxy/GalaxyGen.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/random.h"

#include <algorithm>

namespace SkyLogic {

namespace {

constexpr float MAX_CHANNEL = 0.55f;           // texts in front stay legible
constexpr Colour NO_COLOUR{0.1f, 0.1f, 0.12f};
constexpr double FEATURE_TINT = 0.3;           // how far a feature follows the hue of its sky
constexpr int64_t OTHER_GALAXY_FEATURE = 11;

Catalogue& catalogue() {
    static Catalogue file("data/system_skies.json");
    return file;
}

// Star id -> preset; a later preset wins.
Digest<Record> presets(catalogue(), [](const Record& content) {
    Record by_star;
    for (Record group : content.list("groups"))
        for (Text id : group.list("ids")) by_star.set(id, group);
    return frozen(by_star);
});

// A row of random numbers that belongs to one place in one game.
class Rolls {
public:
    Rolls(int64_t seed, int64_t galaxy, int64_t index)
        : hash_(uint32_t(uint64_t(seed) * 73856093 ^ uint64_t(galaxy + 1) * 19349663 ^ uint64_t(index + 7) * 83492791)) {}

    uint32_t hash() const { return hash_; }
    double operator()(uint32_t number) const { return fmix32(hash_ + (number + 1) * 2654435769u) / 4294967295.0; }
    double around_zero(uint32_t number) const { return 2 * (*this)(number) - 1; }

private:
    uint32_t hash_;
};

Colour tamed(const Colour& colour, double degrees) {
    float hue = float(posmod(colour.hue() + degrees / 360, 1));
    Colour turned = Colour::hsv(hue, colour.saturation(), colour.value());
    float brightest = std::max({turned.r, turned.g, turned.b});
    if (brightest <= MAX_CHANNEL) return turned;

    float k = MAX_CHANNEL / brightest;
    return {turned.r * k, turned.g * k, turned.b * k};
}

Colour colour_of(const Record& look, const char* name, const char* otherwise) {
    return Colour::from(look.text(name, otherwise), NO_COLOUR);
}

int64_t rare_sight(double roll, const Record& variation) {
    double galaxy = variation.real("rare_galaxy", 0.12);
    if (roll < galaxy) return 1;
    return roll < galaxy + variation.real("rare_snr", 0.05) ? 2 : 0;
}

void lie_in_another_galaxy(Sky& sky) {
    Record look = catalogue()().record("other_galaxy");
    sky.feature = look.whole("feature", OTHER_GALAXY_FEATURE);
    sky.feature_color = colour_of(look, "feature_color", "#9db4ff");
    sky.feature_scale = look.real("feature_scale", 1);
    sky.band_strength = look.real("band", 0.15);
}

// 0 at home, elsewhere a number that stays the same for a galaxy.
int64_t galaxy_number(const Record& system) {
    Text galaxy = system.empty() ? Text() : GalaxyGen::galaxy_of(system);
    return galaxy.empty() || galaxy == GalaxyGen::HOME_ID ? 0 : 1 + hash_text(galaxy);
}

Record preset(const Text& star_id) {
    Record own = presets().record(star_id);
    return own.missing() ? presets().record(DEFAULT_STAR) : own;
}

}


Sky make(const Text& star_id, int64_t seed, int64_t galaxy, int64_t index) {
    Record look = preset(star_id), variation = catalogue()().record("variation");
    Rolls roll(seed, galaxy, index);
    double hue = roll.around_zero(0) * variation.real("hue_deg", 8);
    double band_min = variation.real("band_min", 0.4), band_max = variation.real("band_max", 1.2);
    double highest = variation.real("feature_y_max", 0.6);
    Colour feature = colour_of(look, "feature_color", "#ffffff");

    Sky sky;
    sky.star_id = star_id;
    sky.seed = 1 + roll.hash() % 8000 / 1000.0;
    sky.neb_a = tamed(colour_of(look, "neb_a", "#2a1838"), hue);
    sky.neb_b = tamed(colour_of(look, "neb_b", "#0b1434"), hue);
    sky.neb_c = tamed(colour_of(look, "neb_c", "#3d9bff"), hue);
    sky.neb_strength = clamp(look.real("neb", 0.7) + roll.around_zero(1) * variation.real("neb_strength", 0.15), 0.2, 1.3);
    sky.star_density = look.real("stars", 1);
    sky.band_strength = lerp(band_min, band_max, roll(2)) * look.real("band", 1);
    sky.band_angle = roll(3) * PI;
    sky.feature = look.whole("feature");
    sky.feature_pos = {float(0.3 + 0.56 * roll(4)), float(lerp(0.1, highest, roll(5)))};
    sky.feature_color = feature.mix(tamed(feature, hue / 2), float(FEATURE_TINT));
    sky.feature_scale = look.real("feature_scale", 1);
    sky.rare = rare_sight(roll(6), variation);
    sky.meteor_period = 25 + 35 * roll(7);
    sky.drift = 0.0014 * (0.8 + 0.4 * roll(8));
    sky.neb_origin = {float(-2 + 40 * roll(9)), float(-2 + 40 * roll(10))};
    sky.galaxy = galaxy;
    sky.index = index;
    if (galaxy > 0) lie_in_another_galaxy(sky);
    return sky;
}


Sky sky_for(int64_t system) {
    Record found = Sim::state().record("galaxy").list("systems").at(system).record();
    return make(found.text("star_id", DEFAULT_STAR), Sim::seed(), galaxy_number(found), system);
}


List covered_ids() {
    List ids;
    for (auto [id, look] : presets()) ids.append(id);
    return ids;
}

}
