#include "platform/textures/Texture.h"

#include "base/files.h"
#include "base/log.h"
#include "platform/delivery/Delivery.h"
#include "platform/textures/PictureFile.h"
#include "platform/textures/TextureSource.h"

#include <algorithm>
#include <unordered_map>

namespace {

constexpr float PIXELS_ON_CARD = 14e6f;                // of packaged pictures, beside what is seen right now
constexpr int64_t RIGHT_NOW = 3;                       // pictures of the window

struct Loaded {
    Texture texture;
    bool there = false;                                // whether there was a file
};

std::unordered_map<std::string, Loaded>& loaded() {
    static std::unordered_map<std::string, Loaded> known;
    return known;
}

// What nobody has seen for the longest time leaves the card; its file brings it back.
void make_room() {
    std::vector<Texture::Source*> there;
    float sum = 0;
    for (const auto& [file, entry] : loaded()) {
        Texture::Source* source = entry.texture.source().get();
        if (!source || !source->id) continue;
        there.push_back(source);
        sum += source->size.x * source->size.y;
    }
    std::sort(there.begin(), there.end(), [](const auto* a, const auto* b) { return a->seen < b->seen; });
    for (Texture::Source* source : there) {
        if (sum <= PIXELS_ON_CARD || source->seen + RIGHT_NOW > graphics::counts().shown) return;
        sum -= source->size.x * source->size.y;
        source->leave_card();
    }
}

}


Texture::Source::~Source() { leave_card(); }

void Texture::Source::leave_card() {
    if (id && context == graphics::context()) graphics::drop_texture(id);
    id = 0;
}

void Texture::Source::make(bool small_copies) {
    context = graphics::context();
    shape = {graphics::Format::Colour, int(size.x), int(size.y), 0, small_copies};
    id = graphics::make_texture(shape);
}

void Texture::Source::write(const Image& pixels) {
    graphics::write_texture(id, shape, 0, 0, pixels.width(), pixels.height(), pixels.premultiplied().data());
    if (shape.small_copies) graphics::make_small_copies(id);
}

void Texture::Source::send() {
    if (!file.empty() && !delivery::is_here(std::string(file.view()))) return wait();
    const Image pixels = file.empty() ? image : Image::load(file);
    if (!pixels && !file.empty()) log_error_once("Картинка повреждена: " + file);
    make(pixels.smooth_small);
    if (pixels) write(pixels);
    if (!file.empty()) make_room();
}

// Clear until its file arrives.
void Texture::Source::wait() {
    make(false);
    delivery::send_for(std::string(file.view()), [waiting = weak_from_this()] {
        auto source = waiting.lock();
        if (!source) return;
        source->leave_card();
        ++source->version;
    });
}

void Texture::Source::take(graphics::Id target, bool small_copies, const Rect* part) {
    if (lost()) make(small_copies), part = nullptr;
    graphics::copy_target(target, id, shape.small_copies, part);
    ++version;
}

void Texture::Source::update(const Image& pixels) {
    image = pixels;
    ++version;
    if (!lost()) write(pixels);
}

void Texture::Source::bind(int slot, uint8_t sampling) {
    seen = graphics::counts().shown;
    if (lost()) send();
    graphics::bind_texture(slot, id, shape, sampling);
}


Texture Texture::of_size(Vec2 size) {
    Texture texture;
    texture.source_ = std::make_shared<Source>();
    texture.source_->size = size;
    texture.region_ = Rect({}, size);
    return texture;
}

Texture Texture::load(std::string_view name) {
    const std::string file = picture_file(name);
    Loaded& entry = loaded()[file];
    if (entry.texture || entry.there == packaged::exists(file)) return entry.texture;

    entry.there = true;
    const auto bytes = packaged::read(file);
    const Vec2 size = bytes ? Image::size_of(*bytes) : Vec2();
    if (size.x <= 0) return {};
    Texture texture = of_size(size);
    texture.source_->file = file;
    entry.texture = texture;
    return texture;
}

bool Texture::exists(std::string_view name) { return packaged::exists(picture_file(name)); }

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
    source_->update(image);
}

void Texture::forget(std::string_view name) { loaded().erase(picture_file(name)); }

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
