#include "platform/canvas/Triangulate.h"

namespace {

constexpr float NOTHING = 1e-6f;

float twice_area(Vec2 a, Vec2 b, Vec2 c) { return (b - a).cross(c - a); }

float twice_area(std::span<const Vec2> outline) {
    float sum = 0;
    for (size_t i = 0; i < outline.size(); ++i) sum += (outline[i] - outline[0]).cross(outline[(i + 1) % outline.size()] - outline[0]);
    return sum;
}

class UprightStrips {
public:
    UprightStrips(std::span<const Vec2> outline, float turn) : outline_(outline), turn_(turn) {
        for (size_t i = 1; i < outline.size(); ++i) {
            if (outline[i].x < outline[left_].x) left_ = i;
            if (outline[i].x > outline[right_].x) right_ = i;
        }
    }

    // Goes along both edges from left to right. False as soon as an edge turns back or a triangle leaves the outline.
    bool cut(std::vector<uint32_t>& triangles) const {
        const size_t count = outline_.size();
        size_t above = left_, below = left_;
        while (above != right_ || below != right_) {
            const size_t next_above = (above + 1) % count, next_below = (below + count - 1) % count;
            const bool take_above = below == right_ || (above != right_ && outline_[next_above].x <= outline_[next_below].x);
            const size_t next = take_above ? next_above : next_below, from = take_above ? above : below;
            if (outline_[next].x < outline_[from].x - NOTHING) return false;

            if (above != below && next != above && next != below && !add(above, next, below, triangles)) return false;
            (take_above ? above : below) = next;
        }
        return true;
    }

private:
    bool add(size_t a, size_t b, size_t c, std::vector<uint32_t>& triangles) const {
        const float area = twice_area(outline_[a], outline_[b], outline_[c]) * turn_;
        if (area < -NOTHING) return false;
        if (area > NOTHING)
            for (size_t i : {a, b, c}) triangles.push_back(uint32_t(i));
        return true;
    }

    std::span<const Vec2> outline_;
    float turn_;
    size_t left_ = 0, right_ = 0;
};

class Ears {
public:
    Ears(std::span<const Vec2> outline, float turn) : outline_(outline), turn_(turn) {
        for (uint32_t i = 0; i < outline.size(); ++i) rest_.push_back(i);
    }

    bool cut(std::vector<uint32_t>& triangles) {
        size_t at = 0, refused = 0;
        while (rest_.size() > 2) {
            if (refused > rest_.size()) return false;
            const size_t count = rest_.size();
            at %= count;
            const uint32_t a = rest_[(at + count - 1) % count], b = rest_[at], c = rest_[(at + 1) % count];
            const float area = twice_area(outline_[a], outline_[b], outline_[c]) * turn_;
            const bool flat = std::fabs(area) <= NOTHING;
            if (!flat && (area < 0 || !is_free(a, b, c))) {
                ++at;
                ++refused;
                continue;
            }
            if (!flat)
                for (uint32_t i : {a, b, c}) triangles.push_back(i);
            rest_.erase(rest_.begin() + ptrdiff_t(at));
            refused = 0;
        }
        return true;
    }

private:
    bool is_free(uint32_t a, uint32_t b, uint32_t c) const {
        const Vec2 pa = outline_[a], pb = outline_[b], pc = outline_[c];
        for (uint32_t i : rest_) {
            const Vec2 p = outline_[i];
            if (p == pa || p == pb || p == pc) continue;
            if (twice_area(pa, pb, p) * turn_ >= 0 && twice_area(pb, pc, p) * turn_ >= 0 && twice_area(pc, pa, p) * turn_ >= 0)
                return false;
        }
        return true;
    }

    std::span<const Vec2> outline_;
    float turn_;
    std::vector<uint32_t> rest_;
};

}


bool triangulate(std::span<const Vec2> outline, std::vector<uint32_t>& triangles) {
    if (outline.size() < 3) return false;
    const float area = twice_area(outline);
    if (!(std::fabs(area) > NOTHING)) return false;

    const float turn = area > 0 ? 1.0f : -1.0f;
    const size_t before = triangles.size();
    if (UprightStrips(outline, turn).cut(triangles)) return true;
    triangles.resize(before);
    if (Ears(outline, turn).cut(triangles)) return true;
    triangles.resize(before);
    return false;
}
