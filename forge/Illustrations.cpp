#include "forge/Illustrations.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Field.h"
#include "forge/Files.h"
#include "forge/Ships.h"
#include "forge/Things.h"

namespace {

constexpr const char* FOLDER = "assets/illustration_atlases/";
constexpr int CELL = 256, SHIP_HEIGHT = 160, COLUMNS = 4, ON_A_SHEET = 16;
constexpr float QUALITY = 86;

// "things/hearth", "ships/aurora/3" or "field/prism".
bool is_ship(const Text& source) { return text::starts(source, "ships/"); }

Image paint(const Text& source) {
    const std::vector<Text> parts = text::split(source, "/");
    if (is_ship(source)) return paint_ship(parts[1], std::stoi(parts[2].c_str())).resized(CELL, SHIP_HEIGHT);
    return parts[0] == "field" ? paint_piece(parts[1]) : paint_thing(parts[1]);
}

std::string paint_sheet(const List& sources) {
    return webp(sheet_of(int(sources.size()), COLUMNS, CELL, CELL, [&](int cell) { return paint(sources.at(cell).text()); }), QUALITY);
}

// Whatever may change one of the pictures.
int64_t recipes() {
    List all;
    for (const auto& [file, part] : {std::pair{"things/things.json", "things"}, {"ships/ships.json", "ships"}, {"field/field.json", "pieces"}}) {
        const Record book = read_json(project_file(std::string("forge/") + file)).record();
        all.append(book.record("defaults"));
        all.append(book.record(part));
    }
    for (const char* file : {"things/things.glsl", "things/thing.frag", "ships/ships.glsl", "ships/ship.frag", "field/field.glsl",
                             "field/field.frag", "field/flat.frag"})
        all.append(project_file(std::string("forge/") + file));
    return hash_value(all);
}

}


Jobs illustrations() {
    const int64_t recipes = ::recipes();
    Jobs jobs;
    Record catalogue;
    for (auto [group, entries] : read_json(project_file("forge/illustrations.json")).record()) {
        std::vector<List> sheets;
        for (auto [id, source] : entries.record()) {
            if (sheets.empty() || sheets.back().size() == ON_A_SHEET) sheets.emplace_back();
            const int place = int(sheets.back().size());
            sheets.back().append(source);
            catalogue.set(group + "/" + id, Record{{"atlas", fmt("%s_%d.webp", group, sheets.size())},
                                                   {"rect", List::of(place % COLUMNS * CELL, place / COLUMNS * CELL, CELL,
                                                                     is_ship(source.text()) ? SHIP_HEIGHT : CELL)}});
        }
        for (size_t i = 0; i < sheets.size(); ++i)
            jobs.push_back({fmt("%s%s_%d.webp", FOLDER, group, i + 1), fmt("%d %d", hash_value(sheets[i]), recipes),
                            [sources = sheets[i]] { return paint_sheet(sources); }});
    }
    jobs.push_back({Text(FOLDER) + "catalog.json", {}, [catalogue] { return write_json(catalogue); }});
    return jobs;
}
