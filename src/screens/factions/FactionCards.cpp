#include "screens/factions/FactionCards.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/factions/FactionLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/npc/NpcPortrait.h"

using namespace palette;
using HubWidgets::Role;

namespace {

constexpr float CELL = 340, FACE = 68, SMALL_FACE = 40;
constexpr int64_t RAIDS = 5, STRONGEST = 5, STRONG = 4, BAD_INFESTATION = 50, ALL_INFESTED = 100;
constexpr int64_t WANTED = 2;                          // what a deal is worth that a link came for; 1 if it can be done
constexpr const char* WORK[] = {FactionLogic::KIND_HUNT, FactionLogic::KIND_CLEANSE, FactionLogic::KIND_QUEST};

struct Look { const char *icon, *tone; };
constexpr Look LOOKS[] = {{"sword", "rose"}, {"hourglass", "dim"}, {"handshake", "lit"}, {"shield", "lit"}};    // by stance

Text last_raid(const Text& faction) {
    for (FactionLogic::PastRaid raid : FactionLogic::raid_log(FactionLogic::LOG_CAP))
        if (raid.faction() == faction)
            return fmt(tr(raid.won() ? "hubb.fac.last_won" : "hubb.fac.last_lost"), PirateLogic::system_name(raid.system()));
    return tr("hubb.fac.no_raids");
}

void add_face(Node& row, const Text& faction, float side) {
    row.add<NpcPortrait>().set_by_use(List::of(faction), hash_text(faction)).min_size(HubKit::u(side), HubKit::u(side)).center_y();
}

}


List FactionCards::unannounced() const {
    List parts = List::of(nearest_whole(FactionLogic::infest(system())), nearest_whole(FactionLogic::merc_defense()), open_, wanted_,
                          FactionLogic::glyph_message(system()));
    for (const Presence& present : FactionLogic::presence(system())) {
        parts.append(List::of(present.faction, present.strength, int(present.stance)));
        for (const FactionDeals::Deal& deal : FactionDeals::with(system(), present)) parts.append(deal.refusal);
    }
    return parts;
}

void FactionCards::fill() {
    const std::vector<Presence> present = FactionLogic::presence(system());
    one_shines_ = false;
    HubWidgets::sec(*this, tr("ui.fac.title"), present.empty() ? Text() : text::number(int64_t(present.size())));
    if (present.empty()) return HubWidgets::empty(*this, "scan", tr("hubb.fac.quiet"), tr("ui.fac.none"));
    auto& cards = add<HubWidgets::AutoGrid>(CELL, 3, 10.0f);
    for (const Presence& one : present) add_faction(cards, one);
}

void FactionCards::add_faction(Node& cards, const Presence& present) {
    const Text& id = present.faction;
    const bool hostile = present.hostile();
    auto& card = cards.add<HubWidgets::Card>().tone(hostile ? "danger" : "").expand_x().name("Faction " + id);
    auto& column = HubWidgets::vbox(card, 8);
    auto& head = HubWidgets::hbox(column, 12);
    add_face(head, id, FACE);
    auto& words = HubWidgets::vbox(head, 4).center_y();
    HubWidgets::title(words, FactionLogic::name_of(id));
    add_relations(words, present);
    HubWidgets::lbl(column, tr("fac." + id + ".lore"), Role::Caption, MUTED);

    HubWidgets::bar(column, tr("hubb.fac.strength"), fmt("%d/%d", present.strength, STRONGEST), double(present.strength) / STRONGEST,
                    hostile && present.strength >= STRONG ? "rose" : "");
    HubWidgets::lbl(column, last_raid(id), Role::Caption, MUTED);
    if (present.kind == FactionLogic::Kind::Biomorph) add_swarm(column);
    add_state(column, present);
    add_deals(column, present);
}

void FactionCards::add_relations(Node& column, const Presence& present) {
    const Look& look = LOOKS[size_t(present.stance)];
    const int64_t rep = FactionLogic::rep(present.faction);
    auto& tags = HubWidgets::flow(column);
    HubWidgets::tag(tags, look.icon, {}, tr("ui.fac.stance." + word_of(present.stance)), look.tone);
    HubWidgets::tag(tags, "star", fmt("%s%d", rep > 0 ? "+" : "", rep), tr("hubb.fac.rep"), rep == 0 ? "dim" : "");
}

// Where it grows, the Guardians leave their signs.
void FactionCards::add_swarm(Node& column) {
    const double level = FactionLogic::infest(system());
    HubWidgets::bar(column, tr("hubb.fac.infest"), fmt_percent(nearest_whole(level)), level / ALL_INFESTED,
                    level >= BAD_INFESTATION ? "gold" : "");
    if (level >= FactionLogic::INFEST_MIN)
        HubWidgets::title(column, FactionLogic::glyph_message(system()), Role::Title, CYAN).wrap(Wrap::None).text_align(Align::Center);
    HubWidgets::lbl(column, tr("ui.fac.no_contact"), Role::Caption, MUTED);
}

void FactionCards::add_state(Node& column, const Presence& present) {
    const Text& id = present.faction;
    const double crews = FactionLogic::merc_defense();
    auto& tags = HubWidgets::flow(column);
    if (FactionLogic::is_truce(id))
        count_down(HubWidgets::tag(tags, "shield", {}, tr("hubb.fac.truce"), "lit"), [id] { return FactionLogic::truce_left(id); });
    if (present.kind == FactionLogic::Kind::Pirate && crews > 0) {
        HubWidgets::tag(tags, "shield", fmt("+%d", nearest_whole(crews)), tr("hubb.fac.merc_on"), "lit");
        count_down(HubWidgets::tag(tags, "clock", {}, {}, "dim"), FactionLogic::mercs_left);
    }
    for (const char* kind : WORK) {
        const Clock::Task task = FactionLogic::active_task(kind, system(), id);
        if (!task.empty()) follow(HubWidgets::bar(column, tr(fmt("hubb.fac.task.%s", kind)), Text()), task);
    }
}


// --- deals

int64_t FactionCards::worth(const FactionDeals::Deal& deal) const {
    const bool wanted = !wanted_.empty() && text::has(deal.tasks, wanted_);
    return WANTED * wanted + deal.refusal.empty();
}

Node* FactionCards::lead_to(const Text& task) {
    wanted_ = task;
    refresh();
    Text whose;
    int64_t most = WANTED - 1;
    for (const Presence& present : FactionLogic::presence(system()))
        for (const FactionDeals::Deal& deal : FactionDeals::with(system(), present))
            if (worth(deal) > most) most = worth(deal), whose = present.faction;
    return whose.empty() ? nullptr : find("Faction " + whose);
}

// One of them is enough at first sight: what was asked for, or the first that can be done.
void FactionCards::add_deals(Node& column, const Presence& present) {
    const std::vector<FactionDeals::Deal> deals = FactionDeals::with(system(), present);
    if (deals.empty()) return;

    const Text id = present.faction;
    size_t first = 0;
    for (size_t i = 1; i < deals.size(); ++i)
        if (worth(deals[i]) > worth(deals[first])) first = i;
    add_deal(column, deals[first]);
    if (deals.size() == 1) return;

    const bool open = open_.flag(id);
    const Text title = open ? tr("hubb.fac.less") : fmt(tr("hubb.fac.more"), int64_t(deals.size()) - 1);
    auto& more = HubWidgets::btn(column, title).name("More").expand_x();
    more.pressed.connect(this, [this, id, open] {
        open_.set(id, !open);
        later_once("refresh", [this] { refresh(); });
    });
    for (size_t i = 0; open && i < deals.size(); ++i)
        if (i != first) add_deal(column, deals[i]);
}

void FactionCards::add_deal(Node& column, const FactionDeals::Deal& deal) {
    auto& box = column.add<HubKit::GlassBox>(10.0f).expand_x().add<Column>(6);
    HubWidgets::title(box, deal.title, Role::Body);
    auto& tags = HubWidgets::flow(box);
    if (deal.power > 0) HubWidgets::tag(tags, "ship", text::number(deal.power), tr("hubb.act.need"));
    if (!deal.benefit.empty()) HubWidgets::tag(tags, "shield", deal.benefit, {}, "lit");
    Record price = deal.price.copy();
    if (price.has("population")) {
        HubWidgets::tag(tags, "users", "−" + text::number(price.whole("population")), tr("ui.fac.pop"));
        price.erase("population");
    }
    HubWidgets::cost_tags(tags, price, "−");
    HubWidgets::cost_tags(tags, deal.gain, "+");
    if (deal.seconds > 0) HubWidgets::tag(tags, "clock", Clock::format_duration(deal.seconds), {}, "dim");

    const bool possible = deal.refusal.empty();
    auto& go = HubWidgets::btn(box, tr("hubb.act.go"), deal.icon).name("Deal").expand_x();
    go.enabled(possible);
    const Record power = {{"have", nearest_whole(FactionLogic::fleet_power())}, {"need", deal.power}};
    const Text why = refusal_text(deal.refusal, {"ui.fac.err"}, power);
    go.tooltip(possible ? deal.about : why);
    go.pressed.connect(this, [this, act = deal.act] {
        wanted_ = Text();
        act();
    });
    if (!possible) HubWidgets::lbl(box, why, Role::Caption, ORANGE);
    else if (!std::exchange(one_shines_, true)) HubWidgets::cta(go);
}


// --- the last raids

void RaidLog::fill() {
    const List raids = FactionLogic::raid_log(RAIDS);
    if (raids.empty()) return;
    HubWidgets::sec(*this, tr("ui.fac.raids"));
    for (FactionLogic::PastRaid raid : raids) {
        const bool won = raid.won();
        auto& row = HubWidgets::hbox(HubWidgets::card(*this), 10);
        add_face(row, raid.faction(), SMALL_FACE);
        const Text place = PirateLogic::system_name(raid.system());
        HubWidgets::lbl(row, fmt(tr(won ? "ui.fac.raid_won" : "ui.fac.raid_lost"), FactionLogic::name_of(raid.faction()), place),
                        Role::Body, won ? WHITE : MUTED).center_y();
        HubWidgets::tag(row, won ? "check" : "warning", {}, tr(won ? "hubb.fac.won" : "hubb.fac.lost"), won ? "lit" : "gold").center_y();
    }
    if (BattleLogic::last().source() != "raid") return;
    auto& report = HubWidgets::btn(*this, tr("p2.battle.toggle"), "sword").name("BattleReport").expand_x(0).align_x(Align::Begin);
    report.pressed.connect(this, [] { Navigator::go({"fleet", "part", "battle"}); });
}
