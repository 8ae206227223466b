// A colour of four real channels, straight alpha, display space. Components above 1 are allowed.
#pragma once
#include "base/values.h"

struct Colour {
    float r = 0, g = 0, b = 0, a = 1;

    Colour() = default;
    constexpr Colour(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    constexpr Colour(const Colour& c, float alpha) : r(c.r), g(c.g), b(c.b), a(alpha) {}
    friend bool operator==(const Colour&, const Colour&) = default;

    // "#rrggbb", "rrggbb" or with two digits of alpha; anything else gives `otherwise`.
    static Colour from(std::string_view text, const Colour& otherwise = {1, 1, 1, 1});
    static bool valid(std::string_view text);
    static constexpr Colour hex(uint32_t rrggbb, float alpha = 1) {
        return {float(rrggbb >> 16 & 255) / 255, float(rrggbb >> 8 & 255) / 255, float(rrggbb & 255) / 255, alpha};
    }
    static Colour hsv(float hue, float saturation, float value, float alpha = 1);

    Text to_hex(bool with_alpha = false) const;        // "rrggbb"
    float hue() const;
    float saturation() const;
    float value() const { return r > g ? (r > b ? r : b) : (g > b ? g : b); }
    float luminance() const { return 0.2126f * r + 0.7152f * g + 0.0722f * b; }

    Colour with_alpha(float alpha) const { return {r, g, b, alpha}; }
    Colour faded(float by) const { return {r, g, b, a * by}; }
    Colour mix(const Colour& other, float t) const;    // all four channels
    Colour mix_rgb(const Colour& other, float t) const;  // keeps its own alpha
    Colour darkened(float by) const { return {r * (1 - by), g * (1 - by), b * (1 - by), a}; }
    Colour lightened(float by) const { return {r + (1 - r) * by, g + (1 - g) * by, b + (1 - b) * by, a}; }
    Colour over(const Colour& below) const;
    Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
};
