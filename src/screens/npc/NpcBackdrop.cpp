#include "screens/npc/NpcBackdrop.h"

#include "base/random.h"
#include "base/table.h"
#include "kit/Shapes.h"
#include "rules/npc/NpcFaces.h"

#include <algorithm>

namespace {

constexpr float CORNER = 14, SCENE_LEVEL = 0.62f, IMAGE_LEVEL = 0.35f;     // how bright the pictures are
constexpr Colour SHAPE = {0.015f, 0.018f, 0.026f}, NIGHT = {0.01f, 0.012f, 0.02f};

Catalogue catalogue("data/scenes.json");

// What a background stands for; the first word counts double.
const Record CONTEXTS = {
    {"orbit_dawn", List::of("station")},          {"bazaar", List::of("trade")},
    {"wreck_field", List::of("ruin", "pirate")},  {"bio_reef", List::of("night", "event")},
    {"cyber_spire", List::of("station", "colony")}, {"ancient_vault", List::of("ruin")},
    {"storm", List::of("storm")},                 {"nebula_drift", List::of("event")},
    {"colony_dusk", List::of("colony", "night")}, {"ship_deck", List::of("station")},
    {"void", List::of("event")},                  {"signal", List::of("event")},
};
const Record KIND_CONTEXTS = {{"trade", "trade"}, {"threat", "pirate"}, {"omen", "night"}, {"discovery", "event"}};

NpcBackdrop::Scene read_scene(const Record& row) {
    return {row.text("id"), row.text("file"), row.list("contexts"), row.list("planet_types")};
}
Table<NpcBackdrop::Scene> table(catalogue, "scenes", read_scene);

int64_t score(const NpcBackdrop::Scene& scene, const List& wanted, const Text& planet) {
    int64_t score = 0;
    for (Text word : scene.contexts)
        if (int64_t place = wanted.find(word); place >= 0) score += place == 0 ? 2 : 1;
    return score > 0 && !planet.empty() && scene.planet_types.has(planet) ? score + 3 : score;
}

// The part of a picture that covers a rectangle of this size, from 0 to 1.
Rect covering(Vec2 picture, Vec2 size) {
    float factor = std::max(size.x / picture.x, size.y / picture.y);
    Vec2 part = size / (picture * factor);
    return {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y};
}

}


NpcBackdrop::NpcBackdrop() { pointer(Pointer::Ignore).clip(true, CORNER); }

NpcBackdrop& NpcBackdrop::setup(const Text& background, const Colour& accent, int64_t seed, const Text& kind, const Text& planet) {
    accent_ = accent;
    seed_ = seed;
    const Scene scene = pick_scene(seed, background, kind, planet);
    picture_ = Texture::load(scene.file);
    scene_id_ = picture_ ? scene.id : Text();
    if (!picture_) picture_ = Texture::load(NpcFaces::background_texture(background).file);
    redraw();
    return *this;
}

const std::vector<NpcBackdrop::Scene>& NpcBackdrop::scenes() { return table.all(); }

NpcBackdrop::Scene NpcBackdrop::pick_scene(int64_t seed, const Text& background, const Text& kind, const Text& planet) {
    List wanted = CONTEXTS.list(background).shallow_copy();
    if (wanted.empty()) return {};
    if (const Text more = KIND_CONTEXTS.text(kind); !more.empty() && !wanted.has(more)) wanted.append(more);

    std::vector<Scene> best;
    int64_t highest = 1;
    for (const Scene& scene : scenes()) {
        const int64_t points = scene.empty() ? 0 : score(scene, wanted, planet);
        if (points > highest) best.clear();
        if (points >= highest) best.push_back(scene);
        highest = std::max(highest, points);
    }
    std::sort(best.begin(), best.end(), [](const Scene& a, const Scene& b) { return a.id < b.id; });
    return best.empty() ? Scene() : best[size_t(std::abs(seed)) % best.size()];
}

void NpcBackdrop::draw(Canvas& canvas) {
    if (width() < 2 || height() < 2) return;

    const std::vector<Vec2> shape = UiKit::chamfer(area(), std::min(CORNER, std::min(width(), height()) / 2));
    canvas.polygon(shape, SHAPE);
    if (picture_) draw_picture(canvas, shape);
    else draw_sky(canvas);

    std::vector<Colour> night;
    for (Vec2 point : shape) night.push_back(NIGHT.with_alpha(dim_.top + (dim_.bottom - dim_.top) * (point.y / height())));
    canvas.polygon(shape, night);
}

void NpcBackdrop::draw_picture(Canvas& canvas, Points shape) const {
    const float level = scene_id_.empty() ? IMAGE_LEVEL : SCENE_LEVEL;
    const std::vector<Colour> grey(shape.size(), Colour{level, level, level});
    const Rect part = covering(picture_.size(), size());
    std::vector<Vec2> uvs;
    for (Vec2 point : shape) uvs.push_back(part.position() + point / size() * part.size());
    canvas.polygon(shape, grey, uvs, picture_);
}

// The same seed shows the same sky; the order of the draws is part of it.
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
