#include "screens/system/cards/SceneArt.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/table.h"
#include "base/text.h"
#include "platform/canvas/Canvas.h"

namespace {

constexpr float CUT = 10, TOP_LIGHT = 0.9f, LIGHT_LOST = 0.25f;

struct Scene { Text id, file, kind; List worlds, tags; };

Catalogue catalogue("data/scenes.json");

Table<Scene> scenes(catalogue, "scenes", [](const Record& row) -> Scene {
    return {row.text("id"), row.text("file"), row.text("kind"), row.list("planet_types"), row.list("tags")};
});

// One of those that suit, or of all of their kind when none does.
template <class Suits> Texture choose(const char* kind, const Text& key, Suits suits) {
    std::vector<Text> all, suited;
    for (const Scene& scene : scenes.all()) {
        if (scene.kind != kind) continue;
        all.push_back(scene.file);
        if (suits(scene)) suited.push_back(scene.file);
    }
    const std::vector<Text>& pool = suited.empty() ? all : suited;
    const Text file = pool.empty() ? Text() : pool[size_t(hash_text(key)) % pool.size()];
    return Texture::exists(file) ? Texture::load(file) : Texture();
}

}

Texture SceneArt::land_for(const Text& world_type, const Text& world_name) {
    return choose("landscape", world_name, [&](const Scene& scene) { return scene.worlds.has(world_type); });
}

Texture SceneArt::struct_for(int64_t system) {
    auto suits = [](const Scene& scene) { return scene.tags.has("ring") || scene.tags.has("orbit"); };
    return choose("structure", fmt("station:%d", system), suits);
}

void SceneArt::show_picture(const Texture& picture) {
    picture_ = picture;
    visible(bool(picture_));
    redraw();
}

void SceneArt::draw(Canvas& canvas) {
    if (!picture_ || width() < 4 || height() < 4) return;

    const float w = width(), h = height(), c = std::min(CUT, 0.4f * std::min(w, h));
    const std::vector<Vec2> outline = {{c, 0}, {w, 0}, {w, h - c}, {w - c, h}, {0, h}, {0, c}};
    const Vec2 full = picture_.size();
    const float scale = std::max(w / full.x, h / full.y);
    const Vec2 seen = Vec2{w, h} / scale, from = (full - seen) / 2;
    std::vector<Vec2> places;
    std::vector<Colour> light;
    for (Vec2 point : outline) {
        Vec2 at = from + point / scale;
        places.push_back({at.x / full.x, at.y / full.y});
        float grey = TOP_LIGHT - LIGHT_LOST * point.y / h;
        light.push_back({grey, grey, grey, 1});
    }
    canvas.polygon(outline, light, places, picture_);
    canvas.polyline(outline, palette::NEON_BLUE.with_alpha(0.85f), 1.5f, true);
}
