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
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/shop/ShopLogic.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/BattleQuestion.h"
#include "screens/fleet/ReconBar.h"
#include "screens/npc/NpcPortrait.h"
#include "screens/pirates/PirateShapes.h"

using namespace palette;

namespace {

constexpr double HOUR = 3600;
constexpr size_t HISTORY_SHOWN = 5;
constexpr float FACE = 52, CARD = 340;
constexpr Vec2 SHIP = {64, 40};

bool is_assault_running() { return !PirateLogic::replay().empty() && !PirateLogic::replay_ready(); }

// A shield counts when it outlasts the arrival.
bool is_shielded(const Record& raid) {
    return ShopLogic::shield_active() && ShopLogic::effect_remaining(ShopLogic::SHIELD_PLANET) > raid.real("left");
}

Text amounts(const Record& resources) {
    Text line;
    for (auto [id, amount] : resources) {
        if (amount.real() <= 0) continue;
        Text part = tr("res." + id) + " " + fmt_num(amount.real());
        line = line.empty() ? part : line + ", " + part;
    }
    return line;
}

Text whole(double value) { return text::number(nearest(value)); }

// Cards shine for what can't wait: an alarm, or a lair before the guns.
struct Urgency {
    const char* tone;
    float lit;
};

Urgency urgency_of(const Record& matter) {
    if (matter.has("arrive_at")) return matter.flag("alarmed") ? Urgency{"danger", 0.4f} : Urgency{"warn", 0};
    const bool near = GalaxyLogic::current_index() == matter.whole("system") && !GalaxyLogic::is_traveling();
    return {"", near && !matter.flag("cleared") ? 0.35f : 0};
}

}

bool PiratePanel::concerns(const Text& section) const {
    static const List sections = List::of("pirates", "fleet", "factions", "shop", "galaxy", "recon", "all");
    return sections.has(section);
}

std::vector<Record> PiratePanel::raids() const {
    std::vector<Record> coming;
    for (Record raid : PirateLogic::inbound())
        if (mode_ == Threats || raid.whole("system", -1) == system()) coming.push_back(raid);
    return coming;
}

std::vector<Record> PiratePanel::lairs() const {
    std::vector<Record> seen;
    for (Record lair : PirateLogic::lairs()) {
        if (mode_ == System && lair.whole("system", -1) != system()) continue;
        Record info = PirateLogic::lair_info(lair.text("id"));
        if (PirateLogic::known(lair.whole("system")) || info.flag("run")) seen.push_back(info);
    }
    return seen;
}

List PiratePanel::groups() const {
    return mode_ == System && system() >= 0 && PirateLogic::known(system()) ? PirateLogic::groups_at(system()) : List();
}

// Countdowns are no part of it.
Text PiratePanel::signature() const {
    List parts;
    for (const Record& raid : raids()) {
        parts.append(List::of(raid.text("key"), raid.text("stance"), raid.flag("alarmed"), is_shielded(raid)));
    }
    for (const Record& lair : lairs()) {
        parts.append(List::of(lair.text("id"), lair.whole("lv"), lair.flag("cleared"), lair.whole("stage"), lair.flag("run")));
    }
    for (Record group : groups()) parts.append(group.text("id"));
    if (mode_ == System && parts.empty()) return {};

    parts.append(List::of(to_whole(FleetLogic::power()), GalaxyLogic::current_index(), GalaxyLogic::is_traveling(), is_assault_running(),
                          PirateLogic::protected_(), int64_t(PirateLogic::history().size()), ReconLogic::ui_sig(), said_about_, said_));
    return canonical(parts);
}

void PiratePanel::fill() {
    std::vector<Record> coming = raids(), known = lairs();
    if (mode_ == Threats || !coming.empty()) {
        add_heading(tr("pirates.sec.incoming"), coming.empty() ? Text() : whole(double(coming.size())));
    }
    if (mode_ == Threats) fill_calm();
    in_cards(coming, [&](const Record& raid) { fill_raid(raid, mode_ == Threats && coming.size() == 1); });

    if (!known.empty()) add_heading(tr("pirates.sec.lairs"), mode_ == Threats ? whole(double(known.size())) : Text());
    in_cards(known, [this](const Record& lair) { fill_lair(lair); });
    fill_groups();
    if (mode_ == Threats) fill_history();
}

// Where there is room for all pirates, each matter gets a card; in the card of a system they follow one another.
void PiratePanel::in_cards(const std::vector<Record>& matters, const std::function<void(const Record&)>& fill_one) {
    Grid* cards = mode_ == Threats && !matters.empty() ? &add<HubWidgets::AutoGrid>(CARD, 3, 10.0f) : nullptr;
    for (const Record& matter : matters) {
        if (const Urgency urgency = urgency_of(matter); cards) place(HubWidgets::card(*cards, urgency.tone, urgency.lit));
        fill_one(matter);
    }
    place(*this);
}

void PiratePanel::fill_calm() {
    if (PirateLogic::protected_()) {
        add_countdown(add_tags(), {"shield", "", tr("pirates.protected"), LIME},
                      [] { return PirateLogic::num("", "newbie_hours", 24) * HOUR - PirateLogic::now(); });
    }
    if (!raids().empty()) return;
    add_name(tr("pirates.none"));
    add_caption(tr("pirates.none_sub"));
}


void PiratePanel::fill_raid(const Record& raid, bool with_forecast) {
    const Text key = raid.text("key");
    bool alarmed = raid.flag("alarmed");
    auto& head = place().add<Row>(12);
    head.add<TextureRect>(PirateShapes::ship_of(raid.text("fid"), true)).min_size(SHIP).center_y();
    auto& words = head.add<Column>(2).expand_x().center_y();
    add_name(fmt(tr("pirates.raid.head"), FactionLogic::name_of(raid.text("fid")), PirateLogic::system_name(raid.whole("system")))).wrap().move_to(words, -1);
    int64_t from = raid.whole("from", -1);
    add_caption(from < 0 ? tr("pirates.raid.unknown") : fmt(tr("pirates.raid.from"), PirateLogic::system_name(from))).move_to(words, -1);

    auto& tags = add_tags();
    add_countdown(tags, {"hourglass", "", tr("pirates.raid.eta"), alarmed ? RED : ORANGE},
                  [key] { return PirateLogic::raid_rec(key).real("arrive_at") - PirateLogic::now(); });
    add_tag(tags, {"sword", whole(raid.real("power")), tr("pirates.raid.power"), ORANGE});
    if (!alarmed) {
        add_countdown(tags, {"warning", "", tr("pirates.raid.alarm_in"), MUTED},
                      [key] { return PirateLogic::raid_rec(key).real("alarm_at") - PirateLogic::now(); });
    }
    if (raid.flag("elite")) add_tag(tags, {"bolt", tr("ui.threat.elite"), "", ORANGE});
    if (with_forecast) {
        place().add<BattleForecast>(PirateLogic::raid_forecast(key, true));
        place().add<ReconBar>("raid:" + key);
    }
    fill_answers(raid);
}

void PiratePanel::fill_answers(const Record& raid) {
    const Text key = raid.text("key");
    Text stance = is_shielded(raid) ? Text("shield") : raid.text("stance", "fight");
    auto& row = place().add<Flow>(6);
    auto offer = [&](const Text& id, const char* icon, std::function<void()> answer) -> NeonButton& {
        auto& button = row.add<NeonButton>(tr("pirates.stance." + id), stance == id ? NeonButton::Primary : NeonButton::Ghost, NEON_BLUE);
        button.name("Answer " + id).emoji(icon, 16).text_size(UiKit::readable(13)).least_height(UiKit::touchable(38)).tooltip(tr("pirates.stance.tip_" + id)).expand_x();
        button.pressed.connect(this, std::move(answer));
        return button;
    };
    offer("fight", "sword", [key] { PirateLogic::set_stance(key, "fight"); });
    auto& shield = offer("shield", "shield", [this, key] {
        Text refusal = PirateLogic::use_shield(key);
        say(key, refusal.empty() ? Text() : refusal_text(refusal, {"pirates.err"}));
    });
    if (stance == "shield" || PirateLogic::shield_item(key).empty()) shield.enabled(false);
    if (stance != "shield" && PirateLogic::shield_item(key).empty()) shield.tooltip(tr("pirates.err.none"));
    offer("evac", "hourglass", [key] { PirateLogic::set_stance(key, "evac"); });
    add_caption(fmt(tr("pirates.stance.now"), tr("pirates.stance." + stance)));
    if (said_about_ == key && !said_.empty()) add_caption(said_).colour(CYAN);
}


void PiratePanel::fill_lair(const Record& lair) {
    const Text id = lair.text("id");
    auto& head = place().add<Row>(12);
    head.add<NpcPortrait>().show_by_use(List::of(lair.text("faction")), hash_text(id)).min_size(FACE, FACE).center_y();
    auto& words = head.add<Column>(2).expand_x().center_y();
    add_name(fmt(tr("pirates.lair.name"), FactionLogic::name_of(lair.text("faction")))).move_to(words, -1);
    add_caption(fmt(tr("pirates.lair.where"), PirateLogic::system_name(lair.whole("system")), lair.whole("lv"))).move_to(words, -1);
    if (lair.flag("cleared")) {
        return add_countdown(add_tags(), {"hourglass", "", tr("pirates.lair.respawn"), MUTED},
                             [id] { return PirateLogic::lair_info(id).real("respawn_left"); });
    }
    int64_t stage = lair.whole("stage");
    Text name = fmt(tr("pirates.lair.stage"), stage + 1, PirateLogic::STAGES, tr(fmt("pirates.stage.%d", stage)));
    add_bar(name, fmt("%d/%d", stage, PirateLogic::STAGES), double(stage) / double(PirateLogic::STAGES), ORANGE);

    auto& tags = add_tags();
    add_tag(tags, {"sword", whole(lair.real("power")), tr("pirates.lair.power"), ORANGE});
    if (lair.flag("run")) {
        if (Text won = amounts(lair.record("earned")); !won.empty()) add_tag(tags, {"check", won, tr("pirates.lair.earned"), LIME});
        add_countdown(tags, {"hourglass", "", tr("pirates.lair.hold"), MUTED}, [id] { return PirateLogic::lair_info(id).real("hold_left"); });
    }
    if (Text hoard = amounts(lair.record("hoard")); !hoard.empty()) add_tag(tags, {"cargo", hoard, tr("pirates.lair.hoard"), MUTED});
    add_caption(tr("pirates.lair.reward"));
    HubWidgets::cost_tags(add_tags(), lair.record("reward"), "+");
    fill_assault(lair);
}

void PiratePanel::fill_assault(const Record& lair) {
    const Text id = lair.text("id");
    Text refusal = is_assault_running() ? Text("busy") : PirateLogic::check_attack(id);
    if (refusal.empty()) {
        place().add<BattleForecast>(PirateLogic::attack_forecast(id, true));
        place().add<ReconBar>("lair:" + id);
    }

    auto& row = place().add<Flow>(6);
    auto& button = row.add<NeonButton>(fmt(tr("pirates.lair.attack"), lair.whole("stage") + 1), NeonButton::Primary, RED);
    button.name("LairAttack").emoji("sword", 18).text_size(UiKit::readable(13)).least_height(UiKit::touchable(40)).expand_x();
    button.visible(refusal.empty());                   // what is missing stands in its place
    button.pressed.connect(this, [this, id] { attack(id); });
    if (lair.flag("run")) {
        auto& retreat = row.add<NeonButton>(tr("pirates.lair.retreat")).text_size(UiKit::readable(13)).least_height(UiKit::touchable(40)).expand_x();
        retreat.pressed.connect(this, [this, id] {
            PirateLogic::retreat(id);
            say(id, tr("pirates.lair.result.retreat"));
        });
    }
    if (!refusal.empty()) add_way_out(refusal, lair);
    if (said_about_ == id && !said_.empty()) add_caption(said_).colour(CYAN);
}

// What stands in the way of an assault leads to where it can be changed.
void PiratePanel::add_way_out(const Text& refusal, const Record& lair) {
    auto& reason = add_caption(refusal_text(refusal, {"pirates.lair.err"}));
    if (refusal == "away") ReqLink::bind_link(reason, "system", text::number(lair.whole("system")));
    if (refusal == "no_fleet") ReqLink::bind_link(reason, "fleet", "heavy");
}

void PiratePanel::attack(const Text& lair) {
    BattleQuestion::ask(*this, {ThreatLogic::strike_group(), PirateLogic::attack_forecast(lair, true)}, [this, lair] {
        Record launched = PirateLogic::launch_replay(lair);
        if (launched.flag("ok")) return replay_started();
        say(lair, tr("pirates.lair.err." + launched.text("error", "away")));
    });
}


void PiratePanel::fill_groups() {
    List resting = groups();
    if (resting.empty()) return;

    add_heading(tr("pirates.sec.groups"), whole(double(resting.size())));
    for (Record group : resting) {
        const Text who = FactionLogic::name_of(group.text("faction")) + " · " + tr("pirates.kind." + group.text("kind"));
        auto& row = place().add<Row>(12);
        row.add<TextureRect>(PirateShapes::ship_of(group.text("faction"), false)).min_size(SHIP).center_y();
        auto& tags = add_tags();
        add_tag(tags, {"sword", whole(group.real("power")), who, ORANGE});
        tags.expand_x().center_y().move_to(row, -1);
    }
}

void PiratePanel::fill_history() {
    List past = PirateLogic::history();
    if (past.empty()) return;

    add_heading(tr("pirates.sec.history"));
    for (size_t i = 0; i < std::min(past.size(), HISTORY_SHOWN); ++i) {
        Record entry = past.at(int64_t(past.size() - 1 - i)).record();
        const Text kind = entry.text("kind"), what = fmt(tr("pirates.hist." + kind), PirateLogic::system_name(entry.whole("system")));
        const bool lost = text::ends(kind, "_lost");
        auto& row = place().add<Row>(8);
        row.add<NeonIcon>(lost ? "warning" : "check", 18).colour(lost ? ORANGE : LIME).center_y();
        add_caption(what + "  ·  " + fmt(tr("pirates.ago"), Clock::format_duration(PirateLogic::now() - entry.real("t")))).expand_x().center_y().move_to(row, -1);
    }
}

void PiratePanel::add_countdown(Flow& tags, const Tag& tag, std::function<double()> seconds) {
    live([&chip = add_tag(tags, tag), seconds = std::move(seconds)] {
        Chip::Content content = chip.content();
        content.value = Clock::format_duration(std::max(seconds(), 0.0));
        chip.content(content);
    });
}

void PiratePanel::say(const Text& about, const Text& text) {
    said_about_ = about;
    said_ = text;
    refresh();
}
