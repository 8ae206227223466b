// The shape of solid things: triangles, made once and shared. Cheap to copy.
#pragma once
#include "platform/view3d/Space.h"

#include <memory>
#include <span>
#include <vector>

class Mesh {
public:
    struct Corner { Vec3 at, normal; Vec2 uv; };

    Mesh() = default;
    Mesh(std::vector<Corner> corners, std::vector<uint32_t> triangles);   // clockwise as seen from outside
    static Mesh flat(std::span<const Vec3> triangles);   // three points each, in the light by their own faces

    // Around the origin; what is round stands on the y axis.
    static Mesh sphere(int around = 64, int rings = 32, float radius = 1);
    static Mesh disk(int around = 64, float radius = 1);   // in the x-z plane, to be seen from both sides
    static Mesh quad(Vec2 half = {1, 1});              // in the x-y plane, facing z
    static Mesh box(const Vec3& size);
    static Mesh cylinder(float top, float bottom, float height, int around = 32, int rings = 1, bool caps = true);
    static Mesh torus(float radius, float thickness, int around = 72, int sides = 8);   // thickness: from the middle of the tube
    static Mesh line(std::span<const Vec3> points, bool closed = false);   // a ribbon for the shader "line"

    Mesh repeated(std::span<const Mat4> places) const;   // a set of them that is drawn as one

    explicit operator bool() const { return data_ != nullptr; }
    friend bool operator==(const Mesh&, const Mesh&) = default;
    const std::vector<Corner>& corners() const;
    const std::vector<uint32_t>& triangles() const;
    const Bounds& bounds() const;
    uint32_t drawable() const;                         // on the graphics card, sent there on first use

private:
    struct Data;
    std::shared_ptr<Data> data_;
};
