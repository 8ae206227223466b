#include "platform/textures/Image.h"

#include "base/numbers.h"

#include <array>

namespace {

uint8_t byte(float channel) { return uint8_t(clamp(channel, 0.0f, 1.0f) * 255 + 0.5f); }

void put(uint8_t* pixel, const Colour& colour) {
    pixel[0] = byte(colour.r);
    pixel[1] = byte(colour.g);
    pixel[2] = byte(colour.b);
    pixel[3] = byte(colour.a);
}

// The pixels of the old picture that make one of the new one, and their shares.
struct Span { int first = 0; std::vector<float> shares; };

Span span_of(int index, int from, int to) {
    const float step = float(from) / float(to);
    const float reach = std::max(1.0f, step), center = (float(index) + 0.5f) * step;
    Span span;
    span.first = std::max(0, int(std::floor(center - reach)));
    const int last = std::min(from - 1, int(std::ceil(center + reach)));
    float sum = 0;
    for (int i = span.first; i <= last; ++i) {
        span.shares.push_back(std::max(0.0f, 1 - std::fabs(float(i) + 0.5f - center) / reach));
        sum += span.shares.back();
    }
    for (float& share : span.shares) share /= sum;
    return span;
}

}


Image::Image(int width, int height, const Colour& fill) {
    if (width <= 0 || height <= 0) return;
    width_ = width;
    height_ = height;
    bytes_.resize(size_t(width) * size_t(height) * 4);
    if (fill == Colour(0, 0, 0, 0)) return;
    for (size_t i = 0; i < bytes_.size(); i += 4) put(&bytes_[i], fill);
}

Image Image::radial(int size, const Colour& center, const Colour& rim) {
    Image image(size, size);
    const float middle = float(size) / 2;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float distance = Vec2{float(x) + 0.5f - middle, float(y) + 0.5f - middle}.length() / middle;
            image.set(x, y, center.mix(rim, std::min(1.0f, distance)));
        }
    return image;
}

Colour Image::get(int x, int y) const {
    if (x < 0 || y < 0 || x >= width_ || y >= height_) return {0, 0, 0, 0};
    const uint8_t* pixel = at(x, y);
    return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, float(pixel[3]) / 255};
}

void Image::set(int x, int y, const Colour& colour) {
    if (x >= 0 && y >= 0 && x < width_ && y < height_) put(at(x, y), colour);
}

// Colours are weighed by their alpha, so that clear pixels leave no rim.
Image Image::resized(int width, int height) const {
    Image out(width, height);
    if (!out || !*this) return out;

    std::vector<Span> columns;
    for (int x = 0; x < width; ++x) columns.push_back(span_of(x, width_, width));
    for (int y = 0; y < height; ++y) {
        const Span rows = span_of(y, height_, height);
        for (int x = 0; x < width; ++x) {
            float sum[4] = {};
            for (size_t j = 0; j < rows.shares.size(); ++j)
                for (size_t i = 0; i < columns[size_t(x)].shares.size(); ++i) {
                    const uint8_t* pixel = at(columns[size_t(x)].first + int(i), rows.first + int(j));
                    const float alpha = float(pixel[3]) / 255 * columns[size_t(x)].shares[i] * rows.shares[j];
                    for (int c = 0; c < 3; ++c) sum[c] += float(pixel[c]) / 255 * alpha;
                    sum[3] += alpha;
                }
            if (sum[3] > 0) out.set(x, y, {sum[0] / sum[3], sum[1] / sum[3], sum[2] / sum[3], sum[3]});
        }
    }
    out.smooth_small = smooth_small;
    return out;
}

Image Image::part(const Rect& area) const {
    const Rect inside = area.clipped({0, 0, float(width_), float(height_)});
    const int left = int(inside.x), top = int(inside.y);
    Image out(int(inside.w), int(inside.h));
    for (int y = 0; y < out.height_; ++y) std::copy_n(at(left, top + y), size_t(out.width_) * 4, out.at(0, y));
    out.smooth_small = smooth_small;
    return out;
}

// Clear pixels keep no colour that could shine through a soft edge.
std::vector<uint8_t> Image::premultiplied() const {
    static const auto products = [] {                  // by alpha and channel, since dividing all of them takes long
        std::vector<std::array<uint8_t, 256>> all(256);
        for (size_t alpha = 0; alpha < 256; ++alpha)
            for (size_t channel = 0; channel < 256; ++channel) all[alpha][channel] = uint8_t((channel * alpha + 127) / 255);
        return all;
    }();
    std::vector<uint8_t> out(bytes_);
    for (uint8_t *pixel = out.data(), *end = pixel + out.size(); pixel != end; pixel += 4) {
        if (pixel[3] == 255) continue;                 // most of them
        const auto& times_alpha = products[pixel[3]];
        for (int channel = 0; channel < 3; ++channel) pixel[channel] = times_alpha[pixel[channel]];
    }
    return out;
}

void Image::from_premultiplied() {
    for (size_t i = 0; i < bytes_.size(); i += 4) {
        const int alpha = bytes_[i + 3];
        for (size_t c = i; c < i + 3 && alpha > 0; ++c) bytes_[c] = uint8_t(std::min(255, (bytes_[c] * 255 + alpha / 2) / alpha));
    }
}
