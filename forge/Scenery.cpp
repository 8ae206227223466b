#include "forge/Scenery.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

#include <GLES3/gl3.h>

namespace {

const List SIZE = List::of(1920, 1080);                // where a recipe names none
constexpr float QUALITY = 86;
constexpr const char* MODEL = "model/";                // recipes that only others are like

// With what it includes, which lies with the ships.
std::string shader(const std::string& name) {
    std::string all = project_file("forge/pictures/" + name + ".frag");
    const std::string mark = "#include \"";
    for (size_t at; (at = all.find(mark)) != std::string::npos;) {
        const size_t from = at + mark.size(), to = all.find('"', from);
        all.replace(at, to + 1 - at, project_file("forge/ships/" + all.substr(from, to - from)));
    }
    return all;
}

bool is_define(const Text& key) { return !key.empty() && key.view()[0] >= 'A' && key.view()[0] <= 'Z'; }

std::string scene_shader(const Record& recipe) {
    std::string defines;
    for (auto [key, value] : recipe)
        if (is_define(key)) defines += fmt("#define %s %s\n", key, value).view();
    return brush::with_defines(shader(recipe.text("paint").c_str()), defines);
}

// A recipe may say what it is like, and then only what differs. A sheet has a recipe for each of its cells.
Record complete(const Record& book, const Record& recipe) {
    Record all = book.record(recipe.text("like"));
    all = all.missing() ? Record() : complete(book, all).copy();
    for (auto [name, value] : recipe)
        if (name != "like") all.set(name, value);
    List cells = all.list("cells").copy();
    for (int64_t i = 0; i < int64_t(cells.size()); ++i) {
        Record cell = complete(book, cells.at(i));
        cell.set("size", all.get("size"));
        cells.set(i, cell);
    }
    if (!cells.empty()) all.set("cells", cells);
    return all;
}

void set_values(unsigned program, const Record& recipe, int width, int height) {
    brush::set_all(program, recipe);
    brush::set(program, "u_size", List::of(width, height));
    brush::set(program, "u_zero", 0);
}

Image paint(const Record& recipe) {
    const List size = recipe.has("size") ? recipe.list("size") : SIZE;
    const int width = int(size.at(0).whole()), height = int(size.at(1).whole());

    // Painted at twice the size: for fine edges, and clouds begin at four depths whose mean has neither steps nor grain.
    constexpr int FINE = 2;
    const brush::Surface scene(width * FINE, height * FINE, GL_RGBA16F, true), print(width, height);
    const unsigned painter = brush::program(scene_shader(recipe)), finish = brush::program(shader("finish"));
    set_values(painter, recipe, width * FINE, height * FINE);
    scene.fill(painter);
    set_values(finish, recipe, width, height);
    scene.show_in(finish, "u_scene");
    print.fill(finish);

    Image image = print.upright();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) image.at(x, y)[3] = 255;
    return image;
}

Image paint_sheet(const Record& recipe) {
    const List cells = recipe.list("cells"), size = recipe.list("size");
    return sheet_of(int(cells.size()), int(recipe.whole("columns")), int(size.at(0).whole()), int(size.at(1).whole()),
                    [&](int cell) { return paint(cells.at(cell).record()); });
}

std::string shaders_of(const Record& recipe) {
    std::string all = recipe.has("paint") ? shader(recipe.text("paint").c_str()) : std::string();
    for (Record cell : recipe.list("cells")) all += shader(cell.text("paint").c_str());
    return all + shader("finish");
}

}


Jobs scenery() {
    const Record book = read_json(project_file("forge/pictures/pictures.json")).record();
    Jobs jobs;
    for (auto [name, value] : book) {
        if (text::starts(name, MODEL)) continue;

        const Record recipe = complete(book, value);
        jobs.push_back({fmt("assets/%s.webp", name), fmt("%d %d", hash_value(recipe), hash_text(shaders_of(recipe))),
                        [recipe] { return webp(recipe.has("cells") ? paint_sheet(recipe) : paint(recipe), QUALITY); }});
    }
    return jobs;
}
