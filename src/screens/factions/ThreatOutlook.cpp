#include "screens/factions/ThreatOutlook.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ReqLink.h"
#include "rules/core/Clock.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/shop/ShopLogic.h"
#include "screens/hub/HubDash.h"

using namespace palette;
using HubWidgets::Role;

namespace {

constexpr double HORIZON = 21600, MOST_THREAT = 10, HIGH = 7, WORRYING = 4, NOTHING = 0.05, HEADROOM = 1.08;
constexpr float RING = 74, HALF = 340;

bool is_announced(const ThreatLogic::Threat& raid) { return !raid.key.empty() && Clock::base_seconds() >= raid.warn_at; }

Text strength(double power) { return text::number(nearest_whole(power)); }

}


List ThreatOutlook::unannounced() const {
    const ThreatLogic::Outlook now = ThreatLogic::outlook();
    return List::of(nearest_whole(10 * FactionLogic::threat(system())), is_announced(now.next), ThreatLogic::in_grace(), now.day,
                    nearest_whole(now.power), nearest_whole(now.next.strength), now.next.at, now.mercenaries, now.shield);
}

void ThreatOutlook::fill() {
    const ThreatLogic::Outlook now = ThreatLogic::outlook();
    auto& card = HubWidgets::card(*this, {}, 0.3f);
    card.tooltip(fmt(tr("ui.threat.offline"), to_whole(ThreatLogic::offline_hours()))).pointer(Pointer::Pass);
    HubWidgets::sec(card, tr("ui.threat.title"), now.calm ? Text() : fmt(tr("hubb.thr.day"), now.day, now.per_day));
    if (now.calm) HubWidgets::lbl(card, tr("ui.threat.day1"), Role::Caption, MUTED);
    auto& halves = card.add<HubWidgets::AutoGrid>(HALF, 2, 14.0f);
    add_danger(HubWidgets::hbox(halves, 12), now);
    add_strengths(HubWidgets::vbox(halves, 8), now);
    add_tags(card, now);
    HubWidgets::lbl(card, tr("ui.threat.reward"), Role::Caption, MUTED);
}

void ThreatOutlook::add_danger(Node& row, const ThreatLogic::Outlook& now) {
    const double threat = FactionLogic::threat(system());
    auto& here = row.add<HubKit::Ring>(RING, threat >= HIGH ? RED : threat >= WORRYING ? ORANGE : NEON_BLUE).expand_x(0).center_y();
    here.ratio(threat / MOST_THREAT).value(fmt("%.1f", threat)).caption(tr("hubb.thr.level")).dim(threat <= NOTHING);

    const ThreatLogic::Threat& next = now.next;
    const bool known = !next.faction.empty(), announced = is_announced(next);
    auto& clock = row.add<HubKit::Ring>(RING, announced ? RED : NEON_BLUE).expand_x(0).center_y().caption(tr("hubb.thr.next")).dim(!known);
    auto& words = HubWidgets::vbox(row, 2).center_y();
    if (!known) {
        clock.ratio(0).value("—");
        HubWidgets::title(words, tr("hubb.thr.calm"));
        HubWidgets::lbl(words, tr("ui.threat.none"), Role::Body, MUTED);
        return;
    }
    HubWidgets::title(words, FactionLogic::name_of(next.faction), Role::Title, announced ? RED : WHITE);
    if (next.system >= 0) HubWidgets::lbl(words, fmt(tr("hubb.thr.contact"), PirateLogic::system_name(next.system)), Role::Body, MUTED);
    auto& left = HubWidgets::lbl(words, {}, Role::Mono, announced ? RED : CYAN);
    live([&clock, &left, next] {
        const double seconds = std::max(next.at - Clock::base_seconds(), 0.0);
        clock.ratio(1 - std::min(seconds / HORIZON, 1.0)).value(HubDash::short_left(seconds));
        left.text(Clock::format_duration(seconds));
    });
}

void ThreatOutlook::add_strengths(Node& column, const ThreatLogic::Outlook& now) {
    const double own = now.power, raid = now.next.strength, scale = std::max({own, raid, 1.0}) * HEADROOM;
    HubWidgets::bar(column, tr("hubb.thr.def"), strength(own), own / scale);
    HubWidgets::bar(column, tr("hubb.thr.raid"), raid > 0 ? "≈ " + strength(raid) : Text("—"), raid / scale,
                    raid > own ? "rose" : raid > 0 ? "gold" : "dim");
    if (raid <= own) return;
    const bool room = FleetLogic::cp_free() > 0;       // else only turrets still help
    ReqLink::lead(HubWidgets::lbl(column, {}, Role::Caption, ORANGE), tr("hubb.thr.prepare"),
                  room ? Destination{"fleet", "part", "heavy"} : Destination{"colony", "site", now.next.colony.key() + "/turret"});
}

void ThreatOutlook::add_tags(Node& column, const ThreatLogic::Outlook& now) {
    auto& tags = HubWidgets::flow(column);
    if (now.next.elite) HubWidgets::tag(tags, "bolt", tr("ui.threat.elite"), {}, "gold");
    auto add = [&](const char* icon, double value, const char* caption) {
        HubWidgets::tag(tags, icon, strength(value), tr(caption), value <= 0 ? "dim" : "");
    };
    add("ship", now.fleet, "hubb.thr.fleet");
    add("shield", now.garrison, "hubb.thr.garrison");
    add("sword", now.mercenaries, "hubb.thr.merc");
    if (now.mercenaries > 0) count_down(HubWidgets::tag(tags, "clock", {}, {}, "dim"), FactionLogic::mercs_left);
    add("check", double(now.won), "hubb.thr.repelled");
    HubWidgets::tag(tags, "warning", text::number(now.lost), tr("hubb.thr.missed"), "dim");
    if (ThreatLogic::in_grace()) count_down(HubWidgets::tag(tags, "shield", {}, tr("hubb.thr.grace"), "lit"), ThreatLogic::grace_left);
    if (now.shield)
        count_down(HubWidgets::tag(tags, "shield_planet", {}, tr("hubb.thr.shield"), "lit"),
                   [] { return ShopLogic::effect_remaining(ShopLogic::SHIELD_PLANET); });
}
