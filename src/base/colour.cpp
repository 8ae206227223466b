#include "base/colour.h"

#include "base/numbers.h"

#include <algorithm>

namespace {

int digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

std::string_view digits_of(std::string_view text) {
    if (!text.empty() && text[0] == '#') text.remove_prefix(1);
    return text;
}

float channel(std::string_view digits, size_t index) {
    return float(digit(digits[index * 2]) * 16 + digit(digits[index * 2 + 1])) / 255;
}

}


bool Colour::valid(std::string_view text) {
    auto digits = digits_of(text);
    if (digits.size() != 6 && digits.size() != 8) return false;
    return std::all_of(digits.begin(), digits.end(), [](char c) { return digit(c) >= 0; });
}


Colour Colour::from(std::string_view text, const Colour& otherwise) {
    if (!valid(text)) return otherwise;
    auto digits = digits_of(text);
    float alpha = digits.size() == 8 ? channel(digits, 3) : 1;
    return {channel(digits, 0), channel(digits, 1), channel(digits, 2), alpha};
}


Text Colour::to_hex(bool with_alpha) const {
    std::string out;
    for (float part : {r, g, b, a}) {
        if (out.size() == 6 && !with_alpha) break;
        int64_t byte = nearest_whole(clamp(part, 0.0f, 1.0f) * 255);
        out += "0123456789abcdef"[byte >> 4];
        out += "0123456789abcdef"[byte & 15];
    }
    return out;
}


Colour Colour::hsv(float hue, float saturation, float value, float alpha) {
    float turn = float(posmod(double(hue), 1.0)) * 6;
    auto part = [&](float offset) {
        float k = std::fmod(offset + turn, 6.0f);
        return value - value * saturation * clamp(std::min(k, 4 - k), 0.0f, 1.0f);
    };
    return {part(5), part(3), part(1), alpha};
}


float Colour::hue() const {
    float most = value(), spread = most - std::min({r, g, b});
    if (spread == 0) return 0;

    float sector = most == r ? (g - b) / spread : most == g ? 2 + (b - r) / spread : 4 + (r - g) / spread;
    return float(posmod(double(sector) / 6, 1.0));
}


float Colour::saturation() const {
    float most = value();
    return most == 0 ? 0 : (most - std::min({r, g, b})) / most;
}


Colour Colour::mix(const Colour& other, float t) const {
    return {r + (other.r - r) * t, g + (other.g - g) * t, b + (other.b - b) * t, a + (other.a - a) * t};
}


Colour Colour::mix_rgb(const Colour& other, float t) const {
    return {mix(other, t), a};
}


Colour Colour::over(const Colour& below) const {
    float seen = below.a * (1 - a), alpha = a + seen;
    if (alpha == 0) return {0, 0, 0, 0};
    return {below.mix(*this, a / alpha), alpha};
}
