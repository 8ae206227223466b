/*
 * Builds triangle meshes for basic shapes and sends them to the graphics card when first drawn.
 * The round shapes and the quad lay out a grid of corners that `woven` joins into triangles; caps,
 * flat faces and lines make their own order. Each result goes through the constructor into a Data
 * that copies of the Mesh share, along with its id on the card. Corners don't change after that,
 * so bounds and upload are done once per context.
 */
#include "platform/view3d/Mesh.h"

#include "base/numbers.h"
#include "platform/graphics/Graphics.h"

struct Mesh::Data {
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
    Bounds bounds;
    graphics::Id id = 0;
    int context = 0;

    ~Data() {
        // In a newer context the same id could belong to another mesh, so it is dropped only where
        // it was made.
        if (context == graphics::context()) graphics::drop_mesh(id);
    }
};

namespace {

using Corners = std::vector<Mesh::Corner>;
using Order = std::vector<uint32_t>;

constexpr float ROUND = float(TAU);

// Rows of corners from top to bottom, `across` + 1 in each, with the outside to the viewer and x to the right.
Order woven(int across, int down) {
    // With `across` 2 a row has 3 corners, and the first cell gives the triangles 0 1 3 and 1 4 3,
    // both clockwise to the viewer.
    Order order;
    for (int row = 0; row < down; ++row)
        for (int i = 0; i < across; ++i) {
            const uint32_t here = uint32_t(row * (across + 1) + i), below = here + uint32_t(across) + 1;
            order.insert(order.end(), {here, here + 1, below, here + 1, below + 1, below});
        }
    return order;
}

// Right of a point of the circle is where the angle falls, seen from outside.
Vec3 on_circle(float share) { return {std::sin(share * ROUND), 0, std::cos(share * ROUND)}; }

void add_cap(Corners& corners, Order& order, float radius, float height, int around, float up) {
    // The pointed end of a cone has nothing to close.
    if (radius <= 0) return;
    const uint32_t middle = uint32_t(corners.size());
    corners.push_back({{0, height, 0}, {0, up, 0}, {0.5f, 0.5f}});
    // One corner more than `around`: the last lies on the first, so the loop below can use i + 1
    // without wrapping.
    for (int i = 0; i <= around; ++i) {
        const Vec3 at = on_circle(float(i) / float(around));
        corners.push_back({at * radius + Vec3(0, height, 0), {0, up, 0}, {0.5f + at.x / 2, 0.5f + at.z / 2}});
    }
    for (uint32_t i = middle + 1; i < middle + 1 + uint32_t(around); ++i) {
        // Seen from below the circle runs the other way, so the order is swapped to stay clockwise
        // from outside.
        const uint32_t first = up > 0 ? i + 1 : i, second = up > 0 ? i : i + 1;
        order.insert(order.end(), {middle, first, second});
    }
}

}


Mesh::Mesh(std::vector<Corner> corners, std::vector<uint32_t> triangles) : data_(std::make_shared<Data>()) {
    // Before the move below, which empties `corners`.
    for (const Corner& corner : corners) data_->bounds.add(corner.at);
    data_->corners = std::move(corners);
    data_->triangles = std::move(triangles);
}

Mesh Mesh::flat(std::span<const Vec3> triangles) {
    Corners corners;
    Order order;
    // Points left over at the end are ignored: 7 points make 2 triangles.
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const Vec3 a = triangles[i], b = triangles[i + 1], c = triangles[i + 2], face = glm::cross(c - a, b - a);
        // A triangle without area has no direction, and normalizing its zero vector would divide
        // by zero.
        const Vec3 normal = glm::length(face) > 0 ? glm::normalize(face) : Y_AXIS;
        for (const Vec3& at : {a, b, c}) {
            // Corners are not shared between triangles, as each needs the normal of its own face.
            order.push_back(uint32_t(corners.size()));
            corners.push_back({at, normal, {}});
        }
    }
    return {std::move(corners), std::move(order)};
}

Mesh Mesh::sphere(int around, int rings, float radius) {
    Corners corners;
    // The first and last ring shrink to the poles, and the last corner of a ring lies on its first
    // but has uv.x 1 instead of 0, so a texture closes without running backwards. With 64 and 32
    // that makes 65 * 33 = 2145 corners.
    for (int ring = 0; ring <= rings; ++ring)
        for (int i = 0; i <= around; ++i) {
            const Vec2 uv = {float(i) / float(around), float(ring) / float(rings)};
            const float down = uv.y * ROUND / 2;
            const Vec3 normal = on_circle(uv.x) * std::sin(down) + Vec3(0, std::cos(down), 0);
            corners.push_back({normal * radius, normal, uv});
        }
    return {std::move(corners), woven(around, rings)};
}

Mesh Mesh::disk(int around, float radius) {
    Corners corners;
    Order order;
    add_cap(corners, order, radius, 0, around, 1);
    return {std::move(corners), std::move(order)};
}

Mesh Mesh::quad(Vec2 half) {
    Corners corners;
    // Upper row first and left to right, as `woven` expects; uv is 0, 0 at the upper left.
    for (float y : {1.0f, -1.0f})
        for (float x : {-1.0f, 1.0f})
            corners.push_back({{x * half.x, y * half.y, 0}, Z_AXIS, {0.5f + x / 2, 0.5f - y / 2}});
    return {std::move(corners), woven(1, 1)};
}

Mesh Mesh::box(const Vec3& size) {
    const Mesh side = quad({0.5f, 0.5f});
    const Turn sides[] = {NO_TURN,
                          turned(ROUND / 4, Y_AXIS),
                          turned(ROUND / 2, Y_AXIS),
                          turned(-ROUND / 4, Y_AXIS),
                          turned(ROUND / 4, X_AXIS),
                          turned(-ROUND / 4, X_AXIS)};
    std::vector<Mat4> places;
    // Read from the right: the unit quad moves half a unit out, turns to its side, then stretches.
    // With a size of 2 in x, the sides across x end at -1 and 1.
    for (const Turn& turn : sides)
        places.push_back(glm::scale(Mat4(1), size) * glm::mat4_cast(turn) * glm::translate(Mat4(1), {0, 0, 0.5f}));
    return side.repeated(places);
}

Mesh Mesh::cylinder(float top, float bottom, float height, int around, int rings, bool caps) {
    Corners corners;
    // How far the wall's normal tilts up. A cone with bottom 1, top 0 and height 1 gets 1, which
    // is 45 degrees. The height must not be 0.
    const float lean = (bottom - top) / height;
    for (int ring = 0; ring <= rings; ++ring)
        for (int i = 0; i <= around; ++i) {
            const Vec2 uv = {float(i) / float(around), float(ring) / float(rings)};
            const Vec3 out = on_circle(uv.x),
                       at = out * (top + (bottom - top) * uv.y) + Vec3(0, height * (0.5f - uv.y), 0);
            corners.push_back({at, glm::normalize(out + Vec3(0, lean, 0)), uv});
        }
    Order order = woven(around, rings);
    // Caps have corners of their own, because their normals differ from the wall's along the same
    // edge.
    if (caps) {
        add_cap(corners, order, top, height / 2, around, 1);
        add_cap(corners, order, bottom, -height / 2, around, -1);
    }
    return {std::move(corners), std::move(order)};
}

Mesh Mesh::torus(float radius, float thickness, int around, int sides) {
    Corners corners;
    for (int side = 0; side <= sides; ++side)
        for (int i = 0; i <= around; ++i) {
            const Vec2 uv = {float(i) / float(around), float(side) / float(sides)};
            // Starts at the outer edge and goes down first, so that the rows run from top to
            // bottom on the outside as `woven` needs. Radius 1 and thickness 0.25 reach from 0.75
            // to 1.25.
            const Vec3 out = on_circle(uv.x), normal = out * std::cos(uv.y * ROUND) - Y_AXIS * std::sin(uv.y * ROUND);
            corners.push_back({out * radius + normal * thickness, normal, uv});
        }
    return {std::move(corners), woven(around, sides)};
}

// Two corners at each point. The shader moves them apart, across the way that stands in the normal.
Mesh Mesh::line(std::span<const Vec3> points, bool closed) {
    Corners corners;
    // The last pair's index, which is also the number of segments. Four points make 3 open
    // segments; closed they make 4, with a fifth pair on the first point.
    const int count = int(points.size()), last = closed ? count : count - 1;
    // A closed line wraps around for its neighbours. At an open end the missing neighbour is the
    // end point itself, so the direction comes from the one segment there.
    auto point = [&](int i) { return points[size_t(closed ? (i + count) % count : clamp(i, 0, count - 1))]; };
    // The normal holds the way from the previous to the next point, not of length 1. In uv, x is
    // the share of the way by count of points and y the side, 1 or -1.
    for (int i = 0; i <= last; ++i)
        for (float side : {1.0f, -1.0f})
            corners.push_back({point(i), point(i + 1) - point(i - 1), {float(i) / float(std::max(last, 1)), side}});
    Order order;
    for (uint32_t i = 0; int(i) < last; ++i)
        order.insert(order.end(), {2 * i, 2 * i + 2, 2 * i + 1, 2 * i + 2, 2 * i + 3, 2 * i + 1});
    return {std::move(corners), std::move(order)};
}

Mesh Mesh::repeated(std::span<const Mat4> places) const {
    Corners all;
    Order order;
    for (const Mat4& place : places) {
        // Indices count from the start of their own copy: copies of a quad start at 0, 4, 8.
        const uint32_t first = uint32_t(all.size());
        // Keeps normals upright on their faces under uneven scales, where the matrix itself would
        // tilt them. The place must be invertible, so no scale may be 0.
        const glm::mat3 upright = glm::transpose(glm::inverse(glm::mat3(place)));
        for (const Corner& corner : corners())
            all.push_back({Vec3(place * glm::vec4(corner.at, 1)), glm::normalize(upright * corner.normal), corner.uv});
        for (uint32_t corner : triangles()) order.push_back(first + corner);
    }
    return {std::move(all), std::move(order)};
}


// Needs a mesh with data, as does `triangles`; `bounds` also answers for an empty one.
const std::vector<Mesh::Corner>& Mesh::corners() const { return data_->corners; }

const std::vector<uint32_t>& Mesh::triangles() const { return data_->triangles; }

const Bounds& Mesh::bounds() const {
    static const Bounds nothing;
    return data_ ? data_->bounds : nothing;
}

uint32_t Mesh::drawable() const {
    // Offsets in bytes within Corner: two Vec3 of 12 each, then uv at 24. The places 0 to 2 are
    // those the shaders declare, so all three have to change together.
    static const graphics::Attribute LAYOUT[] = {{0, 3, graphics::Attribute::Real, 0},
                                                 {1, 3, graphics::Attribute::Real, 12},
                                                 {2, 2, graphics::Attribute::Real, 24}};
    // Sent again after a change of context, or when an earlier try came before graphics were
    // ready. Until then the id stays 0.
    const bool lost = data_->context != graphics::context() || (!data_->id && graphics::ready());
    if (!lost) return data_->id;
    data_->context = graphics::context();
    data_->id = graphics::make_mesh(LAYOUT, sizeof(Corner), std::as_bytes(std::span(data_->corners)), data_->triangles);
    return data_->id;
}
