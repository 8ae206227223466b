// What a colony under the sector rule stands on: the land, four terraces above it with their streets and lots, the bridges
// between them, and deposits. Drawn anew when something is built, raised or taken down.
#pragma once
#include "platform/tree/Node.h"
#include "screens/colony/art/Roofs.h"
#include "screens/colony/art/SectorPlan.h"
#include "screens/colony/art/SectorSun.h"

class SectorGround : public Fluent<SectorGround> {
public:
    struct Standing {
        Cell at;
        Rect plot;
        Vec2 columns_rows = {1, 1};
        Roof roof;
        int64_t level = 1;
        bool is_site = false, raised = false;          // raised: its next level is on its way
        bool hidden = false;                           // it is just appearing, and drawn by whoever shows that
    };
    struct Street {
        std::vector<Vec2> segments;                    // in pairs; lit ones
        Colour colour;
    };
    struct Bridge {
        Vec2 from, to;
        Colour first, second;
    };

    SectorGround() { pointer(Pointer::Ignore); }
    void show_colony(const ColonyLogic::Colony& colony, const SectorPlan& plan, const SectorSun& sun, std::vector<Standing> buildings);

    // For a layer above the traffic.
    void draw_building(Canvas& canvas, const Standing& building) const;
    void draw_signs(Canvas& canvas) const;
    void draw_title(Canvas& canvas, size_t sector) const;

    const std::vector<Standing>& buildings() const { return buildings_; }
    const std::vector<Street>& streets() const { return streets_; }
    const std::vector<Bridge>& bridges() const { return bridges_; }
    const SectorSun& sun() const { return sun_; }
    const Colour& soil() const { return soil_; }
    static std::vector<Vec2> border(const Rect& deck);

protected:
    void draw(Canvas& canvas) override;

private:
    void find_streets();
    void find_bridges();
    void draw_land(Canvas& canvas);
    void draw_ravines(Canvas& canvas);
    void draw_stream(Canvas& canvas, const Rect& ravine, bool upright);
    void draw_stones(Canvas& canvas);
    void draw_tiled(Canvas& canvas, const Texture& texture, Vec2 tile, Points outline, Colours tints);
    void draw_textured(Canvas& canvas, Points outline, Colours tints);
    void draw_embers(Canvas& canvas);
    void draw_terrace(Canvas& canvas, size_t sector);
    void draw_cliff(Canvas& canvas, Points outline, float high);
    void draw_bridge(Canvas& canvas, const Bridge& bridge);
    void draw_deck(Canvas& canvas, size_t sector);
    void draw_streets(Canvas& canvas, size_t sector, const Rect& lots);
    void draw_free_lot(Canvas& canvas, Cell cell, size_t sector);
    void draw_plot(Canvas& canvas, const Rect& plot, size_t sector, bool is_site);
    void draw_deposits(Canvas& canvas);
    int64_t built_in(size_t sector) const;
    bool is_taken(Cell cell) const { return ColonyLogic::in_grid(cell) && !colony_.is_free(cell); }
    Colour lit(const Colour& colour) const { return colour * Colour(sun_.tint, 1); }
    float chance(int64_t a, int64_t b, int64_t c) const;

    ColonyLogic::Colony colony_;
    SectorPlan plan_;
    SectorSun sun_;
    std::vector<Standing> buildings_;
    std::vector<Street> streets_;
    std::vector<Bridge> bridges_;
    Texture ground_, relief_;
    Colour soil_, embers_;                             // of the ground on the whole, and what glows in its depths
    int64_t seed_ = 0;
};
