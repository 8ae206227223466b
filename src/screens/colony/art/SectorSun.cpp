#include "screens/colony/art/SectorSun.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/DebugArgs.h"

#include <cmath>

namespace {

constexpr const char* NO_SUN = "rogue";
constexpr Colour NOON = {1, 1, 1, 1}, DUSK = {0.86f, 0.62f, 0.56f, 1}, MIDNIGHT = {0.17f, 0.22f, 0.38f, 1};

}


SectorSun SectorSun::at(float height) {
    const float day = clamp((height + 0.2f) / 0.5f, 0.0f, 1.0f), smooth = day * day * (3 - 2 * day);
    const float dusk = 1 - std::abs(2 * smooth - 1);
    return {MIDNIGHT.mix(NOON, smooth).mix(DUSK, 0.55f * dusk), 1 - smooth, 1 - smooth};
}

// It stays at noon, so that players see well at any hour; worlds without a sun stay dark. For developers, "--sun=-1" holds
// it at midnight.
SectorSun SectorSun::over(const Text& body_id) {
    if (double held = 0; text::read_real(DebugArgs::value("--sun=").view(), held)) return at(float(held));
    return at(text::has(body_id, NO_SUN) ? -1.0f : 1.0f);
}
