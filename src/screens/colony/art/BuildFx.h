// Shows work as it happens: an outline that closes round a new site, light when a building is done or raised, dust where
// one is taken down. A tracker compares what stood there a moment ago with what stands there now.
#pragma once
#include "base/palette.h"
#include "platform/canvas/Canvas.h"
#include "rules/colony/Cells.h"
#include "rules/core/places.h"

namespace BuildFx {

enum class Kind : unsigned char { Start, Complete, Upgrade, Demolish };

struct Effect {
    Kind kind = Kind::Start;
    Cell at;                                           // the first of the building's cells
    Text building;
    bool turned = false;
    int64_t level = 1, from = 1;
    double began = 0;                                  // on the view's clock
};

// What stands and what is being built.
struct Snapshot {
    std::vector<Built> built;
    std::vector<BuildWork> orders;

    const Built* on(Cell at) const;                    // null for none
    bool runs(int64_t task) const;
};

class Tracker {
public:
    void reset(Place place = {});
    Place place() const { return place_; }
    bool update(Snapshot snapshot, double now);        // true: something began or ended. The first one only remembers
    void start(const Effect& effect);

    const std::vector<Effect>& effects() const { return effects_; }
    double phase(Cell at, Kind kind, double now) const;        // seconds since it began; -1 when there is none
    static double phase(const Effect& effect, double now);             // "--fx-phase=0.5" holds all of them there
    double begun(Cell at, double now) const;                           // 0 to 1: so much of a new site's outline is drawn
    double reveal(Cell at, double now) const;                          // 0 to 1 while a new building appears, else -1

private:
    void finish(const BuildWork& order, const Snapshot& snapshot, double now);

    Place place_;
    Snapshot last_;
    bool primed_ = false;
    std::vector<Effect> effects_;
};

double duration(Kind kind);

// On any footprint, its corners in order. `flat` squashes circles: a half for a view at an angle.
void draw_outline(Canvas& canvas, Points outline, float share, double now, const Colour& accent = palette::NEON_BLUE);
Text time_left(double seconds);                        // in days without seconds: the neighbours need room for theirs
void draw_ring(Canvas& canvas, Vec2 centre, float radius, double progress, double seconds, float text_size,
               const Colour& accent = palette::NEON_BLUE);
void draw_end(Canvas& canvas, Points outline, const Effect& effect, double now, const Text& label, float text_size, float flat = 1);

}
