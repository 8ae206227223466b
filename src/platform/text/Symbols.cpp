#include "platform/text/Symbols.h"

#include "base/numbers.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr char32_t DRAWN[] = U"◈⬡⬢⟁✖🔒◉◎◐◑◒◓▸▾";
constexpr Vec2 CENTER = {SYMBOL_ADVANCE / 2, 0.364f};
constexpr float RADIUS = 0.385f, STROKE = 0.08f, UP = float(PI) / 2;
constexpr int ROUND = 48;

// A regular polygon, or a part of a circle whose ends are joined.
std::vector<Vec2> corners(int count, float radius, float first = UP, Vec2 center = CENTER) {
    std::vector<Vec2> points;
    for (int i = 0; i < count; ++i) points.push_back(center + Vec2::from_angle(first + float(TAU) * float(i) / float(count), radius));
    return points;
}

std::vector<Vec2> half_disc(float radius, float middle) {
    std::vector<Vec2> points;
    for (int i = 0; i <= ROUND / 2; ++i)
        points.push_back(CENTER + Vec2::from_angle(middle - UP + float(PI) * float(i) / (ROUND / 2), radius));
    return points;
}

std::vector<Vec2> box(float left, float bottom, float right, float top) {
    return {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
}

// A frame of even width: the inner corners lie farther in, the sharper they are.
Outlines frame(int count, float radius, float first = UP, Vec2 center = CENTER) {
    const float inner = radius - STROKE / std::cos(float(PI) / float(count));
    return {corners(count, radius, first, center), corners(count, inner, first, center)};
}

Outlines with(Outlines outlines, std::vector<Vec2> added) {
    outlines.push_back(std::move(added));
    return outlines;
}

Outlines ring() { return frame(ROUND, RADIUS); }

Outlines half_filled(float empty_side) {
    return {corners(ROUND, RADIUS), half_disc(RADIUS - STROKE, empty_side)};
}

Outlines triangle_in_triangle() {
    const Vec2 center = CENTER - Vec2{0, 0.09f};
    Outlines outlines = frame(3, 0.47f, UP, center);
    for (auto& inner : frame(3, 0.21f, UP, center)) outlines.push_back(std::move(inner));
    return outlines;
}

Outlines cross() {
    const float arm = 0.36f, half = 0.085f;
    std::vector<Vec2> points;
    for (int i = 0; i < 4; ++i) {
        const float angle = float(PI) / 4 + UP * float(i);
        const Vec2 out = Vec2::from_angle(angle), side = out.across();
        points.push_back(CENTER + out * arm - side * half);
        points.push_back(CENTER + out * arm + side * half);
        points.push_back(CENTER + (out + side) * half);
    }
    return {points};
}

Outlines lock() {
    const Vec2 top = {CENTER.x, 0.42f};
    std::vector<Vec2> shackle;
    for (int i = 0; i <= 16; ++i) shackle.push_back(top + Vec2::from_angle(float(PI) * float(i) / 16, 0.21f));
    for (int i = 16; i >= 0; --i) shackle.push_back(top + Vec2::from_angle(float(PI) * float(i) / 16, 0.13f));
    const Vec2 hole = {CENTER.x, 0.19f};
    return {box(0.155f, 0.0f, 0.755f, 0.4f), shackle, corners(24, 0.065f, UP, hole)};
}

}


uint32_t symbol_of(char32_t character) {
    if (character < 0x2000) return 0;
    const char32_t* end = std::end(DRAWN) - 1;
    const char32_t* found = std::find(DRAWN, end, character);
    return found == end ? 0 : uint32_t(found - DRAWN) + MISSING_SYMBOL + 1;
}

Outlines symbol_outlines(uint32_t symbol) {
    if (symbol <= MISSING_SYMBOL) return {box(0.14f, 0, 0.77f, 0.73f), box(0.2f, 0.06f, 0.71f, 0.67f)};
    switch (DRAWN[symbol - MISSING_SYMBOL - 1]) {
        case U'◈': return with(frame(4, 0.44f), corners(4, 0.2f));
        case U'⬡': return frame(6, 0.42f);
        case U'⬢': return {corners(6, 0.42f)};
        case U'⟁': return triangle_in_triangle();
        case U'✖': return cross();
        case U'🔒': return lock();
        case U'◉': return with(ring(), corners(ROUND, 0.19f));
        case U'◎': return with(with(ring(), corners(ROUND, 0.21f)), corners(ROUND, 0.13f));
        case U'◐': return half_filled(0);
        case U'◑': return half_filled(float(PI));
        case U'◒': return half_filled(UP);
        case U'◓': return half_filled(-UP);
        case U'▸': return {corners(3, 0.3f, 0, CENTER - Vec2{0.05f, 0})};
        case U'▾': return {corners(3, 0.3f, -UP, CENTER + Vec2{0, 0.05f})};
        default: return {};
    }
}
