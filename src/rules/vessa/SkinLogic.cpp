#include "rules/vessa/SkinLogic.h"

#include "base/numbers.h"
#include "base/palette.h"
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
constexpr int64_t EPIC_FROM = 120, LEGENDARY_FROM = 200;   // dark matter

enum class Deed { Victories, Reputation, Story };

struct Trophy {
    const char* line;
    Deed deed;
    std::vector<const char*> counted;
    int64_t need;
};

const std::vector<Trophy> TROPHIES = {
    {"hammer", Deed::Victories, {"pirates"}, 10},        {"swarm", Deed::Victories, {"swarm"}, 10},
    {"hive", Deed::Victories, {"swarm"}, 40},            {"ray", Deed::Victories, {"pirates", "swarm"}, 25},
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

Text unlock_key(const Text& id) { return "skin:" + id; }

void grant(const Text& kind, const Text& id) {
    List own = st().list(kind);
    if (!own.has(id)) own.append(id);
    if (kind == VESSA) Sim::state().ensure_record("unlocks").set(unlock_key(id), true);
    Sim::state_changed("skins");
}

bool is_hidden(const Text& kind, const Text& id) { return kind == VESSA && item(kind, id).hidden; }

// A skin that is gone or not out yet comes off; one that is worn without being owned is hers.
void repair_skin() {
    Text worn = current(VESSA);
    if (item(VESSA, worn).empty() || is_hidden(VESSA, worn) || is_coming(VESSA, worn)) {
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

bool trophy_met(const Text& id) { return find_trophy(id) && trophy_value(id) + SLACK >= double(trophy_need(id)); }

}


Record st() {
    Record state = Sim::state();
    if (!Sim::started() || state.empty()) return {};

    Record own = state.ensure_record("skins_owned");
    own.ensure_list(VESSA);
    own.ensure_list(FLEET);
    return own;
}


Skin item(const Text& kind, const Text& id) {
    if (kind == VESSA) {
        const Record coat = Sim::skin_def(id);
        return {.id = coat.text("id"), .rarity = coat.text("rarity"), .race = coat.text("race", "human"), .base = coat.flag("base"),
                .hidden = coat.flag("hidden"), .coming = coat.flag("coming"), .price = coat.whole("price")};
    }
    const FleetSkins::Line& line = FleetSkins::line(id);
    return {.id = line.id, .rarity = line.rarity, .cls = line.cls, .owner = line.owner, .base = line.factory && line.owner == "player",
            .coming = line.coming, .price = line.price};
}

List ids(const Text& kind, const Text& cls) {
    List all;
    if (kind == VESSA) {
        for (Record coat : Sim::vessa_skins())
            if (!coat.flag("hidden")) all.append(coat.text("id"));
        return all;
    }
    for (const FleetSkins::Line& line : FleetSkins::lines())
        if (line.for_players() && (cls.empty() || line.cls == cls)) all.append(line.id);
    return all;
}

bool is_coming(const Text& kind, const Text& id) { return item(kind, id).coming; }

bool is_trophy(const Text& kind, const Text& id) { return kind == FLEET && find_trophy(id) && !FleetSkins::line(id).empty(); }

int64_t price(const Text& kind, const Text& id) {
    const Skin skin = item(kind, id);
    return skin.base || is_trophy(kind, id) ? 0 : skin.price;
}

Text rarity(const Text& kind, const Text& id) {
    static const List known = List::of("common", "rare", "epic", "legendary");
    Text own = item(kind, id).rarity;
    if (known.has(own)) return own;
    if (is_trophy(kind, id)) return "legendary";
    int64_t cost = price(kind, id);
    return cost <= 0 ? "common" : cost < EPIC_FROM ? "rare" : cost < LEGENDARY_FROM ? "epic" : "legendary";
}

Colour rarity_color(const Text& rarity) {
    if (rarity == "rare") return palette::of_tier(2);
    if (rarity == "epic") return palette::of_tier(3);
    return rarity == "legendary" ? palette::of_tier(4) : palette::MUTED;
}

Colour light(const Text& coat) {
    const List glow = Sim::skin_def(coat).list("glow");
    return glow.size() == 3 ? Colour(float(glow.at(0).real()), float(glow.at(1).real()), float(glow.at(2).real())) : palette::CYAN;
}


bool owned(const Text& kind, const Text& id) {
    const Skin skin = item(kind, id);
    if (skin.empty() || !Sim::started()) return false;
    if (skin.base || st().list(kind).has(id)) return true;
    return kind == VESSA && Sim::state().record("unlocks").flag(unlock_key(id));   // bought in the shop
}

Text current(const Text& kind, const Text& cls) {
    return kind == VESSA ? Sim::state().record("ship").text("skin", BASE_SKIN) : FleetSkins::selected(cls);
}

bool is_applied(const Text& kind, const Text& id) {
    if (kind == VESSA) return current(kind) == id;
    const FleetSkins::Line& line = FleetSkins::line(id);
    return !line.empty() && current(kind, line.cls) == id;
}

Text check_buy(const Text& kind, const Text& id) {
    if (!Sim::started()) return "no_game";
    const Skin skin = item(kind, id);
    const bool foreign = kind == FLEET && skin.owner != "player" && !is_trophy(kind, id);
    if (skin.empty() || foreign) return "unknown";
    if (is_hidden(kind, id)) return "hidden";
    if (is_coming(kind, id)) return "coming";
    if (owned(kind, id)) return "owned";
    if (is_trophy(kind, id)) return "trophy";
    return ShopLogic::dark_matter() + SLACK < double(price(kind, id)) ? "funds" : "";
}

bool buy(const Text& kind, const Text& id) {
    if (!check_buy(kind, id).empty()) return false;

    if (int64_t cost = price(kind, id); cost > 0) ShopLogic::add_dark_matter(-double(cost));
    grant(kind, id);
    return true;
}

Text check_apply(const Text& kind, const Text& id) {
    if (!Sim::started()) return "no_game";
    if (item(kind, id).empty()) return "unknown";
    if (is_hidden(kind, id)) return "hidden";
    if (is_coming(kind, id)) return "coming";
    if (!owned(kind, id)) return "locked";
    return is_applied(kind, id) ? "applied" : "";
}

bool apply(const Text& kind, const Text& id) {
    if (!check_apply(kind, id).empty()) return false;
    if (kind == VESSA) return Sim::set_skin(id);

    Sim::state().ensure_record("fleet_skin").set(FleetSkins::line(id).cls, id);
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
    if (st().empty()) return;

    repair_skin();
    for (const Trophy& trophy : TROPHIES)
        if (!FleetSkins::line(trophy.line).empty() && !st().list(FLEET).has(trophy.line) && trophy_met(trophy.line))
            grant(FLEET, trophy.line);
    repair_lines();
}

void advance() { reconcile(); }

}
