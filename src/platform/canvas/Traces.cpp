#include "platform/canvas/Traces.h"

#include <algorithm>
#include <cmath>

namespace {

// Renderers work by tiles. Within one, Mesa's smoothed polygons reach a pixel beyond the area they are confined to.
constexpr float TILE = 64, EDGE = 1;
constexpr size_t MOST_AREAS = 8;                       // each costs the draws that touch it once more

Rect in_whole_tiles(const Rect& r) {
    auto below = [](float pixel) { return std::floor((pixel - EDGE) / TILE) * TILE; };
    auto above = [](float pixel) { return std::ceil((pixel + EDGE) / TILE) * TILE; };
    const Vec2 from = {below(r.x), below(r.y)}, to = {above(r.right()), above(r.bottom())};
    return {from, to - from};
}

}


void Traces::begin(size_t nodes) {
    std::swap(now_, before_);
    now_.assign(nodes, {});
    std::swap(copies_, copies_before_);
    copies_.clear();
}

void Traces::note(size_t node, uint64_t look) {
    uint64_t& sum = now_[node].look;
    sum = (sum ^ look) * 0x9E3779B97F4A7C15;
    sum ^= sum >> 29;
}

void Traces::note(size_t node, const Rect& pixels) {
    Rect& box = now_[node].box;
    if (!pixels.empty()) box = box.empty() ? pixels : box.merged(pixels);
}

void Traces::copied_below(size_t node) { copies_.push_back(node); }

// Those that meet become one; when there are too many, the one that grows least takes it in.
void Traces::add_area(const Rect& box, Vec2 pixels) {
    const Rect added = box.empty() ? box : in_whole_tiles(box).clipped({Vec2(), pixels});
    if (added.empty()) return;
    auto growth = [&](const Rect& area) {
        const Rect both = area.merged(added);
        return area.overlaps(added) ? 0 : both.w * both.h - area.w * area.h;
    };
    auto nearest = std::min_element(areas_.begin(), areas_.end(), [&](const Rect& a, const Rect& b) { return growth(a) < growth(b); });
    if (nearest != areas_.end() && (areas_.size() == MOST_AREAS || growth(*nearest) == 0)) *nearest = nearest->merged(added);
    else areas_.push_back(added);
}

// Nodes that came or went shift those above them, so equal ones are counted off from both ends first.
const std::vector<Rect>* Traces::changed(Vec2 pixels, float blur) {
    const size_t shorter = std::min(now_.size(), before_.size());
    size_t below = 0, above = 0;
    while (below < shorter && now_[below] == before_[below]) ++below;
    while (above < shorter - below && now_[now_.size() - 1 - above] == before_[before_.size() - 1 - above]) ++above;

    lowest_ = below;
    if (copies_ != copies_before_) return nullptr;

    areas_.clear();
    const bool same_places = now_.size() == before_.size();
    auto add = [&](size_t i, const Rect& box) {
        const bool under_glass = !copies_.empty() && i < copies_.back() && !box.empty();
        if (!same_places || !(now_[i] == before_[i])) add_area(under_glass ? box.grown(blur) : box, pixels);
    };
    for (size_t i = below; i < now_.size() - above; ++i) add(i, now_[i].box);
    for (size_t i = below; i < before_.size() - above; ++i) add(i, before_[i].box);
    return &areas_;
}
