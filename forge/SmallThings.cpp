#include "forge/SmallThings.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

namespace {

constexpr float QUALITY = 86;

const Record& book() {
    static const Record book = read_json(project_file("forge/pictures/small_things.json")).record();
    return book;
}

const std::string& shader() {
    static const std::string shader = project_file("forge/pictures/small_things.glsl") + project_file("forge/pictures/small_things.frag");
    return shader;
}

void put_all(Record into, const Record& from) {
    for (auto [name, value] : from) into.set(name, value);
}

// Two sheets may show the same things in other sizes.
List cells_of(const Record& sheet) {
    const Text like = sheet.text("cells");
    return like.empty() ? sheet.list("cells") : book().record("sheets").record(like).list("cells");
}

Record cell_recipe(const Record& sheet, const List& cell) {
    Record recipe;
    put_all(recipe, book().record("defaults"));
    put_all(recipe, sheet);
    put_all(recipe, book().record("things").record(cell.at(0).text()));
    put_all(recipe, cell.at(2).record());
    recipe.set("things", cell.at(0));
    recipe.set("tint", cell.at(1));
    recipe.set("lens", recipe.real("lens") * recipe.real("zoom"));
    return recipe;
}

Image paint_cell(Record recipe, int width, int height) {
    const Text defines = fmt("#define THINGS %s\n#define SKY %s\n", recipe.text("things"), recipe.text("sky"));
    recipe.set("aspect", double(width) / double(height));
    return brush::thing(brush::HEAD + defines.c_str() + shader(), recipe, width, height);
}

Image paint(const Record& sheet) {
    const List cells = cells_of(sheet), size = sheet.list("cell");
    const int width = int(size.at(0).whole()), height = int(size.at(1).whole());
    return sheet_of(int(cells.size()), int(sheet.whole("columns", 1)), width, height,
                    [&](int cell) { return paint_cell(cell_recipe(sheet, cells.at(cell)), width, height); });
}

}


Jobs small_things() {
    Jobs jobs;
    for (auto [name, value] : book().record("sheets")) {
        const Record sheet = value;
        const List recipe = List::of(book().record("defaults"), book().record("things"), sheet, Text(shader()));
        jobs.push_back({fmt("assets/art/hub/%s.webp", name), fmt("%d", hash_value(recipe)),
                        [sheet] { return webp(paint(sheet), QUALITY); }});
    }
    return jobs;
}
