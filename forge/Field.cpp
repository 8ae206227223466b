/*
 * Paints the sheets that `field.json` describes, each as a job with a file, a stamp and a function
 * that paints later. A `Sheet` works out the values of a cell by laying records over each other,
 * `Lines` turns the cell's strokes into flat numbers, and `paint_cell` hands both to a shader that
 * those values choose. The recipes and shaders are read once and kept for the whole run.
 */
#include "forge/Field.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

#include <cmath>

namespace {

constexpr float QUALITY = 86;
constexpr int ALONE = 256;                             // pixels a side
constexpr double ARC_STEP = 18;                        // degrees
constexpr int DISC = -1, RING = -2;                    // in place of a line's end

const Record& book() {
    static const Record book = read_json(project_file("forge/field/field.json")).record();
    return book;
}

const std::string& standing_shader() {
    static const std::string shader =
        project_file("forge/things/things.glsl") + project_file("forge/field/field.glsl") + project_file("forge/field/field.frag");
    return shader;
}

const std::string& flat_shader() {
    static const std::string shader = project_file("forge/field/flat.frag");
    return shader;
}


class Lines {
public:
    explicit Lines(const List& strokes) {
        for (List stroke : strokes) add(stroke);
    }

    // `paint_cell` reads both values from its own record afterwards, so this relies on a Record
    // passed by value sharing its contents with the one it came from.
    void set_in(Record values) const {
        values.set("line", numbers_);
        values.set("lines", int64_t(numbers_.size()) / 4);
    }

private:
    void add(const List& stroke) {
        const Text kind = stroke.at(0).text();
        const auto number = [&](int64_t index) { return stroke.at(index).real(); };
        if (kind == "f") put(number(1), number(2), number(3), DISC);
        if (kind == "c") put(number(1), number(2), number(3), RING);
        if (kind == "a") add_arc({number(1), number(2)}, number(3), number(4), number(5));
        // Each point but the last starts a line. A stroke of 3 points has 7 entries, so i is 1 and
        // then 3, and 2 lines come out; a single point gives none.
        for (int64_t i = 1; (kind == "l" || kind == "p") && i + 3 < int64_t(stroke.size()); i += 2)
            put(number(i), number(i + 1), number(i + 2), number(i + 3));
    }

    void add_arc(std::pair<double, double> middle, double radius, double from, double to) {
        // From 0 to 100 degrees, 100 / 18 is 5.6, so there are 6 lines of 16.7 degrees each. An
        // arc of no length still gives one line.
        const int steps = std::max(int(std::ceil(std::fabs(to - from) / ARC_STEP)), 1);
        const auto put_step = [&](int step) {
            const double angle = (from + (to - from) * step / steps) * PI / 180;
            numbers_.append(middle.first + radius * std::cos(angle));
            numbers_.append(middle.second + radius * std::sin(angle));
        };
        for (int i = 0; i < steps; ++i) put_step(i), put_step(i + 1);
    }

    void put(double a, double b, double c, double d) {
        for (double number : {a, b, c, d}) numbers_.append(number);
    }

    List numbers_;
};


struct Sheet {
    Record recipe;
    int columns, rows, width, height;

    explicit Sheet(const Record& recipe)
        : recipe(recipe), columns(int(recipe.list("grid").at(0).whole())), rows(int(recipe.list("grid").at(1).whole())),
          width(int(recipe.list("cell").at(0).whole())), height(int(recipe.list("cell").at(1).whole())) {}

    Text piece(int cell) const { return recipe.text("all", recipe.list("cells").at(cell).text()); }

    // The usual values, then those of the piece, of the sheet, of the column, the row and the cell.
    Record values(int cell) const {
        // A copy, since the record in `book` serves every sheet.
        Record all = book().record("defaults").copy();
        for (const Record& part : {book().record("pieces").record(piece(cell)), recipe.record("with")})
            for (auto [name, value] : part) all.set(name, value);
        // With 4 columns, cell 6 takes entry 2 of a list in `across`, entry 1 in `down` and entry
        // 6 in `along`.
        for (auto [name, list] : recipe.record("across")) all.set(name, list.list().at(cell % columns));
        for (auto [name, list] : recipe.record("down")) all.set(name, list.list().at(cell / columns));
        for (auto [name, list] : recipe.record("along")) all.set(name, list.list().at(cell));
        // Set last, so no recipe can change these two. A cell 200 wide and 100 high has the shape
        // 0.5.
        all.set("shape", double(height) / width);
        all.set("zero", 0);
        return all;
    }
};

Image paint_cell(const Sheet& sheet, int cell) {
    const Record values = sheet.values(cell);
    Lines(values.list("strokes")).set_in(values);
    // Stands between HEAD and the shader, so the shader files must not bring a version line. Cells
    // with the same THING and the same shader share one program.
    const Text define = fmt("#define THING %s\n", values.text("paint", sheet.piece(cell)));
    const std::string& shader = values.whole("flat") ? flat_shader() : standing_shader();
    return brush::thing(brush::HEAD + define.c_str() + shader, values, sheet.width, sheet.height);
}

std::string paint(const Sheet& sheet) {
    const auto paint_piece = [&](int cell) { return sheet.piece(cell).empty() ? Image() : paint_cell(sheet, cell); };
    return webp(sheet_of(sheet.columns * sheet.rows, sheet.columns, sheet.width, sheet.height, paint_piece), QUALITY);
}

// Takes in the values as worked out for each cell, so a change to the defaults or to a piece also
// changes the stamp of a sheet that uses it.
Text stamp(const Sheet& sheet) {
    List recipes = List::of(sheet.recipe);
    for (int cell = 0; cell < sheet.columns * sheet.rows; ++cell) recipes.append(sheet.values(cell));
    return fmt("%d %d", hash_value(recipes), hash_text(standing_shader() + flat_shader()));
}

}


Image paint_piece(const Text& name) {
    return paint_cell(Sheet(Record{{"grid", List::of(1, 1)}, {"cell", List::of(ALONE, ALONE)}, {"all", name}}), 0);
}

Jobs field() {
    Jobs jobs;
    for (auto [name, recipe] : book().record("sheets")) {
        const Sheet sheet(recipe);
        // The stamp is made now, the picture only when the function is called. `sheet` is gone by
        // then, hence the copy.
        jobs.push_back({fmt("assets/%s.webp", name), stamp(sheet), [sheet] { return paint(sheet); }});
    }
    return jobs;
}
