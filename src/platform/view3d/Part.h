// A thing in the world of a 3D view, or a frame that moves, turns and scales what hangs in it.
#pragma once
#include "base/signal.h"
#include "platform/canvas/Material.h"
#include "platform/view3d/Mesh.h"

// Light that a part carries. Without a range it is a sun: its light comes from afar, along the part's -z.
struct Lamp {
    Colour colour = {1, 1, 1};
    float energy = 0, range = 0, attenuation = 1;      // 1: it thins out evenly up to its range, more: sooner
    friend bool operator==(const Lamp&, const Lamp&) = default;
};

class Part : public Owner {
public:
    Part() = default;
    Part(const Part&) = delete;
    Part& operator=(const Part&) = delete;

    // The parent owns its parts; keep a Handle.
    Part& add();
    Part& add(const Mesh& mesh, std::shared_ptr<Material> material);
    void clear();                                      // all that hangs in it is gone
    const std::vector<std::unique_ptr<Part>>& parts() const { return parts_; }
    Part* parent() const { return parent_; }

    // In its parent: scaled, then turned, then moved.
    const Vec3& place() const { return place_; }
    Part& place(const Vec3& place) { place_ = place; return *this; }
    const Turn& turn() const { return turn_; }
    Part& turn(const Turn& turn) { turn_ = turn; return *this; }
    const Vec3& scale() const { return scale_; }
    Part& scale(const Vec3& scale) { scale_ = scale; return *this; }
    Part& scale(float scale) { return this->scale(Vec3(scale)); }
    bool visible() const { return visible_; }
    Part& visible(bool visible) { visible_ = visible; return *this; }
    Part& show() { return visible(true); }
    Part& hide() { return visible(false); }

    Mat4 in_parent() const;
    Mat4 in_world() const;
    Vec3 axis(const Vec3& own) const;                  // one of its directions in the world, of length 1
    Bounds bounds() const;                             // of all shapes in it, in its own space

    // How it is painted.
    const Mesh& mesh() const { return mesh_; }
    Part& mesh(const Mesh& mesh) { mesh_ = mesh; return *this; }
    const std::shared_ptr<Material>& material() const { return material_; }
    Part& material(std::shared_ptr<Material> material) { material_ = std::move(material); return *this; }
    int priority() const { return priority_; }
    Part& priority(int priority);                      // -10 to 4: the order of what shines through
    bool hides() const { return hides_; }
    Part& hides(bool hides) { hides_ = hides; return *this; } // what lies behind it; false for glows, shells and glass
    bool both_sides() const { return both_sides_; }
    Part& both_sides(bool both) { both_sides_ = both; return *this; }
    bool faces_camera() const { return faces_camera_; }
    Part& faces_camera(bool faces) { faces_camera_ = faces; return *this; } // a billboard: its z points to the viewer

    const Lamp& lamp() const { return lamp_; }
    Part& lamp(const Lamp& lamp) { lamp_ = lamp; return *this; }

private:
    Part* parent_ = nullptr;
    std::vector<std::unique_ptr<Part>> parts_;
    Vec3 place_ = Vec3(0), scale_ = Vec3(1);
    Turn turn_ = NO_TURN;
    Mesh mesh_;
    std::shared_ptr<Material> material_;
    Lamp lamp_;
    signed char priority_ = 0;
    bool visible_ = true, hides_ = true, both_sides_ = false, faces_camera_ = false;
};
