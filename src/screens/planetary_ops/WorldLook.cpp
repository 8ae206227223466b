#include "screens/planetary_ops/WorldLook.h"

#include "rules/planetary_ops/WorldKinds.h"

#include <algorithm>

namespace {

constexpr WorldLook LOOKS[] = {
    // mars
    {{0.91f, 0.92f, 0.89f}, {1, 1, 1}, 1, Colour::hex(0xc89972), Colour::hex(0xb79071), {0.021f, 0.004f}, {1.45f, 4.8f}, 0.63f,
     {{0.11f, 0.73f}, {0.25f, 0.7f}, {0.32f, 0.66f}, {0.35f, 0.58f}, {0.46f, 0.55f}, {0.61f, 0.52f}, {0.68f, 0.48f},
      {0.71f, 0.41f}, {0.85f, 0.35f}}},
    // ice
    {{0.80f, 0.85f, 0.90f}, {1, 1, 1}, 1, Colour::hex(0xbed9e8), Colour::hex(0xa6cbde), {-0.026f, 0.012f}, {2.8f, 3.9f}, 0.77f,
     {{0.17f, 0.72f}, {0.28f, 0.65f}, {0.35f, 0.62f}, {0.41f, 0.55f}, {0.57f, 0.48f}, {0.64f, 0.4f}, {0.73f, 0.36f}, {0.83f, 0.31f}}},
    // earthlike
    {{0.95f, 0.96f, 0.90f}, {1, 1, 1}, 1, Colour::hex(0x899981), Colour::hex(0x759b91), {0.008f, 0.006f}, {2.7f, 2.0f}, 0.58f,
     {{0.22f, 0.63f}, {0.32f, 0.63f}, {0.43f, 0.65f}, {0.48f, 0.61f}, {0.58f, 0.58f}, {0.65f, 0.52f}, {0.76f, 0.48f}, {0.8f, 0.46f}}},
    // vantor planet: no sun at all
    {{0.46f, 0.50f, 0.66f}, {0.90f, 0.93f, 1}, 0, Colour::hex(0x88acb8), Colour::hex(0x9589b2), {-0.003f, -0.017f}, {4.2f, 1.8f}, 0.51f,
     {{0.61f, 0.72f}, {0.7f, 0.66f}, {0.73f, 0.61f}, {0.69f, 0.56f}, {0.55f, 0.53f}, {0.43f, 0.52f}, {0.38f, 0.47f}, {0.53f, 0.44f}}},
    // iron: haze
    {{0.86f, 0.82f, 0.78f}, {1, 0.98f, 0.95f}, 0.8f, Colour::hex(0xa69585), Colour::hex(0x8f929b), {0.014f, -0.002f}, {1.8f, 3.8f}, 0.38f,
     {{0.17f, 0.72f}, {0.28f, 0.66f}, {0.35f, 0.59f}, {0.47f, 0.57f}, {0.56f, 0.55f}, {0.61f, 0.48f}, {0.71f, 0.42f}, {0.73f, 0.37f}}},
    // eyeball: the sun stands on the horizon
    {{0.66f, 0.60f, 0.74f}, {0.96f, 0.93f, 1}, 0.35f, Colour::hex(0x9c8ba9), Colour::hex(0x827f9f), {0.003f, 0.005f}, {1.6f, 2.6f}, 0.68f,
     {{0.23f, 0.65f}, {0.34f, 0.59f}, {0.44f, 0.56f}, {0.53f, 0.47f}, {0.63f, 0.44f}, {0.7f, 0.38f}}},
    // diamond: a small far sun
    {{0.55f, 0.62f, 0.70f}, {0.92f, 0.96f, 1}, 0.15f, Colour::hex(0xabb1a6), Colour::hex(0x799ca6), {0.009f, 0.0f}, {3.2f, 3.7f}, 0.28f,
     {{0.17f, 0.66f}, {0.26f, 0.6f}, {0.31f, 0.53f}, {0.43f, 0.48f}, {0.47f, 0.43f}, {0.54f, 0.4f}, {0.59f, 0.34f}}},
};
static_assert(std::size(LOOKS) == WorldKinds::COUNT);

}

const WorldLook& WorldLook::of(int biome) { return LOOKS[std::clamp(biome, 0, int(WorldKinds::COUNT) - 1)]; }
