#include "platform/view3d/Space.h"

Turn turned_to(const Vec3& from, const Vec3& to) {
    const Vec3 a = glm::normalize(from), b = glm::normalize(to);
    if (glm::dot(a, b) > -0.9999f) return glm::normalize(Turn(1 + glm::dot(a, b), glm::cross(a, b)));
    const Vec3 aside = std::abs(a.x) < 0.9f ? X_AXIS : Z_AXIS;   // half a turn, about any axis across
    return turned(glm::pi<float>(), glm::normalize(glm::cross(a, aside)));
}

Turn looking(const Vec3& along, const Vec3& up) {
    const Vec3 back = -glm::normalize(along);
    const Vec3 across = glm::cross(up, back);
    const Vec3 right = glm::length(across) > 1e-5f ? glm::normalize(across) : X_AXIS;
    return glm::quat_cast(glm::mat3(right, glm::cross(back, right), back));
}

Vec3 light_of(const Colour& colour, float energy) {
    return glm::pow(glm::max(Vec3(colour.r, colour.g, colour.b), 0.0f), Vec3(2.2f)) * energy;
}

Bounds Bounds::moved(const Mat4& by) const {
    Bounds around;
    if (empty()) return around;
    for (int i = 0; i < 8; ++i) {
        const Vec3 corner = {i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z};
        around.add(Vec3(by * glm::vec4(corner, 1)));
    }
    return around;
}
