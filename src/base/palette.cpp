#include "base/palette.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace palette {

namespace {

struct Named {
    const char* name;
    Colour colour;
};

constexpr Named RESOURCES[] = {
    {"metal", WHITE},
    {"water", CYAN},
    {"volatiles", LIME},
    {"he3", COSMIC},
    {"energy", Colour::hex(0xffd27a)},
    {"science", LILAC},
    {"exotic", MAGENTA},
    {"plasma", Colour::hex(0x9d6bff)},
};

constexpr Named DIRECTIONS[] = {
    {"ship", CYAN},
    {"base", NEON_BLUE},
    {"planets", Colour::hex(0x6fb6ff)},
    {"life", LIME},
    {"resources", Colour::hex(0x9fc4ff)},
    {"cybernetics", Colour::hex(0xc77dff)},
    {"ai", LILAC},
    {"hybrid", Colour::hex(0x8f8bff)},
    {"fields", COSMIC},
    {"longevity", Colour::hex(0x7fe0e6)},
};

constexpr Named SCREENS[] = {
    {"galaxy", Colour::hex(0x4d6bff)},
    {"system", Colour::hex(0x2f8bff)},
    {"body", Colour::hex(0x3fa8ff)},
    {"base", Colour::hex(0x2f8bff)},
    {"colony", Colour::hex(0x36b4ff)},
    {"ship", Colour::hex(0x5a7dff)},
    {"fleet", Colour::hex(0x3d9bff)},
    {"hub", Colour::hex(0x5a8cff)},
    {"research", Colour::hex(0x7a6bff)},
    {"united", Colour::hex(0x8a5cd6)},
    {"chat", Colour::hex(0x35c2ff)},
};

constexpr Colour TIERS[] = {Colour::hex(0x8fa3c4), NEON_BLUE, Colour::hex(0x9d6bff), Colour::hex(0x58d0ff), Colour::hex(0xf0b45c)};

Colour named(std::span<const Named> colours, const Text& name, const Colour& otherwise) {
    for (const Named& entry : colours)
        if (name == entry.name) return entry.colour;
    return otherwise;
}

float light(float channel) {
    return channel <= 0.03928f ? channel / 12.92f : std::pow((channel + 0.055f) / 1.055f, 2.4f);
}

float luminance(const Colour& c) {
    return 0.2126f * light(c.r) + 0.7152f * light(c.g) + 0.0722f * light(c.b);
}

}


Colour of_resource(const Text& id) {
    return named(RESOURCES, id, WHITE);
}


Colour of_direction(const Text& direction) {
    return named(DIRECTIONS, direction, CYAN);
}


Colour of_screen(const Text& screen) {
    return named(SCREENS, screen, CYAN);
}


Colour of_tier(int64_t tier) {
    return TIERS[clamp<int64_t>(tier, 1, 5) - 1];
}


float contrast(const Colour& a, const Colour& b) {
    auto [darker, lighter] = std::minmax({luminance(a), luminance(b)});
    return (lighter + 0.05f) / (darker + 0.05f);
}

}
