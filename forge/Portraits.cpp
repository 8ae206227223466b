#include "forge/Portraits.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

#include <map>

namespace {

constexpr int CELL = 256, FINE = 2 * CELL, COLUMNS = 8;
constexpr float QUALITY = 88;
constexpr int NATIVES_OF_A_LAND = 24;

struct Face {
    Record recipe;
    List tags;                                         // what the face can stand for
    Text age, sex;
};

using Faces = std::vector<Face>;

const Record& book() {
    static const Record book = read_json(project_file("forge/portraits/faces.json")).record();
    return book;
}

const std::string& shader() {
    static const std::string shader = project_file("forge/portraits/portrait.frag");
    return shader;
}


// What is set is taken as it stands; of a choice the person's seed takes one.
void lay_over(Record recipe, const Record& part, int64_t seed) {
    for (auto [name, value] : part.record("set")) recipe.set(name, value);
    for (auto [name, value] : part.record("any")) {
        const List choices = value;
        recipe.set(name, choices.at(hash_text(fmt("%d:%s", seed, name)) % int64_t(choices.size())));
    }
}

Text age_word(double years) { return years < 30 ? "young" : years < 58 ? "adult" : "old"; }

Face of_the_crew(const Record& person) {
    Face face;
    lay_over(face.recipe, book().record("crew").record(person.text("id")), 0);
    return face;
}

Face of_the_people(const Record& person) {
    Face face;
    const Record own = person.record("face");
    const int64_t seed = own.whole("seed");
    lay_over(face.recipe, book().record("races").record(person.text("race")), seed);
    lay_over(face.recipe, book().record("people").record(person.text("people")), seed);
    lay_over(face.recipe, book().record("factions").record(person.text("faction")), seed);
    lay_over(face.recipe, book().record("roles").record(person.text("role")), seed);
    for (auto [name, value] : own) face.recipe.set(name, value);
    if (face.recipe.real("sex") > 0.5 && !own.has("beard")) face.recipe.erase("beard");    // a clan's is for its men
    return face;
}

Face face_of(const Record& person) {
    Face face = book().record("crew").has(person.text("id")) ? of_the_crew(person) : of_the_people(person);
    for (const char* tag : {"race", "faction", "role"})
        if (Text known = person.text(tag); !known.empty()) face.tags.append(known);
    face.age = age_word(face.recipe.real("age"));
    face.sex = person.text("gender");
    return face;
}

// In the order of their cells.
std::map<Text, Faces> people() {
    std::map<Text, Faces> races;
    for (Record person : read_json(project_file("data/npcs.json")).record().list("npcs")) {
        Faces& faces = races[person.text("race")];
        const size_t cell = size_t(person.whole("cell"));
        if (faces.size() <= cell) faces.resize(cell + 1);
        faces[cell] = face_of(person);
    }
    return races;
}

Faces natives(const Text& land) {
    Faces faces;
    for (int i = 0; i < NATIVES_OF_A_LAND; ++i) {
        Random chance(fmt("%s %d", land, i));
        Face face;
        const bool woman = i % 2;
        const double age = chance.real(17, 80);
        lay_over(face.recipe, book().record("natives").record(land), i);
        face.recipe.set("seed", chance.whole(1, 9999));
        face.recipe.set("age", age);
        face.recipe.set("sex", woman ? 1 : 0);
        face.tags.append("native:" + land);
        face.age = age_word(age);
        face.sex = woman ? "f" : "m";
        faces.push_back(face);
    }
    return faces;
}


Image paint(const Face& face) {
    Record values{{"u_size", List::of(FINE, FINE)}};   // what a recipe leaves open is chosen by the seed
    for (auto [name, value] : face.recipe) values.set("u_" + name, value);
    return brush::halved(brush::paint(shader(), values, FINE, FINE));
}

std::string paint_sheet(const Faces& faces, int columns = COLUMNS) {
    return webp(sheet_of(int(faces.size()), columns, CELL, CELL, [&](int cell) { return paint(faces[size_t(cell)]); }), QUALITY);
}

// One entry for each face, since neighbours in a sheet have little in common.
std::string table(const Text& file, const Faces& faces) {
    List columns, rows;
    for (int i = 0; i < COLUMNS; ++i) columns.append(i * CELL);
    for (int i = 0; i < int(faces.size()); ++i) {
        const Face& face = faces[size_t(i)];
        const int row = i / COLUMNS;
        rows.append(Record{{"row", row}, {"y", List::of(row * CELL, (row + 1) * CELL)}, {"use", face.tags},
                           {"cells", List::of(Record{{"col", i % COLUMNS}, {"age", face.age}, {"sex", face.sex}})}});
    }
    return write_json(Record{{"file", file}, {"col_x", columns}, {"col_w", CELL}, {"rows", rows}});
}

Text stamp(const Faces& faces) {
    List recipes;
    for (const Face& face : faces) recipes.append(face.recipe);
    return fmt("%d %d", hash_value(recipes), hash_text(shader()));
}

// Speakers and peoples of ground operations: each sheet lists its own.
void add_listed(Jobs& jobs) {
    for (auto [file, value] : book().record("sheets")) {
        Faces faces;
        for (Record person : value.record().list("cells")) faces.push_back(of_the_people(person));
        const int columns = int(value.record().whole("columns"));
        jobs.push_back({fmt("assets/%s.webp", file), stamp(faces), [faces, columns] { return paint_sheet(faces, columns); }});
    }
}

}


Jobs portraits() {
    std::map<Text, Faces> sheets = people();
    for (auto [land, recipe] : book().record("natives")) sheets["native_" + land] = natives(land);

    Jobs jobs;
    List index;
    for (const auto& [name, faces] : sheets) {
        const Text picture = fmt("assets/npc/%s.webp", name);
        index.append(Record{{"id", name}});
        jobs.push_back({picture, stamp(faces), [faces = faces] { return paint_sheet(faces); }});
        jobs.push_back({fmt("data/npc_atlas/%s.json", name), {}, [faces = faces, picture] { return table(picture, faces); }});
    }
    jobs.push_back({"data/npc_atlas/index.json", {}, [index] { return write_json(Record{{"sheets", index}}); }});
    add_listed(jobs);
    return jobs;
}
