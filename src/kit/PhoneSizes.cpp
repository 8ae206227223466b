#include "kit/PhoneSizes.h"

#include "platform/tree/Stage.h"

#include <algorithm>
#include <cmath>

namespace UiKit {

namespace {

constexpr float PHONE_WIDTH = 700, SMALLER = 0.85f, LEAST_TEXT = 11, THUMB = 40;
constexpr Vec2 SMALLEST = {360, 640};                  // where these hold
constexpr float SAME_PIXEL = 0.2f;                     // how far it may differ from the one that a view was made for

}

// Upright windows are enlarged: however many pixels they have, there is no room for more than on a phone.
bool is_phone() {
    const Stage* window = stage_if_any();
    return window && !is_flat_phone() && std::min(window->pixels().x, window->size().x) < PHONE_WIDTH;
}

bool is_tablet() { return is_phone() && stage().pixels().x >= PHONE_WIDTH; }

bool is_flat_phone() {
    const Stage* window = stage_if_any();
    return window && Stage::is_flat_phone(window->whole());
}

bool is_low_phone() { return is_handheld() && stage().pixels().y < PHONE_WIDTH; }

bool is_handheld() { return is_phone() || is_flat_phone(); }

// The smallest phones show as much as larger ones, and all of it smaller. Where a unit is more than a pixel everything is larger, and
// these lengths with it.
float px(float pixels) {
    const Stage* window = stage_if_any();
    if (!window) return pixels;
    const float small = window->pixels().x / (is_flat_phone() ? SMALLEST.y : SMALLEST.x);
    return pixels * std::clamp(small, 0.5f, 1.0f) / std::clamp(window->scale(), 0.2f, 1.0f);
}

float on_phone(float pixels, float units) { return is_handheld() ? px(pixels) : units; }

float pixel() { return on_phone(1, 0); }

bool still_suits(float made_for) { return std::fabs(pixel() - made_for) <= SAME_PIXEL * made_for; }

float readable(float size) { return is_handheld() ? std::max(size, std::ceil(px(std::max(SMALLER * size, LEAST_TEXT)))) : size; }

float touchable(float length) { return is_handheld() ? std::max(length, px(length)) : length; }

float for_thumb(float length) { return is_handheld() ? std::max(length, px(THUMB)) : length; }

}
