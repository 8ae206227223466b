#include "platform/textures/Texture.h"

#include "base/files.h"
#include "base/log.h"
#include "platform/delivery/Delivery.h"
#include "platform/textures/ImageReader.h"
#include "platform/textures/PictureFile.h"
#include "platform/textures/TexturePart.h"
#include "platform/textures/TextureSource.h"
#include "platform/window/Device.h"

#include <algorithm>
#include <chrono>
#include <unordered_map>

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds TO_READ(4), MOST_TO_READ(50);      // of each frame
constexpr int SHARE_TO_READ = 8;                       // an eighth, where frames take long anyway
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

float pixels_of(const Texture::Source& source) { return source.size.x * source.size.y; }

std::vector<Texture::Source*> on_card() {
    std::vector<Texture::Source*> there;
    for (const auto& [file, entry] : loaded()) {
        Texture::Source* source = entry.texture.source().get();
        if (source && source->context == graphics::context()) there.push_back(source);
    }
    return there;
}

float pixels_of(const std::vector<Texture::Source*>& sources) {
    float sum = 0;
    for (const Texture::Source* source : sources) sum += pixels_of(*source);
    return sum;
}

// What nobody has seen for the longest time leaves the card; its file brings it back.
void make_room() {
    std::vector<Texture::Source*> there = on_card();
    float sum = pixels_of(there);
    std::sort(there.begin(), there.end(), [](const auto* a, const auto* b) { return a->seen < b->seen; });
    for (Texture::Source* source : there) {
        if (sum <= PIXELS_ON_CARD || source->seen + RIGHT_NOW > graphics::counts().shown) return;
        sum -= pixels_of(*source);
        source->leave_card();
    }
}

struct Reading {
    Clock::duration spent{}, allowed = TO_READ;        // of this frame
    Clock::time_point last_frame;                      // while there was more to read; a screen at rest has no next one
    std::vector<std::shared_ptr<Texture::Source>> wanted;
    int64_t waits = 0;

    // One at a time, into room that is kept: fresh memory can cost more than the reading.
    const Texture::Source* source = nullptr;
    std::unique_ptr<ImageReader> reader;
    std::vector<uint8_t> pixels;

    void begin(const Texture::Source& next) {
        source = &next;
        reader = std::make_unique<ImageReader>(packaged::read(next.file).value_or(""), next.part);
        const size_t room = size_t(reader->width()) * size_t(reader->height()) * 4;
        if (pixels.size() < room) pixels = std::vector<uint8_t>(room);
    }
    void end() {
        source = nullptr;
        reader = nullptr;
    }
};

Reading& reading_now() {
    static Reading& all = *new Reading;                // the last textures go after all else
    return all;
}

struct Spending {
    Clock::time_point began = Clock::now();
    ~Spending() { reading_now().spent += Clock::now() - began; }
};

Texture of_file(const std::string& file, const Rect& part = {0, 0, 1, 1}) {
    const auto bytes = packaged::read(file);
    const Vec2 size = bytes ? Image::size_of(*bytes) : Vec2();
    if (size.x <= 0) return {};
    Texture texture = Texture::of_size({std::floor(part.w * size.x), std::floor(part.h * size.y)});
    texture.source()->file = file;
    texture.source()->part = part;
    return texture;
}

}


Texture::Source::~Source() {
    leave_card();
    if (reading_now().source == this) reading_now().end();
}

void Texture::Source::leave_card() {
    if (id && context == graphics::context()) graphics::drop_texture(id);
    id = 0;
    context = -1;
}

void Texture::Source::make(bool small_copies) {
    context = graphics::context();
    shape = {graphics::Format::Colour, int(size.x), int(size.y), 0, small_copies};
    id = graphics::make_texture(shape);
}

void Texture::Source::write(const Image& rows, int from) {
    graphics::write_texture(id, shape, 0, from, rows.width(), rows.height(), rows.premultiplied().data());
    if (shape.small_copies && from + rows.height() == shape.height) graphics::make_small_copies(id);
}

// False: it may wait, and there was no time left for it.
bool Texture::Source::send(bool may_wait) {
    if (file.empty()) {
        make(image.smooth_small);
        if (image) write(image);
        return true;
    }
    if (!delivery::is_here(std::string(file.view()))) return fetch(), true;
    if (!read(may_wait)) return false;

    Spending time;
    make(true);
    write_what_was_read();
    make_room();
    return true;
}

bool Texture::Source::read(bool may_wait) {
    Reading& now = reading_now();
    for (bool more = true; more;) {
        if (may_wait && now.spent >= now.allowed) return false;
        Spending time;
        if (now.source != this) now.begin(*this);
        more = now.reader->step(now.pixels.data());
    }
    return true;
}

void Texture::Source::write_what_was_read() {
    constexpr int ROWS = 32;
    Reading& now = reading_now();
    const int width = now.reader->width(), height = now.reader->broken() ? 0 : now.reader->height();
    if (height == 0) log_error_once("picture is damaged: " + file);
    for (int y = 0; y < height; y += ROWS) {
        Image rows(width, std::min(ROWS, height - y));
        std::copy_n(&now.pixels[size_t(y) * size_t(width) * 4], size_t(width) * size_t(rows.height()) * 4, rows.at(0, 0));
        if (touch_up) touch_up(rows);
        write(rows, y);
    }
    now.end();
}

// Clear until its file arrives.
void Texture::Source::fetch() {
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

bool Texture::Source::bind(int slot, uint8_t sampling, bool may_wait) {
    seen = graphics::counts().shown;
    if (lost()) {
        const bool waits = may_wait && !device::headless();
        if ((waits && missed_) || !send(waits)) {      // once missed, it comes at the end of a frame: whole, not where something moves
            missed_ = true;
            want();
            ++reading_now().waits;
            return false;
        }
        if (std::exchange(missed_, false)) ++version;
    }
    graphics::bind_texture(slot, id, shape, sampling);
    return true;
}


void Texture::Source::want() {
    if (!device::headless() && !std::exchange(wanted_, true)) reading_now().wanted.push_back(shared_from_this());
}

// False: it takes more frames. What nobody has seen yet comes only where there is room for it.
bool Texture::Source::arrive() {
    const bool fits = seen > 0 || pixels_of(on_card()) + pixels_of(*this) <= PIXELS_ON_CARD;
    if (lost() && fits && delivery::is_here(std::string(file.view()))) {
        if (!send(true)) return false;
        ++version;
        missed_ = false;
    }
    wanted_ = false;
    return true;
}

void Texture::Source::read_wanted() {
    Reading& now = reading_now();
    auto urgency = [&](const auto& one) { return std::tuple(one->seen, one.get() == now.source, -pixels_of(*one)); };
    auto less_urgent = [&](const auto& a, const auto& b) { return urgency(a) < urgency(b); };
    while (!now.wanted.empty() && now.spent < now.allowed) {
        const auto next = std::max_element(now.wanted.begin(), now.wanted.end(), less_urgent);
        if (!(*next)->arrive()) break;
        now.wanted.erase(next);
    }
    now.spent = {};

    const Clock::time_point before = std::exchange(now.last_frame, now.wanted.empty() ? Clock::time_point() : Clock::now());
    const bool goes_on = before != Clock::time_point() && now.last_frame != Clock::time_point();
    now.allowed = goes_on ? std::clamp<Clock::duration>((now.last_frame - before) / SHARE_TO_READ, TO_READ, MOST_TO_READ) : TO_READ;
}

bool Texture::Source::reading() { return !reading_now().wanted.empty(); }

int64_t Texture::Source::waits() { return reading_now().waits; }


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
    entry.texture = of_file(file);
    if (entry.texture) entry.texture.source()->want();
    return entry.texture;
}

Texture texture_part::load(std::string_view name, const Rect& part, void (*touch_up)(Image&)) {
    Texture texture = of_file(picture_file(name), part);
    if (texture) texture.source()->touch_up = touch_up;
    return texture;
}

bool texture_part::is_read(const Texture& texture) {
    if (!texture || device::headless()) return true;

    const std::string file(texture.source()->file.view());
    if (!file.empty() && !delivery::is_here(file)) {
        delivery::send_for(file, [texture] { is_read(texture); });
        return false;
    }
    if (!texture.source()->lost()) return true;

    texture.source()->seen = graphics::counts().shown;
    texture.source()->want();
    return false;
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
