#include "platform/canvas/Underlay.h"

#include "platform/textures/TextureSource.h"

#include <algorithm>

namespace {

constexpr int MOST_ACROSS = 256;                       // tiles

}

// Areas consist of whole tiles, but where the picture ends.
template <class Visit> bool Underlay::all_tiles(const Rect& area, Visit visit) const {
    const int right = int(std::ceil(area.right() / Traces::TILE)), bottom = int(std::ceil(area.bottom() / Traces::TILE));
    for (int y = int(area.y / Traces::TILE); y < bottom; ++y)
        for (int x = int(area.x / Traces::TILE); x < right; ++x)
            if (!visit(size_t(y * MOST_ACROSS + x))) return false;
    return true;
}

void Underlay::check(const Traces& traces, const std::vector<Traces::Area>& changed) {
    if (!traces.same_below(top_)) held_.clear();
    if (held_.empty()) return;
    for (const Traces::Area& area : changed)
        if (area.lowest < top_) all_tiles(area.box, [this](size_t tile) { held_[tile] = false; return true; });
}

// The largest area decides: what changes in a corner meanwhile costs little anyway.
void Underlay::follow(const std::vector<Traces::Area>& changed) {
    auto smaller = [](const auto& a, const auto& b) { return a.box.w * a.box.h < b.box.w * b.box.h; };
    lowest_ = std::min(lowest_, std::max_element(changed.begin(), changed.end(), smaller)->lowest);
    if (++seen_ < PICTURES) return;

    if (std::exchange(top_, lowest_) != lowest_) held_.clear();
    lowest_ = size_t(-1);
    seen_ = 0;
}

void Underlay::forget() { *this = {}; }

bool Underlay::holds(const Rect& area) const {
    return !held_.empty() && all_tiles(area, [this](size_t tile) { return held_[tile]; });
}

void Underlay::keep(uint32_t target, Vec2 pixels, const Rect& area) {
    if (holds(area)) return;

    if (!picture_) picture_ = Texture::of_size(pixels);
    picture_.source()->take(target, false, &area);
    held_.resize(MOST_ACROSS * size_t(std::ceil(pixels.y / Traces::TILE)));
    all_tiles(area, [this](size_t tile) { held_[tile] = true; return true; });
}
