#include "platform/canvas/MarkStore.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr uint32_t ACROSS = 1024, STEP = 8;            // texels in a row; ranges begin at multiples of STEP

uint32_t bits(float real) {
    uint32_t word;
    std::memcpy(&word, &real, 4);
    return word;
}

uint32_t rounded(uint32_t count) { return (count + STEP - 1) / STEP * STEP; }

struct Store {
    struct Gap { uint32_t start, count; };

    std::vector<Texel> texels;
    std::vector<Gap> gaps;                             // by start
    std::vector<uint8_t> changed;                      // rows
    bool any_changed = false;
    graphics::Id texture = 0;
    graphics::Shape shape{graphics::Format::Wholes, int(ACROSS), 0};
    int context = 0;

    uint32_t rent(uint32_t count) {
        auto gap = std::find_if(gaps.begin(), gaps.end(), [&](const Gap& g) { return g.count >= count; });
        if (gap == gaps.end()) {
            grow(count);
            gap = gaps.end() - 1;
        }
        const uint32_t start = gap->start;
        gap->start += count;
        gap->count -= count;
        if (gap->count == 0) gaps.erase(gap);
        return start;
    }

    void grow(uint32_t count) {
        const uint32_t before = uint32_t(texels.size());
        const uint32_t rows = (std::max({before * 2, before + count, 64 * ACROSS}) + ACROSS - 1) / ACROSS;
        texels.resize(size_t(rows) * ACROSS);
        changed.assign(rows, 1);
        any_changed = true;
        give_back(before, uint32_t(texels.size()) - before);
    }

    void give_back(uint32_t start, uint32_t count) {
        auto next = std::lower_bound(gaps.begin(), gaps.end(), start, [](const Gap& g, uint32_t at) { return g.start < at; });
        next = gaps.insert(next, {start, count});
        if (next + 1 != gaps.end() && next->start + next->count == (next + 1)->start) {
            next->count += (next + 1)->count;
            gaps.erase(next + 1);
        }
        if (next != gaps.begin() && (next - 1)->start + (next - 1)->count == next->start) {
            (next - 1)->count += next->count;
            gaps.erase(next);
        }
    }

    void write(uint32_t start, const std::vector<Texel>& added) {
        std::copy(added.begin(), added.end(), texels.begin() + start);
        for (size_t row = start / ACROSS; row <= (start + added.size() - 1) / ACROSS; ++row) changed[row] = 1;
        any_changed = true;
    }

    void send() {
        const int rows = int(changed.size());
        if (context != graphics::context() || shape.height != rows) {
            if (context == graphics::context()) graphics::drop_texture(texture);
            context = graphics::context();
            shape.height = rows;
            texture = graphics::make_texture(shape);
            std::fill(changed.begin(), changed.end(), 1);
            any_changed = true;
        }
        if (!any_changed) return;
        for (int from = 0; from < rows;) {
            int to = from;
            while (to < rows && changed[size_t(to)]) ++to;
            if (to > from) graphics::write_texture(texture, shape, 0, from, int(ACROSS), to - from, &texels[size_t(from) * ACROSS]);
            from = to + 1;
        }
        std::fill(changed.begin(), changed.end(), 0);
        any_changed = false;
    }
};

// Never destroyed: patches that outlive main() still give their ranges back.
Store& store() {
    static Store& only = *new Store;
    return only;
}

}


Texel::Texel(float a, float b, float c, float d) : word{bits(a), bits(b), bits(c), bits(d)} {}

Texel Texel::point(Vec2 place, float width, uint32_t colour) {
    Texel texel(place.x, place.y, width, 0);
    texel.word[3] = colour;
    return texel;
}

MarkRange::MarkRange(const std::vector<Texel>& texels) {
    if (texels.empty()) return;
    count_ = rounded(uint32_t(texels.size()));
    start_ = store().rent(count_);
    store().write(start_, texels);
}

MarkRange& MarkRange::operator=(MarkRange&& other) noexcept {
    std::swap(start_, other.start_);
    std::swap(count_, other.count_);
    return *this;
}

MarkRange::~MarkRange() {
    if (count_ > 0) store().give_back(start_, count_);
}

void marks::bind(int slot) {
    if (store().texels.empty()) store().grow(1);
    store().send();
    graphics::bind_texture(slot, store().texture, store().shape);
}
