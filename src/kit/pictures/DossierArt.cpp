#include "kit/pictures/DossierArt.h"

#include "kit/pictures/CosmicAtlas.h"
#include "kit/resources/ResourceChip.h"

Texture DossierArt::resource(const Text& id) {
    if (id == "dark_matter") return Texture::load("scenes/ui/dark_matter.webp");
    const Texture material = CosmicAtlas::material(id);
    return material ? material : ResourceChip::sample(id);
}
