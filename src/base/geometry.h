// Points and rectangles in interface units, y downward.
#pragma once
#include <algorithm>
#include <cmath>

struct Vec2 {
    float x = 0, y = 0;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    friend Vec2 operator/(Vec2 a, Vec2 b) { return {a.x / b.x, a.y / b.y}; }
    friend Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
    friend Vec2 operator*(float k, Vec2 a) { return a * k; }
    friend Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    Vec2& operator*=(float k) { return *this = *this * k; }
    friend bool operator==(Vec2 a, Vec2 b) = default;

    float dot(Vec2 b) const { return x * b.x + y * b.y; }
    float cross(Vec2 b) const { return x * b.y - y * b.x; }
    float length() const { return std::sqrt(dot(*this)); }
    float distance(Vec2 b) const { return (*this - b).length(); }
    float angle() const { return std::atan2(y, x); }
    Vec2 normalized() const { float l = length(); return l > 0 ? *this / l : Vec2(); }   // zero stays zero
    Vec2 across() const { return {-y, x}; }
    Vec2 rotated(float angle) const;
    Vec2 lerp(Vec2 b, float t) const { return *this + (b - *this) * t; }
    Vec2 toward(Vec2 b, float step) const;             // by so much, never past it
    static Vec2 from_angle(float angle, float length = 1);
};

// The left and top edges belong to it, the right and bottom ones do not.
struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    Rect() = default;
    Rect(float x, float y, float w, float h) : x(x), y(y), w(w), h(h) {}
    Rect(Vec2 position, Vec2 size) : x(position.x), y(position.y), w(size.x), h(size.y) {}
    friend bool operator==(const Rect& a, const Rect& b) = default;

    Vec2 position() const { return {x, y}; }
    Vec2 size() const { return {w, h}; }
    Vec2 center() const { return {x + w / 2, y + h / 2}; }
    Vec2 end() const { return {x + w, y + h}; }
    float right() const { return x + w; }
    float bottom() const { return y + h; }
    bool empty() const { return w <= 0 || h <= 0; }
    bool has(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    bool has(const Rect& r) const { return r.x >= x && r.y >= y && r.right() <= right() && r.bottom() <= bottom(); }
    bool overlaps(const Rect& r) const { return x < r.right() && r.x < right() && y < r.bottom() && r.y < bottom(); }
    Rect grown(float by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
    Rect grown(float left, float top, float right, float bottom) const {
        return {x - left, y - top, w + left + right, h + top + bottom};
    }
    Rect moved(Vec2 by) const { return {x + by.x, y + by.y, w, h}; }
    Rect clipped(const Rect& r) const;                 // empty, at the origin, when they do not meet
    Rect merged(const Rect& r) const;
};

// Turn, scale and move: x' = a x + c y + at.x, y' = b x + d y + at.y.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1;
    Vec2 at;

    static Transform of(Vec2 move, float turn = 0, Vec2 scale = {1, 1});
    Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + at.x, b * p.x + d * p.y + at.y}; }
    Transform operator*(const Transform& inner) const;  // inner first
    Transform inverse() const;                         // the identity when it cannot be undone
    Rect bounds(const Rect& r) const;
    float scale() const { return std::sqrt(std::fabs(a * d - b * c)); }
    friend bool operator==(const Transform&, const Transform&) = default;
};
