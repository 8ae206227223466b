// The numbers behind the quads: points of strokes, sizes of boxes. All patches share one texture, in which each of them
// rents a stretch.
#pragma once
#include "platform/graphics/Graphics.h"

#include <memory>

struct Texel {
    uint32_t word[4] = {};

    Texel() = default;
    Texel(float a, float b, float c, float d);
    static Texel point(Vec2 place, float width, uint32_t colour);
};

class MarkRange {
public:
    MarkRange() = default;
    explicit MarkRange(const std::vector<Texel>& texels);
    MarkRange(MarkRange&& other) noexcept : start_(other.start_), count_(other.count_) { other.count_ = 0; }
    MarkRange& operator=(MarkRange&& other) noexcept;
    ~MarkRange();
    uint32_t start() const { return start_; }

private:
    uint32_t start_ = 0, count_ = 0;
};

namespace marks {

void bind(int slot);                                   // sends what has changed before

}
