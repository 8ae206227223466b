#include "screens/npc/NpcBackdrop.h"

#include "base/catalogue.h"
#include "base/random.h"
#include "kit/Shapes.h"
#include "rules/npc/NpcFaces.h"

#include <algorithm>

namespace {

constexpr float CORNER = 14, BACKGROUND_LEVEL = 0.35f;
constexpr Colour SHAPE = {0.015f, 0.018f, 0.026f}, NIGHT = {0.01f, 0.012f, 0.02f};

Catalogue scenes("data/scenes.json");

// What a background stands for; the first word counts double.
const Record& contexts() {
    static const Record words = {
        {"orbit_dawn", List::of("station")},          {"bazaar", List::of("trade")},
        {"wreck_field", List::of("ruin", "pirate")},  {"bio_reef", List::of("night", "event")},
        {"cyber_spire", List::of("station", "colony")}, {"ancient_vault", List::of("ruin")},
        {"storm", List::of("storm")},                 {"nebula_drift", List::of("event")},
        {"colony_dusk", List::of("colony", "night")}, {"ship_deck", List::of("station")},
        {"void", List::of("event")},                  {"signal", List::of("event")},
    };
    return words;
}

const Record& kind_contexts() {
    static const Record words = {{"trade", "trade"}, {"threat", "pirate"}, {"omen", "night"}, {"discovery", "event"}};
    return words;
}

int64_t score(const Record& scene, const List& wanted, const Text& planet) {
    int64_t score = 0;
    for (Text word : scene.list("contexts"))
        if (int64_t place = wanted.find(word); place >= 0) score += place == 0 ? 2 : 1;
    return score > 0 && !planet.empty() && scene.list("planet_types").has(planet) ? score + 3 : score;
}

// The part of a picture that covers a rectangle of this size, from 0 to 1.
Rect covering(Vec2 picture, Vec2 size) {
    float factor = std::max(size.x / picture.x, size.y / picture.y);
    Vec2 part = size / (picture * factor);
    return {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y};
}

}


NpcBackdrop::NpcBackdrop(const Text& background, const Colour& accent, int64_t seed, const Text& kind) : accent_(accent), seed_(seed) {
    pointer(Pointer::Ignore).clip(true, CORNER);
    picture_ = Texture::load(pick_scene(seed, background, kind).text("file"));
    if (picture_) return;

    picture_ = Texture::load(NpcFaces::background(background));
    level_ = BACKGROUND_LEVEL;
}

Record NpcBackdrop::pick_scene(int64_t seed, const Text& background, const Text& kind, const Text& planet) {
    List wanted = contexts().list(background).shallow_copy(), best;
    if (wanted.empty()) return {};
    if (Text more = kind_contexts().text(kind); !more.empty() && !wanted.has(more)) wanted.append(more);

    int64_t highest = 1;
    for (Record scene : scenes().list("scenes")) {
        int64_t points = scene.text("file").empty() ? 0 : score(scene, wanted, planet);
        if (points > highest) best = List();
        if (points >= highest) best.append(scene);
        highest = std::max(highest, points);
    }
    best.sort([](const Record& a, const Record& b) { return a.text("id") < b.text("id"); });
    return best.empty() ? Record() : best.at((seed < 0 ? -seed : seed) % int64_t(best.size())).record();
}

void NpcBackdrop::draw(Canvas& canvas) {
    if (width() < 2 || height() < 2) return;

    auto shape = UiKit::chamfer(area(), std::min(CORNER, std::min(width(), height()) / 2));
    if (!picture_) return draw_sky(canvas);

    canvas.polygon(shape, SHAPE);

    std::vector<Vec2> uvs;
    std::vector<Colour> grey(shape.size(), Colour{level_, level_, level_}), night;
    Rect part = covering(picture_.size(), size());
    for (Vec2 point : shape) {
        Vec2 share = point / size();
        uvs.push_back(part.position() + share * part.size());
        night.push_back(NIGHT.with_alpha(dim_.top + (dim_.bottom - dim_.top) * share.y));
    }
    canvas.polygon(shape, grey, uvs, picture_);
    canvas.polygon(shape, night);
}

// On the glass of the frame. The same seed shows the same sky; the order of the draws is part of it.
void NpcBackdrop::draw_sky(Canvas& canvas) const {
    Random rng(seed_);
    auto draw = [&](double from, double to) { return float(rng.real(from, to)); };
    for (int glow = 0; glow < 3; ++glow) {
        float x = draw(0, width()), y = draw(0, 0.7 * height()), radius = draw(0.25 * width(), 0.5 * width());
        for (int ring = 5; ring > 0; --ring) canvas.disc({x, y}, radius * float(ring) / 5, accent_.with_alpha(0.025f));
    }
    for (int star = 0; star < 28; ++star) {
        float x = draw(0, width()), y = draw(0, height()), radius = draw(0.5, 1.2);
        canvas.disc({x, y}, radius, palette::WHITE.with_alpha(draw(0.1, 0.35)));
    }
}
