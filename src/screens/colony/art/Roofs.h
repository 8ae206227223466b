// Buildings from above, as forge/roofs has painted them from the plans: what the sun shows of them, the light they give, and
// what moves there. Upright things lean up the picture; shadows fall to the lower right.
#pragma once
#include "base/values.h"
#include "platform/canvas/Canvas.h"

#include <vector>

struct Roof {
    enum class Motion : unsigned char { Smoke, Blink, Pulse, Sweep };

    // Places and sizes are lots, from the middle of the building.
    struct Item {
        Motion motion = Motion::Smoke;
        Vec2 at;
        float radius = 0;
        Colour colour;
    };

    Texture day, light;
    Rect frame, light_frame;
    std::vector<Item> items;

    explicit operator bool() const { return bool(day); }
    // Of its pictures, when it stands on that plot.
    Rect place(const Rect& plot, Vec2 columns_rows) const { return at(frame, plot, columns_rows); }
    Rect light_place(const Rect& plot, Vec2 columns_rows) const { return at(light_frame, plot, columns_rows); }
    static Vec2 lot(const Rect& plot, Vec2 columns_rows);        // how large a lot is there; a little wider than high at most

private:
    static Rect at(const Rect& frame, const Rect& plot, Vec2 columns_rows);
};

namespace Roofs {

const Roof& of(const Text& building, int64_t level, bool turned);  // kept; a plain house for one without a picture
const Roof& thing(const Text& name);                   // a scaffold, "site_large", or stones, "stones_3"
Colour soil(const Text& ground);                       // its colour on the whole

// `sun` shines on it, `lamps` is the strength of its own light.
void draw(Canvas& canvas, const Roof& roof, const Rect& plot, Vec2 columns_rows, const Colour& sun, float lamps);
void draw_item(Canvas& canvas, const Roof::Item& item, Vec2 at, float lot, double time);

}
