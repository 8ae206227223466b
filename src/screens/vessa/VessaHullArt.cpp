#include "screens/vessa/VessaHullArt.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "rules/vessa/SkinLogic.h"

#include <algorithm>
#include <array>

namespace VessaHullArt {

namespace {

constexpr const char* PICTURE = "assets/vessa/dossier_hulls.webp";
constexpr const char* SMALL_PICTURE = "assets/vessa/small_hulls.webp";   // the same cells, read in no time
constexpr int SIDE = 4;                                // cells in a row and in a column
constexpr std::array CELLS = {"forge",  "ceramic", "magnetic", "modular", "bio",  "brutalist", "aurora",
                              "gilded", "glacier", "phantom",  "hive",    "leviathan", "vessa_gas"};

struct TypeLook { const char *type, *cell; };
constexpr TypeLook TYPES[] = {{"vessa_frontier", "modular"}, {"vessa_colony", "modular"}, {"vessa_forge", "forge"},
                              {"vessa_solar", "aurora"},     {"vessa_cryo", "glacier"},   {"vessa_gas", "vessa_gas"},
                              {"vessa_terra", "bio"},        {"vessa_bio", "hive"},       {"vessa_cyber", "brutalist"},
                              {"vessa_citadel", "brutalist"}, {"vessa_void", "phantom"},  {"vessa_ancient", "gilded"},
                              {"vessa_granary", "bio"},       {"vessa_quarry", "magnetic"},   {"vessa_lantern", "aurora"},
                              {"vessa_embassy", "gilded"}};

constexpr double WAKE_PERIOD = 3.9;

Rect cell_of(const Text& hull, Vec2 picture) {
    for (int i = 0; i < int(CELLS.size()); ++i)
        if (hull == CELLS[size_t(i)]) return {Vec2{float(i % SIDE), float(i / SIDE)} * picture / SIDE, picture / SIDE};
    return {};
}

Texture painting(const Text& hull) {
    const Texture all = Texture::load(PICTURE);
    return all ? all.cell(cell_of(hull, all.size())) : all;
}

}


Texture in_coat(const Text& skin) { return Texture::load(fmt("assets/coats/%s.webp", skin)); }

Texture of(const VessaFleetLogic::Vessa& vessa) { return vessa.main ? in_coat(SkinLogic::current("vessa")) : for_type(vessa.type); }

void ride(Node& picture, double time) {
    constexpr double SWAY = 0.012, BREATH = 0.012;
    picture.turn(float(SWAY * std::sin(0.7 * time))).scale(float(1 + BREATH * std::sin(0.45 * time)));
}

Texture for_type(const Text& type) {
    for (const TypeLook& look : TYPES)
        if (type == look.type) return painting(look.cell);
    return {};
}

Image outline() {
    return Image::load(SMALL_PICTURE, cell_of("forge", {1, 1}));
}

void draw_wake(Canvas& canvas, const Rect& rect, double time, const Colour& tint, float opacity) {
    const float cycle = float(posmod(time, WAKE_PERIOD));
    if (UiKit::reduce_motion() || rect.w < 22 || cycle > 1) return;

    const float strength = std::sin(float(PI) * cycle);
    const Vec2 stern = {rect.x + 0.1f * rect.w, rect.center().y};
    const Vec2 spark = stern - Vec2{0.13f * rect.w * cycle, 0.019f * rect.h * strength};
    canvas.line(spark, spark + Vec2{0.018f * rect.w, 0}, tint.with_alpha(0.44f * strength * opacity), std::max(0.8f, 0.003f * rect.w));
    canvas.disc(spark, std::max(0.7f, 0.0027f * rect.w), tint.mix_rgb({1, 1, 1}, 0.6f).with_alpha(0.78f * strength * opacity));
}

}
