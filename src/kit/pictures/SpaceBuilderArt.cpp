#include "kit/pictures/SpaceBuilderArt.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "rules/body/BodyPresets.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"

namespace {

constexpr const char *BINARY = "binary_system", *TRIPLE = "triple_system";

const Record BIOMES = {
    {"terrestrial", "green"}, {"super_earth", "green"}, {"circumbinary", "green"}, {"exomoon", "marsh"},
    {"ocean", "ocean"},       {"desert", "desert"},     {"mars", "desert"},        {"ice", "ice"},
    {"europa", "ice"},        {"titan", "marsh"},       {"asteroid_m", "iron"},    {"diamond", "crystal"},
    {"eyeball", "ice"},       {"snowball", "snow"},     {"triton", "snow"},        {"pluto", "snow"},
    {"rogue", "snow"},        {"lava", "lava"},         {"chthonian", "lava"},     {"io", "sulfur"},
    {"venus", "sulfur"},      {"iron", "iron"},         {"carbon", "carbon"}};
const Record CLOUDS = {
    {"hot_jupiter", "hot"}, {"puffy", "puffy"}, {"ice_giant", "ice"}, {"mini_neptune", "neptune"}, {"helium", "helium"}};

// Under two suns there are fewer landscapes.
const Record BINARY_BIOMES = {
    {"ice", "ice"},       {"snow", "ice"},    {"lava", "lava"},   {"sulfur", "lava"},
    {"carbon", "lava"},   {"green", "green"}, {"ocean", "green"}, {"marsh", "green"}};
const Record BACKDROPS = {
    {"ice_giant", "cyan"}, {"mini_neptune", "cyan"}, {"ringed", "violet"}, {"helium", "violet"}};

// Worlds that have been painted for each number of suns.
const List SURVEYED_TERRAIN = List::of("b_delta_ocean", "b_iron_frost", "m_subsurface_ocean");

bool is_gas(const Text& body_id) { return Data::get_entry(body_id).family() == Family::GasGiant; }

Text preset(const Text& body_id) { return BodyPresets::preset_name(Data::get_entry(body_id)); }

// Painted for each number of suns, or once for all.
Texture surveyed(const Text& body_id, const Text& star_id) {
    const int suns = star_id == TRIPLE ? 3 : star_id == BINARY ? 2 : 1;
    const Texture own = IllustrationAtlas::texture("survey_landscape", fmt("%s_%d", body_id, suns));
    return own ? own : IllustrationAtlas::texture("survey_landscape", body_id);
}

}


Text SpaceBuilderArt::biome(const Text& body_id) {
    if (is_gas(body_id)) return {};
    if (body_id == "b_machine") return "carbon";
    return BIOMES.text(preset(body_id), "regolith");
}

Texture SpaceBuilderArt::landscape(const Text& body_id, bool binary) { return system_landscape(body_id, binary ? BINARY : ""); }

Texture SpaceBuilderArt::suns_landscape(const Text& body_id, const Text& star_id) {
    const bool several = star_id == BINARY || star_id == TRIPLE;
    if (SURVEYED_TERRAIN.has(body_id)) return surveyed(body_id, star_id);
    return several && !is_gas(body_id) ? landscape(body_id, true) : Texture();
}

Texture SpaceBuilderArt::system_landscape(const Text& body_id, const Text& star_id) {
    if (SURVEYED_TERRAIN.has(body_id)) return surveyed(body_id, star_id);
    if (is_gas(body_id)) return IllustrationAtlas::texture("gas_clouds", CLOUDS.text(preset(body_id), "jovian"));

    const Text land = biome(body_id);
    if (star_id == BINARY) return IllustrationAtlas::texture("binary_landscape", BINARY_BIOMES.text(land, "desert"));
    return IllustrationAtlas::texture("colony_landscape", land);
}

void SpaceBuilderArt::cover(Canvas& canvas, const Texture& art, const Rect& rect, const Colour& tint, float vertical_anchor) {
    if (!art || rect.empty()) return;

    const Vec2 whole = art.size(), part = rect.size() / std::max(rect.w / whole.x, rect.h / whole.y);
    const Vec2 spare = whole - part;
    canvas.texture_part(art, rect, {Vec2{spare.x / 2, spare.y * vertical_anchor}, part}, tint);
}


Texture SpaceBuilderArt::vessa_background() { return IllustrationAtlas::texture("vessa_yard", "hangar"); }

Texture SpaceBuilderArt::vessa_floor() { return IllustrationAtlas::texture("vessa_yard", "titanium"); }


Text SpaceBuilderArt::orbital_body_id(Place at) { return SystemGen::body(at).id(); }

bool SpaceBuilderArt::is_gas_orbit(Place at) { return is_gas(orbital_body_id(at)); }

Texture SpaceBuilderArt::station(int64_t level) {
    return IllustrationAtlas::texture("orbital_station", fmt("%d", clamp(level, int64_t(1), int64_t(3))));
}

Texture SpaceBuilderArt::station_backdrop(const Text& body_id) {
    return IllustrationAtlas::texture("orbital_yard", BACKDROPS.text(preset(body_id), "amber"));
}
