#include "rules/vessa/FleetSkins.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>

namespace FleetSkins {

namespace {

using FleetLogic::Role;

constexpr int64_t TIERS = 5;

constexpr int64_t LARGE_FROM = 4;                      // tier from which enemies fly heavy ships

const std::vector<Line> LINES = {
    {"aurora", "heavy", "player"},         {"gilded", "heavy", "player", 120},    {"leviathan", "heavy", "player", 160},
    {"glacier", "heavy", "player", 200},   {"sphinx", "heavy", "player", 240},    {"falcon", "agile", "player"},
    {"manta", "agile", "player", 90},      {"drop", "agile", "player", 140},      {"bastion", "heavy", "empire", 0, true},
    {"ray", "agile", "empire", 0, true},   {"hammer", "heavy", "pirates", 0, true}, {"trigon", "heavy", "pirates"},
    {"swarm", "heavy", "biomorph", 0, true}, {"reefwhale", "heavy", "biomorph"},  {"phantom", "heavy", "cyborg", 0, true},
    {"catamaran", "heavy", "cyborg"}};

const Record KIND_OWNER{{"pirate", "pirates"}, {"human", "empire"}};
const Record FACTION_LINE{{"pirate_skarn", "hammer"},    {"pirate_vael", "trigon"},       {"pirate_khorr", "hammer"},
                          {"pirate_myrr", "trigon"},     {"cyb_assimilators", "phantom"}, {"cyb_traders", "catamaran"},
                          {"cyb_guardians", "catamaran"}};

Text art(const Text& stem, int64_t tier) {
    return stem.empty() ? Text() : fmt("assets/fleet_art/%s_t%d.webp", stem, clamp(tier, int64_t(1), TIERS));
}

}


const std::vector<Line>& lines() { return LINES; }

const Line& line(const Text& id) {
    static const Line none;
    const auto found = std::find_if(LINES.begin(), LINES.end(), [&](const Line& line) { return line.id == id; });
    return found == LINES.end() ? none : *found;
}

std::vector<Line> player_lines(const Text& cls) {
    std::vector<Line> found;
    for (const Line& line : LINES)
        if (line.cls == cls && (line.owner == "player" || line.trophy)) found.push_back(line);
    return found;
}


Text class_of(const Text& ship_id) {
    const Role role = FleetLogic::ship(ship_id).role;
    return role == Role::Heavy || role == Role::Agile ? word_of(role) : Text();
}

int64_t tier_of(const Text& ship_id) { return clamp(FleetLogic::ship(ship_id).tier, int64_t(1), TIERS); }

Text selected(const Text& cls) {
    const Text worn = Sim::state().record("fleet_skin").text(cls);
    return !worn.empty() && line(worn).cls == cls ? worn : cls == "heavy" ? "aurora" : "falcon";
}


Text line_texture(const Text& line_id, int64_t tier) { return art(line(line_id).id, tier); }

Text texture_for(const Text& ship_id) {
    const Role role = FleetLogic::ship(ship_id).role;
    if (role == Role::None || role == Role::Vessa) return {};
    const Text cls = class_of(ship_id);
    return art(!cls.empty() ? selected(cls) : role == Role::Transport ? "hauler" : word_of(role), tier_of(ship_id));
}

// Small enemies fly what can be won from them.
Text enemy_line(const Text& faction_id, int64_t tier) {
    if (const Text fixed = FACTION_LINE.text(faction_id); !fixed.empty()) return fixed;

    const FactionLogic::Faction& faction = FactionLogic::faction(faction_id);
    const Text kind = faction.empty() ? faction_id : word_of(faction.kind), owner = KIND_OWNER.text(kind, kind);
    const bool large = tier >= LARGE_FROM;
    const Line* best = nullptr;
    auto rank = [&](const Line& line) { return 2 * (line.cls == (large ? "heavy" : "agile")) + (line.trophy != large); };
    for (const Line& line : LINES)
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
