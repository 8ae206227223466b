/*
 * Turns the rows of `grounds.csv` into jobs: one for each variant of a row, or a single one for a
 * row without variants, and a last one that gathers the rows starting with `field_` in one sheet.
 * Painting waits until a job's function is called. Then `paint` draws the shape on one surface,
 * lights it on a second and scales the result down. Programs come from the store in `brush`.
 */
#include "forge/Grounds.h"

#include "base/colour.h"
#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

#include <GLES3/gl3.h>

#include <sstream>

namespace {

constexpr int SIDE = 512;                              // pixels; painted at twice the size
constexpr float QUALITY = 82;

// Grounds of whole fields, one for each biome, cut to the shape of a view.
constexpr const char* FIELDS = "assets/planetary_ops/art/surface-biomes.webp";
constexpr int FIELD_COLUMNS = 4, FIELD_WIDTH = 1024, FIELD_HEIGHT = 640;
constexpr float FIELD_QUALITY = 88;

struct Ground {
    std::string shader, row;
    List variants;                                     // none: a single picture without a number
    int64_t group = 0, seed = 0;
    List palette;                                      // six colours of three shares

    bool is_deposit() const { return shader == "ore.frag"; }
};

std::string source(const std::string& name) { return project_file("forge/grounds/" + name); }

Ground read_row(const std::string& row) {
    const std::vector<Text> cells = text::split(row, ",");
    Ground ground{cells[2].c_str(), row, {}, std::stoi(cells[3].c_str()), int64_t(std::stoul(cells[4].c_str())), {}};
    for (const Text& number : text::split(cells[1], " ", false)) ground.variants.append(std::stoi(number.c_str()));
    for (size_t i = 0; i < 6; ++i) {
        const Colour colour = Colour::from(cells[5 + i]);
        for (float share : {colour.r, colour.g, colour.b}) ground.palette.append(share);
    }
    return ground;
}

// One for each group: a software renderer runs every branch of a switch.
unsigned shape_program(const Ground& ground) {
    // Define and patterns both go in behind the version line. The group is part of the text, so
    // `brush::program` keeps a separate program for each.
    return brush::program(brush::with_defines(source(ground.shader), fmt("#define GROUP %d\n", ground.group).c_str() + source("patterns.glsl")));
}

// First its shape, then light over it.
Image paint(const Ground& ground, int64_t variant, int side = SIDE) {
    const int fine = 2 * side;
    const brush::Surface form(fine, fine, GL_RGBA32UI), lit(fine, fine);
    // Both are fetched before any value is set, since asking for a kept program clears its
    // uniforms.
    const unsigned shape = shape_program(ground), light = brush::program(source("light.frag"));
    brush::set_all(shape, Record{{"size", fine}, {"variant", variant}, {"seed", ground.seed}, {"palette", ground.palette}});
    form.fill(shape);

    const List to_sun = ground.is_deposit() ? List::of(0.05, -1.0, 0.78) : List::of(-0.90, -0.44, 0.78);
    brush::set_all(light, Record{{"palette", ground.palette}, {"sun", List::of(1, 1, 1)}, {"toSun", to_sun},
                                 {"layer", ground.is_deposit() ? 2 : 0}});
    // Follows the making of both surfaces, as each binds its own texture to the active slot, and
    // the fill of `form`, whose pixels `light` reads.
    form.show_in(light, "form");
    lit.fill(light);
    return lit.image().resized(side, side);
}

std::string paint_fields(const std::vector<Ground>& fields) {
    // Painted square, at 2048 pixels a side, scaled to 1024 and then cut to 640 rows, so the
    // ground is not squeezed.
    const auto paint_field = [&](int cell) { return paint(fields[size_t(cell)], 0, FIELD_WIDTH).part({0, 0, FIELD_WIDTH, FIELD_HEIGHT}); };
    return webp(sheet_of(int(fields.size()), FIELD_COLUMNS, FIELD_WIDTH, FIELD_HEIGHT, paint_field), FIELD_QUALITY);
}

}


Jobs grounds() {
    const std::string shared = source("patterns.glsl") + source("light.frag");
    std::istringstream rows(source("grounds.csv"));
    std::string row;
    std::getline(rows, row);                           // the names of the columns

    Jobs jobs;
    std::vector<Ground> fields;
    while (std::getline(rows, row)) {
        if (row.empty()) continue;

        const Ground ground = read_row(row);
        // The name is the first cell, so the start of the row is the start of the name. Such a row
        // still gets pictures of its own below.
        if (text::starts(row, "field_")) fields.push_back(ground);
        const Text stamp = fmt("%d %d", hash_text(row), hash_text(shared + source(ground.shader)));
        const auto add = [&](const Text& name, int64_t variant) {
            // Holds copies, since the loop has moved on by the time the function is called.
            jobs.push_back({fmt("assets/art/ground/%s.webp", name), stamp, [ground, variant] { return webp(paint(ground, variant), QUALITY); }});
        };
        const Text name = text::split(row, ",")[0];
        if (ground.variants.empty()) add(name, 0);
        for (const Value& variant : ground.variants) add(fmt("%s_%d", name, variant), variant.whole());
    }
    std::string recipes = shared + source("ground.frag");
    // The order of the rows counts as well: it decides which cell a field gets.
    for (const Ground& field : fields) recipes += field.row;
    jobs.push_back({FIELDS, fmt("%d", hash_text(recipes)), [fields] { return paint_fields(fields); }});
    return jobs;
}
