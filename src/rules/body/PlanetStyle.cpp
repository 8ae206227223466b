#include "rules/body/PlanetStyle.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "base/numbers.h"
#include "base/random.h"
#include "rules/body/looks.h"

#include <algorithm>

namespace PlanetStyle {

namespace {

constexpr const char* RING_PROFILE = "assets/space_art/ring-profile.png";
constexpr double COMET_REACH = 3.2, RING_MARGIN = 0.06, RING_LABEL = 0.85;
constexpr double JITTER = 0.035;

Record styles() {
    static Catalogue file("data/planet_styles.json");
    return file();
}

void apply_type(Record look, const Text& id) {
    Record types = styles().record("types");
    Record type = types.has(id) ? types.record(id) : types.record("other");
    if (Text other = type.text("like"); !other.empty()) apply_type(look, other);
    lay_over(look, type);
    look.erase("like");
}

Record look_of(const Text& id) {
    Record look = defaults();
    apply_type(look, id);
    return look;
}

// A little more red means a little less blue.
void shift_colours(Record look, double by) {
    for (const char* name : {"col_low", "col_mid", "col_high", "band_a", "band_b", "band_c"}) {
        List rgb = look.list(name);
        look.set(name, List::of(clamp(rgb.at(0).real() + by, 0.0, 1.0), clamp(rgb.at(1).real() + by / 2, 0.0, 1.0),
                                clamp(rgb.at(2).real() - by / 2, 0.0, 1.0)));
    }
}

void vary_rings(Record look, Random& random) {
    if (Text profile = ring_profile(); !profile.empty()) {
        look.set("ring_profile", profile);
        look.set("ring_profile_enabled", true);
    }
    look.set("open", random.real(0.28, 0.48));
    look.set("ring_in", look.real("ring_in") * random.real(0.95, 1.05));
    look.set("ring_out", look.real("ring_out") * random.real(0.94, 1.04));
}

double reach_of(const Record& look) {
    if (look.real("tail") > 0) return COMET_REACH;

    double air = 1 + std::max(look.real("atm_h") * 1.6, 0.08);
    return look.real("ring") > 0 ? std::max(air, look.real("ring_out") + RING_MARGIN) : air;
}

}


Record defaults() { return styles().record("defaults").copy(); }

Record style_for(const Text& body_id, int64_t seed) {
    Random random(std::abs(hash_text(body_id) * 31 + seed * 7919 + 17));
    Record look = look_of(body_id);
    look.set("seed", snapped(random.real() * 97, 0.001));
    look.set("roll", random.real(-0.35, 0.35));
    look.set("open", random.real(0.12, 0.42));
    look.set("storm_lon", random.real() * TAU);
    double spin = random.real(0.08, 0.16);
    if (look.whole("mode") == MODE_GAS) {
        spin = random.real(0.14, 0.22);
        look.set("storm_lat", look.real("storm_lat") * random.real(0.8, 1.15));
    }
    bool ringed = look.real("ring") > 0;
    if (ringed) vary_rings(look, random);
    if (body_id == "b_eyeball") spin = 0;              // one side always faces its star
    shift_colours(look, random.real(-JITTER, JITTER));

    Record belts = styles().record("belts"), rocks = belts.record(belts.has(body_id) ? body_id : Text("s_belt_c"));
    return {{"u", look},
            {"ext", reach_of(look)},
            {"spin", spin},
            {"belt", belts.has(body_id)},
            {"label_ext", ringed ? look.real("ring_out") * RING_LABEL : 1.0},
            {"belt_cols", rocks}};
}

Record ring_spec(const Text& body_id) {
    Record look = look_of(body_id);
    if (look.real("ring") <= 0) return {};
    return {{"r_in", look.real("ring_in")},
            {"r_out", look.real("ring_out")},
            {"col_a", look.list("ring_col")},
            {"col_b", look.list("ring_col2")},
            {"alpha", look.real("ring_alpha")}};
}

Colour texture_tint(int64_t seed) {
    Random random(seed);
    auto channel = [&] { return float(random.real(0.84, 1)); };
    float red = channel(), green = channel(), blue = channel();
    return {red, green, blue};
}

Text ring_profile() { return packaged::exists(RING_PROFILE) ? Text(RING_PROFILE) : Text(); }

}
