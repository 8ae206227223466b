#include "platform/canvas/Traces.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float TILE = Traces::TILE, EDGE = 1;          // Mesa's smoothed polygons reach a pixel beyond their area within a tile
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
void Traces::add_area(const Rect& box, size_t node, Vec2 pixels) {
    const Rect added = box.empty() ? box : in_whole_tiles(box).clipped({Vec2(), pixels});
    if (added.empty()) return;
    auto growth = [&](const Area& area) {
        const Rect both = area.box.merged(added);
        return area.box.overlaps(added) ? 0 : both.w * both.h - area.box.w * area.box.h;
    };
    auto nearest = std::min_element(areas_.begin(), areas_.end(), [&](const Area& a, const Area& b) { return growth(a) < growth(b); });
    if (nearest != areas_.end() && (areas_.size() == MOST_AREAS || growth(*nearest) == 0))
        *nearest = {nearest->box.merged(added), std::min(nearest->lowest, node)};
    else areas_.push_back({added, node});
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
                for (; ahead > 0; --ahead) gone_.push_back({old++, fresh});
                break;
            }
            if (fresh + ahead < now_.size() && before_[old] == now_[fresh + ahead]) {
                fresh += ahead;
                break;
            }
        }
        if (ahead < LOOK_AHEAD) partners_[fresh] = old;
        else gone_.push_back({old, fresh});
        ++old;
        ++fresh;
    }
    for (; old < before_.size(); ++old) gone_.push_back({old, fresh});
}

// None has crossed that border, and no number below it means another node.
bool Traces::same_below(size_t node) const {
    const auto border = partners_.begin() + long(std::min(node, partners_.size()));
    auto known = [](size_t partner) { return partner != NONE; };
    const auto above = std::find_if(border, partners_.end(), known);
    const auto below = std::find_if(std::make_reverse_iterator(border), partners_.rend(), known);
    return (above == partners_.end() || *above >= node) && (below == partners_.rend() || *below == size_t(partners_.rend() - below) - 1);
}

const std::vector<Traces::Area>* Traces::changed(Vec2 pixels, float blur) {
    pair_up();
    if (copies_.size() != copies_before_.size()) return nullptr;
    for (size_t i = 0; i < copies_.size(); ++i)
        if (partners_[copies_[i]] != copies_before_[i]) return nullptr;

    areas_.clear();
    auto add = [&](size_t i, const Rect& box, const std::vector<size_t>& copies, size_t above) {
        const bool under_glass = !copies.empty() && i < copies.back() && !box.empty();
        add_area(under_glass ? box.grown(blur) : box, above, pixels);
    };
    for (size_t i = 0; i < now_.size(); ++i)
        if (partners_[i] == NONE) add(i, now_[i].box, copies_, i);
    for (const Gone& gone : gone_) add(gone.node, before_[gone.node].box, copies_before_, gone.above);
    // Where two of them meet, the one that reaches deeper comes first: what it keeps for the other is new by then.
    std::sort(areas_.begin(), areas_.end(), [](const Area& a, const Area& b) { return a.lowest < b.lowest; });
    return &areas_;
}
