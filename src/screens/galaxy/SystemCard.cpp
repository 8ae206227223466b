#include "screens/galaxy/SystemCard.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/resources/ReqLink.h"
#include "rules/core/Clock.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "screens/fuel/FuelPick.h"
#include "screens/galaxy/SpaceActions.h"
#include "screens/mega/MegaPanel.h"
#include "screens/mega/NexusPanel.h"
#include "screens/pirates/PiratePanel.h"

using namespace palette;
using UiKit::readable;

namespace {

constexpr Colour WORMHOLE = Colour::hex(0xffb86b), BUBBLE = Colour::hex(0xb57bff);
constexpr float BAR = 10;                              // beside the scroll bar

float title_size() { return readable(UiKit::is_flat_phone() ? 18 : 25); }

void switch_payment() {
    const List& modes = FuelLogic::PAY_MODES;
    int64_t next = (modes.find(FuelLogic::pay_mode()) + 1) % int64_t(modes.size());
    FuelLogic::set_pay_mode(modes.at(next).text());
}

}

SystemCard::SystemCard() { accent(NEON_BLUE).padding(25).floating(true).white_tick(false); }

void SystemCard::build_panel() {
    auto& column = add<Column>(12);
    column_ = &column;
    auto& head = column.add<Column>(2);
    kicker_ = &head.add<Label>().font(UiKit::font_tracked(UiKit::FONT_BOLD, 1)).font_size(readable(11)).colour(MUTED.with_alpha(0.9f));
    name_ = &head.add<Label>().font(UiKit::FONT_DISPLAY).font_size(title_size()).shorten();
    UiKit::glow_text(*name_, COSMIC.mix(WHITE, 0.25f), 0.7f);
    name_->font_size(title_size());

    chips_row_ = &column.add<Flow>(6);
    scroll_ = &column.add<ShortScroll>();
    auto& details = scroll_->add<Margin>(0.0f, 0.0f, BAR, 0.0f).add<Column>(12);
    details_ = &details;
    structure_ = &details.add<MegaPanel>();
    structure_->system_requested.connect(this, [this](int64_t system) { system_requested(system); });
    site_ = &details.add<NexusPanel>();
    pirates_ = &details.add<PiratePanel>(PiratePanel::System);
    status_ = &column.add<Label>().font_size(readable(14)).wrap();
    to_stop_ = &column.add<NeonButton>(Text(), NeonButton::Ghost, NEON_BLUE).emoji("pin").text_size(readable(13))
                    .least_height(UiKit::touchable(38));
    to_stop_->name("ToStop").pressed.connect(this, [this] { system_requested(stop_); });
    warp_ = &column.add<Label>().font_size(readable(14)).colour(BUBBLE.mix(WHITE, 0.25f)).wrap().hide();
    progress_ = &column.add<NeonProgress>(NEON_BLUE);
    travel_ = &column.add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).emoji("travel");
    travel_->text_size(readable(15)).least_height(UiKit::touchable(44));
    travel_->name("Travel").pressed.connect(this, [this] { travel_pressed(); });
    actions_ = &column.add<SpaceActions>();
    fuel_ = &column.add<FuelPick>("vessa");
}

void SystemCard::show_system(const SystemFacts& facts) {
    Text heading = capitals(tr("ui.galaxy.kicker"));
    kicker_->text(facts.galaxy.empty() ? heading : heading + "  ·  " + capitals(facts.galaxy));
    name_->text(facts.name);
    show_chips(chips_of(facts));
    structure_->set_system(facts.index);
    site_->set_system(facts.index);
    pirates_->set_system(facts.index);
    show_details();

    bool blocked = facts.blocked();
    const Refusal why = blocked ? facts.reason() : Refusal();
    ReqLink::lead(status_->colour(MUTED), why.text, why.way);
    status_->visible(facts.travelling || blocked);
    stop_ = facts.stop;
    to_stop_->text(tr("jrnui.locate")).visible(stop_ >= 0);
    progress_->visible(facts.travelling);
    if (!facts.travelling) warp_->hide();

    travel_->text(capitals(tr("ui.travel")));
    bool may_leave = facts.can_be_reached() && facts.refusal.empty();
    travel_->visible(facts.can_be_reached()).enabled(may_leave);
    if (may_leave && visible_in_tree()) UiKit::set_cta(travel_.get());
    if (!may_leave && UiKit::is_cta(*travel_)) UiKit::set_cta(nullptr);
    actions_->show_system(facts.index);
    fuel_->refresh();
    if (!facts.can_be_reached()) fuel_->hide();        // it only matters for a trip
}

void SystemCard::fit_width(float width) {
    constexpr float BESIDE_CHIPS = 52;
    min_width(width);
    widest_chip_ = width - BESIDE_CHIPS;
    for (Chip* chip : chips_row_->children<Chip>()) chip->widest(widest_chip_);
}

void SystemCard::fit_height(float room) {
    constexpr float FRAME = 38, LEAST = 60, LOW = 560;
    gather(UiKit::is_handheld() || room < LOW);
    const float scrolls = scroll_->visible() ? scroll_->least_height(width() - FRAME) : 0;
    scroll_->at_most(std::max(std::floor(room - least_height(width()) + scrolls), LEAST));
}

// Low windows have room for name and button only: all else scrolls between them.
void SystemCard::gather(bool all) {
    if (all == std::exchange(gathered_, all)) return;

    Node& home = all ? *details_ : *column_;
    chips_row_->move_to(home, all ? 0 : 1);
    actions_->move_to(home);
    fuel_->move_to(home);
    show_details();
}

void SystemCard::show_details() {
    scroll_->visible(gathered_ || structure_->visible() || site_->visible() || pirates_->visible());
}

void SystemCard::show_progress(const GalaxyLogic::Voyage& trip) {
    Text goal = GalaxyGen::ensure().at(trip.to).name();
    Text left = Clock::format_duration(Clock::task_remaining(trip.task));
    status_->text(fmt(tr("ui.galaxy.traveling"), goal) + "  ·  " + fmt(tr("ui.galaxy.remaining"), left)).colour(COSMIC.mix(WHITE, 0.45f));
    progress_->value(Clock::task_progress(trip.task));
}

void SystemCard::show_warp(int64_t times_light) {
    if (times_light >= 0) warp_->text(fmt(tr("ui.galaxy.warp_bubble"), times_light));
    warp_->visible(times_light >= 0);
}


std::vector<SystemCard::Entry> SystemCard::chips_of(const SystemFacts& facts) const {
    std::vector<Entry> chips;
    auto add = [&](const Text& value, const Text& icon, const Colour& edge, const Colour& colour, const Colour& dot = {0, 0, 0, 0}) {
        Entry chip;
        chip.content = {
            .value = value, .icon = icon, .dot = dot, .edge = edge, .value_colour = colour, .size = readable(13), .mono = false};
        chips.push_back(chip);
    };
    add(facts.star, facts.star_icon, NEON_BLUE, WHITE);
    add(facts.danger_text(), {}, LINE, facts.danger < 2 ? MUTED : WHITE, SystemFacts::danger_colour(facts.danger));
    if (!facts.distance.empty()) add(facts.distance, {}, LINE, WHITE);
    if (facts.can_be_reached()) add_way_chips(chips, facts);
    if (!facts.colonies.empty()) add(facts.colonies, "base", LIME, LIME);

    if (facts.here && !facts.travelling) add(tr("ui.galaxy.here"), "pin", CYAN, CYAN);
    if (!facts.here) {
        if (facts.visited) add(tr("ui.galaxy.st_visited"), {}, CYAN, CYAN, CYAN);
        else if (facts.known) add(tr("ui.galaxy.st_known"), {}, LINE, MUTED, MUTED);
        else add(tr("ui.galaxy.st_unknown"), {}, LINE, MUTED);
    }
    if (facts.wormhole) add(tr("ui.cos.wh_chip"), "wormhole", WORMHOLE, WHITE, WORMHOLE);
    return chips;
}

// What the way there takes. The way to pay is changed by a press on these chips.
void SystemCard::add_way_chips(std::vector<Entry>& chips, const SystemFacts& facts) const {
    bool choice = !facts.paid_by.empty(), lacking = facts.refusal == "plasma" || facts.refusal == "cost";
    Text tooltip = choice ? tr("ui.galaxy.pay_hint") + "\n" + tr("ui.galaxy.pay_mode_" + FuelLogic::pay_mode()) : Text();
    auto add = [&](const Chip::Content& content, bool switches) {
        Entry chip{content, switches ? tooltip : Text(), switches};
        chip.content.size = readable(13);
        chip.content.mono = false;
        chips.push_back(chip);
    };
    Colour edge = facts.refusal == "plasma" ? ORANGE.with_alpha(0.6f) : NEON_BLUE, ink = lacking ? MUTED : WHITE;
    for (size_t i = 0; i < facts.fare.size(); ++i) {
        add({.prefix = i == 0 ? tr("ui.galaxy.k_plasma") : Text(), .value = facts.fare[i], .edge = edge, .value_colour = ink}, choice);
    }
    add({.value = facts.duration, .icon = "hourglass", .edge = MUTED}, false);
    if (!choice) return;

    bool by_vantorium = facts.paid_by == "vantorium";
    Text other_way = by_vantorium ? Text() : facts.vantorium;
    add({.value = tr("ui.galaxy.pay_by_" + facts.paid_by), .caption = other_way, .edge = by_vantorium ? NEON_BLUE : LINE}, true);
}

// The same chips again cost nothing, so that a press is never lost to a refresh.
void SystemCard::show_chips(const std::vector<Entry>& chips) {
    if (chips == shown_chips_) return;

    shown_chips_ = chips;
    chips_row_->free_children();
    for (const Entry& chip : chips) {
        auto& shown = chips_row_->add<Chip>(chip.content).widest(widest_chip_).tooltip(chip.tooltip);
        if (!chip.switches_payment) continue;
        shown.clickable(true).pressed.connect(this, [] { switch_payment(); });
    }
}
