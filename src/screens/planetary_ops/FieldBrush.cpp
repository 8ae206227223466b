#include "screens/planetary_ops/FieldBrush.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/Type.h"
#include "platform/textures/Image.h"

using namespace FieldColours;

FieldSheet::FieldSheet(std::string_view file, int columns, int rows)
    : picture_(Texture::load("planetary_ops/art/" + Text(file) + ".webp")), columns_(columns), rows_(rows) {}

Texture FieldSheet::cell(int column, int row) const {
    if (!picture_) return {};
    const Vec2 side = picture_.size() / Vec2{float(columns_), float(rows_)};
    return picture_.cell({side * Vec2{float(column), float(row)}, side});
}

std::unique_ptr<FieldArt>& FieldArt::kept() {
    static std::unique_ptr<FieldArt> art;
    if (!art) art = std::make_unique<FieldArt>();
    return art;
}

const FieldArt& FieldArt::get() { return *kept(); }

void FieldArt::release() { kept().reset(); }

const FieldSheet& FieldArt::drive(Landing::Unit unit, Landing::Vehicle role) {
    const bool made = unit == Landing::Unit::Reserve, escort = unit == Landing::Unit::Guard || (made && role == Landing::Vehicle::Standard);
    const Text name = escort ? Text("escort") : made ? word_of(role) : word_of(unit);
    return kept()->drives_.try_emplace(name, (name + "-drive").view(), 8, 4).first->second;
}

const FieldSheet& FieldArt::stages(const Text& structure) {
    return kept()->stages_.try_emplace(structure, ("build-" + structure + "-20").view(), 5, 4).first->second;
}

Rect covering(Vec2 picture, Vec2 view) {
    const float scale = std::max(view.x / picture.x, view.y / picture.y);
    return {(picture - view / scale) / 2, view / scale};
}

// Up to a view of 1530 units the largest span is 110; wider ones show the same picture, only larger.
float FieldBrush::span_of(Vec2 size) { return clamp(std::min(0.34f * size.y, 0.17f * size.x), 47.0f, std::max(110.0f, 0.072f * size.x)); }


// ---- pieces ----

void FieldBrush::stand(const Texture& cell, Vec2 foot, float width, float share, float alpha) const {
    if (!cell) return;
    const Vec2 extent = {width, width * cell.size().y / cell.size().x};
    canvas.texture(cell, {foot - extent * Vec2{0.5f, share}, extent}, look.pieces.faded(alpha));
}

void FieldBrush::stamp(int effect, Vec2 middle, float width, float alpha, float turn) const {
    if (alpha < 0.015f || !art.fx) return;
    canvas.push(middle, turn);
    canvas.texture(art.fx.cell(effect), {-width / 2, -width / 2, width, width}, {1, 1, 1, std::min(alpha, 1.0f)});
    canvas.pop();
}

void FieldBrush::lay(int patch, Vec2 middle, Vec2 dimensions, float alpha, float angle) const {
    constexpr int SECTORS = 20;
    constexpr float INNER = 0.34f, OUTER = 0.49f;
    if (alpha <= 0.01f || !art.ground) return;

    static const auto disc = [] {
        struct { std::vector<Vec2> points{{0, 0}}, uvs; std::vector<uint32_t> triangles; } made;
        for (int i = 0; i < SECTORS; ++i)
            for (float radius : {INNER, OUTER}) made.points.push_back(Vec2::from_angle(float(TAU) * float(i) / SECTORS, radius));
        for (Vec2 point : made.points) made.uvs.push_back(point + Vec2{0.5f, 0.5f});
        for (uint32_t i = 0; i < SECTORS; ++i) {
            const uint32_t a = 1 + 2 * i, b = 1 + 2 * ((i + 1) % SECTORS);
            for (uint32_t corner : {0u, a, b, a, a + 1, b + 1, a, b + 1, b}) made.triangles.push_back(corner);
        }
        return made;
    }();
    std::vector<Colour> colours(disc.points.size(), look.ground.lightened(0.2f).with_alpha(std::min(alpha, 1.0f)));
    for (size_t i = 2; i < colours.size(); i += 2) colours[i].a = 0;
    canvas.push(middle, angle, dimensions);
    canvas.mesh(disc.points, disc.triangles, colours, disc.uvs, art.ground.cell(patch));
    canvas.pop();
}

void FieldBrush::shadow(Vec2 middle, float radius) const {
    canvas.ellipse(middle + Vec2{0.1f * radius, 0.1f * radius}, radius, 0.36f * radius, {0, 0.01f, 0.03f, 0.18f});
    canvas.ellipse(middle + Vec2{0, 0.04f * radius}, 0.76f * radius, 0.20f * radius, {0, 0.01f, 0.03f, 0.36f});
}


// ---- light ----

Vec2 FieldBrush::terrain_uv(Vec2 place) const {
    const Vec2 picture = art.terrain.cell(field.biome).size();
    const Rect shown = covering(picture, size);
    return (shown.position() + place / size * shown.size()) / picture;
}

void FieldBrush::lit_mesh(const std::vector<Vec2>& points, const std::vector<uint32_t>& triangles,
                          const std::vector<Colour>& colours) const {
    std::vector<Vec2> uvs;
    for (Vec2 point : points) uvs.push_back(terrain_uv(point));
    canvas.mesh(points, triangles, colours, uvs, art.terrain.cell(field.biome));
}

void FieldBrush::pool(Vec2 middle, float radius, const Colour& colour) const {
    constexpr uint32_t SECTORS = 20, RINGS = 4;
    const float strength = (1 - look.day) * colour.a;
    if (strength <= 0.02f) return;
    std::vector<Vec2> points = {middle};
    std::vector<Colour> colours = {colour.with_alpha(strength)};
    std::vector<uint32_t> triangles;
    for (uint32_t ring = 1; ring <= RINGS; ++ring) {
        const float away = float(ring) / RINGS, fade = (1 - away * away) * (1 - away * away);
        for (uint32_t i = 0; i < SECTORS; ++i) {
            points.push_back(middle + Vec2::from_angle(float(TAU) * float(i) / SECTORS, radius * away) * Vec2{1, SQUASH});
            colours.push_back(colour.with_alpha(strength * fade));
            const uint32_t next = (i + 1) % SECTORS, own = 1 + (ring - 1) * SECTORS;
            if (ring == 1) for (uint32_t corner : {0u, own + i, own + next}) triangles.push_back(corner);
            else for (uint32_t corner : {own - SECTORS + i, own + i, own + next, own - SECTORS + i, own + next, own - SECTORS + next})
                triangles.push_back(corner);
        }
    }
    lit_mesh(points, triangles, colours);
    glare(middle, radius, colour.with_alpha(0.34f * strength));
}

// Light in the air, for grounds so dark that they hardly answer.
void FieldBrush::glare(Vec2 middle, float radius, const Colour& colour) const {
    static const Texture soft = Texture::from(Image::radial(64, {1, 1, 1, 1}, {1, 1, 1, 0}));
    canvas.texture(soft, {middle - Vec2{radius, radius * SQUASH}, Vec2{2 * radius, 2 * radius * SQUASH}}, colour, Blend::Add);
}

void FieldBrush::beam(Vec2 from, float heading, float length) const {
    constexpr uint32_t RAYS = 8, STEPS = 4;
    const float strength = 1 - look.day;
    if (strength <= 0.02f) return;
    std::vector<Vec2> points;
    std::vector<Colour> colours;
    std::vector<uint32_t> triangles;
    for (uint32_t step = 0; step <= STEPS; ++step) {
        const float far = float(step) / STEPS;
        for (uint32_t ray = 0; ray <= RAYS; ++ray) {
            const float side = 2 * float(ray) / RAYS - 1;
            points.push_back(from + Vec2::from_angle(heading + side * 0.42f, length * (0.12f + 0.88f * far)) * Vec2{1, SQUASH});
            colours.push_back({1, 0.95f, 0.82f, strength * (1 - side * side) * (1 - far) * (1 - far)});
            if (step == 0 || ray == 0) continue;
            const uint32_t d = step * (RAYS + 1) + ray, b = d - RAYS - 1;
            for (uint32_t corner : {b - 1, b, d, b - 1, d, d - 1}) triangles.push_back(corner);
        }
    }
    lit_mesh(points, triangles, colours);
    for (Colour& colour : colours) colour.a *= 0.30f;
    canvas.mesh(points, triangles, colours);
}


// ---- signs ----

void FieldBrush::dashed(Vec2 a, Vec2 b, float dash, const Colour& colour, float width) const {
    canvas.dashed(a, b, dash, INK.with_alpha(0.55f * colour.a), width + 2);
    canvas.dashed(a, b, dash, colour, width);
}

void FieldBrush::ring(Vec2 middle, float radius, float from, float to, const Colour& colour, float width) const {
    canvas.push(middle, 0, {1, SQUASH});
    canvas.arc({}, radius, from, to, INK.with_alpha(0.7f * colour.a), width + 2.6f);
    canvas.arc({}, radius, from, to, colour, width);
    canvas.pop();
}

void FieldBrush::chevron(Vec2 tip, Vec2 way, float arm, const Colour& colour, float width) const {
    const Vec2 points[] = {tip - way.rotated(0.6f) * arm, tip, tip - way.rotated(-0.6f) * arm};
    canvas.polyline(points, INK.with_alpha(0.7f * colour.a), width + 2.2f);
    canvas.polyline(points, colour, width);
}

void FieldBrush::caption(Vec2 baseline, const Text& text, const Colour& colour) const {
    const float letters = this->letters(), width = UiKit::FONT_BOLD.width(text, letters);
    const Vec2 from = {clamp(baseline.x - width / 2, 3.0f, std::max(size.x - width - 3, 3.0f)), baseline.y};
    canvas.text_outline(UiKit::FONT_BOLD, from, text, letters, 4.4f, INK.with_alpha(0.85f));
    canvas.text(UiKit::FONT_BOLD, from, text, letters, colour);
}

void FieldBrush::threat(Landing::Raider kind, Vec2 middle, const Colour& colour, float scale) const {
    canvas.push(middle, 0, {scale, scale});
    if (kind == Landing::Raider::Supply) {
        canvas.polyline(std::vector<Vec2>{{-5, -3}, {0, 1}, {5, -3}}, colour, 2);
        canvas.polyline(std::vector<Vec2>{{-4, 1}, {0, 4}, {4, 1}}, colour, 1.5f);
    } else if (kind == Landing::Raider::Jammer) {
        canvas.arc({}, 4.5f, 1.1f * float(PI), 1.9f * float(PI), colour, 1.6f);
        canvas.disc({0, 1}, 2, colour);
    } else {
        canvas.polyline(std::vector<Vec2>{{-4, 3}, {0, -4}, {4, 3}}, colour, 1.6f, true);
    }
    canvas.pop();
}

void FieldBrush::bar(Vec2 middle, float width, float share, const Colour& colour) const {
    const Rect track = {middle.x - width / 2, middle.y - 2, width, 4};
    canvas.rect(track.grown(1.5f), INK.with_alpha(0.85f));
    canvas.rect({track.x, track.y, width * clamp(share, 0.0f, 1.0f), 4}, colour);
}
