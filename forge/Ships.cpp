#include "forge/Ships.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

namespace {

constexpr int WIDTH = 512, HEIGHT = 320;               // of a ship; motherships are square
constexpr int COAT = 768;                              // a side of the Vessa in one of her coats
constexpr int OUTLINE = 128;                            // a side of the small hulls that outlines are made from
constexpr int TIERS = 5, ATLAS_COLUMNS = 4;
constexpr float QUALITY = 88;

const Record& book() {
    static const Record book = read_json(project_file("forge/ships/ships.json")).record();
    return book;
}

const std::string& shapes() {
    static const std::string shapes = [] {
        std::string all;
        for (const char* file : {"coats.glsl", "vessa.glsl", "ships.glsl", "ship.frag"}) all += project_file(std::string("forge/ships/") + file);
        return all;
    }();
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
    const Text defines = fmt("#define SHIP %s\n#define TIER %d\n#define COAT %d\n", values.text("paint"), tier, values.whole("coat"));
    values.set("size", List::of(2 * width, 2 * height));
    return brush::thing(brush::HEAD + defines.c_str() + shapes(), values, width, height);
}

// The hull paintings, in the order that the game counts them.
std::string paint_hulls(int side) {
    const List hulls = book().list("atlas");
    const auto paint_hull = [&](int cell) { return paint(mothership(hulls.at(cell)), TIERS, side, side); };
    return webp(sheet_of(int(hulls.size()), ATLAS_COLUMNS, side, side, paint_hull), QUALITY);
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
    for (auto [name, value] : book().record("skins")) {
        const Record dressed = mothership({{"hull", "vessa"}, {"skin", name}});
        jobs.push_back({fmt("assets/coats/%s.webp", name), fmt("%d %d", hash_value(dressed), shaders),
                        [dressed] { return webp(paint(dressed, TIERS, COAT, COAT), QUALITY); }});
    }
    const List recipes = List::of(book().list("atlas"), book().record("hulls"), book().record("skins"));
    for (const auto& [name, side] : {std::pair{"dossier_hulls", WIDTH}, {"small_hulls", OUTLINE}})
        jobs.push_back({fmt("assets/vessa/%s.webp", name), fmt("%d %d", hash_value(recipes), shaders), [side = side] { return paint_hulls(side); }});
    return jobs;
}
