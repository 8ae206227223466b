/*
 * Keeps the tree of parts and works out where each stands. Matrices are computed anew at each
 * call, so a moved parent needs no notice to its children.
 */
#include "platform/view3d/Part.h"

Part& Part::add() {
    parts_.push_back(std::make_unique<Part>());
    parts_.back()->parent_ = this;
    return *parts_.back();
}

Part& Part::add(const Mesh& mesh, std::shared_ptr<Material> material) {
    return add().mesh(mesh).material(std::move(material));
}

void Part::clear() { parts_.clear(); }


Part& Part::priority(int priority) {
    priority_ = static_cast<signed char>(priority);
    return *this;
}


Mat4 Part::in_parent() const { return glm::scale(glm::translate(Mat4(1), place_) * glm::mat4_cast(turn_), scale_); }

// Walks up to the root, so the cost grows with depth.
Mat4 Part::in_world() const { return parent_ ? parent_->in_world() * in_parent() : in_parent(); }

Vec3 Part::axis(const Vec3& own) const { return glm::normalize(glm::mat3(in_world()) * own); }

Bounds Part::bounds() const {
    Bounds all = mesh_.bounds();
    // Each child's box is brought into this part's space; this part's own scale stays out.
    for (const auto& part : parts_) all.add(part->bounds().moved(part->in_parent()));
    return all;
}
