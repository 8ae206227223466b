#include "platform/canvas/Traces.h"

#include <algorithm>
#include <cmath>

namespace {

// Renderers work by tiles. Within one, Mesa's smoothed polygons reach a pixel beyond the area they are confined to.
constexpr float TILE = 64, EDGE = 1;
constexpr size_t LOOK_AHEAD = 48;                      // nodes that may come or go together
constexpr size_t NONE = size_t(-1);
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

// Nodes that came or went shift those above them. What keeps its order among the others has not changed.
void Traces::pair_up() {
    partners_.assign(now_.size(), NONE);
    gone_.clear();
    size_t old = 0, fresh = 0;
    while (old < before_.size() && fresh < now_.size()) {
        size_t ahead = 0;
        for (; ahead < LOOK_AHEAD; ++ahead) {
            if (old + ahead < before_.size() && before_[old + ahead] == now_[fresh]) {
                for (; ahead > 0; --ahead) gone_.push_back(old++);
                break;
            }
            if (fresh + ahead < now_.size() && before_[old] == now_[fresh + ahead]) {
                fresh += ahead;
                break;
            }
        }
        if (ahead < LOOK_AHEAD) partners_[fresh] = old;
        else gone_.push_back(old);
        ++old;
        ++fresh;
    }
    for (; old < before_.size(); ++old) gone_.push_back(old);
}

const std::vector<Rect>* Traces::changed(Vec2 pixels, float blur) {
    pair_up();
    lowest_ = size_t(std::find(partners_.begin(), partners_.end(), NONE) - partners_.begin());
    if (!gone_.empty()) lowest_ = std::min(lowest_, gone_[0]);
    if (copies_.size() != copies_before_.size()) return nullptr;
    for (size_t i = 0; i < copies_.size(); ++i)
        if (partners_[copies_[i]] != copies_before_[i]) return nullptr;

    areas_.clear();
    auto add = [&](size_t i, const Rect& box, const std::vector<size_t>& copies) {
        const bool under_glass = !copies.empty() && i < copies.back() && !box.empty();
        add_area(under_glass ? box.grown(blur) : box, pixels);
    };
    for (size_t i = 0; i < now_.size(); ++i)
        if (partners_[i] == NONE) add(i, now_[i].box, copies_);
    for (size_t i : gone_) add(i, before_[i].box, copies_before_);
    return &areas_;
}
