#include "rules/npc/NpcFaces.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace NpcFaces {

namespace {

constexpr const char* FOLDER = "assets/npc/";
constexpr std::string_view NATIVE = "native:";
constexpr size_t ENOUGH_NATIVES = 24;                  // faces to choose from

Catalogue& portrait_map() {
    static Catalogue file("data/npc_portrait_map.json");
    return file;
}

// Picture files of older sheets, one for each race or kind of natives.
Text sheet_file(const Text& name) {
    Text file = fmt("%s%s.webp", FOLDER, name);
    return safe_path(file) && packaged::exists(file) ? file : Text();
}

void add_tags(List tags, const List& more) {
    for (Text tag : more)
        if (!tags.has(tag)) tags.append(tag);
}


struct Faces {
    int64_t generation = -1, map_version = -1;
    std::map<Text, NpcAtlasLib::Cell> by_npc;
};

Query portrait_query(const NpcLogic::Person& npc) {
    Record map = portrait_map()(), own = map.record("npcs").record(npc.id);
    Record role = map.record("roles").record(fmt("%s.%s", npc.race, npc.role));
    Query query;
    add_tags(query.use, own.list("use"));
    add_tags(query.use, map.record("races").record(npc.race).list("use"));
    add_tags(query.use, map.record("factions").list(npc.faction));
    add_tags(query.use, role.list("use"));
    query.age = own.text("age", role.text("age"));
    query.sex = own.text("sex", npc.gender);
    return query;
}

// In the order of the catalogue: who comes later changes nobody's face.
const Faces& faces() {
    static Faces faces;
    portrait_map().get();
    if (faces.generation == NpcAtlasLib::generation() && faces.map_version == portrait_map().version()) return faces;

    faces = {NpcAtlasLib::generation(), portrait_map().version(), {}};
    NpcAtlasLib::Taken taken;
    for (const NpcLogic::Person& npc : NpcLogic::all()) {
        Query query = portrait_query(npc);
        faces.by_npc[npc.id] = NpcAtlasLib::unique_pick(query.use, hash_text(npc.id), taken, query.age, query.sex);
    }
    return faces;
}

List default_natives() {
    List tags = portrait_map()().list("natives_default");
    return tags.missing() ? List::of("native:mixed") : tags;
}

// Everyone of the catalogue has a face of their own.
NpcAtlasLib::Cell face_cell(const NpcLogic::Person& npc) {
    auto known = faces().by_npc.find(npc.id);
    if (known != faces().by_npc.end()) return known->second;
    Query query = portrait_query(npc);
    return NpcAtlasLib::pick(query.use, hash_text(npc.id), query.age, query.sex);
}

Text native_sheet(const Text& body_id) {
    static const std::map<Text, Text> GROUPS{
        {"b_desert", "desert"},    {"b_mars", "desert"},     {"b_machine", "desert"},     {"b_ice", "ice"},
        {"b_snowball", "ice"},     {"b_eyeball", "ice"},     {"b_sub_earth", "ice"},      {"b_ocean", "flora"},
        {"b_earthlike", "flora"},  {"b_silicate", "crystal"}, {"b_carbon", "crystal"},    {"b_diamond", "crystal"},
        {"b_lava", "ash"},         {"b_venus", "ash"},       {"b_chthonian", "ash"},      {"b_iron", "fossil"},
        {"b_super_earth", "fossil"}};
    auto group = GROUPS.find(body_id);
    return group == GROUPS.end() ? Text("mixed") : group->second;
}

List native_tags(const Text& body_id) {
    List own = portrait_map()().record("natives").list(body_id);
    if (!own.empty()) return own;
    Text group = native_sheet(body_id);
    return group == "mixed" ? default_natives() : List::of(NATIVE + group);
}

// Cells are square, whatever the height of the sheet.
Rect portrait_region(int64_t cell, Vec2 sheet_size) {
    float side = sheet_size.x / float(COLS);
    return {float(cell % COLS) * side, float(cell / COLS) * side, side, side};
}

}


Picture face(const NpcLogic::Person& npc) {
    if (npc.empty()) return {};
    if (Picture own = picture(face_cell(npc)); !own.empty()) return own;
    return {sheet_file(npc.race), {}, npc.cell};
}


Text native_group(const Text& body_id) {
    Text tag = native_tags(body_id).at(0);
    if (tag.empty()) return "mixed";
    return text::starts(tag, NATIVE) ? Text(tag.view().substr(NATIVE.size())) : tag;
}

NpcAtlasLib::Cell native_pick(const Text& body_id, int64_t seed) {
    const NpcAtlasLib::Cell cell = NpcAtlasLib::pick(native_tags(body_id), seed, {}, {}, ENOUGH_NATIVES);
    return cell.empty() ? NpcAtlasLib::pick(default_natives(), seed) : cell;
}

Picture native_face(const Text& body_id, int64_t seed) {
    if (Picture own = picture(native_pick(body_id, seed)); !own.empty()) return own;
    return {sheet_file("native_" + native_sheet(body_id)), {}, std::abs(seed)};
}


Picture picture(const NpcAtlasLib::Cell& cell) { return cell.empty() ? Picture() : Picture{cell.file, cell.rect, -1}; }

Text background(const Text& id) { return id.empty() ? Text() : sheet_file("bg_" + id); }


int64_t native_cells(Vec2 sheet_size) {
    double rows = std::floor(sheet_size.y / (sheet_size.x / float(COLS)));
    return COLS * std::max<int64_t>(int64_t(rows), 1);
}

Rect region_in(const Picture& picture, Vec2 sheet_size) {
    return picture.cell < 0 ? picture.region : portrait_region(picture.cell % native_cells(sheet_size), sheet_size);
}

}
