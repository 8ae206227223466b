// Draws something without a display, to look at its pixels.
#pragma once
#include "platform/canvas/Compositor.h"
#include "platform/graphics/Offscreen.h"

#include <fstream>
#include <functional>

inline Image drawn(const std::vector<Drawn>& nodes, Vec2 size, float scale = 1, const Colour& background = {0, 0, 0, 1}) {
    graphics::start_offscreen();
    Compositor compositor(false);
    compositor.draw(nodes, size, scale, background);
    while (compositor.restless()) compositor.draw(nodes, size, scale, background);
    return compositor.image();
}

inline Image drawn(Vec2 size, const std::function<void(Canvas&)>& draw, float scale = 1, const Colour& background = {0, 0, 0, 1}) {
    Canvas canvas;
    draw(canvas);
    Drawn node;
    node.recording = canvas.take();
    return drawn({node}, size, scale, background);
}

inline void save(const Image& image, const std::string& file) { std::ofstream(file, std::ios::binary) << image.to_png(); }
