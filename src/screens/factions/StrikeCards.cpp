#include "screens/factions/StrikeCards.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ReqLink.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Clock.h"
#include "rules/economy/ResSources.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/ResearchLogic.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/ReconBar.h"
#include "screens/npc/NpcPortrait.h"

using namespace palette;
using HubWidgets::Role;

namespace {

constexpr float CELL = 340, FACE = 56;
constexpr double SHARES[] = {0.5, 1};

std::vector<ThreatLogic::Base> known_bases() {
    std::vector<ThreatLogic::Base> known;
    for (const Text& faction : ThreatLogic::base_factions())
        if (const auto base = ThreatLogic::base_info(faction); !base.empty()) known.push_back(base);
    return known;
}

}


List StrikeCards::unannounced() const {
    List parts = List::of(ReconLogic::ui_sig());
    for (const ThreatLogic::Base& base : known_bases())
        parts.append(List::of(base.alive, base.window_left > 0, base.quiet_left > 0, nearest_whole(base.garrison),
                              ThreatLogic::strike_seconds(base.faction),
                              ThreatLogic::strike_loot(base.faction, base.level).has("tech_core")));
    return parts;
}

void StrikeCards::fill() {
    const std::vector<ThreatLogic::Base> bases = known_bases();
    HubWidgets::sec(*this, tr("ui.retal.title"));
    if (bases.empty()) return HubWidgets::empty(*this, "pirate", tr("ui.retal.none"), tr("ui.retal.desc"));
    HubWidgets::lbl(*this, tr("ui.retal.desc"), Role::Caption, MUTED);
    auto& cards = add<HubWidgets::AutoGrid>(CELL, 3, 10.0f);
    for (const ThreatLogic::Base& base : bases) add_base(cards, base);
}

void StrikeCards::add_base(Node& cards, const ThreatLogic::Base& base) {
    const Text& faction = base.faction;
    auto& card = cards.add<HubWidgets::Card>().lit(base.within_reach() ? 0.45f : 0).expand_x().name("Base " + faction);
    auto& column = HubWidgets::vbox(card, 8);
    auto& head = HubWidgets::hbox(column, 12);
    head.add<NpcPortrait>().set_by_use(List::of(faction), hash_text(faction)).min_size(HubKit::u(FACE), HubKit::u(FACE)).center_y();
    auto& words = HubWidgets::vbox(head, 2).center_y();
    HubWidgets::title(words, FactionLogic::name_of(faction));
    HubWidgets::lbl(words, fmt(tr("hubb.retal.base"), base.level, PirateLogic::system_name(base.system)), Role::Caption, MUTED);
    add_state(column, base);
    add_loot(column, base);

    if (const Clock::Task task = FactionLogic::active_task(FactionLogic::KIND_STRIKE, -1, faction); !task.empty())
        return follow(HubWidgets::bar(column, tr("hubb.retal.running"), Text()), task);
    if (base.within_reach()) {
        column.add<BattleForecast>(ReconLogic::strike_forecast_known(faction));
        column.add<ReconBar>("base:" + faction);
    }
    add_orders(column, base);
}

void StrikeCards::add_state(Node& column, const ThreatLogic::Base& base) {
    auto& tags = HubWidgets::flow(column);
    auto add_left = [&](const char* icon, const char* caption, const char* tone, double ThreatLogic::Base::*seconds) {
        count_down(HubWidgets::tag(tags, icon, {}, tr(caption), tone),
                   [faction = base.faction, seconds] { return ThreatLogic::base_info(faction).*seconds; });
    };
    HubWidgets::tag(tags, "shield", text::number(nearest_whole(base.garrison)), tr("hubb.retal.garrison"));
    if (!base.alive) add_left("skull", "hubb.retal.dead", "dim", &ThreatLogic::Base::respawn_left);
    else if (base.window_left > 0) add_left("hourglass", "hubb.retal.window", "lit", &ThreatLogic::Base::window_left);
    else HubWidgets::tag(tags, "lock", {}, tr("hubb.retal.closed"), "dim");
    if (base.quiet_left > 0) add_left("mute", "hubb.retal.quiet", "lit", &ThreatLogic::Base::quiet_left);
}

void StrikeCards::add_loot(Node& column, const ThreatLogic::Base& base) {
    HubWidgets::lbl(column, tr("hubb.retal.reward"), Role::Caption, MUTED);
    HubWidgets::cost_tags(HubWidgets::flow(column), ThreatLogic::strike_loot(base.faction, base.level), "+");
}

void StrikeCards::add_orders(Node& column, const ThreatLogic::Base& base) {
    const Text& faction = base.faction;
    const Text time = Clock::format_duration(ThreatLogic::strike_seconds(faction));
    auto& row = HubWidgets::hbox(column).upright_below();
    const Record tech = {{"tech", ResSources::tech_name(base.tech)}};
    Text reason = base.tech.empty() || ResearchLogic::is_done(base.tech) ? "" : "tech";            // also before there is a trail
    for (double share : SHARES) {
        const int64_t percent = nearest_whole(100 * share);
        const Text refusal = ThreatLogic::check_strike(faction, share);
        auto& go = HubWidgets::btn(row, fmt(tr("hubb.retal.strike"), percent), "sword", false, true).name(fmt("Strike %d", percent));
        go.enabled(refusal.empty());
        go.tooltip(refusal.empty() ? fmt(tr("ui.retal.go"), percent, time) : refusal_text(refusal, {"ui.retal.err"}, tech));
        go.pressed.connect(this, [faction, share] { ThreatLogic::start_strike(faction, share); });
        if (share == 1 && refusal.empty()) HubWidgets::cta(go);
        if (reason.empty() && refusal != "window") reason = refusal;   // the tag above tells that
    }
    HubWidgets::tag(column, "clock", time, tr("hubb.retal.eta"), "dim").align_x(Align::Begin);
    if (reason.empty()) return;
    const Destination way = reason == "tech" ? Destination{"research", "tech", base.tech}
                          : reason == "no_fleet" ? Destination{"fleet", "part", "heavy"} : Destination();
    ReqLink::lead(HubWidgets::lbl(column, {}, Role::Caption, ORANGE), refusal_text(reason, {"ui.retal.err"}, tech), way);
}
