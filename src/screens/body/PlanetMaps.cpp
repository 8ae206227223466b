#include "screens/body/PlanetMaps.h"

#include "platform/delivery/Delivery.h"
#include "platform/textures/Image.h"
#include "platform/textures/TexturePart.h"
#include "rules/body/PlanetTextures.h"

#include <algorithm>
#include <deque>
#include <set>

namespace PlanetMaps {

Signal<> arrived;

namespace {

constexpr int64_t MOST_KEPT = 12;                      // besides those that are in use or still being read

// On its page the map has rubbed off on its neighbours, one column deep. Those two are made anew from the next ones, which
// meet on the far side of the globe.
void close_ring(Image& map) {
    const int last = map.width() - 1;
    for (int y = 0; y < map.height(); ++y)
        for (int channel = 0; channel < 3; ++channel) {
            const int west = map.at(last - 1, y)[channel], east = map.at(1, y)[channel];
            map.at(last, y)[channel] = uint8_t((2 * west + east) / 3);
            map.at(0, y)[channel] = uint8_t((west + 2 * east) / 3);
        }
}

// Of those that nobody else holds, the oldest make room for the next.
Texture cut(const Text& path, const PlanetTextures::Picture& map) {
    static std::deque<std::pair<Text, Texture>> kept;
    for (const auto& [known, texture] : kept)
        if (known == path) return texture;

    auto spare = [](const auto& one) { return one.second.source().use_count() == 1; };
    while (std::count_if(kept.begin(), kept.end(), spare) >= MOST_KEPT) kept.erase(std::find_if(kept.begin(), kept.end(), spare));
    kept.emplace_back(path, texture_part::load(map.file, map.part, close_ring));
    return kept.back().second;
}

}


Texture load(const Text& path) {
    const PlanetTextures::Picture map = PlanetTextures::picture(path);
    if (!map) return {};

    const std::string file(map.file.view());
    if (!delivery::is_here(file)) {
        static std::set<std::string> asked_for;
        if (asked_for.insert(file).second) delivery::send_for(file, [] { arrived.emit(); });
        return {};
    }
    return map.part == Rect(0, 0, 1, 1) ? Texture::load(file) : cut(path, map);
}

}
