#include "platform/canvas/Frost.h"

#include "base/numbers.h"
#include "platform/canvas/Shaders.h"
#include "platform/textures/TextureSource.h"

namespace {

constexpr float SHARE = 4;                             // as many times smaller than the picture
constexpr int SLOT = shaders::FIRST_SAMPLER;

constexpr const char* VERTEX = R"(#version 300 es
layout(location = 0) in vec2 place;
out highp vec2 v_uv;
void main() {
    v_uv = place;
    gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Four reads of a small mipmap, weighted so that its pixels never show.
constexpr const char* FRAGMENT = R"(#version 300 es
precision highp float;
precision highp int;
in vec2 v_uv;
out vec4 frag;
uniform sampler2D backdrop;
uniform int level;

void main() {
    float l = float(level);
    vec2 n = vec2(textureSize(backdrop, level)), x = v_uv * n - 0.5, i = floor(x), f = x - i, f2 = f * f, f3 = f2 * f, g = 1.0 - f;
    vec2 w0 = g * g * g / 6.0, w1 = (4.0 - 6.0 * f2 + 3.0 * f3) / 6.0, w3 = f3 / 6.0, a = w0 + w1, b = 1.0 - a;
    vec2 lo = (i - 0.5 + w1 / a) / n, hi = (i + 1.5 + w3 / b) / n;
    vec3 c = (textureLod(backdrop, lo, l).rgb * a.x + textureLod(backdrop, vec2(hi.x, lo.y), l).rgb * b.x) * a.y
           + (textureLod(backdrop, vec2(lo.x, hi.y), l).rgb * a.x + textureLod(backdrop, hi, l).rgb * b.x) * b.y;
    frag = vec4(c, 1.0);
}
)";

}

void Frost::forget() {
    if (context_ == graphics::context()) {
        graphics::drop_target(target_);
        graphics::drop_quads(quad_);
    }
    target_ = quad_ = program_ = 0;
}

void Frost::begin(Vec2 size) {
    if (context_ != graphics::context()) forget();
    context_ = graphics::context();
    if (!program_) {
        std::string error;
        program_ = graphics::make_program({"frost", VERTEX, FRAGMENT}, error);
        graphics::use_program(program_);
        for (const graphics::Uniform& uniform : graphics::uniforms(program_)) {
            if (uniform.name == "level") level_place_ = uniform.place;
            else graphics::set_whole(uniform.place, SLOT);
        }
        constexpr graphics::Attribute PLACE[] = {{0, 2, graphics::Attribute::Real, 0}};
        constexpr Vec2 CORNERS[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        quad_ = graphics::make_quads(PLACE, sizeof(Vec2));
        graphics::write_quads(quad_, CORNERS, sizeof CORNERS, false);
    }
    if (target_ && size == size_) return;
    graphics::drop_target(target_);
    target_ = graphics::make_target(int(size.x), int(size.y), 1);
    size_ = size;
}

void Frost::blur(const Texture& backdrop, Texture& into, float scale, const Rect* part) {
    if (!graphics::ready()) return;

    const Vec2 size = {std::ceil(backdrop.size().x / SHARE), std::ceil(backdrop.size().y / SHARE)};
    begin(size);
    if (into.size() != size) into = Texture::of_size(size), part = nullptr;
    Rect box = {{}, size};
    if (part) {
        const Vec2 from = {std::floor(part->x / SHARE), std::floor(part->y / SHARE)};
        box = Rect(from, Vec2{std::ceil(part->right() / SHARE), std::ceil(part->bottom() / SHARE)} - from).clipped(box);
    }
    graphics::draw_into(target_, nullptr);
    graphics::confine(&box);
    backdrop.source()->bind(SLOT, graphics::WholeCopies);
    graphics::use_program(program_);
    graphics::set_whole(level_place_, clamp(int(std::floor(3.5f + std::log2(scale))), 0, 6));
    graphics::draw_quads(quad_, 0, 1);
    into.source()->take(target_, false, &box);
}
