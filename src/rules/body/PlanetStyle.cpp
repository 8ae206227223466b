/*
 * Lays the catalogue's defaults and types over one another in a fresh record, varies that record
 * with seeded draws, and then measures reach, label and rings from the varied numbers. The draws
 * of `style_for` come from one generator in a fixed order, so the same body and seed give the same
 * look, and a draw added or moved changes those after it. The rings of a kind come from the same
 * record before any draw.
 */
#include "rules/body/PlanetStyle.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "base/numbers.h"
#include "base/random.h"
#include "rules/body/looks.h"

#include <algorithm>

namespace {

constexpr const char* RING_PROFILE = "assets/space_art/ring-profile.png";
constexpr double COMET_REACH = 3.2, RING_MARGIN = 0.06, RING_LABEL = 0.85;
constexpr double JITTER = 0.035;

Record styles() {
    static Catalogue file("data/planet_styles.json");
    return file();
}

// Goes down the "like" chain first and lays each type over what it resembles, so the nearer type
// wins. The chain must end somewhere, or this never returns. An id that is not listed takes the
// type "other".
void apply_type(Record look, const Text& id) {
    Record types = styles().record("types");
    Record type = types.has(id) ? types.record(id) : types.record("other");
    if (Text other = type.text("like"); !other.empty()) apply_type(look, other);
    lay_over(look, type);
    look.erase("like");
}

Record look_of(const Text& id) {
    // Without the copy, one body's changes would stay in the defaults that the next one starts
    // from.
    Record look = styles().record("defaults").copy();
    apply_type(look, id);
    return look;
}

// A little more red means a little less blue.
void shift_colours(Record look, double by) {
    // With `by` at 0.02, a grey of 0.5, 0.5, 0.5 becomes 0.52, 0.51, 0.49.
    for (const char* name : {"col_low", "col_mid", "col_high", "band_a", "band_b", "band_c"}) {
        List rgb = look.list(name);
        look.set(name, List::of(clamp(rgb.at(0).real() + by, 0.0, 1.0), clamp(rgb.at(1).real() + by / 2, 0.0, 1.0),
                                clamp(rgb.at(2).real() - by / 2, 0.0, 1.0)));
    }
}

void vary_rings(Record look, Random& random) {
    if (Text profile = PlanetStyle::ring_profile(); !profile.empty()) {
        look.set("ring_profile", profile);
        look.set("ring_profile_enabled", true);
    }
    // Replaces the value that `style_for` drew from 0.12 to 0.42, so rings are not seen too nearly
    // edge-on.
    look.set("open", random.real(0.28, 0.48));
    look.set("ring_in", look.real("ring_in") * random.real(0.95, 1.05));
    look.set("ring_out", look.real("ring_out") * random.real(0.94, 1.04));
}

Rings rings_in(const Record& look) {
    if (look.real("ring") <= 0) return {};
    return {look.real("ring_in"), look.real("ring_out"), colour_of(look.list("ring_col")), colour_of(look.list("ring_col2")),
            look.real("ring_alpha")};
}

double reach_of(const Record& look) {
    if (look.real("tail") > 0) return COMET_REACH;

    // An `atm_h` of 0.1 gives 1.16, and one of 0.03 the least, 1.08. A `ring_out` of 2 raises
    // either to 2.06.
    double air = 1 + std::max(look.real("atm_h") * 1.6, 0.08);
    return look.real("ring") > 0 ? std::max(air, look.real("ring_out") + RING_MARGIN) : air;
}

}


PlanetStyle PlanetStyle::style_for(const Text& body, int64_t seed) {
    Random random(std::abs(hash_text(body) * 31 + seed * 7919 + 17));
    Record look = look_of(body);
    const bool gas = look.whole("mode") > 0, ringed = look.real("ring") > 0;
    look.set("seed", snapped(random.real() * 97, 0.001));
    look.set("roll", random.real(-0.35, 0.35));
    look.set("open", random.real(0.12, 0.42));
    look.set("storm_lon", random.real() * TAU);
    double spin = random.real(0.08, 0.16);
    if (gas) {
        spin = random.real(0.14, 0.22);
        look.set("storm_lat", look.real("storm_lat") * random.real(0.8, 1.15));
    }
    if (ringed) vary_rings(look, random);
    // Set after its draw, not instead of it, so the colour shift below gets the same number either
    // way.
    if (body == "b_eyeball") spin = 0;                 // one side always faces its star
    shift_colours(look, random.real(-JITTER, JITTER));

    const Record belts = styles().record("belts"), rocks = belts.record(belts.has(body) ? body : Text("s_belt_c"));
    return {.shader = look,
            .gas = gas,
            .tail = look.real("tail") > 0,
            .belt = belts.has(body),
            .extent = float(reach_of(look)),
            .label = ringed ? float(look.real("ring_out") * RING_LABEL) : 1,
            .spin = spin,
            .dark_rock = colour_of(rocks.list("dark")),
            .light_rock = colour_of(rocks.list("light")),
            .ring = rings_in(look)};
}

Rings PlanetStyle::ring_spec(const Text& body) { return rings_in(look_of(body)); }

Colour PlanetStyle::texture_tint(int64_t seed) {
    // Depends on the seed alone, so different kinds with one seed share a tint.
    Random random(seed);
    auto channel = [&] { return float(random.real(0.84, 1)); };
    float red = channel(), green = channel(), blue = channel();
    return {red, green, blue};
}

Text PlanetStyle::ring_profile() { return packaged::exists(RING_PROFILE) ? Text(RING_PROFILE) : Text(); }
