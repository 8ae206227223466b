#include "screens/cyber/MachinesPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ReqLink.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "screens/cyber/CyberLegend.h"
#include "screens/cyber/MachineSigns.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/BattleReport.h"
#include "screens/system/wheel/ObjectActions.h"

using namespace palette;
using HubWidgets::Role;

namespace {

constexpr float COLUMN = 260, HOLOGRAM = 220, SMALL_HOLOGRAM = 84, SIGNAL = 40, NOTCHES = 20, NOTCHES_WIDE = 160;

Battle::Report last_battle() {
    const Battle::Report last = BattleLogic::last();
    return last.source() == "cyber" ? last : Battle::Report();
}

}


void MachinesPanel::build() {
    CyberLogic::hook();
    CardSection::build();
}

void MachinesPanel::tick() {
    CyberLogic::advance();
    if (CyberLegend::should_show()) CyberLegend::gate(*this);
}

void MachinesPanel::fill() {
    const CyberLogic::Info now = CyberLogic::info();
    if (!now.on) {
        HubWidgets::lbl(*this, tr("cyber.off"), Role::Caption, MUTED);
        return;
    }
    HubWidgets::sec(*this, tr("cyber.section"), now.live ? ::fill(tr("cyber.map.lvl"), {{"level", now.level}}) : Text());
    if (!now.started) return HubWidgets::empty(*this, "robot", tr("cyber.none_yet"), tr("cyber.none_yet_sub"));

    add_summary(now);
    if (now.live && now.system != GalaxyLogic::current_index()) HubWidgets::lbl(*this, tr("cyber.err.away"), Role::Body, ORANGE);
    bool first = true;
    for (const CyberLogic::Contact& contact : now.contacts) add_contact(contact, now, std::exchange(first, false));
    if (!now.sortie.empty()) {
        auto& line = HubWidgets::lbl(*this, {}, Role::Body, CYAN);
        live([&line, end = now.sortie.ends()] {
            line.text(::fill(tr("cyber.launched"), {{"t", Clock::format_duration(end - Clock::base_seconds())}}));
        });
    } else if (!said_.empty()) HubWidgets::lbl(*this, said_, Role::Body, CYAN);
    add_last_battle();
}

void MachinesPanel::add_summary(const CyberLogic::Info& now) {
    auto& card = HubWidgets::card(*this, {}, now.live ? 0.4f : 0);
    auto& row = HubWidgets::hbox(card, 12);
    row.upright_below();
    HubWidgets::lbl(row, fmt("%s %d / %d", tr("cyber.level"), now.level, now.cap), Role::Title, WHITE, false).expand_x(0).center_y();
    row.add<ThreatNotches>(now.level, now.cap).min_size(HubKit::u(NOTCHES_WIDE), HubKit::u(NOTCHES)).expand_x().center_y();
    auto& dossier = HubWidgets::btn(row, tr("cyberlore.btn.dossier"), "book").name("Dossier").expand_x(0).center_y();
    dossier.pressed.connect(this, [this] { CyberLegend::open(*this); });
    auto& tags = HubWidgets::flow(card);
    HubWidgets::tag(tags, "check", text::number(now.cleared), tr("cyber.waves_cleared"));
    HubWidgets::tag(tags, "robot", text::number(now.kills), tr("cyber.kills"));
    if (!now.sortie.empty()) {
        count_down(HubWidgets::tag(tags, "sword", {}, tr("cyber.sortie"), "lit"),
                   [end = now.sortie.ends()] { return end - Clock::base_seconds(); });
    }
    if (!now.live) {
        count_down(HubWidgets::tag(tags, "hourglass", {}, tr("cyber.next_wave"), "gold"),
                   [] { return CyberLogic::info().next_left; });
        HubWidgets::lbl(card, ::fill(tr("cyber.clear"), {{"level", now.next_level}}), Role::Caption, MUTED);
    }
}

// The first tells everything; the others are short, since raids and their answers follow below.
void MachinesPanel::add_contact(const CyberLogic::Contact& contact, const CyberLogic::Info& now, bool whole) {
    const double danger = double(now.level) / double(std::max<int64_t>(now.cap, 1));
    auto& card = add<HubWidgets::Card>().tone(contact.elite ? "danger" : "warn").expand_x().name("Machines " + contact.id);
    auto& parts = HubWidgets::hbox(card, 16);
    parts.upright_below();
    auto& who = whole ? parts : HubWidgets::hbox(parts, 12).expand_x(2.4f);
    auto& signs = HubWidgets::vbox(who, 6);
    const float side = HubKit::u(whole ? HOLOGRAM : SMALL_HOLOGRAM);
    signs.add<MachineHologram>(contact, 0.25 + 0.75 * danger).min_size(side, side);
    if (whole) signs.add<MachineSignal>(contact.id, 0.3 + 0.7 * danger).min_height(HubKit::u(SIGNAL)).tooltip(tr("cyber.card.signature"));
    else signs.expand_x(0);
    auto& words = HubWidgets::vbox(who, 6);
    words.min_width(whole ? HubKit::u(COLUMN) : 0).expand_x(1.4f);
    add_words(words, contact, whole);
    add_relations(words, contact);
    auto& orders = HubWidgets::vbox(parts, 8);
    orders.min_width(HubKit::u(COLUMN)).expand_x(1.2f);
    add_attack(orders, contact, whole);
}

void MachinesPanel::add_words(Node& column, const CyberLogic::Contact& contact, bool whole) {
    const ObjectActions::Info told = ObjectActions::machines_info(contact.id);
    const Colour colour = contact.elite ? MAGENTA : LIME;
    HubWidgets::title(column, told.name, Role::H2, colour);
    HubWidgets::lbl(column, tr("cyberlore.type." + contact.type + ".stage"), Role::Caption, colour);
    HubWidgets::lbl(column, told.status, Role::Caption, MUTED);
    if (!whole) return;
    HubWidgets::lbl(column, ObjectActions::machines_lore(contact), Role::Body);
    HubWidgets::lbl(column, tr("cyberlore.origin"), Role::Mono, MUTED);
    HubWidgets::lbl(column, tr(CyberLegend::intercept_key(contact)), Role::Mono, LIME);
}

void MachinesPanel::add_relations(Node& column, const CyberLogic::Contact& contact) {
    auto lines = [](const List& ids) {
        List names;
        for (Text id : ids) names.append(tr("battle5.line." + id));
        return names.empty() ? tr("cyber.nobody") : listed(names);
    };
    auto& tags = HubWidgets::flow(column);
    if (contact.elite) HubWidgets::tag(tags, "star", {}, tr("cyberlore.elite"), "gold");
    HubWidgets::tag(tags, "bolt", text::number(nearest_whole(contact.power)), tr("cyber.power"));
    HubWidgets::tag(tags, "check", {}, labelled(tr("cyberlore.weak"), lines(contact.weak_to)), "lit");
    HubWidgets::tag(tags, "warning", {}, labelled(tr("cyberlore.strong"), lines(contact.strong_vs)), "gold");
    HubWidgets::cost_tags(tags, contact.reward, "+");
}

void MachinesPanel::add_attack(Node& column, const CyberLogic::Contact& contact, bool whole) {
    const Text id = contact.id, refusal = CyberLogic::check_attack(id);
    if (whole && (refusal.empty() || refusal == "busy")) column.add<BattleForecast>(CyberLogic::forecast(id));
    auto& attack = HubWidgets::btn(column, tr("cyber.attack"), "sword", whole && refusal.empty()).name("Attack").expand_x();
    attack.enabled(refusal.empty());
    attack.pressed.connect(this, [this, id] {
        ObjectActions::ask_to_attack(*this, id, [this](const Text& code) {
            said_ = code.empty() ? Text() : tr("cyber.err." + code);
            refresh();
        });
    });
    const Text below = refusal.empty() ? ObjectActions::sortie_times(contact) : refusal_text(refusal, {"cyber.err"});
    auto& line = HubWidgets::lbl(column, below, Role::Caption, refusal.empty() ? MUTED : ORANGE);
    if (refusal == "no_fleet") ReqLink::bind_link(line, "fleet", "heavy");
}

void MachinesPanel::add_last_battle() {
    const Battle::Report last = last_battle();
    if (last.empty()) return;
    HubWidgets::sec(*this, tr("cyber.last_battle"));
    HubWidgets::card(*this).add<BattleReport>(last);
}
