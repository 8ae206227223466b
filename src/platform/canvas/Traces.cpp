#include "platform/canvas/Traces.h"

#include <algorithm>
#include <cmath>

namespace {

// Renderers work by tiles. Within one, Mesa's smoothed polygons reach a pixel beyond the area they are confined to.
constexpr float TILE = 64, EDGE = 1;

Rect in_whole_tiles(const Rect& r) {
    if (r.empty()) return {};
    auto below = [](float pixel) { return std::floor((pixel - EDGE) / TILE) * TILE; };
    auto above = [](float pixel) { return std::ceil((pixel + EDGE) / TILE) * TILE; };
    const Vec2 from = {below(r.x), below(r.y)}, to = {above(r.right()), above(r.bottom())};
    return {from, to - from};
}

}


void Traces::begin(size_t nodes) {
    std::swap(now_, before_);
    now_.assign(nodes, {});
    copies_before_ = copies_;
    copies_ = {};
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

void Traces::copied_below(size_t node) { copies_ = {copies_.count + 1, node}; }

// Nodes that came or went shift those above them, so equal ones are counted off from both ends first.
std::optional<Rect> Traces::changed() const {
    const size_t shorter = std::min(now_.size(), before_.size());
    size_t below = 0, above = 0;
    while (below < shorter && now_[below] == before_[below]) ++below;
    while (above < shorter - below && now_[now_.size() - 1 - above] == before_[before_.size() - 1 - above]) ++above;

    // Only one copy is kept from picture to picture, and only what lies above it may change without it.
    if (copies_.count > 1 || (copies_.count == 1 && (!(copies_ == copies_before_) || below < copies_.node))) return std::nullopt;

    const bool same_places = now_.size() == before_.size();
    Rect area;
    auto add = [&](const Trace& trace) {
        if (!trace.box.empty()) area = area.empty() ? trace.box : area.merged(trace.box);
    };
    for (size_t i = below; i < now_.size() - above; ++i)
        if (!same_places || !(now_[i] == before_[i])) add(now_[i]);
    for (size_t i = below; i < before_.size() - above; ++i)
        if (!same_places || !(now_[i] == before_[i])) add(before_[i]);
    return in_whole_tiles(area);
}
