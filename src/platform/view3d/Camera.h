// From where a 3D view looks, and how wide.
#pragma once
#include "platform/view3d/Space.h"

struct Camera {
    enum Lens : unsigned char { ByHeight, ByWidth, Flat };   // which field stays when the picture changes its form

    Vec3 at = {0, 0, 3};
    Turn turn = NO_TURN;                               // without one it looks along -z
    Vec2 shift;                                        // in its image plane: moves the picture without turning it
    Lens lens = ByHeight;
    float field = 0.75f;                               // an angle; with Flat the height of what it sees
    float nearest = 0.05f, farthest = 100;

    void look_at(const Vec3& target, const Vec3& up = Y_AXIS) { turn = looking(target - at, up); }
    Vec3 eye() const { return at + turn * Vec3(shift.x, shift.y, 0); }
    Mat4 view() const;                                 // from the world to the camera
    Mat4 projection(float aspect) const;
    friend bool operator==(const Camera&, const Camera&) = default;
};
