// All of a colony under the sector rule that does not move: the land, four slabs with their streets and lots, the bridges
// between them, deposits and the buildings. Drawn anew when something is built, raised or taken down.
#pragma once
#include "platform/tree/Node.h"
#include "screens/colony/Footprint.h"
#include "screens/colony/SectorPlan.h"

#include <map>

class SectorGround : public Fluent<SectorGround> {
public:
    using Cell = ColonyLogic::Cell;

    struct Standing {
        Cell at;
        Rect room;
        Footprint footprint;
        bool is_site = false, hidden = false;          // hidden: it is just appearing, and drawn by whoever shows that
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
    void show_colony(const Record& colony, const Record& taken, const SectorPlan& plan, std::vector<Standing> buildings);

    const std::vector<Standing>& buildings() const { return buildings_; }
    const std::vector<Street>& streets() const { return streets_; }
    const std::vector<Bridge>& bridges() const { return bridges_; }
    static std::vector<Vec2> border(const Rect& deck);

protected:
    void draw(Canvas& canvas) override;

private:
    void find_streets();
    void find_bridges();
    void draw_land(Canvas& canvas);
    void draw_textured(Canvas& canvas, Points outline, const Colour& tint);
    void draw_slab(Canvas& canvas, size_t sector);
    void draw_bridge(Canvas& canvas, const Bridge& bridge);
    void draw_deck(Canvas& canvas, size_t sector);
    void draw_lot(Canvas& canvas, Cell cell, size_t sector);
    void draw_deposits(Canvas& canvas);
    void draw_site(Canvas& canvas, const Standing& site);
    void draw_title(Canvas& canvas, size_t sector);
    int64_t built_in(size_t sector) const;
    bool is_taken(Cell cell) const { return taken_.has(ColonyLogic::cell_key(cell.x, cell.y)); }
    float chance(int64_t a, int64_t b, int64_t c) const;

    Record colony_, taken_;
    SectorPlan plan_;
    std::vector<Standing> buildings_;
    std::vector<Street> streets_;
    std::vector<Bridge> bridges_;
    Texture ground_;
    int64_t seed_ = 0;
};
