#include "rules/vessa/SkinLogic.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/vessa/FleetSkins.h"

namespace SkinLogic {

namespace {

constexpr const char *VESSA = "vessa", *FLEET = "fleet", *BASE_SKIN = "forge";
constexpr double SLACK = 0.0001;
constexpr int64_t EPIC_FROM = 120, LEGENDARY_FROM = 200;   // dark matter, of a line

enum class Deed { Victories, Reputation, Story };

struct Trophy {
    const char* line;
    Deed deed;
    std::vector<const char*> counted;
    int64_t need;
};

const std::vector<Trophy> TROPHIES = {
    {"hammer", Deed::Victories, {"pirates"}, 10},         {"swarm", Deed::Victories, {"swarm"}, 10},
    {"hive", Deed::Victories, {"swarm"}, 40},             {"ray", Deed::Victories, {"pirates", "swarm"}, 25},
    {"phantom", Deed::Reputation, {"cyb_guardians"}, 40}, {"bastion", Deed::Story, {"empire"}, 4},
};

const Trophy* find_trophy(const Text& id) {
    for (const Trophy& trophy : TROPHIES)
        if (id == trophy.line) return &trophy;
    return nullptr;
}

double count(Deed deed, const Text& what) {
    switch (deed) {
    case Deed::Victories: return StoryLogic::counter(what);
    case Deed::Reputation: return double(FactionLogic::rep(what));
    case Deed::Story: return StoryLogic::scores().real(what);
    }
    return 0;
}

Rarity rarity_of(const Text& told, int64_t price, bool is_trophy = false) {
    const Rarity dear = price < EPIC_FROM ? Rarity::Rare : price < LEGENDARY_FROM ? Rarity::Epic : Rarity::Legendary;
    return named(told, is_trophy ? Rarity::Legendary : price > 0 ? dear : Rarity::Common);
}

Skin read_coat(const Record& row) {
    const List glow = row.list("glow");
    return {.id = row.text("id"), .race = row.text("race", "human"),
            .rarity = rarity_of(row.text("rarity"), row.flag("base") ? 0 : row.whole("price")),
            .base = row.flag("base"), .is_coming = row.flag("coming"), .price = row.whole("price"),
            .light = {float(glow.at(0).real()), float(glow.at(1).real()), float(glow.at(2).real())}};
}

Skin of_line(const FleetSkins::Line& line) {
    return {.id = line.id, .cls = line.cls, .owner = line.owner, .rarity = rarity_of(line.rarity, line.price, line.trophy),
            .base = line.standard && line.owner == "player", .is_coming = line.coming, .is_trophy = line.trophy, .price = line.price};
}

const std::vector<Skin>& all(const Text& kind) {
    static std::vector<Skin> lines;
    static const FleetSkins::Line* made_of = nullptr;  // others after a reload
    if (const FleetSkins::Line* now = FleetSkins::lines().data(); std::exchange(made_of, now) != now) {
        lines.clear();
        for (const FleetSkins::Line& line : FleetSkins::lines()) lines.push_back(of_line(line));
    }
    return kind == VESSA ? coats() : lines;
}

Text unlock_key(const Text& id) { return "skin:" + id; }

void grant(const Text& kind, const Text& id) {
    List own = st().list(kind);
    if (!own.has(id)) own.append(id);
    if (kind == VESSA) Sim::state().ensure_record("unlocks").set(unlock_key(id), true);
    Sim::state_changed("skins");
}

// A skin that is gone or not out yet comes off; one that is worn without being owned is hers.
void repair_skin() {
    const Text worn = current(VESSA);
    if (item(VESSA, worn).empty() || item(VESSA, worn).is_coming) {
        Sim::state().record("ship").set("skin", BASE_SKIN);
        Sim::state_changed("ship");
    } else if (!owned(VESSA, worn)) {
        st().list(VESSA).append(worn);
    }
}

void repair_lines() {
    Record worn = Sim::state().record("fleet_skin");
    for (auto [cls, id] : worn)
        if (FleetSkins::line(id).cls != cls || !owned(FLEET, id)) worn.erase(cls);
}

}


Record st() {
    Record own = Sim::state().ensure_record("skins_owned");
    own.ensure_list(VESSA);
    own.ensure_list(FLEET);
    return own;
}

const std::vector<Skin>& coats() {
    static const std::vector<Skin> all = [] {
        std::vector<Skin> made;
        for (Record row : Sim::vessa_skins())
            if (!row.flag("hidden")) made.push_back(read_coat(row));
        return made;
    }();
    return all;
}

const Skin& item(const Text& kind, const Text& id) {
    static const Skin none;
    for (const Skin& skin : all(kind))
        if (skin.id == id) return skin;
    return none;
}

List vessa_ids() {
    List found;
    for (const Skin& coat : coats()) found.append(coat.id);
    return found;
}

List fleet_list(const Text& cls) {
    List found;
    for (const FleetSkins::Line& line : FleetSkins::player_lines(cls)) found.append(line.id);
    return found;
}

Colour rarity_color(Rarity rarity) { return rarity == Rarity::Common ? palette::MUTED : palette::of_tier(int64_t(rarity) + 1); }

Colour Skin::accent() const { return rarity == Rarity::Common ? palette::NEON_BLUE : rarity_color(rarity); }


bool owned(const Text& kind, const Text& id) {
    const Skin& skin = item(kind, id);
    if (skin.empty() || !Sim::started()) return false;
    if (skin.base || st().list(kind).has(id)) return true;
    return kind == VESSA && Sim::state().record("unlocks").flag(unlock_key(id));   // bought in the shop
}

Text current(const Text& kind, const Text& cls) {
    return kind == VESSA ? Sim::state().record("ship").text("skin", BASE_SKIN) : FleetSkins::selected(cls);
}

bool is_applied(const Text& kind, const Text& id) {
    const Skin& skin = item(kind, id);
    return !skin.empty() && current(kind, skin.cls) == id;
}

Text check_buy(const Text& kind, const Text& id) {
    if (!Sim::started()) return "no_game";
    const Skin& skin = item(kind, id);
    if (skin.empty() || !skin.offered()) return "unknown";
    if (skin.is_coming) return "coming";
    if (owned(kind, id)) return "owned";
    if (skin.is_trophy) return "trophy";
    return ShopLogic::dark_matter() + SLACK < double(skin.price) ? "funds" : "";
}

bool buy(const Text& kind, const Text& id) {
    if (!check_buy(kind, id).empty()) return false;

    if (int64_t cost = item(kind, id).price; cost > 0) ShopLogic::add_dark_matter(-double(cost));
    grant(kind, id);
    return true;
}

Text check_apply(const Text& kind, const Text& id) {
    if (!Sim::started()) return "no_game";
    const Skin& skin = item(kind, id);
    if (skin.empty()) return "unknown";
    if (skin.is_coming) return "coming";
    if (!owned(kind, id)) return "locked";
    return is_applied(kind, id) ? "applied" : "";
}

bool apply(const Text& kind, const Text& id) {
    if (!check_apply(kind, id).empty()) return false;
    if (kind == VESSA) return Sim::set_skin(id);

    Sim::state().ensure_record("fleet_skin").set(item(kind, id).cls, id);
    Sim::state_changed("skins");
    return true;
}


double trophy_value(const Text& id) {
    const Trophy* trophy = find_trophy(id);
    if (!trophy || !Sim::started()) return 0;

    double value = 0;
    for (const char* what : trophy->counted) value += count(trophy->deed, what);
    return value;
}

int64_t trophy_need(const Text& id) {
    const Trophy* trophy = find_trophy(id);
    return trophy ? trophy->need : 0;
}

Text trophy_text(const Text& id) {
    int64_t need = trophy_need(id);
    return fmt(tr("skins.trophy." + id), need, std::min(to_whole(trophy_value(id)), need));
}


void reconcile() {
    if (!Sim::started()) return;

    repair_skin();
    for (const Trophy& trophy : TROPHIES) {
        const bool is_won = trophy_value(trophy.line) + SLACK >= double(trophy.need);
        if (is_won && !item(FLEET, trophy.line).empty() && !st().list(FLEET).has(trophy.line)) grant(FLEET, trophy.line);
    }
    repair_lines();
}

void advance() { reconcile(); }

}
