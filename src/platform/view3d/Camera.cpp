/*
 * Turns a Camera into the matrices for drawing.
 */
#include "platform/view3d/Camera.h"

#include <glm/ext/matrix_clip_space.hpp>

// The inverse of the camera's own placement: first the eye goes to the origin, then the turn is
// undone.
Mat4 Camera::view() const { return glm::mat4_cast(glm::conjugate(turn)) * glm::translate(Mat4(1), -eye()); }

Mat4 Camera::projection(float aspect) const {
    if (lens == Flat)
        return glm::ortho(-field * aspect / 2, field * aspect / 2, -field / 2, field / 2, nearest, farthest);
    // ByWidth takes the angle across: 90 degrees at aspect 2 make `half` 1 and `height` 0.5, about
    // 53 degrees upright.
    const float half = std::tan(field / 2), height = lens == ByWidth ? half / aspect : half;
    return glm::perspective(2 * std::atan(height), aspect, nearest, farthest);
}
