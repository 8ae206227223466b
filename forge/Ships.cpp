#include "forge/Ships.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

namespace {

constexpr int WIDTH = 512, HEIGHT = 320;               // of a ship; motherships are square
constexpr int TIERS = 5, ATLAS_COLUMNS = 4;
constexpr float QUALITY = 88;

const Record& book() {
    static const Record book = read_json(project_file("forge/ships/ships.json")).record();
    return book;
}

const std::string& shapes() {
    static const std::string shapes = project_file("forge/ships/ships.glsl") + project_file("forge/ships/ship.frag");
    return shapes;
}

// A list of five is one value for each tier.
Record for_tier(const Record& recipe, int tier) {
    Record all;
    for (const Record& part : {book().record("defaults"), recipe})
        for (auto [name, value] : part) {
            const List choices = value;
            all.set(name, choices.size() == TIERS ? choices.at(tier - 1) : value);
        }
    return all;
}

// The shape bears the name of the ship, unless the recipe names another.
Record line(const Text& name) {
    Record recipe = book().record("ships").record(name).copy();
    recipe.set("paint", recipe.text("paint", name));
    return recipe;
}

// A hull in its coat of paint, or in colours of its own.
Record mothership(const Record& recipe) {
    Record all = book().record("hulls").record(recipe.text("hull")).copy();
    for (const Record& part : {book().record("skins").record(recipe.text("skin")), recipe})
        for (auto [name, value] : part) all.set(name, value);
    return all;
}

Image paint(const Record& recipe, int tier, int width, int height) {
    Record values = for_tier(recipe, tier);
    const Text head = fmt("#version 300 es\nprecision highp float;\nprecision highp int;\n#define SHIP %s\n#define TIER %d\n#define COAT %d\n",
                          values.text("paint"), tier, values.whole("coat"));
    values.set("size", List::of(2 * width, 2 * height));
    return brush::thing(head.c_str() + shapes(), values, width, height);
}

// The hull paintings, in the order that the game counts them.
std::string paint_hulls() {
    Image sheet(ATLAS_COLUMNS * WIDTH, ATLAS_COLUMNS * WIDTH);
    int place = 0;
    for (Record recipe : book().list("atlas")) {
        copy_into(sheet, paint(mothership(recipe), TIERS, WIDTH, WIDTH), place % ATLAS_COLUMNS * WIDTH, place / ATLAS_COLUMNS * WIDTH);
        ++place;
    }
    return webp(sheet, QUALITY);
}

}


Image paint_ship(const Text& name, int tier) { return paint(line(name), tier, WIDTH, HEIGHT); }

Jobs ships() {
    const int64_t shaders = hash_value(List::of(book().record("defaults"), Text(shapes())));
    Jobs jobs;
    for (auto [name, value] : book().record("ships")) {
        const Text ship = name;
        for (int tier = 1; tier <= TIERS; ++tier)
            jobs.push_back({fmt("assets/fleet_art/%s_t%d.webp", name, tier), fmt("%d %d", hash_value(line(name)), shaders),
                            [ship, tier] { return webp(paint_ship(ship, tier), QUALITY); }});
    }
    const Record ours = mothership(book().list("atlas").at(0).record());
    const List recipes = List::of(book().list("atlas"), book().record("hulls"), book().record("skins"));
    jobs.push_back({"assets/vessa/dossier_hulls.webp", fmt("%d %d", hash_value(recipes), shaders), paint_hulls});
    jobs.push_back({"assets/vessa3d/vessa_sprite.webp", fmt("%d %d", hash_value(ours), shaders), [ours] { return webp(paint(ours, TIERS, WIDTH, WIDTH), QUALITY); }});
    jobs.push_back({"assets/vessa3d/vessa_hero.webp", fmt("%d %d", hash_value(ours), shaders), [ours] { return webp(paint(ours, TIERS, 2 * WIDTH, 2 * WIDTH), QUALITY); }});
    return jobs;
}
