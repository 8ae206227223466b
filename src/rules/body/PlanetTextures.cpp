#include "rules/body/PlanetTextures.h"

#include "base/files.h"
#include "base/numbers.h"
#include "base/random.h"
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
    // An empty record lets the loops and lookups that follow find nothing, instead of asking for a
    // file that is not there.
    return index.version() > 0 || packaged::exists(file) ? index() : Record();
}

Record sets() { return optional_index(set_index(), "assets/planets/index.json"); }

Record pages() { return optional_index(variant_index(), "assets/planet_variants/index.json"); }

using Choice = std::vector<Maps>;

// A set keeps its whole surface in `ground` and has nothing in `apart`, whereas a tile shares the
// page's surface and adds its own entry of "worlds".
void add_sets(Choice& all, const Text& type) {
    for (Record set : sets().list(type))
        all.push_back({set.text("id"), set.text("albedo"), set.text("height"), set.text("roughness"), set.text("emissive"),
                       set.text("clouds"), set.flag("packed"), set.record("surface"), {}});
}

void add_variants(Choice& all, const Text& family) {
    const Record page = pages().record(family);
    // Ids beyond the twentieth have no place on the page and are left out.
    const int64_t count = std::min(int64_t(page.list("ids").size()), COLUMNS * ROWS);
    for (int64_t tile = 0; tile < count; ++tile) {
        const Text folder = fmt("variant/%s/%d/", family, tile), height = page.flag("has_height") ? folder + "height" : Text();
        all.push_back({page.list("ids").at(tile), folder + "albedo", height, {}, {}, {}, true, page.record("surface"),
                       page.list("worlds").at(tile)});
    }
}

// The order counts, because `pick` takes a seed as a position in this list: adding or moving an
// entry gives other maps to seeds that have no stored id. The two comparisons below keep the same
// page or set from being added twice, which would double its chance.
std::vector<Maps> candidates(const Text& preset) {
    const Record own = tables().record("types").record(preset);
    const Text type = own.text("type"), family = own.text("family", type);
    Choice all;
    add_sets(all, type);
    if (preset != family) add_variants(all, preset);
    add_variants(all, family);
    for (Text similar : own.list("similar"))
        if (similar != type) add_sets(all, similar);
    return all;
}

// A page of its own is the only choice of a preset that says so.
Choice preferred(const Text& preset) {
    const Record page = pages().record(preset);
    if (!page.flag("dedicated") || page.list("ids").empty()) return candidates(preset);
    Choice own;
    add_variants(own, preset);
    return own;
}

Maps find(const Choice& all, const Text& id) {
    auto found = std::find_if(all.begin(), all.end(), [&](const Maps& maps) { return maps.id == id; });
    return found == all.end() ? Maps() : *found;
}

// Among all that there are in an index.
Maps find(const Record& index, void (*add)(Choice&, const Text&), const Text& id) {
    // Searches every family or type, so a forced id is found even when it does not belong to the
    // preset.
    for (auto [name, more] : index) {
        Choice some;
        add(some, name);
        if (Maps found = find(some, id)) return found;
    }
    return {};
}

// Only the albedo is needed; other maps may be missing.
bool can_be_drawn(const Maps& maps) { return bool(picture(maps.albedo)); }

// The same stand-in for the same wish, as long as the same tiles are there.
Maps first_available(const Choice& all, const Text& wish) {
    // Starts at a place told by the wish and goes round once: with five entries and a start at 3,
    // it tries 3, 4, 0, 1, 2. An empty list never reaches the remainder.
    for (size_t i = 0; i < all.size(); ++i)
        if (const Maps& maps = all[(size_t(hash_text(wish)) + i) % all.size()]; can_be_drawn(maps)) return maps;
    return {};
}

Picture tile_picture(const Text& path) {
    std::vector<Text> parts = text::split(path, "/");
    int64_t tile = -1;
    // Expects "variant", family, tile and map. Anything malformed or off the page yields an empty
    // picture.
    if (parts.size() != 4 || !text::read_whole(parts[2], tile) || tile < 0 || tile >= COLUMNS * ROWS) return {};

    Text file = VARIANTS + parts[1] + (parts[3] == "height" ? "_height.webp" : ".webp");
    if (!packaged::exists(file)) return {};
    // Tiles run row by row: tile 7 is in column 2 of row 1, so its part begins at 0.4, 0.25 and
    // measures 0.2 by 0.25.
    float width = 1.0f / COLUMNS, height = 1.0f / ROWS;
    return {file, {float(tile % COLUMNS) * width, float(tile / COLUMNS) * height, width, height}};
}


// --- spreading sets over worlds

// How often each of the candidates is in use.
struct Uses {
    // Runs parallel to `counts`, entry for entry.
    std::vector<Text> ids;
    std::vector<int64_t> counts;

    explicit Uses(const Choice& all) : counts(all.size()) {
        for (const Maps& maps : all) ids.push_back(maps.id);
    }
    void note(const Text& id) {
        for (size_t i = 0; i < ids.size(); ++i) counts[i] += ids[i] == id;
    }
    // Needs at least one candidate, as does `next_from`; callers check for an empty choice first.
    int64_t least() const { return *std::min_element(counts.begin(), counts.end()); }

    // Goes forward from the offset, round the end if need be, to the first entry with the lowest
    // count. One always has it, so the loop ends.
    Text next_from(size_t offset) const {
        while (counts[offset % ids.size()] != least()) ++offset;
        return ids[offset % ids.size()];
    }
};

// Draws by the hash of the body's name among the ids that the whole game has used least, and
// counts the use at once. With counts 2, 1, 1 the choice is between the second and third. Calling
// it twice for one body would count it twice, which is why `assigned_id` looks for a known id
// first.
Text least_used(const Body& body, const Choice& all) {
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

Text assign(Body body, const Text& preset, const Text& id) {
    if (id.empty()) return {};
    body.set("tex", id);
    // Remembers which preset the id was chosen for; `known_id` ignores the id once the body has
    // another preset.
    body.set("tex_p", preset);
    return id;
}

bool looks_like(const Body& body, const Text& preset) {
    Data::Entry entry = Data::get_entry(body.id());
    return !entry.empty() && BodyPresets::preset_name(entry) == preset;
}

}


Catalogue& set_index() {
    static Catalogue file("assets/planets/index.json");
    return file;
}

Catalogue& variant_index() {
    static Catalogue file("assets/planet_variants/index.json");
    return file;
}

// A forced id that neither search knows is dropped, and the seed decides.
Maps pick(const Text& preset, int64_t seed, const Text& forced_id) {
    if (!forced_id.empty()) {
        if (Maps known = find(candidates(preset), forced_id)) return known;
        if (Maps known = find(sets(), add_sets, forced_id)) return known;
    }
    const Choice open = preferred(preset);
    // The remainder is never negative: a seed of -1 among five candidates takes the last.
    return open.empty() ? Maps() : open[size_t(posmod(seed, open.size()))];
}

Maps render_pick(const Text& preset, int64_t seed, const Text& forced_id) {
    Maps chosen = pick(preset, seed, forced_id);
    // `pick` looks for a forced id among the preset's candidates and in the sets, but not on the
    // pages of other families; this does.
    if (Maps variant = forced_id.empty() ? Maps() : find(pages(), add_variants, forced_id)) chosen = variant;
    if (can_be_drawn(chosen)) return chosen;

    Choice packed = forced_id.empty() ? preferred(preset) : candidates(preset), rescue;
    std::erase_if(packed, [](const Maps& maps) { return !maps.packed; });
    const Text wish = !forced_id.empty() ? forced_id : chosen ? chosen.id : Text(std::to_string(seed));
    if (Maps stand_in = first_available(packed, wish)) return stand_in;
    add_variants(rescue, tables().record("rescue").text(preset, "barren"));
    return first_available(rescue, wish);
}


Text known_id(const Body& body, const Text& preset) {
    Text fixed = body.text("texture_id");
    if (!fixed.empty()) return fixed;
    return body.text("tex_p") == preset ? body.text("tex") : Text();
}

Text assigned_id(Body body, const Text& preset) {
    if (Text known = known_id(body, preset); !known.empty()) return known;
    const Choice all = preferred(preset);
    return all.empty() ? Text() : assign(body, preset, least_used(body, all));
}

// Takes the maps by seed and leaves the counts in `tex_used` alone.
Text assigned_id(Body body, const Text& preset, int64_t seed) {
    if (Text known = known_id(body, preset); !known.empty()) return known;
    return assign(body, preset, pick(preset, seed).id);
}

// Worked out anew each time, with the same result: the bodies of a system take turns.
Text system_id(const Bodies& bodies, int64_t index, const Text& preset) {
    if (Text known = known_id(bodies.at(index), preset); !known.empty()) return known;
    Uses uses(preferred(preset));
    if (uses.ids.empty() || index < 0 || index >= int64_t(bodies.size()) || !looks_like(bodies.at(index), preset))
        return {};

    // Ids already fixed are counted first, wherever their bodies stand. Then the bodies before
    // this one take their turns as they would if asked themselves. With three candidates, an
    // offset of 1 and nothing fixed, the first four bodies get the second, third, first and
    // second. The offset must be the same for the whole system, hence the name of its first body.
    for (Body body : bodies)
        if (looks_like(body, preset)) uses.note(known_id(body, preset));
    size_t offset = size_t(hash_text(bodies.at(0).name())) % uses.ids.size();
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

Record Maps::surface() const {
    // `ground` can be shared by all tiles of a page, so the tile's own numbers go into a copy.
    Record all = ground.copy();
    lay_over(all, apart);
    return all;
}

}
