#include "rules/vessa/FleetSkins.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>

namespace FleetSkins {

namespace {

using FleetLogic::Role;

constexpr int64_t TIERS = 5;

const std::vector<Line> LINES = {
    {"aurora", "heavy", "player"},         {"gilded", "heavy", "player", 120}, {"leviathan", "heavy", "player", 160},
    {"glacier", "heavy", "player", 200},   {"sphinx", "heavy", "player", 240}, {"falcon", "agile", "player"},
    {"manta", "agile", "player", 90},      {"drop", "agile", "player", 140},   {"bastion", "heavy", "empire"},
    {"ray", "agile", "empire"},            {"hammer", "heavy", "pirates"},     {"trigon", "heavy", "pirates"},
    {"swarm", "heavy", "biomorph"},        {"reefwhale", "heavy", "biomorph"}, {"phantom", "heavy", "cyborg"},
    {"catamaran", "heavy", "cyborg"}};

const Record FLOWN_BY{{"pirate_skarn", "hammer"}, {"pirate_vael", "trigon"},       {"pirate_khorr", "hammer"},
                      {"pirate_myrr", "trigon"},  {"cyb_assimilators", "phantom"}, {"cyb_traders", "catamaran"},
                      {"cyb_guardians", "catamaran"}, {"biomorph", "swarm"}};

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

Text enemy_texture(const Text& faction_id, int64_t tier) { return art(FLOWN_BY.text(faction_id), tier); }


Rect fit_rect(Vec2 texture, const Rect& box) {
    if (texture.x <= 0 || texture.y <= 0) return box;

    Vec2 size = texture * std::min(box.w / texture.x, box.h / texture.y);
    return {box.center() - size / 2, size};
}

}
