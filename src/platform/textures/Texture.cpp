#include "platform/textures/Texture.h"

#include "base/files.h"
#include "base/log.h"
#include "platform/delivery/Delivery.h"
#include "platform/textures/PictureFile.h"
#include "platform/textures/TextureSource.h"

#include <unordered_map>

namespace {

constexpr size_t UNUSED_PIXELS = 4 << 20;              // of pictures that nobody holds, kept in case they come back

struct Loaded {
    Texture texture;
    int64_t turn = 0;                                  // higher: asked for later
    bool there = false;                                // whether there was a file
};

std::unordered_map<std::string, Loaded>& loaded() {
    static std::unordered_map<std::string, Loaded> known;
    return known;
}

size_t pixels(const Texture& texture) { return size_t(texture.atlas().size().x) * size_t(texture.atlas().size().y); }

// Forgets what nobody has asked for the longest time.
void make_room() {
    auto unused = [](const Loaded& entry) { return entry.texture && entry.texture.source().use_count() == 1; };
    size_t sum = 0;
    for (const auto& [file, entry] : loaded()) sum += unused(entry) ? pixels(entry.texture) : 0;
    while (sum > UNUSED_PIXELS) {
        auto oldest = loaded().end();
        for (auto i = loaded().begin(); i != loaded().end(); ++i)
            if (unused(i->second) && (oldest == loaded().end() || i->second.turn < oldest->second.turn)) oldest = i;
        sum -= pixels(oldest->second.texture);
        loaded().erase(oldest);
    }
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
}

// Clear until its file arrives.
void Texture::Source::wait() {
    make(false);
    delivery::send_for(std::string(file.view()), [waiting = weak_from_this()] {
        auto source = waiting.lock();
        if (!source) return;
        graphics::drop_texture(std::exchange(source->id, 0));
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
    static int64_t turn = 0;
    const std::string file = picture_file(name);
    Loaded& entry = loaded()[file];
    entry.turn = ++turn;
    if (entry.texture || entry.there == packaged::exists(file)) return entry.texture;

    entry.there = true;
    const auto bytes = packaged::read(file);
    const Vec2 size = bytes ? Image::size_of(*bytes) : Vec2();
    if (size.x <= 0) return {};
    Texture texture = of_size(size);
    texture.source_->file = file;
    entry.texture = texture;
    make_room();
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

void Texture::forget_missing() {
    std::erase_if(loaded(), [](const auto& entry) { return !entry.second.texture; });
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
