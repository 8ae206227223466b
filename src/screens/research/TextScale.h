// Sizes of the research views: texts never fall below 11 pixels of the window, nor buttons below what a finger hits.
#pragma once

struct TextScale {
    enum Mode : unsigned char { Desk, Land, Phone };   // Land: a window so small that units shrink, yet not a phone

    Mode mode = Desk;
    float pixels = 1;                                  // for a unit, at most 1

    static TextScale now();

    float font(float base) const;
    float height(float base, float least_pixels = 40) const;
    float unit() const { return font(11) / 11; }       // what paddings, marks and lines grow by
    bool phone() const { return mode == Phone; }
    friend bool operator==(const TextScale&, const TextScale&) = default;
};
