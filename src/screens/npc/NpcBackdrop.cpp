#include "screens/npc/NpcBackdrop.h"

#include "base/table.h"
#include "kit/Shapes.h"

#include <algorithm>

namespace {

constexpr float CORNER = 14, LEVEL = 0.62f;            // how bright the picture is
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

struct Scene {
    Text id, file;
    List contexts;
};
Scene read_scene(const Record& row) { return {row.text("id"), row.text("file"), row.list("contexts")}; }
Table<Scene> scenes(catalogue, "scenes", read_scene);

int64_t score(const Scene& scene, const List& wanted) {
    int64_t score = 0;
    for (Text word : scene.contexts)
        if (int64_t place = wanted.find(word); place >= 0) score += place == 0 ? 2 : 1;
    return score;
}

// The part of a picture that covers a rectangle of this size, from 0 to 1.
Rect covering(Vec2 picture, Vec2 size) {
    float factor = std::max(size.x / picture.x, size.y / picture.y);
    Vec2 part = size / (picture * factor);
    return {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y};
}

}


NpcBackdrop::NpcBackdrop(const Text& background, Dim dim, int64_t seed)
    : picture_(Texture::load(pick_scene(seed, background))), dim_(dim) {
    pointer(Pointer::Ignore).clip(true, CORNER);
}

Text NpcBackdrop::pick_scene(int64_t seed, const Text& background) {
    const List wanted = CONTEXTS.list(background);
    std::vector<Scene> best;
    int64_t highest = 1;
    for (const Scene& scene : scenes.all()) {
        const int64_t points = score(scene, wanted);
        if (points > highest) best.clear();
        if (points >= highest) best.push_back(scene);
        highest = std::max(highest, points);
    }
    std::sort(best.begin(), best.end(), [](const Scene& a, const Scene& b) { return a.id < b.id; });
    return best.empty() ? Text() : best[size_t(seed) % best.size()].file;
}

void NpcBackdrop::draw(Canvas& canvas) {
    if (!picture_ || width() < 2 || height() < 2) return;

    auto shape = UiKit::chamfer(area(), std::min(CORNER, std::min(width(), height()) / 2));
    canvas.polygon(shape, SHAPE);

    std::vector<Vec2> uvs;
    std::vector<Colour> grey(shape.size(), Colour{LEVEL, LEVEL, LEVEL}), night;
    Rect part = covering(picture_.size(), size());
    for (Vec2 point : shape) {
        Vec2 share = point / size();
        uvs.push_back(part.position() + share * part.size());
        night.push_back(NIGHT.with_alpha(dim_.top + (dim_.bottom - dim_.top) * share.y));
    }
    canvas.polygon(shape, grey, uvs, picture_);
    canvas.polygon(shape, night);
}
