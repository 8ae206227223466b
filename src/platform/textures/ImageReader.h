// Reads a picture in small steps, so that nobody has to wait for all of a large one at once.
#pragma once
#include "platform/textures/Image.h"

#include <memory>

class ImageReader {
public:
    explicit ImageReader(std::string bytes, const Rect& part = {0, 0, 1, 1});   // as shares of it; less work than all of it
    ~ImageReader();

    int width() const { return int(part_.w); }         // 0: this is no picture
    int height() const { return int(part_.h); }

    // `pixels`: room for all of them, the same at each step. False: nothing is left to do.
    bool step(uint8_t* pixels);
    bool broken() const { return broken_; }

private:
    struct Webp;

    std::string bytes_;
    Vec2 whole_;
    Rect part_;                                        // in pixels
    bool broken_ = false;
    std::unique_ptr<Webp> webp_;
};
