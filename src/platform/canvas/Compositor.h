// Puts the recordings of all visible nodes on a target. It compares with the last frame: what only moved, faded or was
// clipped anew costs a row of numbers, a frame like the last one costs nothing.
#pragma once
#include "platform/canvas/Canvas.h"
#include "platform/canvas/Material.h"
#include "platform/textures/Image.h"

#include <memory>
#include <vector>

// One node as it stands in this frame, in drawing order. Places are in interface units of the target.
struct Drawn {
    std::shared_ptr<const Recording> recording;        // none with `backdrop`: everything so far is copied for later glass
    Transform transform;
    Colour tint = {1, 1, 1, 1};                        // opacity of all ancestors included
    Rect clip;                                         // empty: not clipped
    float clip_radius = 0;
    std::shared_ptr<Material> material;
    Texture live;                                      // a picture that changes by itself: a 3D view, an offscreen picture
    Rect live_rect;
    bool backdrop = false;
};

class Compositor {
public:
    // Without a window it draws a picture of its own, clear where nothing is.
    explicit Compositor(bool on_window = true);
    ~Compositor();

    // `scale`: real pixels for a unit. Without a display it does the work up to the graphics calls. True: it shows
    // something new.
    bool draw(const std::vector<Drawn>& nodes, Vec2 size, float scale, const Colour& background = {0, 0, 0, 1});
    void show();                                       // the last picture once more, after the window lost it

    // The next picture will differ though no node does: something has just come to rest and gets sharp.
    bool restless() const;

    void small_copies(bool on);                        // of that picture; on at first
    const Texture& picture() const;   // without a window: what was drawn last, for others to draw; a new one when the size changes
    Image image() const;                               // its pixels; empty without a display

    static void smooth(bool on);                       // several samples a pixel, for polygons; off for weak devices

    struct Cost { int draws = 0, programs = 0, quads = 0, joined = 0; };   // joined: recordings put together anew
    const Cost& cost() const;

private:
    struct Work;
    std::unique_ptr<Work> work_;
};
