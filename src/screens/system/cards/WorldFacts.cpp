#include "screens/system/cards/WorldFacts.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/widgets/Chip.h"
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/art/ColonyGround.h"
#include "screens/system/cards/SceneArt.h"

namespace WorldFacts {

namespace {

Text name_or_id(const Text& family, const Text& id) { return tr_or(family + "." + id, text::replace(id, "_", " ")); }

void fill_chips(Flow& box, const List& ids, Text (*name)(const Text&), const Colour& accent, const Text& icon = {}) {
    box.free_children();
    for (Text id : ids) box.add<Chip>(name(id), accent, id == "none" ? Text() : icon.empty() ? id : icon);
    if (ids.empty()) box.add<Chip>(tr("ui.system.none"), palette::MUTED);
}

}

Text star_name(const StarSystem& system) {
    return system.star().built() ? tr("nexus.node.core") : Data::display_name(system.star_id());
}

Text au(double distance) { return text::fixed(distance, distance < 10 ? 2 : 1); }

Text resource_name(const Text& group) { return name_or_id("resource", group); }

Text hazard_name(const Text& id) { return name_or_id("hazard", id); }

// A scene of its own, or the landscape that its colonies have. Giants and belts have no ground to stand on.
Texture landscape(const Body& body) {
    Text id = body.id();
    if (Texture scene = SceneArt::texture_of(SceneArt::land_for(id, body.name()))) return scene;

    auto terrain = ColonyGround::terrain_of(id, ColonyLogic::is_habitable(id));
    if (terrain == ColonyGround::Terrain::Deck || body.is_belt()) return {};
    return Texture::load(ColonyGround::landscape_of(id, terrain));
}

void fill_riches(Flow& chips, const Data::Entry& entry) {
    fill_chips(chips, entry.resources(), resource_name, palette::CYAN);
}

void fill_hazards(Flow& chips, const Data::Entry& entry) {
    fill_chips(chips, entry.hazards(), hazard_name, palette::NEON_BLUE, "warning");
}

}
