// PNG and WebP, in both directions.
#include "base/files.h"
#include "platform/textures/PictureFile.h"
#include "platform/textures/Image.h"

#include <cstring>
#include <png.h>
#include <webp/decode.h>
#include <webp/encode.h>

namespace {

constexpr std::string_view PNG_HEAD = "\x89PNG\r\n\x1a\n", PNG_END = "IEND\xae\x42\x60\x82";
constexpr int LARGEST_SIDE = 16384;

const uint8_t* raw(std::string_view bytes) { return reinterpret_cast<const uint8_t*>(bytes.data()); }

bool is_png(std::string_view bytes) { return bytes.substr(0, PNG_HEAD.size()) == PNG_HEAD; }

bool is_webp(std::string_view bytes) {
    return bytes.size() > 16 && bytes.substr(0, 4) == "RIFF" && bytes.substr(8, 4) == "WEBP";
}

uint32_t big_endian(std::string_view bytes, size_t at) {
    uint32_t value = 0;
    for (size_t i = 0; i < 4; ++i) value = value << 8 | uint8_t(bytes[at + i]);
    return value;
}

uint32_t little_endian(std::string_view bytes, size_t at) {
    uint32_t value = 0;
    for (size_t i = 4; i-- > 0;) value = value << 8 | uint8_t(bytes[at + i]);
    return value;
}

bool decode_png(std::string_view bytes, Image& image) {
    png_image head = {};
    head.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&head, bytes.data(), bytes.size())) return false;
    head.format = PNG_FORMAT_RGBA;
    if (png_image_finish_read(&head, nullptr, image.at(0, 0), 0, nullptr)) return true;
    png_image_free(&head);
    return false;
}

bool decode_webp(std::string_view bytes, Image& image) {
    const size_t room = size_t(image.width()) * size_t(image.height()) * 4;
    return WebPDecodeRGBAInto(raw(bytes), bytes.size(), image.at(0, 0), room, image.width() * 4) != nullptr;
}

// The rest is skipped over, not painted, and no colour of its neighbours shines into it.
Image decode_part_of_webp(std::string_view bytes, const Rect& pixels) {
    Image image(int(pixels.w), int(pixels.h));
    WebPDecoderConfig config;
    if (!image || !WebPInitDecoderConfig(&config)) return {};
    config.options.no_fancy_upsampling = 1;
    config.options.use_cropping = 1;
    config.options.crop_left = int(pixels.x);
    config.options.crop_top = int(pixels.y);
    config.options.crop_width = image.width();
    config.options.crop_height = image.height();
    config.output.colorspace = MODE_RGBA;
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {image.at(0, 0), image.width() * 4, size_t(image.width()) * size_t(image.height()) * 4};
    return WebPDecode(raw(bytes), bytes.size(), &config) == VP8_STATUS_OK ? image : Image();
}

}


Vec2 Image::size_of(std::string_view bytes) {
    int width = 0, height = 0;
    if (is_png(bytes) && bytes.size() > 24 && bytes.substr(bytes.size() - PNG_END.size()) == PNG_END) {
        width = int(std::min<uint32_t>(big_endian(bytes, 16), LARGEST_SIDE + 1));
        height = int(std::min<uint32_t>(big_endian(bytes, 20), LARGEST_SIDE + 1));
    } else if (is_webp(bytes) && little_endian(bytes, 4) <= bytes.size() - 8) {
        if (!WebPGetInfo(raw(bytes), bytes.size(), &width, &height)) return {};
    }
    if (width <= 0 || height <= 0 || width > LARGEST_SIDE || height > LARGEST_SIDE) return {};
    return {float(width), float(height)};
}

Image Image::decode(std::string_view bytes) {
    const Vec2 size = size_of(bytes);
    Image image(int(size.x), int(size.y));
    if (!image) return {};
    return (is_png(bytes) ? decode_png(bytes, image) : decode_webp(bytes, image)) ? image : Image();
}

Image Image::load(std::string_view name) {
    const auto bytes = packaged::read(picture_file(name));
    return bytes ? decode(*bytes) : Image();
}

Image Image::load(std::string_view name, const Rect& part) {
    const auto bytes = packaged::read(picture_file(name));
    const Vec2 size = bytes ? size_of(*bytes) : Vec2();
    const Rect pixels = {part.x * size.x, part.y * size.y, part.w * size.x, part.h * size.y};
    if (size.x <= 0) return {};
    return is_webp(*bytes) ? decode_part_of_webp(*bytes, pixels) : decode(*bytes).part(pixels);
}

std::string Image::to_png() const {
    png_image head = {};
    head.version = PNG_IMAGE_VERSION;
    head.width = png_uint_32(width_);
    head.height = png_uint_32(height_);
    head.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = 0;
    if (!png_image_write_get_memory_size(head, size, 0, bytes_.data(), 0, nullptr)) return {};
    std::string out(size, '\0');
    if (!png_image_write_to_memory(&head, out.data(), &size, 0, bytes_.data(), 0, nullptr)) return {};
    out.resize(size);
    return out;
}

std::string Image::to_webp(float quality) const {
    uint8_t* made = nullptr;
    const size_t size = quality >= 100 ? WebPEncodeLosslessRGBA(bytes_.data(), width_, height_, width_ * 4, &made)
                                       : WebPEncodeRGBA(bytes_.data(), width_, height_, width_ * 4, quality, &made);
    std::string out(reinterpret_cast<const char*>(made), size);
    WebPFree(made);
    return out;
}
