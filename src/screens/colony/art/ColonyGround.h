// What a colony stands on: the landscape of its world, a slab cut out of the ground, its tiles and the conduits that run
// from each building to the command centre. Drawn anew only when something was built.
#pragma once
#include "platform/tree/Node.h"
#include "screens/colony/art/ColonyPlan.h"

class ColonyGround : public Fluent<ColonyGround> {
public:
    enum class Terrain : unsigned char { Green, Desert, Ice, Lava, Ore, Deck };

    static Terrain terrain_of(const Text& body_id, bool habitable);
    static Text landscape_of(const Text& body_id, Terrain terrain);    // a picture's file
    static Texture view_of(const ColonyLogic::Colony& colony);      // as one sees it standing there, with all its suns
    static Texture land_of(const ColonyLogic::Colony& colony);      // what lies behind the plot
    static void draw_landscape(Canvas& canvas, const ColonyLogic::Colony& colony, Vec2 size);

    ColonyGround() { pointer(Pointer::Ignore); }
    void show_colony(const ColonyLogic::Colony& colony, const ColonyPlan& plan);

    // The way of a conduit: along the row, then along the middle column.
    static std::array<Vec2, 3> conduit(const ColonyPlan& plan, Cell from);
    static Colour conduit_colour(const Text& building);

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_slab(Canvas& canvas);
    void draw_face(Canvas& canvas, Vec2 a, Vec2 b, float thick, int side);
    void draw_tile(Canvas& canvas, Cell cell);
    void draw_stone(Canvas& canvas, Cell cell);
    void draw_deposits(Canvas& canvas);
    void draw_conduits(Canvas& canvas);
    float chance(int64_t a, int64_t b, int64_t c) const;

    ColonyLogic::Colony colony_;
    ColonyPlan plan_;
    Terrain terrain_ = Terrain::Ore;
    Texture ground_;
    int64_t seed_ = 0;
    Text signature_;
};
