#include "screens/pirates/PiratePanel.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonIcon.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/shop/ShopLogic.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/BattleQuestion.h"
#include "screens/fleet/ReconBar.h"
#include "screens/npc/NpcPortrait.h"
#include "screens/pirates/PirateShapes.h"

using namespace palette;
using PirateLogic::Stance;

namespace {

constexpr size_t HISTORY_SHOWN = 5;
constexpr float FACE = 52, CARD = 340;
constexpr Vec2 SHIP = {64, 40};

// A shield counts when it outlasts the arrival.
bool is_shielded(const PirateLogic::Raid& raid) {
    return ShopLogic::shield_active() && ShopLogic::effect_remaining(ShopLogic::SHIELD_PLANET) > raid.left;
}

Text whole(double value) { return text::number(nearest(value)); }

// Cards shine for what can't wait: an alarm, or a lair before the guns.
struct Urgency {
    const char* tone;
    float lit;
};

Urgency urgency_of(const PirateLogic::Raid& raid) { return raid.alarmed ? Urgency{"danger", 0.4f} : Urgency{"warn", 0}; }

Urgency urgency_of(const PirateLogic::Siege& lair) {
    const bool near = GalaxyLogic::current_index() == lair.system && !GalaxyLogic::is_traveling();
    return {"", near && !lair.cleared ? 0.35f : 0};
}

}

std::vector<PirateLogic::Raid> PiratePanel::raids() const {
    std::vector<Raid> coming = PirateLogic::inbound();
    if (mode_ == System) std::erase_if(coming, [this](const Raid& raid) { return raid.system != system(); });
    return coming;
}

std::vector<PirateLogic::Siege> PiratePanel::lairs() const {
    std::vector<Lair> seen;
    for (const auto& [id, faction, place] : PirateLogic::lairs()) {
        if (mode_ == System && place != system()) continue;
        const Lair lair = PirateLogic::lair_info(id);
        if (PirateLogic::known(place) || lair.running) seen.push_back(lair);
    }
    return seen;
}

std::vector<PirateLogic::Roaming> PiratePanel::groups() const {
    if (mode_ != System || system() < 0 || !PirateLogic::known(system())) return {};
    return PirateLogic::groups_at(system());
}

List PiratePanel::unannounced() const {
    List parts = List::of(PirateLogic::is_protected(), PirateLogic::assault_running(), ReconLogic::ui_sig(), said_about_, said_);
    for (const Raid& raid : raids()) parts.append(List::of(raid.key, raid.alarmed, nearest_whole(raid.power), is_shielded(raid)));
    for (const Lair& lair : lairs()) parts.append(List::of(lair.level, lair.cleared, lair.running));
    for (const PirateLogic::Roaming& group : groups()) parts.append(group.id);
    return parts;
}

void PiratePanel::fill() {
    const std::vector<Raid> coming = raids();
    const std::vector<Lair> known = lairs();
    if (mode_ == Threats || !coming.empty()) {
        add_heading(tr("pirates.sec.incoming"), coming.empty() ? Text() : whole(double(coming.size())));
    }
    if (mode_ == Threats) fill_calm();
    in_cards(coming, [&](const Raid& raid) { fill_raid(raid, mode_ == Threats && coming.size() == 1); });

    if (!known.empty()) add_heading(tr("pirates.sec.lairs"), mode_ == Threats ? whole(double(known.size())) : Text());
    in_cards(known, [this](const Lair& lair) { fill_lair(lair); });
    fill_groups();
    if (mode_ == Threats) fill_history();
}

// Where there is room for all pirates, each matter gets a card; in the card of a system they follow one another.
template <class Matter, class Fill> void PiratePanel::in_cards(const std::vector<Matter>& matters, const Fill& fill_one) {
    Grid* cards = mode_ == Threats && !matters.empty() ? &add<HubWidgets::AutoGrid>(CARD, 3, 10.0f) : nullptr;
    for (const Matter& matter : matters) {
        if (const Urgency urgency = urgency_of(matter); cards) place(HubWidgets::card(*cards, urgency.tone, urgency.lit));
        fill_one(matter);
    }
    place(*this);
}

void PiratePanel::fill_calm() {
    if (PirateLogic::is_protected()) {
        count_down(add_tag(add_tags(), {"shield", "", tr("pirates.protected"), LIME}), PirateLogic::protection_left);
    }
    if (!raids().empty()) return;
    add_name(tr("pirates.none"));
    add_caption(tr("pirates.none_sub"));
}


void PiratePanel::fill_raid(const Raid& raid, bool with_forecast) {
    const Text key = raid.key;
    auto& head = place().add<Row>(12);
    head.add<TextureRect>(PirateShapes::ship_of(raid.faction, true)).min_size(SHIP).center_y();
    auto& words = head.add<Column>(2).expand_x().center_y();
    const Text where = fmt(tr("pirates.raid.head"), FactionLogic::name_of(raid.faction), PirateLogic::system_name(raid.system));
    add_name(where).wrap().move_to(words, -1);
    const Text from = raid.from < 0 ? tr("pirates.raid.unknown") : fmt(tr("pirates.raid.from"), PirateLogic::system_name(raid.from));
    add_caption(from).move_to(words, -1);

    auto& tags = add_tags();
    count_down(add_tag(tags, {"hourglass", "", tr("pirates.raid.eta"), raid.alarmed ? RED : ORANGE}),
               [at = raid.arrive_at] { return at - Clock::base_seconds(); });
    add_tag(tags, {"sword", whole(raid.power), tr("pirates.raid.power"), ORANGE});
    if (!raid.alarmed) {
        count_down(add_tag(tags, {"warning", "", tr("pirates.raid.alarm_in"), MUTED}),
                   [at = raid.alarm_at] { return at - Clock::base_seconds(); });
    }
    if (raid.elite) add_tag(tags, {"bolt", tr("ui.threat.elite"), "", ORANGE});
    if (with_forecast) {
        place().add<BattleForecast>(PirateLogic::raid_forecast(key, true));
        place().add<ReconBar>("raid:" + key);
    }
    fill_answers(raid);
}

void PiratePanel::fill_answers(const Raid& raid) {
    const Text key = raid.key;
    const Stance stance = is_shielded(raid) ? Stance::Shield : raid.stance;
    auto& row = place().add<Flow>(6);
    auto offer = [&](Stance choice, const char* icon, std::function<void()> answer) -> NeonButton& {
        const Text id = word_of(choice);
        auto& button = row.add<NeonButton>(tr("pirates.stance." + id), stance == choice ? NeonButton::Primary : NeonButton::Ghost,
                                           NEON_BLUE);
        button.name("Answer " + id).emoji(icon, 16).text_size(UiKit::readable(13)).least_height(UiKit::touchable(38));
        button.tooltip(tr("pirates.stance.tip_" + id)).expand_x();
        button.pressed.connect(this, std::move(answer));
        return button;
    };
    offer(Stance::Fight, "sword", [key] { PirateLogic::set_stance(key, Stance::Fight); });
    auto& shield = offer(Stance::Shield, "shield", [this, key] {
        Text refusal = PirateLogic::use_shield(key);
        say(key, refusal.empty() ? Text() : refusal_text(refusal, {"pirates.err"}));
    });
    if (stance == Stance::Shield) shield.enabled(false);
    else if (PirateLogic::shield_item(key).empty()) shield.enabled(false).tooltip(tr("pirates.err.none"));
    offer(Stance::Evac, "hourglass", [key] { PirateLogic::set_stance(key, Stance::Evac); });
    add_caption(fmt(tr("pirates.stance.now"), tr("pirates.stance." + word_of(stance))));
    if (said_about_ == key && !said_.empty()) add_caption(said_).colour(CYAN);
}


void PiratePanel::fill_lair(const Lair& lair) {
    const Text id = lair.id;
    auto& head = place().add<Row>(12);
    head.add<NpcPortrait>().set_by_use(List::of(lair.faction), hash_text(id)).min_size(FACE, FACE).center_y();
    auto& words = head.add<Column>(2).expand_x().center_y();
    add_name(fmt(tr("pirates.lair.name"), FactionLogic::name_of(lair.faction))).move_to(words, -1);
    add_caption(fmt(tr("pirates.lair.where"), PirateLogic::system_name(lair.system), lair.level)).move_to(words, -1);
    if (lair.cleared) {
        return count_down(add_tag(add_tags(), {"hourglass", "", tr("pirates.lair.respawn"), MUTED}),
                          [id] { return PirateLogic::lair_info(id).respawn_left; });
    }
    Text name = fmt(tr("pirates.lair.stage"), lair.stage + 1, PirateLogic::STAGES, tr(fmt("pirates.stage.%d", lair.stage)));
    add_bar(name, fmt("%d/%d", lair.stage, PirateLogic::STAGES), double(lair.stage) / double(PirateLogic::STAGES), ORANGE);

    auto& tags = add_tags();
    add_tag(tags, {"sword", whole(lair.power), tr("pirates.lair.power"), ORANGE});
    if (lair.running) {
        if (Text won = Price::listed(lair.earned); !won.empty()) add_tag(tags, {"check", won, tr("pirates.lair.earned"), LIME});
        count_down(add_tag(tags, {"hourglass", "", tr("pirates.lair.hold"), MUTED}), [id] { return PirateLogic::lair_info(id).hold_left; });
    }
    add_goods("pirates.lair.hoard", lair.hoard, "");
    add_goods("pirates.lair.reward", lair.reward, "+");
    fill_assault(lair);
}

void PiratePanel::add_goods(const char* title, const Record& goods, const char* sign) {
    if (goods.empty()) return;
    add_caption(tr(title));
    HubWidgets::cost_tags(add_tags(), goods, sign);
}

void PiratePanel::fill_assault(const Lair& lair) {
    const Text id = lair.id;
    Text refusal = PirateLogic::assault_running() ? Text("busy") : PirateLogic::check_attack(id);
    if (refusal.empty()) {
        place().add<BattleForecast>(PirateLogic::attack_forecast(id, true));
        place().add<ReconBar>("lair:" + id);
    }

    auto& row = place().add<Flow>(6);
    auto& button = row.add<NeonButton>(fmt(tr("pirates.lair.attack"), lair.stage + 1), NeonButton::Primary, RED);
    button.name("LairAttack").emoji("sword", 18).text_size(UiKit::readable(13)).least_height(UiKit::touchable(40)).expand_x();
    button.visible(refusal.empty());                   // what is missing stands in its place
    button.pressed.connect(this, [this, id] { attack(id); });
    if (lair.running) {
        auto& retreat = row.add<NeonButton>(tr("pirates.lair.retreat"));
        retreat.text_size(UiKit::readable(13)).least_height(UiKit::touchable(40)).expand_x();
        retreat.pressed.connect(this, [this, id] {
            PirateLogic::retreat(id);
            say(id, tr("pirates.lair.result.retreat"));
        });
    }
    if (!refusal.empty()) add_way_out(refusal, lair);
    if (said_about_ == id && !said_.empty()) add_caption(said_).colour(CYAN);
}

// What stands in the way of an assault leads to where it can be changed.
void PiratePanel::add_way_out(const Text& refusal, const Lair& lair) {
    auto& reason = add_caption(refusal_text(refusal, {"pirates.lair.err"}));
    if (refusal == "away") ReqLink::bind_link(reason, "system", text::number(lair.system));
    if (refusal == "no_fleet") ReqLink::bind_link(reason, "fleet", "heavy");
}

void PiratePanel::attack(const Text& lair) {
    BattleQuestion::ask(*this, {FleetLogic::strike_group(), PirateLogic::attack_forecast(lair, true)}, [this, lair] {
        const Text refusal = PirateLogic::launch_replay(lair);
        if (refusal.empty()) return replay_started();
        say(lair, tr("pirates.lair.err." + refusal));
    });
}


void PiratePanel::fill_groups() {
    const std::vector<PirateLogic::Roaming> resting = groups();
    if (resting.empty()) return;

    add_heading(tr("pirates.sec.groups"), whole(double(resting.size())));
    for (const PirateLogic::Roaming& group : resting) {
        const Text who = FactionLogic::name_of(group.faction) + " · " + tr("pirates.kind." + word_of(group.band));
        auto& row = place().add<Row>(12);
        row.add<TextureRect>(PirateShapes::ship_of(group.faction, false)).min_size(SHIP).center_y();
        auto& tags = add_tags();
        add_tag(tags, {"sword", whole(group.power), who, ORANGE});
        tags.expand_x().center_y().move_to(row, -1);
    }
}

void PiratePanel::fill_history() {
    std::vector<PirateLogic::Event> past = PirateLogic::history();
    if (past.empty()) return;

    add_heading(tr("pirates.sec.history"));
    past.resize(std::min(past.size(), HISTORY_SHOWN));
    for (const auto& [kind, where, at] : past) {
        const Text what = fmt(tr("pirates.hist." + kind), PirateLogic::system_name(where));
        const bool lost = text::ends(kind, "_lost");
        auto& row = place().add<Row>(8);
        row.add<NeonIcon>(lost ? "warning" : "check", 18).colour(lost ? ORANGE : LIME).center_y();
        auto& told = add_caption({});
        told.expand_x().center_y().move_to(row, -1);
        live([&told, what, at = at] {
            told.text(what + "  ·  " + fmt(tr("pirates.ago"), Clock::format_duration(Clock::base_seconds() - at)));
        });
    }
}

void PiratePanel::say(const Text& about, const Text& text) {
    said_about_ = about;
    said_ = text;
    refresh();
}
