#include "screens/research/TextScale.h"

#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float DESK_SCALE = 0.95f, READABLE = 11;

}

TextScale TextScale::now() {
    if (!stage_if_any()) return {};

    TextScale scale;
    scale.pixels = std::clamp(1 / UiKit::px(1), 0.25f, 1.0f);
    scale.mode = UiKit::is_phone() ? Phone : scale.pixels < DESK_SCALE ? Land : Desk;
    return scale;
}

float TextScale::font(float base) const {
    float readable = std::ceil(READABLE / pixels);
    if (mode == Desk) return base;
    return std::max(base, mode == Phone ? readable : readable + std::max(base - READABLE, 0.0f));
}

float TextScale::height(float base, float least_pixels) const {
    return mode == Desk ? base : std::max(base, std::ceil(least_pixels / pixels));
}
