#include "kit/PhoneSizes.h"

#include "platform/tree/Stage.h"

#include <algorithm>
#include <cmath>

namespace UiKit {

namespace {

constexpr float PHONE_WIDTH = 700, SMALLER = 0.85f, LEAST_TEXT = 11;

}

// Upright windows are enlarged: however many pixels they have, there is no room for more than on a phone.
bool is_phone() {
    const Stage* window = stage_if_any();
    return window && std::min(window->pixels().x, window->size().x) < PHONE_WIDTH;
}

float px(float pixels) {
    const Stage* window = stage_if_any();
    return window ? pixels / std::clamp(window->scale(), 0.2f, 4.0f) : pixels;
}

float on_phone(float pixels, float units) { return is_phone() ? px(pixels) : units; }

float readable(float size) { return is_phone() ? std::max(size, std::ceil(px(std::max(SMALLER * size, LEAST_TEXT)))) : size; }

float touchable(float length) { return is_phone() ? std::max(length, px(length)) : length; }

}
