/*
 * Paints six planets into one sheet of three columns, as a single job. Each look is put together
 * from `planet_styles.json`, first the defaults, then the type with what it builds on, then values
 * fixed here, and goes to the planet shader as uniforms. The job's stamp hashes those looks and
 * the shader.
 */
#include "forge/Globes.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

namespace {

constexpr int CELL = 256, COLUMNS = 3;
constexpr float QUALITY = 90;
constexpr double EXTENT = 1.2;                         // half side of a cell, in radii

// In the order that the game counts them: rock, earth, ice, lava, gas, machine.
constexpr const char* WORLDS[] = {"b_silicate", "b_earthlike", "b_ice", "b_lava", "b_cold_jovian", "b_machine"};

void lay_over(Record look, const Record& types, const Text& id) {
    const Record own = types.record(id);
    // The base comes first, so the nearer type wins: if A is like B and B is like C, the order is
    // C, B, A. The chain must not run in a circle, or this never ends.
    if (own.has("like")) lay_over(look, types, own.text("like"));
    for (auto [name, value] : own)
        if (name != "like") look.set(name, value);
}

Record look_of(const Text& id) {
    const Record styles = read_json(project_file("data/planet_styles.json")).record();
    Record look = styles.record("defaults").copy();
    lay_over(look, styles.record("types"), id);
    // Laid on last, so these hold whatever a style says.
    for (auto [name, value] : Record{{"seed", 23}, {"roll", 0.2}, {"ring", 0}, {"ext", EXTENT}, {"quality", 1}, {"known", 1}, {"light_k", 1.15},
                                     {"light_col", List::of(1, 0.97, 0.92)}, {"light_dir", List::of(-0.8, -0.6)}})
        look.set(name, value);
    return look;
}

std::string shader() { return project_file("assets/shaders/system_planet.frag"); }

std::string paint() {
    // No HEAD goes in front, so the shader file has to bring its own version line.
    const auto paint_world = [](int cell) { return brush::thing(shader(), look_of(WORLDS[cell]), CELL, CELL); };
    return webp(sheet_of(int(std::size(WORLDS)), COLUMNS, CELL, CELL, paint_world), QUALITY);
}

}


Jobs globes() {
    List looks;
    for (const char* world : WORLDS) looks.append(look_of(world));
    return {{"assets/space_art/cosmic/planets.webp", fmt("%d %d", hash_value(looks), hash_text(shader())), paint}};
}
