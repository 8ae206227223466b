#include "forge/Things.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"
#include "platform/textures/PictureFile.h"

#include <map>

namespace {

constexpr int CELL = 256, ICON = 128;
constexpr float QUALITY = 88;

const Record& book() {
    static const Record book = read_json(project_file("forge/things/things.json")).record();
    return book;
}

const std::string SHAPES = "forge/things/things.glsl", PAINTER = "forge/things/thing.frag";

// Shapes that only a few things need lie in a file of their own.
std::string own_shapes(const Record& recipe) {
    return recipe.has("shapes") ? project_file(fmt("forge/things/%s.glsl", recipe.text("shapes")).c_str()) : std::string();
}

// The usual values, then those of the recipe.
Record values(const Text& name) {
    Record all = book().record("defaults").copy();
    for (auto [key, value] : book().record("things").record(name))
        if (key != "paint" && key != "shapes" && key != "size") all.set(key, value);
    all.set("zero", 0);
    return all;
}

std::string paint_sheet(const Record& sheet) {
    const List cells = sheet.list("cells");
    const int columns = int(sheet.list("grid").at(0).whole());
    return webp(sheet_of(int(cells.size()), columns, CELL, CELL, [&](int cell) { return paint_thing(cells.at(cell).text()); }), QUALITY);
}

Text stamp(const List& names) {
    static const std::string shapes = project_file(SHAPES) + project_file(PAINTER);
    List recipes;
    for (Text name : names) {
        const Record recipe = book().record("things").record(name);
        recipes.append(List::of(name, recipe));
        if (recipe.has("shapes")) recipes.append(Text(own_shapes(recipe)));
    }
    return fmt("%d %d", hash_value(recipes), hash_value(List::of(book().record("defaults"), Text(shapes))));
}

// Where the game finds each icon.
std::string icon_table() {
    Record files;
    for (auto [id, name] : book().record("icons")) {
        files.set(id, name);
        if (text::starts(id, "res.")) files.set("res_big." + text::cut(id, 4), name);
    }
    return write_json(Record{{"dir", "assets/icons/"}, {"icons", files}, {"emoji", Record()}});
}

void add_icons(Jobs& jobs) {
    std::map<Text, bool> done;
    for (auto [id, value] : book().record("icons")) {
        const Text name = value;
        if (std::exchange(done[name], true)) continue;
        jobs.push_back({fmt("assets/icons/%s.webp", name), stamp(List::of(name)),
                        [name] { return webp(paint_thing(name).resized(ICON, ICON), QUALITY); }});
    }
}

}


Image paint_thing(const Text& name) {
    const Record recipe = book().record("things").record(name);
    const int side = int(recipe.whole("size", CELL));
    const std::string thing = fmt("#define THING %s\n", recipe.text("paint", name)).c_str() + project_file(SHAPES) + own_shapes(recipe);
    return brush::thing(brush::HEAD + thing + project_file(PAINTER), values(name), side, side);
}

Jobs things() {
    Jobs jobs{{"data/icons.json", {}, icon_table}};
    for (auto [file, value] : book().record("sheets")) {
        const Record sheet = value;
        jobs.push_back({picture_file(file), stamp(sheet.list("cells")), [sheet] { return paint_sheet(sheet); }});
    }
    for (auto [file, value] : book().record("files")) {
        const Text name = value;
        const std::string path = picture_file(file);
        jobs.push_back({path, stamp(List::of(name)), [name, path] { return encoded(path, paint_thing(name), QUALITY); }});
    }
    add_icons(jobs);
    return jobs;
}
