#include "rules/vessa/FleetSkins.h"

#include "base/files.h"
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>

namespace FleetSkins {

namespace {

using FleetLogic::Role;

constexpr const char* FILE = "data/fleet_lines.json";  // may be absent
constexpr int64_t TIERS = 5;
constexpr int64_t LARGE_FROM = 4;                      // tier from which enemies fly heavy ships

// Without that file.
const std::vector<Line> USUAL = {
    {"aurora", "heavy", "player", 0, true},  {"gilded", "heavy", "player", 120},  {"leviathan", "heavy", "player", 160},
    {"glacier", "heavy", "player", 200},     {"sphinx", "heavy", "player", 240},  {"falcon", "agile", "player", 0, true},
    {"manta", "agile", "player", 90},        {"drop", "agile", "player", 140},    {"bastion", "heavy", "empire"},
    {"ray", "agile", "empire"},              {"hammer", "heavy", "pirates"},      {"trigon", "heavy", "pirates"},
    {"swarm", "heavy", "biomorph"},          {"reefwhale", "heavy", "biomorph"},  {"phantom", "heavy", "cyborg"},
    {"catamaran", "heavy", "cyborg"}};

const Record KIND_OWNER{{"pirate", "pirates"}, {"human", "empire"}};
const Record FACTION_LINE{{"pirate_skarn", "hammer"},    {"pirate_vael", "trigon"},       {"pirate_khorr", "hammer"},
                          {"pirate_myrr", "trigon"},     {"cyb_assimilators", "phantom"}, {"cyb_traders", "catamaran"},
                          {"cyb_guardians", "catamaran"}};

Text art(const Text& stem, int64_t tier) { return fmt("assets/fleet_art/%s_t%d.webp", stem, tier); }

Text if_there(const Text& path) { return packaged::exists(path) ? path : Text(); }

Line read_line(const Record& row) {
    return {row.text("id"), row.text("class", "heavy"), row.text("owner", "player"), row.whole("price"), row.flag("default"),
            row.flag("trophy"), row.flag("coming"), row.text("rarity"), row.list("tiers")};
}

std::vector<Line> read_lines() {
    const auto file = packaged::read(FILE);
    const List listed = file ? read_json(*file).record().list("lines") : List();
    std::vector<Line> all = listed.empty() ? USUAL : std::vector<Line>();
    for (Record row : listed)
        if (row.has("id")) all.push_back(read_line(row));
    for (Line& line : all) {
        List tiers;
        for (int64_t tier = 1; tier <= TIERS; ++tier) tiers.append(line.tiers.at(tier - 1).text(art(line.id, tier)));
        line.tiers = tiers;
        line.trophy |= is_one_of(line.id, {"bastion", "ray", "hammer", "swarm", "phantom"});
    }
    return all;
}

// That of a ship which the catalogue lacks follows from its id.
Role role_of(const Text& ship_id) {
    const Role role = FleetLogic::ship(ship_id).role;
    const Text stem = text::split(ship_id, "_")[0];
    return role != Role::None ? role : stem == "warship" ? Role::Heavy : named(stem, Role::None);
}

Text role_texture(const Text& ship_id) {
    const Role role = role_of(ship_id);
    if (role == Role::None || role == Role::Vessa) return {};
    return if_there(art(role == Role::Transport ? "hauler" : word_of(role), tier_of(ship_id)));
}

}


const std::vector<Line>& lines() {
    static const std::vector<Line> all = read_lines();
    return all;
}

const Line& line(const Text& id) {
    static const Line none;
    const auto found = std::find_if(lines().rbegin(), lines().rend(), [&](const Line& line) { return line.id == id; });
    return found == lines().rend() ? none : *found;
}

bool exists(const Text& id) { return !line(id).empty(); }

std::vector<Line> player_lines(const Text& cls) {
    std::vector<Line> found;
    for (const Line& line : lines())
        if ((cls.empty() || line.cls == cls) && (line.owner == "player" || line.trophy)) found.push_back(line);
    return found;
}

Text default_line(const Text& cls) {
    Text first;
    for (const Line& line : lines()) {
        if (line.owner != "player" || line.cls != cls) continue;
        if (line.standard) return line.id;
        if (first.empty()) first = line.id;
    }
    return first;
}


Text class_of(const Text& ship_id) {
    const Role role = role_of(ship_id);
    return role == Role::Heavy || role == Role::Agile ? word_of(role) : Text();
}

int64_t tier_of(const Text& ship_id) {
    int64_t tier = FleetLogic::ship(ship_id).tier;
    if (tier == 0 && !text::read_whole(text::split(ship_id, "_").back(), tier)) tier = 1;
    return clamp(tier, int64_t(1), TIERS);
}

Text selected(const Text& cls) {
    const Text worn = Sim::state().record("fleet_skin").text(cls);
    return !worn.empty() && line(worn).cls == cls ? worn : default_line(cls);
}


Text tier_path(const Text& line_id, int64_t tier) { return line(line_id).tiers.at(clamp(tier, int64_t(1), TIERS) - 1); }

Text line_texture(const Text& line_id, int64_t tier) { return if_there(tier_path(line_id, tier)); }

Text texture_for(const Text& ship_id) {
    const Text cls = class_of(ship_id);
    if (cls.empty()) return role_texture(ship_id);

    const int64_t tier = tier_of(ship_id);
    const Text own = line_texture(selected(cls), tier);
    return own.empty() ? line_texture(default_line(cls), tier) : own;
}

// Small enemies fly what can be won from them.
Text enemy_line(const Text& faction_id, int64_t tier) {
    if (const Text fixed = FACTION_LINE.text(faction_id); exists(fixed)) return fixed;

    const FactionLogic::Faction& faction = FactionLogic::faction(faction_id);
    const Text kind = faction.empty() ? faction_id : word_of(faction.kind), owner = KIND_OWNER.text(kind, kind);
    const bool large = tier >= LARGE_FROM;
    const Line* best = nullptr;
    auto rank = [&](const Line& line) { return 2 * (line.cls == (large ? "heavy" : "agile")) + (line.trophy != large); };
    for (const Line& line : lines())
        if (line.owner == owner && (!best || rank(line) > rank(*best))) best = &line;
    return best ? best->id : Text();
}

Text enemy_texture(const Text& faction_id, int64_t tier) { return line_texture(enemy_line(faction_id, tier), tier); }


Rect fit_rect(Vec2 texture, const Rect& box) {
    if (texture.x <= 0 || texture.y <= 0) return box;

    Vec2 size = texture * std::min(box.w / texture.x, box.h / texture.y);
    return {box.center() - size / 2, size};
}

}
