// A page of small drawings, each over its name. The suite finds them by that name and looks at a few pixels.
#pragma once
#include "platform/textures/Image.h"
#include "platform/widgets/Picture.h"

struct Sample {
    const char* name;
    std::function<void(Canvas&)> draw;                 // into SAMPLE
};

constexpr Vec2 SAMPLE = {150, 90};

Node& show_samples(Node& root, std::vector<Sample> samples);

namespace look {

const Colour GROUND = Colour::hex(0x0a1020), PANEL = Colour::hex(0x14243c), WHITE = {1, 1, 1, 1}, MUTED = Colour::hex(0x8d99b5);
const Colour CYAN = Colour::hex(0x3fd0ff), PINK = Colour::hex(0xff60c0), GOLD = Colour::hex(0xffd060);
constexpr Glow NEON = {{1.6f, 5, 9, 14}, {1, 0.3f, 0.14f, 0.07f}};

StyleBox panel(const Colour& border = CYAN);
Texture checkers();

}
