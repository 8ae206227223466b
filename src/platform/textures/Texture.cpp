#include "platform/textures/Texture.h"

#include "base/files.h"
#include "base/log.h"
#include "platform/textures/TextureSource.h"

#include <unordered_map>

namespace {

std::unordered_map<std::string, Texture>& loaded() {
    static std::unordered_map<std::string, Texture> known;
    return known;
}

// Clear pixels keep no colour that could shine through a soft edge.
std::vector<uint8_t> premultiplied(const Image& image) {
    std::vector<uint8_t> out(size_t(image.width()) * size_t(image.height()) * 4);
    const uint8_t* from = image.at(0, 0);
    for (size_t i = 0; i < out.size(); i += 4) {
        const uint32_t alpha = from[i + 3];
        for (size_t c = i; c < i + 3; ++c) out[c] = uint8_t((from[c] * alpha + 127) / 255);
        out[i + 3] = uint8_t(alpha);
    }
    return out;
}

}


Texture::Source::~Source() {
    if (id && context == graphics::context()) graphics::drop_texture(id);
}

void Texture::Source::make(bool small_copies) {
    context = graphics::context();
    shape = {graphics::Format::Colour, int(size.x), int(size.y), 0, small_copies};
    id = graphics::make_texture(shape);
}

void Texture::Source::send() {
    const Image pixels = file.empty() ? image : Image::load(file);
    if (!pixels && !file.empty()) log_error_once("Картинка повреждена: " + file);
    make(pixels.smooth_small);
    if (!pixels) return;
    graphics::write_texture(id, shape, 0, 0, pixels.width(), pixels.height(), premultiplied(pixels).data());
    if (shape.small_copies) graphics::make_small_copies(id);
}

void Texture::Source::bind(int slot, uint8_t sampling) {
    const bool is_new = context != graphics::context() || (!id && graphics::ready());
    if (is_new) send();
    graphics::bind_texture(slot, id, shape, sampling);
}


Texture Texture::of_size(Vec2 size) {
    Texture texture;
    texture.source_ = std::make_shared<Source>();
    texture.source_->size = size;
    texture.region_ = Rect({}, size);
    return texture;
}

Texture Texture::load(std::string_view file) {
    auto [known, fresh] = loaded().try_emplace(std::string(file));
    if (!fresh) return known->second;

    const auto bytes = packaged::read(file);
    const Vec2 size = bytes ? Image::size_of(*bytes) : Vec2();
    if (size.x <= 0) return {};
    known->second = of_size(size);
    known->second.source_->file = file;
    return known->second;
}

bool Texture::exists(std::string_view file) { return packaged::exists(file); }

Texture Texture::from(const Image& image) {
    if (!image) return {};
    Texture texture = of_size({float(image.width()), float(image.height())});
    texture.source_->image = image;
    return texture;
}

void Texture::update(const Image& image) {
    if (!source_ || Vec2{float(image.width()), float(image.height())} != source_->size) {
        *this = from(image);
        return;
    }
    source_->image = image;
    ++source_->version;
    if (!source_->id || source_->context != graphics::context()) return;
    graphics::write_texture(source_->id, source_->shape, 0, 0, image.width(), image.height(), premultiplied(image).data());
    if (source_->shape.small_copies) graphics::make_small_copies(source_->id);
}

void Texture::forget_missing() {
    std::erase_if(loaded(), [](const auto& entry) { return !entry.second; });
}

void Texture::forget(std::string_view file) { loaded().erase(std::string(file)); }

Texture Texture::cell(const Rect& part) const {
    Texture cut = *this;
    cut.region_ = part.moved(region_.position()).clipped(region_);
    return cut;
}

Texture Texture::atlas() const {
    Texture whole = *this;
    if (source_) whole.region_ = Rect({}, source_->size);
    return whole;
}
