#include "platform/canvas/NodeTable.h"

#include <cstring>

namespace {

void put(const Material::Setting& setting, int parts, float* into) {
    if (const float* real = std::get_if<float>(&setting)) into[0] = *real;
    if (const int* whole = std::get_if<int>(&setting)) into[0] = float(*whole);
    if (const bool* flag = std::get_if<bool>(&setting)) into[0] = *flag ? 1.0f : 0.0f;
    if (const Vec2* pair = std::get_if<Vec2>(&setting)) std::memcpy(into, pair, size_t(std::min(parts, 2)) * 4);
    if (const Colour* colour = std::get_if<Colour>(&setting)) std::memcpy(into, colour, size_t(parts) * 4);
}

}


NodeTable::~NodeTable() {
    if (context_ == graphics::context())
        for (graphics::Id texture : textures_) graphics::drop_texture(texture);
}

int NodeTable::add(const Transform& t, uint32_t marks, const Clip& clip, const Colour& tint) {
    rows_.push_back({{t.a, t.b, t.c, t.d, t.at.x, t.at.y, float(marks), clip.radius, clip.center.x, clip.center.y,
                      clip.half_size.x, clip.half_size.y, tint.r, tint.g, tint.b, tint.a}});
    return int(rows_.size()) - 1;
}

void NodeTable::add_values(const shaders::Program& program, const Material& material, Vec2 size) {
    if (program.rows == 0) return;
    const size_t first = rows_.size();
    rows_.resize(first + size_t(program.rows));
    float* numbers = rows_[first].number;
    for (const shaders::Value& value : program.values) {
        std::copy(value.initial.begin(), value.initial.end(), numbers + value.at);
        if (const Material::Setting* setting = material.find(value.name)) put(*setting, value.parts, numbers + value.at);
        else if (value.name == "size") std::memcpy(numbers + value.at, &size, 8);
    }
}

// Each place has a factor of its own, so that the multiplications of a row need not wait for each other.
uint64_t NodeTable::look(int from_row) const {
    constexpr uint64_t FACTORS[] = {0x9E3779B97F4A7C15, 0xC2B2AE3D27D4EB4F, 0x165667B19E3779F9, 0x27D4EB2F165667C5,
                                    0xD6E8FEB86659FD93, 0xA0761D6478BD642F, 0xE7037ED1A0B428DB, 0x8EBC6AF09C88C6E3};
    static_assert(sizeof(Row) == sizeof FACTORS);
    uint64_t sum = 0;
    for (size_t i = size_t(from_row); i < rows_.size(); ++i) {
        uint64_t words[std::size(FACTORS)], row = 0;
        std::memcpy(words, rows_[i].number, sizeof words);
        for (size_t word = 0; word < std::size(words); ++word) row += words[word] * FACTORS[word];
        sum = (sum ^ row) * FACTORS[0];
        sum ^= sum >> 31;
    }
    return sum;
}

void NodeTable::send() {
    const int lines = std::max(8, (size() + ABREAST - 1) / ABREAST);
    const bool renew = context_ != graphics::context() || lines > shape_.height;
    if (!renew && rows_.size() == sent_.size() && std::memcmp(rows_.data(), sent_.data(), rows_.size() * sizeof(Row)) == 0) return;

    if (renew) {
        if (context_ == graphics::context())
            for (graphics::Id texture : textures_) graphics::drop_texture(texture);
        context_ = graphics::context();
        shape_.height = lines * 2;
        for (graphics::Id& texture : textures_) texture = graphics::make_texture(shape_);
    }
    sent_ = rows_;
    turn_ = (turn_ + 1) % TURNS;
    const int used = (size() + ABREAST - 1) / ABREAST;
    rows_.resize(size_t(used) * ABREAST);              // whole lines go out
    if (used > 0) graphics::write_texture(textures_[turn_], shape_, 0, 0, ABREAST * 4, used, rows_.data());
    rows_.resize(sent_.size());
}

void NodeTable::bind(int slot) {
    send();
    graphics::bind_texture(slot, textures_[turn_], shape_);
}
