// A row of numbers for each node on the screen: what moves, fades or is clipped changes nothing else.
// Behind the row of a node with a material lie the material's values.
#pragma once
#include "base/colour.h"
#include "platform/canvas/Shaders.h"

class NodeTable {
public:
    ~NodeTable();

    struct Clip { Vec2 center, half_size = {1e6f, 1e6f}; float radius = 0; };   // pixels; at first it holds everything

    void clear() { rows_.clear(); }
    int add(const Transform& to_pixels, uint32_t marks, const Clip& clip, const Colour& tint);
    void add_values(const shaders::Program& program, const Material& material, Vec2 size);
    int size() const { return int(rows_.size()); }
    uint64_t look(int from_row) const;                 // a sum of the rows from there on; equal ones have the same
    void bind(int slot);                               // sends what has changed

private:
    struct Row { float number[16] = {}; };
    static constexpr int ABREAST = 64, TURNS = 3;      // the card may still read the table of the frame before

    void send();

    std::vector<Row> rows_, sent_;
    graphics::Id textures_[TURNS] = {};
    graphics::Shape shape_{graphics::Format::Reals, ABREAST * 4, 0};
    int turn_ = 0, context_ = 0;
};
