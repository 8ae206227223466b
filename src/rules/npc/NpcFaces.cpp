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

constexpr std::string_view NATIVE = "native:";
constexpr size_t ENOUGH_NATIVES = 24;                  // faces to choose from

Catalogue portrait_map("data/npc_portrait_map.json");

// Of a sheet with one race or one kind of natives.
Text atlas_path(const Text& name) {
    const Text file = fmt("assets/npc/%s.webp", name);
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

static Query portrait_query(const NpcLogic::Person& npc) {
    const Record map = portrait_map(), own = map.record("npcs").record(npc.id);
    const Record role = map.record("roles").record(fmt("%s.%s", npc.race, npc.role));
    Query query;
    add_tags(query.use, own.list("use"));
    add_tags(query.use, map.record("races").record(npc.race).list("use"));
    add_tags(query.use, map.record("factions").list(npc.faction));
    add_tags(query.use, role.list("use"));
    query.age = own.text("age", role.text("age").empty() ? map.text("default_age") : role.text("age"));
    query.sex = own.text("sex", npc.gender);
    return query;
}

// In the order of the catalogue: who comes later changes nobody's face.
const Faces& faces() {
    static Faces faces;
    portrait_map.get();
    if (faces.generation == NpcAtlasLib::generation() && faces.map_version == portrait_map.version()) return faces;

    faces = {NpcAtlasLib::generation(), portrait_map.version(), {}};
    NpcAtlasLib::Taken taken;
    for (const NpcLogic::Person& npc : NpcLogic::all()) {
        const Query query = portrait_query(npc);
        faces.by_npc[npc.id] = NpcAtlasLib::unique_pick(query.use, hash_text(npc.id), taken, query.age, query.sex);
    }
    return faces;
}

List default_natives() {
    const List tags = portrait_map().list("natives_default");
    return tags.missing() ? List::of("native:mixed") : tags;
}

// Everyone of the catalogue has one of their own.
NpcAtlasLib::Cell face_cell(const NpcLogic::Person& npc) {
    const auto known = faces().by_npc.find(npc.id);
    if (known != faces().by_npc.end()) return known->second;
    const Query query = portrait_query(npc);
    return NpcAtlasLib::pick(query.use, hash_text(npc.id), query.age, query.sex);
}

Text native_sheet(const Text& body_id) {
    static const std::map<Text, Text> NATIVE_SHEETS{
        {"b_desert", "desert"},    {"b_mars", "desert"},     {"b_machine", "desert"},     {"b_ice", "ice"},
        {"b_snowball", "ice"},     {"b_eyeball", "ice"},     {"b_sub_earth", "ice"},      {"b_ocean", "flora"},
        {"b_earthlike", "flora"},  {"b_silicate", "crystal"}, {"b_carbon", "crystal"},    {"b_diamond", "crystal"},
        {"b_lava", "ash"},         {"b_venus", "ash"},       {"b_chthonian", "ash"},      {"b_iron", "fossil"},
        {"b_super_earth", "fossil"}};
    const auto group = NATIVE_SHEETS.find(body_id);
    return group == NATIVE_SHEETS.end() ? Text("mixed") : group->second;
}

}

static Picture portrait_texture(const NpcLogic::Person& npc) {
    return npc.empty() ? Picture() : Picture{atlas_path(npc.atlas), {}, npc.cell};
}

Picture face_texture(const NpcLogic::Person& npc) {
    const Picture own = pick_texture(face_cell(npc));
    return own.empty() ? portrait_texture(npc) : own;
}


static List native_tags(const Text& body_id) {
    const List own = portrait_map().record("natives").list(body_id);
    if (!own.empty()) return own;
    const Text group = native_sheet(body_id);
    return group == "mixed" ? default_natives() : List::of(NATIVE + group);
}

NpcAtlasLib::Cell native_pick(const Text& body_id, int64_t seed) {
    const Text age = portrait_map().text("natives_age");
    const NpcAtlasLib::Cell cell = NpcAtlasLib::pick(native_tags(body_id), seed, age, {}, ENOUGH_NATIVES);
    return cell.empty() ? NpcAtlasLib::pick(default_natives(), seed, age) : cell;
}

Picture native_texture(const Text& body_id, int64_t seed) {
    const Picture own = pick_texture(native_pick(body_id, seed));
    return own.empty() ? Picture{atlas_path("native_" + native_sheet(body_id)), {}, std::abs(seed)} : own;
}


Picture pick_texture(const NpcAtlasLib::Cell& cell) { return {cell.file, cell.rect}; }

Picture background_texture(const Text& id) { return id.empty() ? Picture() : Picture{atlas_path("bg_" + id)}; }


int64_t native_cells(Vec2 sheet_size) {
    const double rows = std::floor(sheet_size.y / (sheet_size.x / float(COLS)));
    return COLS * std::max<int64_t>(int64_t(rows), 1);
}

// Cells are square, whatever the height of the sheet.
static Rect portrait_region(int64_t cell, Vec2 sheet_size) {
    const float side = sheet_size.x / float(COLS);
    return {float(cell % COLS) * side, float(cell / COLS) * side, side, side};
}

Rect region_in(const Picture& picture, Vec2 sheet_size) {
    return picture.cell < 0 ? picture.region : portrait_region(picture.cell % native_cells(sheet_size), sheet_size);
}

}
