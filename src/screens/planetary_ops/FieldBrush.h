// What all painters of the field share: canvas, state, how it lies on the map, and the strokes and stamps they have in
// common. A point is in parts of the map, a place in units of the view; sizes are shares of `span`.
#pragma once
#include "base/palette.h"
#include "kit/PhoneSizes.h"
#include "platform/canvas/Canvas.h"
#include "rules/planetary_ops/Field.h"
#include "screens/planetary_ops/WorldLook.h"
#include "screens/planetary_ops/FieldMotion.h"

#include <map>
#include <memory>

namespace FieldColours {

inline constexpr Colour GOLD = Colour::hex(0xe8cd88);          // deuterium, harvester, specialist
inline constexpr Colour CYAN = Colour::hex(0x97dce0);          // own machines and sites
inline constexpr Colour LIME = Colour::hex(0xc7ed8e);          // the relay, what is chosen
inline constexpr Colour RED = Colour::hex(0xffa086);           // raiders, danger
inline constexpr Colour PLUM = Colour::hex(0xf2b27a);          // the rival
inline constexpr Colour ROUTE = Colour::hex(0xa7cfda);
inline constexpr Colour STONE = Colour::hex(0xb4cbd0);
inline constexpr Colour INK = Colour::hex(0x0d181f);           // under every line, so that it reads on ice and on basalt
inline Colour health_colour(float hp) { return hp < 40 ? palette::RED : hp < 70 ? GOLD : CYAN; }

}

// A picture of equal cells.
class FieldSheet {
public:
    FieldSheet(std::string_view file, int columns, int rows);
    explicit operator bool() const { return bool(picture_); }
    Texture cell(int column, int row) const;
    Texture cell(int number) const { return cell(number % columns_, number / columns_); }

private:
    Texture picture_;
    int columns_, rows_;
};

// All sheets of the field. They are large, and go when the operation is over.
struct FieldArt {
    FieldSheet terrain{"surface-biomes", 4, 2}, roster{"field-roster", 4, 2}, fx{"combat-fx", 4, 2};
    FieldSheet raiders{"raid-objects", 4, 2}, machines{"biome-machines", 4, 2}, yard{"industrial-yard", 4, 2};
    FieldSheet deposits{"deuterium-fields", 4, 2}, ground{"field-surface-atlas", 4, 2}, drones{"construction-drones", 4, 2};
    FieldSheet collector{"rival-collector", 8, 6}, rival{"rival-yard", 4, 2};

    static const FieldArt& get();
    static void release();
    static const FieldSheet& drive(Landing::Unit unit, Landing::Vehicle role = Landing::Vehicle::Standard);   // 8 headings, 4 steps
    static const FieldSheet& stages(const Text& structure);                                             // 20 stages

private:
    std::map<Text, FieldSheet> drives_, stages_;
    static std::unique_ptr<FieldArt>& kept();
};

struct FieldBrush {
    Canvas& canvas;
    const Field& field;
    const FieldMotion& motion;
    Vec2 size;
    float span;                                        // the measure of every piece: a building is about one wide
    bool still;                                        // reduced motion
    const FieldArt& art = FieldArt::get();
    const WorldLook& look = WorldLook::of(field.biome);

    static constexpr float SQUASH = 0.55f;             // of circles on the ground
    static constexpr float ROLL_OUT = 1.7f;            // when the machines leave the headquarters that has just landed
    static float span_of(Vec2 size);

    Vec2 at(Vec2 point) const { return point * size; }
    bool sees(Vec2 point) const { return field.fog.sees(point); }
    bool knows(Vec2 point) const { return field.fog.explored(point); }
    float letters() const { return std::max(UiKit::readable(12), std::clamp(std::round(span * 0.12f), 12.0f, 17.0f)); }

    // Pieces stand with their foot on a place.
    void stand(const Texture& cell, Vec2 foot, float width, float share = 0.7f, float alpha = 1) const;
    void stamp(int effect, Vec2 middle, float width, float alpha, float turn = 0) const;
    void lay(int patch, Vec2 middle, Vec2 dimensions, float alpha, float angle = 0) const;     // on the ground, melting away at its rim
    void shadow(Vec2 middle, float radius) const;

    // Light on dark worlds: the ground itself gets brighter.
    void pool(Vec2 middle, float radius, const Colour& colour = {1, 0.93f, 0.80f}) const;
    void beam(Vec2 from, float heading, float length) const;
    void glare(Vec2 middle, float radius, const Colour& colour) const;     // in the air, by day too

    // Signs, always with ink below.
    void dashed(Vec2 a, Vec2 b, float dash, const Colour& colour, float width = 1.5f) const;
    void ring(Vec2 middle, float radius, float from, float to, const Colour& colour, float width = 1.8f) const;     // flat on the ground
    void chevron(Vec2 tip, Vec2 way, float arm, const Colour& colour, float width = 2) const;
    void caption(Vec2 baseline, const Text& text, const Colour& colour) const;
    void threat(Landing::Raider kind, Vec2 middle, const Colour& colour, float scale = 1) const;
    void bar(Vec2 middle, float width, float share, const Colour& colour) const;

private:
    Vec2 terrain_uv(Vec2 place) const;
    void lit_mesh(const std::vector<Vec2>& points, const std::vector<uint32_t>& triangles, const std::vector<Colour>& colours) const;
};

// The region of a picture that covers a view without stretching.
Rect covering(Vec2 picture, Vec2 view);

namespace FieldDrawing {

void ground(const FieldBrush& brush);                  // all that lies flat
void rival(const FieldBrush& brush);
void help(const FieldBrush& brush);                    // of the world's specialist
void structure(const FieldBrush& brush, Landing::Building building, Vec2 point);
void caption(const FieldBrush& brush, Landing::Building building, Vec2 point);       // its name, and how it is
void descent(const FieldBrush& brush);
void builders(const FieldBrush& brush);
void vehicle(const FieldBrush& brush, Landing::Unit unit, Vec2 point);
void raider(const FieldBrush& brush, const Field::Hostile& hostile);
void bursts(const FieldBrush& brush);
void sites(const FieldBrush& brush);                   // where something may be built
void signs(const FieldBrush& brush);                   // above the fog: orders, danger, objectives

}
