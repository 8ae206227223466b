#include "screens/system/cards/SceneArt.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "platform/canvas/Canvas.h"

namespace {

constexpr float CUT = 10, TOP_LIGHT = 0.9f, LIGHT_LOST = 0.25f;

struct Scene { Text id, file, kind; List worlds, tags; };

// Those that have a picture, by their ids.
const std::vector<Scene>& scenes() {
    static const std::vector<Scene> ALL = [] {
        std::vector<Scene> scenes;
        for (Record row : Catalogue("data/scenes.json")().list("scenes"))
            if (!row.text("file").empty())
                scenes.push_back({row.text("id"), row.text("file"), row.text("kind"), row.list("planet_types"), row.list("tags")});
        std::stable_sort(scenes.begin(), scenes.end(), [](const Scene& a, const Scene& b) { return a.id < b.id; });
        return scenes;
    }();
    return ALL;
}

// One of those that suit, or of all of their kind when none does.
template <class Suits> Text choose(const char* kind, const Text& key, Suits suits) {
    std::vector<Text> all, suited;
    for (const Scene& scene : scenes()) {
        if (scene.kind != kind) continue;
        all.push_back(scene.id);
        if (suits(scene)) suited.push_back(scene.id);
    }
    const std::vector<Text>& pool = suited.empty() ? all : suited;
    return pool.empty() ? Text() : pool[size_t(hash_text(key)) % pool.size()];
}

}

Text SceneArt::land_for(const Text& world_type, const Text& world_name) {
    return choose("landscape", world_name, [&](const Scene& scene) { return scene.worlds.has(world_type); });
}

Text SceneArt::struct_for(const Text& key, const List& tags) {
    return choose("structure", key, [&](const Scene& scene) {
        for (Text tag : scene.tags)
            if (tags.has(tag)) return true;
        return false;
    });
}

Texture SceneArt::texture_of(const Text& scene) {
    for (const Scene& one : scenes())
        if (one.id == scene) return Texture::exists(one.file) ? Texture::load(one.file) : Texture();
    return {};
}

void SceneArt::show_picture(const Texture& picture, const Colour& edge) {
    picture_ = picture;
    edge_ = edge;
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
    canvas.polyline(outline, edge_.with_alpha(0.85f), 1.5f, true);
}
