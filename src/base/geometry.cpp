#include "base/geometry.h"

Vec2 Vec2::rotated(float angle) const {
    float c = std::cos(angle), s = std::sin(angle);
    return {x * c - y * s, x * s + y * c};
}


Vec2 Vec2::from_angle(float angle, float length) {
    return {std::cos(angle) * length, std::sin(angle) * length};
}


Vec2 Vec2::toward(Vec2 b, float step) const {
    const float way = distance(b);
    return way <= step ? b : *this + (b - *this) * (step / way);
}


Rect Rect::clipped(const Rect& r) const {
    if (!overlaps(r)) return {};
    Vec2 from = {std::max(x, r.x), std::max(y, r.y)};
    Vec2 to = {std::min(right(), r.right()), std::min(bottom(), r.bottom())};
    return {from, to - from};
}


Rect Rect::merged(const Rect& r) const {
    Vec2 from = {std::min(x, r.x), std::min(y, r.y)};
    Vec2 to = {std::max(right(), r.right()), std::max(bottom(), r.bottom())};
    return {from, to - from};
}


Transform Transform::of(Vec2 move, float turn, Vec2 scale) {
    float c = std::cos(turn), s = std::sin(turn);
    return {c * scale.x, s * scale.x, -s * scale.y, c * scale.y, move};
}


Transform Transform::operator*(const Transform& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,
            a * inner.c + c * inner.d, b * inner.c + d * inner.d, (*this)(inner.at)};
}


Transform Transform::inverse() const {
    float area = a * d - b * c;
    if (area == 0) return {};
    Transform back{d / area, -b / area, -c / area, a / area, {}};
    back.at = -back(at);
    return back;
}


Rect Transform::bounds(const Rect& r) const {
    Vec2 corners[] = {(*this)(r.position()), (*this)({r.right(), r.y}), (*this)({r.x, r.bottom()}), (*this)(r.end())};
    Vec2 from = corners[0], to = corners[0];
    for (Vec2 p : corners) {
        from = {std::min(from.x, p.x), std::min(from.y, p.y)};
        to = {std::max(to.x, p.x), std::max(to.y, p.y)};
    }
    return {from, to - from};
}
