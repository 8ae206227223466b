#include "screens/colony/art/Roofs.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/text.h"

#include <cmath>
#include <map>

namespace {

constexpr int64_t PAINTED_LEVELS = 3;
constexpr float STRETCH = 1.08f;
constexpr const char* FOLDER = "assets/art/roofs/";
constexpr const char* OTHER = "depot_1";
Catalogue pictures("assets/art/roofs/roofs.json");

float fraction(double value) { return float(value - std::floor(value)); }

Roof load(const Text& name, const Record& entry) {
    const List frame = entry.list("frame");
    Roof roof;
    if (frame.size() < 4) return roof;

    roof.day = Texture::load(fmt("%s%s.webp", FOLDER, name));
    roof.light = Texture::load(fmt("%s%s_light.webp", FOLDER, name));
    const Vec2 from = {float(frame.at(0).real()), float(frame.at(1).real())}, to = {float(frame.at(2).real()), float(frame.at(3).real())};
    const List light = entry.list("light");
    roof.frame = {from, to - from};
    roof.light_frame = {from, Vec2{float(light.at(0).real()), float(light.at(1).real())} - from};
    for (List item : entry.list("motions"))
        roof.items.push_back({Roof::Motion(clamp<int64_t>(item.at(0).whole(), 0, 3)), {float(item.at(1).real()), float(item.at(2).real())},
                              float(item.at(3).real()), Colour::from(item.at(4).text())});
    return roof;
}

std::map<std::string, Roof>& kept() {
    static std::map<std::string, Roof> roofs;
    static const OnReset hook([] { roofs.clear(); });
    return roofs;
}

}


Vec2 Roof::lot(const Rect& plot, Vec2 columns_rows) {
    const Vec2 room = plot.size() / columns_rows;
    const float least = std::min(room.x, room.y);
    return {std::min(room.x, STRETCH * least), std::min(room.y, STRETCH * least)};
}

Rect Roof::at(const Rect& frame, const Rect& plot, Vec2 columns_rows) {
    const Vec2 unit = lot(plot, columns_rows);
    return {plot.center() + frame.position() * unit, frame.size() * unit};
}


const Roof& Roofs::thing(const Text& name) {
    const std::string key(name.view());
    auto found = kept().find(key);
    if (found == kept().end()) found = kept().emplace(key, load(name, pictures.get().record(name))).first;
    return found->second;
}

const Roof& Roofs::of(const Text& building, int64_t level, bool turned) {
    const Text name = fmt("%s_%d", building, clamp<int64_t>(level, 1, PAINTED_LEVELS)), long_way = name + "_turned";
    const Record all = pictures.get();
    const Roof& roof = thing(turned && all.has(long_way) ? long_way : all.has(name) ? name : Text(OTHER));
    return roof ? roof : thing(OTHER);
}

Colour Roofs::soil(const Text& ground) { return Colour::from(pictures.get().record("soils").text(ground), Colour::hex(0x6a6862)); }

void Roofs::draw(Canvas& canvas, const Roof& roof, const Rect& plot, Vec2 columns_rows, const Colour& sun, float lamps) {
    if (roof.day) canvas.texture(roof.day, roof.place(plot, columns_rows), sun);
    if (roof.light && lamps > 0.01f) canvas.texture(roof.light, roof.light_place(plot, columns_rows), {lamps, lamps, lamps, 1}, Blend::Add);
}

void Roofs::draw_item(Canvas& canvas, const Roof::Item& item, Vec2 at, float lot, double time) {
    const double phase = 3.7 * item.at.x + 5.3 * item.at.y, t = time + 7 * phase;
    const float r = std::max(1.0f, item.radius * lot);
    const Colour& c = item.colour;
    if (item.motion == Roof::Motion::Smoke) {
        for (int i = 0; i < 4; ++i) {                  // the wind blows to the upper right
            const float k = fraction(0.16 * t + 0.25 * i), thin = (1 - k) * std::min(1.0f, 5 * k);
            const Vec2 puff = at + Vec2{0.42f * k, -0.5f * k + 0.05f * k * float(std::sin(t + i))} * lot;
            canvas.disc(puff, r * (1.1f + 3.4f * k), {0.86f, 0.87f, 0.9f, 0.3f * thin}, {0.86f, 0.87f, 0.9f, 0});
        }
    } else if (item.motion == Roof::Motion::Blink) {
        const float light = float(clamp(1.6 * std::sin(2.6 * t) - 0.4, 0.0, 1.0));
        if (light > 0) canvas.disc(at, 5 * r, c.with_alpha(0.5f * light), c.with_alpha(0));
    } else if (item.motion == Roof::Motion::Pulse) {
        const float k = fraction(0.35 * t);
        canvas.circle(at, r * (0.25f + 0.75f * k), c.lightened(0.3f).with_alpha(0.6f * (1 - k)), std::max(1.0f, 0.01f * lot));
    } else {
        const float from = float(std::fmod(0.9 * t, 6.2832));
        canvas.arc(at, 0.9f * r, from, from + 0.8f, c.lightened(0.4f).with_alpha(0.6f), std::max(1.0f, 0.12f * r));
    }
}
