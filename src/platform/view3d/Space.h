// Arithmetic of space: right-handed, x to the right, y up, z toward the viewer. Angles in radians, by the right-hand rule.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"

#include <glm/ext/matrix_transform.hpp>
#include <glm/ext/quaternion_trigonometric.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

using Vec3 = glm::vec3;
using Mat4 = glm::mat4;
using Turn = glm::quat;

constexpr Vec3 X_AXIS = {1, 0, 0}, Y_AXIS = {0, 1, 0}, Z_AXIS = {0, 0, 1};
const Turn NO_TURN = Turn(1, 0, 0, 0);

inline Turn turned(float angle, const Vec3& axis) { return glm::angleAxis(angle, axis); }
Turn turned_to(const Vec3& from, const Vec3& to);      // the shortest way between two directions
Turn looking(const Vec3& along, const Vec3& up = Y_AXIS);   // turns -z into that direction

inline Colour as_setting(const Vec3& v) { return {v.x, v.y, v.z}; }   // for a material's vec3
Vec3 light_of(const Colour& colour, float energy);     // amounts of light, which can be added up

// A box around things; empty until it was given a point.
struct Bounds {
    Vec3 low = Vec3(INFINITY), high = Vec3(-INFINITY);

    bool empty() const { return low.x > high.x; }
    Vec3 center() const { return empty() ? Vec3(0) : (low + high) * 0.5f; }
    float radius() const { return empty() ? 0 : glm::length(high - low) * 0.5f; }
    void add(const Vec3& point) { low = glm::min(low, point); high = glm::max(high, point); }
    void add(const Bounds& other) { low = glm::min(low, other.low); high = glm::max(high, other.high); }
    Bounds moved(const Mat4& by) const;                // of its eight corners
};
