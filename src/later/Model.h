// A .glb file: parts with their places, shapes and materials. Read once, and put into any world.
#pragma once
#include "platform/view3d/Part.h"

class Model {
public:
    Model() = default;
    static Model load(std::string_view file);          // packaged, cached; empty when missing or broken
    static Model read(std::string_view bytes);

    explicit operator bool() const { return !nodes_.empty(); }
    Part& add_to(Part& parent) const;                  // the part that holds all of it

private:
    struct Piece { Mesh mesh; std::shared_ptr<Material> material; bool both_sides = false, clear = false; };
    struct Joint {
        int parent = -1;                               // always before it
        Vec3 place = Vec3(0), scale = Vec3(1);
        Turn turn = NO_TURN;
        std::vector<Piece> pieces;
    };
    friend class GlbReader;

    std::vector<Joint> nodes_;
};
