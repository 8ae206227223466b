#include "kit/pictures/DossierArt.h"

#include "kit/pictures/CosmicAtlas.h"
#include "kit/resources/ResourceChip.h"

namespace {

constexpr const char *BRIDGE = "scenes/ui/bridge_dossiers.webp", *OBSERVATORY = "scenes/ui/bridge_observatory.webp";
const List STATIONS = List::of("ship", "system", "colony", "dark_matter", "fleet", "hub");
const List EXTRA = List::of("research", "chat", "galaxy");
constexpr int64_t COLUMNS = 3;

Texture cell(const char* file, int64_t index, int64_t rows) {
    const Texture sheet = index < 0 ? Texture() : Texture::load(file);
    if (!sheet) return {};

    const Vec2 size = {sheet.size().x / float(COLUMNS), sheet.size().y / float(rows)};
    return sheet.cell({Vec2{float(index % COLUMNS) * size.x, float(index / COLUMNS) * size.y}, size});
}

}


Texture DossierArt::station(const Text& id) {
    const int64_t extra = EXTRA.find(id);
    return extra < 0 ? cell(BRIDGE, STATIONS.find(id), 2) : cell(OBSERVATORY, extra, 1);
}

Texture DossierArt::resource(const Text& id) {
    if (id == "dark_matter")
        if (const Texture art = station(id)) return art;
    const Texture material = CosmicAtlas::material(id);
    return material ? material : ResourceChip::sample(id);
}
