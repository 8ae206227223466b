#include "rules/body/PlanetTextures.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/body/BodyPresets.h"
#include "rules/body/looks.h"
#include "rules/core/Data.h"

#include <algorithm>

namespace PlanetTextures {

namespace {

constexpr int64_t COLUMNS = 5, ROWS = 4;               // of the worlds on a page

Catalogue large_maps("assets/planets/index.json"), pages("assets/planet_variants/index.json");

// By look: whose maps it wears, when not those of its own name, and whose large ones besides.
const Record FAMILIES = {{"terrestrial", "earthlike"}, {"gas_giant", "cold_jovian"}, {"asteroid_s", "asteroid"},
                         {"barren_small", "barren"}, {"barren_wd", "barren"}};
const Record SIMILAR = {{"barren_small", "pluto"}, {"barren_wd", "iron"}};

void add_large(std::vector<Maps>& all, const Text& family) {
    for (Record maps : large_maps().list(family))
        all.push_back({maps.text("id"), {maps.text("albedo")}, {maps.text("height")}, {maps.text("emissive")}, maps.record("surface"), {}});
}

void add_page(std::vector<Maps>& all, const Text& family) {
    const Record page = pages().record(family);
    const Text file = "assets/planet_variants/" + family;
    const float width = 1.0f / COLUMNS, height = 1.0f / ROWS;
    int64_t tile = 0;
    for (Text id : page.list("ids")) {
        const Rect part = {float(tile % COLUMNS) * width, float(tile / COLUMNS) * height, width, height};
        const Picture relief = page.flag("has_height") ? Picture{file + "_height.webp", part} : Picture();
        all.push_back({id, {file + ".webp", part}, relief, {}, page.record("surface"), page.list("worlds").at(tile++)});
    }
}

// A page of its own is the only choice of a look that says so.
std::vector<Maps> choices(const Text& preset) {
    std::vector<Maps> all;
    const Text family = FAMILIES.text(preset, preset);
    if (!pages().record(preset).flag("dedicated")) add_large(all, family);
    add_page(all, family);
    add_large(all, SIMILAR.text(preset));
    return all;
}

Maps find(const Text& id) {
    std::vector<Maps> all;
    for (auto [family, maps] : large_maps()) add_large(all, family);
    for (auto [family, page] : pages())
        if (page.record().list("ids").has(id)) add_page(all, family);
    auto found = std::find_if(all.begin(), all.end(), [&](const Maps& maps) { return maps.id == id; });
    return found == all.end() ? Maps() : *found;
}


// How often each of the candidates is in use.
struct Uses {
    std::vector<Text> ids;
    std::vector<int64_t> counts;

    explicit Uses(const std::vector<Maps>& all) : counts(all.size()) {
        for (const Maps& maps : all) ids.push_back(maps.id);
    }
    void note(const Text& id) {
        for (size_t i = 0; i < ids.size(); ++i) counts[i] += ids[i] == id;
    }
    Text next_from(size_t offset) const {
        const int64_t least = *std::min_element(counts.begin(), counts.end());
        while (counts[offset % ids.size()] != least) ++offset;
        return ids[offset % ids.size()];
    }
};

Text known_id(const Body& body, const Text& preset) {
    Text fixed = body.text("texture_id");
    if (!fixed.empty()) return fixed;
    return body.text("tex_p") == preset ? body.text("tex") : Text();
}

bool looks_like(const Body& body, const Text& preset) {
    Data::Entry entry = Data::get_entry(body.id());
    return !entry.empty() && BodyPresets::preset_name(entry) == preset;
}

}


Record Maps::surface() const {
    Record all = ground.copy();
    lay_over(all, apart);
    return all;
}


Maps pick(const Text& preset, int64_t seed, const Text& id) {
    if (Maps known = id.empty() ? Maps() : find(id)) return known;
    const std::vector<Maps> all = choices(preset);
    return all.empty() ? Maps() : all[size_t(posmod(seed, all.size()))];
}

// Worked out anew each time, with the same result: the bodies of a system take turns.
Text system_id(const Bodies& bodies, int64_t index, const Text& preset) {
    if (Text known = known_id(bodies.at(index), preset); !known.empty()) return known;
    Uses uses(choices(preset));
    if (uses.ids.empty() || !looks_like(bodies.at(index), preset)) return {};

    for (Body body : bodies)
        if (looks_like(body, preset)) uses.note(known_id(body, preset));
    const size_t offset = size_t(hash_text(bodies.at(0).name())) % uses.ids.size();
    for (int64_t i = 0; i < index; ++i)
        if (looks_like(bodies.at(i), preset) && known_id(bodies.at(i), preset).empty()) uses.note(uses.next_from(offset));
    return uses.next_from(offset);
}

}
