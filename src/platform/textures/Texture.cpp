#include "platform/textures/Texture.h"

#include "base/files.h"
#include "platform/textures/Image.h"

#include <unordered_map>

struct Texture::Source {
    Vec2 size;
    Image image;
    Text file;
};

namespace {

std::unordered_map<std::string, Texture>& loaded() {
    static std::unordered_map<std::string, Texture> known;
    return known;
}

}


Texture Texture::load(std::string_view file) {
    auto [known, fresh] = loaded().try_emplace(std::string(file));
    if (!fresh) return known->second;

    const auto bytes = packaged::read(file);
    const Vec2 size = bytes ? Image::size_of(*bytes) : Vec2();
    if (size.x <= 0) return {};
    Texture& texture = known->second;
    texture.source_ = std::make_shared<Source>();
    texture.source_->size = size;
    texture.source_->file = file;
    texture.region_ = Rect({}, size);
    return texture;
}

bool Texture::exists(std::string_view file) { return packaged::exists(file); }

Texture Texture::from(const Image& image) {
    if (!image) return {};
    Texture texture;
    texture.source_ = std::make_shared<Source>();
    texture.source_->size = {float(image.width()), float(image.height())};
    texture.source_->image = image;
    texture.region_ = Rect({}, texture.source_->size);
    return texture;
}

void Texture::forget_missing() {
    std::erase_if(loaded(), [](const auto& entry) { return !entry.second; });
}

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
