// What lies below the suns of the galaxy map: far stars, haze, links between neighbours, the sector grid.
#pragma once
#include "screens/galaxy/Chart.h"

// Reckoned once for each list of suns and range.
struct Backdrop {
    struct FarStar { Vec2 at; float radius, alpha; };  // `at` in parts of the map's size
    struct Link { int64_t a, b; };

    std::vector<FarStar> far_stars;
    std::vector<Link> links;
    Vec2 heart;                                        // the middle of all suns on view

    Backdrop();
    void survey(const Chart& chart);

    void draw_far_stars(Canvas& canvas, const Chart& chart) const;
    void draw_chart(Canvas& canvas, const Chart& chart) const;

private:
    void draw_haze(Canvas& canvas, const Chart& chart) const;
    void draw_links(Canvas& canvas, const Chart& chart) const;
};

void draw_sectors(Canvas& canvas, const Chart& chart);

struct SectorSign {
    Text text;
    Vec2 baseline;
    Rect room() const { return {baseline.x - 2, baseline.y - 10, 18, 12}; }
};
std::vector<SectorSign> sector_signs(const Chart& chart);      // letters along the top, numbers along the left
void draw_sector_signs(Canvas& canvas, const Chart& chart);
