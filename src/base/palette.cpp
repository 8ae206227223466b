#include "base/palette.h"

#include "base/numbers.h"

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

constexpr Colour TIERS[] = {Colour::hex(0x8fa3c4), NEON_BLUE, Colour::hex(0x9d6bff), Colour::hex(0x58d0ff), Colour::hex(0xf0b45c)};

Colour named(std::span<const Named> colours, const Text& name, const Colour& otherwise) {
    for (const Named& entry : colours)
        if (name == entry.name) return entry.colour;
    return otherwise;
}

}


Colour of_resource(const Text& id) {
    return named(RESOURCES, id, WHITE);
}


Colour of_direction(const Text& direction) {
    return named(DIRECTIONS, direction, CYAN);
}


Colour of_tier(int64_t tier) {
    return TIERS[clamp<int64_t>(tier, 1, 5) - 1];
}

}
