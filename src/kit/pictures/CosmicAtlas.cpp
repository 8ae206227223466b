#include "kit/pictures/CosmicAtlas.h"

#include "base/text.h"

namespace {

constexpr const char* FOLDER = "assets/space_art/cosmic/";

struct Sheet {
    const char* name;
    int64_t columns, rows;
    List cells;                                        // whose picture each cell is
};
const Sheet SHIPS = {"ships", 3, 2, List::of("glitch_drone", "swarm", "warden", "hunter", "mother_core")};
const Sheet ELITE_SHIPS = {"ships_elite", 3, 2, SHIPS.cells};
const Sheet PLANETS = {"planets", 3, 2, List::of("rock", "earth", "ice", "lava", "gas", "machine")};
const Sheet EVIDENCE = {"cyber_evidence", 3, 1, List::of(1, 2, 4)};    // frames of the story that show what was found
const Sheet LEGEND = {"cyber_legend", 3, 2, List::of(0, 1, 2, 3, 4, 5)};
const Sheet SKIES = {"systems", 5, 4, {}};
const Sheet MATERIALS[] = {
    {"materials", 3, 2, List::of("metal", "rovideze", "carbon", "diamond", "superalloy", "ceramic")},
    {"rare_materials", 3, 3,
     List::of("iridium", "gems", "magnetic_alloy", "composite", "graphene", "dark_matter", "biomodule", "ancient_knowledge")},
    {"industrial_materials", 3, 2, List::of("titanium", "tungsten", "neodymium", "xenon", "tritium", "tech_core")},
};
constexpr int64_t SKY_STEP = 7;                        // neighbours get skies that lie far apart
constexpr Colour SKY_TINT = {1, 1, 1, 0.68f};

Texture sheet(const Text& name) {
    for (const char* ending : {".webp", ".png"}) {
        const Text file = FOLDER + name + ending;
        if (Texture::exists(file)) return Texture::load(file);
    }
    return {};
}

Texture cell(const Sheet& of, int64_t index) {
    if (index < 0) return {};

    const Texture whole = sheet(of.name);
    if (!whole) return {};

    const Vec2 size = {whole.size().x / float(of.columns), whole.size().y / float(of.rows)};
    return whole.cell({Vec2{float(index % of.columns) * size.x, float(index / of.columns) * size.y}, size});
}

Texture cell_of(const Sheet& of, const Value& id) { return cell(of, of.cells.find(id)); }

}


Texture CosmicAtlas::ship(const Text& id, bool elite) { return cell_of(elite ? ELITE_SHIPS : SHIPS, id); }

Texture CosmicAtlas::planet(const Text& id) { return cell_of(PLANETS, id); }

Texture CosmicAtlas::cyber_legend(int64_t frame) {
    const Texture evidence = cell_of(EVIDENCE, frame);
    return evidence ? evidence : cell_of(LEGEND, frame);
}

Texture CosmicAtlas::material(const Text& id) {
    for (const Sheet& materials : MATERIALS)
        if (materials.cells.has(id)) return cell_of(materials, id);
    return {};
}

void CosmicAtlas::draw_sky(Canvas& canvas, Vec2 size, int64_t system_id) {
    const Texture sky = system_id < 0 ? sheet("galaxy") : cell(SKIES, system_id * SKY_STEP % (SKIES.columns * SKIES.rows));
    if (!sky || size.x <= 0 || size.y <= 0) return;

    const Vec2 whole = sky.size(), part = size / std::max(size.x / whole.x, size.y / whole.y);
    canvas.texture_part(sky, {Vec2(), size}, {(whole - part) / 2, part}, SKY_TINT);
}
