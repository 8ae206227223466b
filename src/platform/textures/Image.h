// Pixels in memory: four bytes each, straight alpha, rows from the top. Made or decoded, changed, written.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"

#include <cstdint>
#include <string>
#include <vector>

class Image {
public:
    Image() = default;
    Image(int width, int height, const Colour& fill = {0, 0, 0, 0});

    static Image load(std::string_view file);          // a packaged picture; empty when missing or broken
    static Image load(std::string_view file, const Rect& part);   // as shares of it; less work than all of it
    static Image decode(std::string_view bytes);       // PNG or WebP, recognised by content
    static Vec2 size_of(std::string_view bytes);       // read from the head; zero when cut off or of another kind
    static Image radial(int size, const Colour& center, const Colour& rim);

    explicit operator bool() const { return width_ > 0; }
    int width() const { return width_; }
    int height() const { return height_; }
    uint8_t* at(int x, int y) { return &bytes_[(size_t(y) * size_t(width_) + size_t(x)) * 4]; }
    const uint8_t* at(int x, int y) const { return &bytes_[(size_t(y) * size_t(width_) + size_t(x)) * 4]; }
    Colour get(int x, int y) const;                    // outside it is clear
    void set(int x, int y, const Colour& colour);

    Image resized(int width, int height) const;        // bilinear; shrinking averages
    Image part(const Rect& area) const;

    std::vector<uint8_t> premultiplied() const;        // as textures hold it
    void from_premultiplied();                         // what came from there, in place

    std::string to_png() const;
    std::string to_webp(float quality = 100) const;    // 100 is lossless

    bool smooth_small = true;                          // textures made from it get mipmaps

private:
    int width_ = 0, height_ = 0;
    std::vector<uint8_t> bytes_;
};
