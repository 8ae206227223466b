#include "rules/body/PlanetTextures.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/text.h"
#include "rules/body/BodyPresets.h"
#include "rules/body/looks.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"

#include <algorithm>

namespace PlanetTextures {

namespace {

constexpr const char* VARIANTS = "assets/planet_variants/";
constexpr int64_t COLUMNS = 5, ROWS = 4;               // of the tiles on a page

Record tables() {
    static Catalogue file("data/planet_textures.json");
    return file();
}

// Without their index there are no painted worlds, which is no error.
Record optional_index(Catalogue& index, const char* file) {
    return index.version() > 0 || packaged::exists(file) ? index() : Record();
}

Record sets() { return optional_index(set_index(), "assets/planets/index.json"); }

Record pages() { return optional_index(variant_index(), "assets/planet_variants/index.json"); }

Record variant_set(const Text& family, const Record& page, int64_t tile) {
    Text folder = fmt("variant/%s/%d/", family, tile);
    return {{"id", page.list("ids").at(tile)},
            {"albedo", folder + "albedo"},
            {"height", page.flag("has_height") ? folder + "height" : Text()},
            {"packed", true},
            {"surface", page.record("surface")},
            {"apart", page.list("worlds").at(tile).record()}};
}

List variants_of(const Text& family) {
    Record page = pages().record(family);
    List all;
    int64_t count = std::min(int64_t(page.list("ids").size()), COLUMNS * ROWS);
    for (int64_t tile = 0; tile < count; ++tile) all.append(variant_set(family, page, tile));
    return all;
}

void add(List all, const List& more) {
    for (const Value& set : more) all.append(set);
}

// A page of its own is the only choice of a preset that says so.
List preferred(const Text& preset, const List& all) {
    Record page = pages().record(preset);
    return page.flag("dedicated") && !page.list("ids").empty() ? variants_of(preset) : all;
}

Record find_set(const Text& id) {
    for (auto [type, all] : sets())
        if (Record set = row_with(id, all); !set.empty()) return set;
    return {};
}

Record find_variant(const Text& id) {
    for (auto [family, page] : pages())
        if (int64_t tile = page.record().list("ids").find(id); tile >= 0) return variant_set(family, page, tile);
    return {};
}

bool can_be_drawn(const Record& set) { return bool(picture(set.text("albedo"))); }

// The same stand-in for the same wish, as long as the same tiles are there.
Record first_available(const List& all, const Text& wish) {
    int64_t count = int64_t(all.size());
    for (int64_t i = 0; i < count; ++i)
        if (Record set = all.at((hash_text(wish) + i) % count); can_be_drawn(set)) return set;
    return {};
}

Picture tile_picture(const Text& path) {
    std::vector<Text> parts = text::split(path, "/");
    int64_t tile = -1;
    if (parts.size() != 4 || !text::read_whole(parts[2], tile) || tile < 0 || tile >= COLUMNS * ROWS) return {};

    Text file = VARIANTS + parts[1] + (parts[3] == "height" ? "_height.webp" : ".webp");
    if (!packaged::exists(file)) return {};
    float width = 1.0f / COLUMNS, height = 1.0f / ROWS;
    return {file, {float(tile % COLUMNS) * width, float(tile / COLUMNS) * height, width, height}};
}


// --- spreading sets over worlds

// How often each of the candidates is in use.
struct Uses {
    std::vector<Text> ids;
    std::vector<int64_t> counts;

    explicit Uses(const List& all) {
        for (Record set : all) ids.push_back(set.text("id"));
        counts.resize(ids.size());
    }
    void note(const Text& id) {
        for (size_t i = 0; i < ids.size(); ++i) counts[i] += ids[i] == id;
    }
    int64_t least() const { return *std::min_element(counts.begin(), counts.end()); }

    Text next_from(size_t offset) const {
        for (size_t i = 0; i < ids.size(); ++i) {
            size_t at = (offset + i) % ids.size();
            if (counts[at] == least()) return ids[at];
        }
        return {};
    }
};

Text least_used(const Body& body, const List& all) {
    Record used = Sim::state().ensure_record("tex_used");
    Uses uses(all);
    for (size_t i = 0; i < uses.ids.size(); ++i) uses.counts[i] = used.whole(uses.ids[i]);

    std::vector<Text> open;
    for (size_t i = 0; i < uses.ids.size(); ++i)
        if (uses.counts[i] == uses.least()) open.push_back(uses.ids[i]);
    Text id = open[size_t(hash_text(body.text("name", body.id()))) % open.size()];
    used.add(id, 1);
    return id;
}

Text assign(Record body, const Text& preset, const Text& id) {
    if (id.empty()) return {};
    body.set("tex", id);
    body.set("tex_p", preset);
    return id;
}

bool looks_like(const Body& body, const Text& preset) {
    Data::Entry entry = Data::get_entry(body.id());
    return !entry.empty() && BodyPresets::preset_name(entry) == preset;
}

List sets_for_type(const Text& type) { return sets().list(type); }

}


Catalogue& set_index() {
    static Catalogue file("assets/planets/index.json");
    return file;
}

Catalogue& variant_index() {
    static Catalogue file("assets/planet_variants/index.json");
    return file;
}

List candidates(const Text& preset) {
    Record own = tables().record("types").record(preset);
    Text type = own.text("type"), family = own.text("family", type);
    List all;
    add(all, sets_for_type(type));
    if (preset != family) add(all, variants_of(preset));
    add(all, variants_of(family));
    for (Text similar : own.list("similar"))
        if (similar != type) add(all, sets_for_type(similar));
    return all;
}

Record pick(const Text& preset, int64_t seed, const Text& forced_id) {
    List all = candidates(preset);
    if (!forced_id.empty()) {
        if (Record set = row_with(forced_id, all); !set.empty()) return set;
        if (Record set = find_set(forced_id); !set.empty()) return set;
    }
    List open = preferred(preset, all);
    return open.empty() ? Record() : open.at(posmod(seed, int64_t(open.size()))).record();
}

Record render_pick(const Text& preset, int64_t seed, const Text& forced_id) {
    Record chosen = pick(preset, seed, forced_id);
    if (Record variant = forced_id.empty() ? Record() : find_variant(forced_id); !variant.empty()) chosen = variant;
    if (can_be_drawn(chosen)) return chosen;

    List all = candidates(preset), packed;
    for (Record set : forced_id.empty() ? preferred(preset, all) : all)
        if (set.flag("packed")) packed.append(set);
    Text wish = !forced_id.empty() ? forced_id : chosen.empty() ? Text(std::to_string(seed)) : chosen.text("id");
    Record stand_in = first_available(packed, wish);
    return stand_in.empty() ? first_available(variants_of(tables().record("rescue").text(preset, "barren")), wish)
                            : stand_in;
}


Text known_id(const Body& body, const Text& preset) {
    Text fixed = body.text("texture_id");
    if (!fixed.empty()) return fixed;
    return body.text("tex_p") == preset ? body.text("tex") : Text();
}

Text assigned_id(Record body, const Text& preset) {
    if (Text known = known_id(body, preset); !known.empty()) return known;
    List all = preferred(preset, candidates(preset));
    return all.empty() ? Text() : assign(body, preset, least_used(body, all));
}

Text assigned_id(Record body, const Text& preset, int64_t seed) {
    if (Text known = known_id(body, preset); !known.empty()) return known;
    return assign(body, preset, pick(preset, seed).text("id"));
}

// Worked out anew each time, with the same result: the bodies of a system take turns.
Text system_id(const List& bodies, int64_t index, const Text& preset) {
    if (Text known = known_id(bodies.at(index), preset); !known.empty()) return known;
    Uses uses(preferred(preset, candidates(preset)));
    if (uses.ids.empty() || index < 0 || index >= int64_t(bodies.size()) || !looks_like(bodies.at(index), preset))
        return {};

    for (Record body : bodies)
        if (looks_like(body, preset)) uses.note(known_id(body, preset));
    size_t offset = size_t(hash_text(bodies.at(0).record().text("name"))) % uses.ids.size();
    for (int64_t i = 0; i < index; ++i)
        if (looks_like(bodies.at(i), preset) && known_id(bodies.at(i), preset).empty())
            uses.note(uses.next_from(offset));
    return uses.next_from(offset);
}


Picture picture(const Text& path) {
    if (text::starts(path, "variant/")) return tile_picture(path);
    if (path.empty() || !packaged::exists(path)) return {};
    return {path};
}

Record surface(const Record& set) {
    Record all = set.record("surface").copy();
    lay_over(all, set.record("apart"));
    return all;
}

}
