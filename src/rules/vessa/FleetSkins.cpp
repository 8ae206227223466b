#include "rules/vessa/FleetSkins.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>

namespace FleetSkins {

namespace {

constexpr const char* FILE = "data/fleet_lines.json";  // may be absent
constexpr int64_t TIERS = 5;
constexpr int64_t LARGE_FROM = 4;                      // tier from which enemies fly heavy ships

struct BuiltIn {
    const char *id, *cls, *owner;
    bool factory;
    int64_t price;
};

constexpr BuiltIn BUILT_IN[] = {
    {"aurora", "heavy", "player", true, 0},      {"gilded", "heavy", "player", false, 120},
    {"leviathan", "heavy", "player", false, 160}, {"glacier", "heavy", "player", false, 200},
    {"sphinx", "heavy", "player", false, 240},   {"falcon", "agile", "player", true, 0},
    {"manta", "agile", "player", false, 90},     {"drop", "agile", "player", false, 140},
    {"bastion", "heavy", "empire", false, 0},    {"ray", "agile", "empire", false, 0},
    {"hammer", "heavy", "pirates", false, 0},    {"trigon", "heavy", "pirates", false, 0},
    {"swarm", "heavy", "biomorph", false, 0},    {"reefwhale", "heavy", "biomorph", false, 0},
    {"phantom", "heavy", "cyborg", false, 0},    {"catamaran", "heavy", "cyborg", false, 0},
};

const Record ROLE_CLASS{{"heavy", "heavy"}, {"warship", "heavy"}, {"agile", "agile"}};
const Record ROLE_ART{{"scout", "scout"}, {"recon", "recon"},         {"collector", "collector"},
                      {"miner", "miner"}, {"harvester", "harvester"}, {"transport", "hauler"},
                      {"lance", "lance"}, {"devourer", "devourer"}};
const Record KIND_OWNER{{"pirate", "pirates"}, {"human", "empire"}};
const Record FACTION_LINE{{"pirate_skarn", "hammer"},    {"pirate_vael", "trigon"},       {"pirate_khorr", "hammer"},
                          {"pirate_myrr", "trigon"},     {"cyb_assimilators", "phantom"}, {"cyb_traders", "catamaran"},
                          {"cyb_guardians", "catamaran"}};

bool is_prize(const Text& id) {
    static const List prizes = List::of("bastion", "ray", "hammer", "swarm", "phantom");
    return prizes.has(id);
}

Text art(const Text& stem, int64_t tier) { return fmt("assets/fleet_art/%s_t%d.webp", stem, tier); }

Line read(const Record& row) {
    const Text id = row.text("id");
    const List given = row.list("tiers");
    List tiers;
    for (int64_t tier = 1; tier <= TIERS; ++tier) tiers.append(given.at(tier - 1).text(art(id, tier)));
    return {id, row.text("class", "heavy"), row.text("owner", "player"), row.text("rarity"), row.flag("default"),
            row.flag("trophy") || is_prize(id), row.flag("coming"), row.whole("price"), tiers};
}

std::vector<Line> read_lines() {
    std::vector<Line> all;
    auto file = packaged::read(FILE);
    const List listed = file ? read_json(*file).record().list("lines") : List();
    for (Record row : listed)
        if (row.has("id")) all.push_back(read(row));
    if (listed.empty())
        for (const BuiltIn& line : BUILT_IN)
            all.push_back(read({{"id", line.id}, {"class", line.cls}, {"owner", line.owner}, {"default", line.factory},
                                {"price", line.price}}));
    return all;
}

std::vector<Line>& known_lines() {
    static std::vector<Line> all = read_lines();
    return all;
}

Text role_of(const Text& ship_id) {
    const Text role = word_of(FleetLogic::ship(ship_id).role);
    return role.empty() ? text::split(ship_id, "_")[0] : role;
}

Text if_there(const Text& path) { return packaged::exists(path) ? path : Text(); }

// Small enemies fly what can be won from them.
Text line_of_owner(const Text& owner, int64_t tier) {
    bool large = tier >= LARGE_FROM;
    std::vector<const Line*> all, fitting;
    for (const Line& line : lines()) {
        if (line.owner != owner) continue;
        all.push_back(&line);
        if (line.cls == (large ? "heavy" : "agile")) fitting.push_back(&line);
    }
    const std::vector<const Line*>& pool = fitting.empty() ? all : fitting;
    if (pool.empty()) return {};

    auto best = std::find_if(pool.begin(), pool.end(), [&](const Line* line) { return line->trophy != large; });
    return (best == pool.end() ? pool.front() : *best)->id;
}

Text default_line(const Text& cls) {
    Text first;
    for (const Line& line : lines()) {
        if (line.owner != "player" || line.cls != cls) continue;
        if (line.factory) return line.id;
        if (first.empty()) first = line.id;
    }
    return first;
}

Text tier_path(const Text& line_id, int64_t tier) {
    return line(line_id).tiers.at(clamp(tier, int64_t(1), TIERS) - 1);
}

Text role_texture(const Text& ship_id) {
    Text stem = ROLE_ART.text(role_of(ship_id));
    return stem.empty() ? Text() : if_there(art(stem, tier_of(ship_id)));
}

}


const std::vector<Line>& lines() { return known_lines(); }

const Line& line(const Text& id) {
    static const Line none;
    const auto found = std::find_if(lines().rbegin(), lines().rend(), [&](const Line& line) { return line.id == id; });
    return found == lines().rend() ? none : *found;
}

void reload() { known_lines() = read_lines(); }


Text class_of(const Text& ship_id) { return ROLE_CLASS.text(role_of(ship_id)); }

int64_t tier_of(const Text& ship_id) {
    int64_t tier = FleetLogic::ship(ship_id).tier;
    if (tier == 0 && !text::read_whole(text::split(ship_id, "_").back(), tier)) tier = 1;
    return clamp(tier, int64_t(1), TIERS);
}

Text selected(const Text& cls) {
    Text worn = Sim::started() ? Sim::state().record("fleet_skin").text(cls) : Text();
    return line(worn).cls == cls && !worn.empty() ? worn : default_line(cls);
}


Text line_texture(const Text& line_id, int64_t tier) { return if_there(tier_path(line_id, tier)); }

Text texture_for(const Text& ship_id) {
    Text cls = class_of(ship_id);
    if (cls.empty()) return role_texture(ship_id);

    int64_t tier = tier_of(ship_id);
    Text own = line_texture(selected(cls), tier);
    return own.empty() ? line_texture(default_line(cls), tier) : own;
}

Text enemy_line(const Text& faction_id, int64_t tier) {
    if (Text fixed = FACTION_LINE.text(faction_id); !line(fixed).empty()) return fixed;

    const FactionLogic::Faction& faction = FactionLogic::faction(faction_id);
    const Text kind = faction.empty() ? faction_id : word_of(faction.kind);
    return line_of_owner(KIND_OWNER.text(kind, kind), tier);
}

Text enemy_texture(const Text& faction_id, int64_t tier) { return line_texture(enemy_line(faction_id, tier), tier); }


Rect fit_rect(Vec2 texture, const Rect& box) {
    if (texture.x <= 0 || texture.y <= 0) return box;

    Vec2 size = texture * std::min(box.w / texture.x, box.h / texture.y);
    return {box.center() - size / 2, size};
}

}
