// PNG and WebP, in both directions.
#include "base/files.h"
#include "platform/textures/ImageReader.h"
#include "platform/textures/PictureFile.h"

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

bool decode_png(std::string_view bytes, uint8_t* pixels) {
    png_image head = {};
    head.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&head, bytes.data(), bytes.size())) return false;
    head.format = PNG_FORMAT_RGBA;
    if (png_image_finish_read(&head, nullptr, pixels, 0, nullptr)) return true;
    png_image_free(&head);
    return false;
}

Image read_all(std::string bytes, const Rect& part) {
    ImageReader reader(std::move(bytes), part);
    Image image(reader.width(), reader.height());
    while (image && reader.step(image.at(0, 0))) {}
    return reader.broken() ? Image() : std::move(image);
}

}


// Decodes as much as the bytes that it was given so far allow. What lies outside the part is skipped over, not painted, and
// no colour of its neighbours shines into it.
struct ImageReader::Webp {
    WebPDecoderConfig config;
    WebPIDecoder* decoder = nullptr;
    size_t given = 0;

    Webp(const Rect& part, bool whole, uint8_t* pixels) {
        if (!WebPInitDecoderConfig(&config)) return;
        const int width = int(part.w), height = int(part.h);
        if (!whole) {
            config.options.no_fancy_upsampling = 1;
            config.options.use_cropping = 1;
            config.options.crop_left = int(part.x);
            config.options.crop_top = int(part.y);
            config.options.crop_width = width;
            config.options.crop_height = height;
        }
        config.output.colorspace = MODE_RGBA;
        config.output.is_external_memory = 1;
        config.output.u.RGBA = {pixels, width * 4, size_t(width) * size_t(height) * 4};
        decoder = WebPIDecode(nullptr, 0, &config);
    }
    ~Webp() { WebPIDelete(decoder); }

    VP8StatusCode go_on(std::string_view bytes) {
        constexpr size_t STEPS = 32, SMALLEST = 1024;
        given = std::min(bytes.size(), given + std::max(bytes.size() / STEPS, SMALLEST));
        return WebPIUpdate(decoder, raw(bytes), given);
    }
};

ImageReader::ImageReader(std::string bytes, const Rect& part)
    : bytes_(std::move(bytes)), whole_(Image::size_of(bytes_)), part_(part.position() * whole_, part.size() * whole_) {}

ImageReader::~ImageReader() = default;

bool ImageReader::step(uint8_t* pixels) {
    const bool whole = part_.size() == whole_;
    if (is_webp(bytes_)) {
        if (!webp_) webp_ = std::make_unique<Webp>(part_, whole, pixels);
        const VP8StatusCode status = webp_->go_on(bytes_);
        if (status == VP8_STATUS_SUSPENDED && webp_->given < bytes_.size()) return true;
        broken_ = status != VP8_STATUS_OK;
    } else if (whole) {
        broken_ = !decode_png(bytes_, pixels);
    } else {
        Image all(int(whole_.x), int(whole_.y));
        broken_ = !decode_png(bytes_, all.at(0, 0));
        const Image cut = all.part(part_);
        std::copy_n(cut.at(0, 0), size_t(cut.width()) * size_t(cut.height()) * 4, pixels);
    }
    return false;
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

Image Image::decode(std::string_view bytes) { return read_all(std::string(bytes), {0, 0, 1, 1}); }

Image Image::load(std::string_view name) { return load(name, {0, 0, 1, 1}); }

Image Image::load(std::string_view name, const Rect& part) {
    return read_all(packaged::read(picture_file(name)).value_or(""), part);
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
