/*
 * Chooses a scene for a building by its name or category and cuts it out of one sheet of 4 by 2
 * pictures. An unknown building, or a sheet that is absent or fails to load, gives an empty
 * texture.
 */
#include "screens/colony/art/ConstructionArt.h"

#include "base/text.h"

#include <algorithm>

namespace ConstructionArt {

namespace {

constexpr const char* PICTURE = "assets/colony_ui/construction_materials.webp";
constexpr int COLUMNS = 4, ROWS = 2;
constexpr float ASPECT = 1.5f;

// The values are cells of the sheet, row by row: Science is 4, so column 0 of row 1.
enum Scene { None = -1, Works, Power, Water, Homes, Science, Stores, Defence, Ground };

struct Choice {
    const char* name;
    Scene scene;
};

constexpr Choice BY_NAME[] = {{"water", Water},  {"hydroponics", Water}, {"refin", Works}, {"smelt", Works},    {"forge", Works},
                              {"factor", Works}, {"stor", Stores},       {"warehouse", Stores}, {"depot", Stores}, {"logistic", Stores}};
constexpr Choice BY_CATEGORY[] = {{"extraction", Works},   {"energy", Power},     {"home", Homes},      {"settlement", Homes},
                                  {"life_support", Homes}, {"research", Science}, {"defense", Defence}, {"infrastructure", Stores}};

Scene scene_of(const Text& building, const Text& category) {
    // Names go before categories, so a water plant filed under extraction shows Water, not Works.
    for (const Choice& choice : BY_NAME)
        if (text::has(building, choice.name)) return choice.scene;
    for (const Choice& choice : BY_CATEGORY)
        if (category == choice.name) return choice.scene;
    return None;
}

// The middle of its cell, as wide as icons with a picture are.
Texture picture(Scene scene) {
    if (scene == None || !Texture::exists(PICTURE)) return {};

    const Texture all = Texture::load(PICTURE);
    if (!all) return {};
    const Vec2 cell = {all.size().x / COLUMNS, all.size().y / ROWS};
    // The largest 3:2 cut that fits: a cell of 300 by 400 gives 300 by 200, starting 100 below its
    // top.
    const Vec2 size = {std::min(cell.x, ASPECT * cell.y), std::min(cell.y, cell.x / ASPECT)};
    const Vec2 corner = Vec2{float(scene % COLUMNS), float(scene / COLUMNS)} * cell;
    return all.cell({corner + (cell - size) / 2, size});
}

}


Texture behind(const Text& building, const Text& category) { return picture(scene_of(building, category)); }

Texture of_placing() { return picture(Ground); }

}
