#include "screens/body/BodyPaint.h"

#include "platform/delivery/Delivery.h"
#include "platform/textures/Image.h"
#include "rules/body/PlanetTextures.h"

namespace {

constexpr size_t MOST_PAGES = 3, MOST_TILES = 12;

// What was made last, the oldest dropped first.
template <class T>
class LastFew {
public:
    explicit LastFew(size_t most) : most_(most) {}

    template <class Make>
    const T& get(const Text& name, Make make) {
        for (const auto& [known, thing] : kept_)
            if (known == name) return thing;
        if (kept_.size() == most_) kept_.erase(kept_.begin());
        kept_.emplace_back(name, make());
        return kept_.back().second;
    }

private:
    size_t most_;
    std::vector<std::pair<Text, T>> kept_;
};

// A tile becomes a picture of its own, so that it can wrap round a sphere.
Texture cut(const Text& path, const PlanetTextures::Picture& tile) {
    static LastFew<Image> pages(MOST_PAGES);
    static LastFew<Texture> tiles(MOST_TILES);
    return tiles.get(path, [&] {
        const Vec2 page = Texture::load(tile.file).size();
        const Rect part = {tile.part.position() * page, tile.part.size() * page};
        Texture cut = Texture::from(Image(int(part.w), int(part.h)));
        delivery::send_for(std::string(tile.file.view()), [cut, part, file = tile.file]() mutable {
            const Image& page = pages.get(file, [&] { return Image::load(file); });
            if (page) cut.update(page.part(part));
        });
        return cut;
    });
}

Material::Setting setting(const Value& value) {
    const List rgb = value.list();
    if (value.kind() == Kind::Flag) return value.flag();
    if (rgb.missing()) return float(value.real());
    return Colour{float(rgb.at(0).real()), float(rgb.at(1).real()), float(rgb.at(2).real())};
}

}


Colour body_paint::colour(const Record& values, Key name, const Colour& otherwise) {
    return values.has(name) ? std::get<Colour>(setting(values.get(name))) : otherwise;
}

float body_paint::number(const Record& values, Key name, float otherwise) {
    return float(values.real(name, otherwise));
}

void body_paint::lay(Material& material, const Record& values) {
    for (auto [name, value] : values) material.set(name, setting(value));
}

std::shared_ptr<Material> body_paint::material(const char* shader, const Record& values) {
    auto made = Material::of(shader);
    lay(*made, values);
    return made;
}

Texture body_paint::map(const Text& path) {
    const PlanetTextures::Picture picture = PlanetTextures::picture(path);
    if (!picture) return {};
    return picture.part == Rect(0, 0, 1, 1) ? Texture::load(picture.file) : cut(path, picture);
}
