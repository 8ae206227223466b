#include "screens/system/cards/MoonPanel.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "platform/widgets/RichText.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/space/StationLogic.h"
#include "screens/space/SpaceTexts.h"
#include "screens/system/cards/LevelCard.h"

#include <algorithm>
#include <cmath>

using namespace palette;

namespace {

// What a building of this level does, or would do at its first.
Text effect_text(Place at, const Text& id, int64_t level) {
    const MoonLogic::Effect effect = MoonLogic::effect(id, level);
    auto percent = [](double share) { return std::round(share * 100); };
    Text text;
    if (id == MoonLogic::TERMINAL) text = fmt(tr("moon.eff.terminal"), fmt_amount(MoonLogic::total_per_min(at, level)));
    if (effect.storage > 0) text = fmt(tr("moon.eff.depot"), fmt_amount(effect.storage * StorageLogic::multiplier()));
    if (effect.first > 0) text = fmt(tr("moon.eff.driver"), percent(effect.first));
    if (effect.cyborgs > 0)
        text = fmt(tr("moon.eff.dome"), fmt_amount(effect.cyborgs), percent(effect.terminal), percent(effect.all));
    return joined({text, effect.energy_use > 0 ? fmt(tr("moon.energy"), fmt_amount(effect.energy_use)) : Text()});
}

// The next level of one building.
LevelCard::Offer offer_of(Place at, const Text& id) {
    const Text refusal = MoonLogic::check_building(at, id);
    const MoonLogic::Moon moon = MoonLogic::get_entry(at);
    const int64_t level = moon.b_level(id), most = MoonLogic::max_level(id, at);
    const bool rising = moon.b_target(id) > 0, done = level >= most;
    LevelCard::Offer offer{.id = id, .title = tr(MoonLogic::building(id).name_key()), .allowed = refusal.empty(), .rising = rising};
    if (level > 0) offer.level = fmt(tr("moon.b.level"), level, most);
    offer.lines.push_back({effect_text(at, id, std::max<int64_t>(level, 1))});
    if (!rising && !done) {
        const Refusal why = SpaceTexts::moon_refusal(refusal, id, at);
        offer.lines.push_back({why.text, ORANGE, why.way});
        offer.price = MoonLogic::building_cost(id, level + 1);
    }
    offer.act = done ? tr("ui.moons.max") : level == 0 ? tr("moon.b.build") : fmt(tr("ui.moons.upgrade"), level + 1);
    offer.task = [at, id] { return MoonLogic::building_task(at, id); };
    offer.start = [at, id] { MoonLogic::start_building(at, id); };
    return offer;
}

}


void MoonPanel::build() {
    auto line = [&](const Colour& colour) {
        auto& label = add<Label>().wrap();
        UiKit::style_label(label, UiKit::Role::Caption, colour);
        return &label;
    };
    head_ = line(WHITE);
    link_ = line(ORANGE);
    survey_ = &Pieces::for_touch(add<NeonButton>(Text(), NeonButton::Primary, CYAN).emoji("scan", 20));
    survey_->name("SurveyMoon").pressed.connect(this, [this] {
        MoonLogic::start_survey(at_);
        refresh();
    });
    progress_ = &add<NeonProgress>(CYAN);
    composition_ = &add<RichText>();
    composition_->style(UiKit::text_style(UiKit::Role::Caption));
    auto& slots = add<Row>(10);
    slots_ = &slots;
    slots_text_ = &slots.add<Label>().wrap().expand_x();
    UiKit::style_label(*slots_text_, UiKit::Role::Caption, MUTED);
    pips_ = &slots.add<LevelPips>().center_y();
    terminal_ = line(MUTED);
    buildings_ = &add<Column>(8);
    hint_ = line(MUTED);
}

void MoonPanel::translated() { refresh(); }

void MoonPanel::show_moon(Place at) {
    at_ = at;
    const Body record = SystemGen::body(at);
    visible(at.body >= 0 && Sim::started() && MoonLogic::is_target(record) && record.scanned());
    refresh();
}

void MoonPanel::refresh() {
    if (!visible() || at_.body < 0 || !head_) return;

    List refusals;
    for (Text id : MoonLogic::building_ids()) refusals.append(MoonLogic::check_building(at_, id));
    if (shown_.anew(Sim::events(), at_.key(), refusals)) fill();
    refresh_survey();
    for (LevelCard* building : buildings_->children<LevelCard>()) building->refresh();
}

void MoonPanel::refresh_survey() {
    const Clock::Task task = MoonLogic::active_task(MoonLogic::SURVEY_KIND, at_);
    survey_->visible(!MoonLogic::is_surveyed(at_)).enabled(task.empty());
    survey_->text(task.empty() ? tr("ui.moons.survey")
                               : fmt(tr("ui.moons.surveying"), Clock::format_duration(Clock::task_remaining(task))));
    progress_->visible(!task.empty());
    if (!task.empty()) progress_->value(Clock::task_progress(task));
}

void MoonPanel::fill() {
    fill_head();
    bool known = MoonLogic::is_surveyed(at_);
    link_->visible(known);
    composition_->visible(known);
    slots_->visible(known);
    terminal_->visible(known);
    buildings_->visible(known);
    const bool in_vain = MoonLogic::is_out_of_reach(at_);
    hint_->text(in_vain ? SpaceTexts::moon_refusal("no_land", {}, at_).text : tr("ui.moons.survey_hint")).visible(!known);
    buildings_->free_children();
    if (!known) return;

    fill_link();
    fill_composition();
    const int64_t used = MoonLogic::slots_used(at_), total = MoonLogic::slots_total(at_);
    slots_text_->text(fmt(tr("moon.slots"), tr("moon.size." + MoonLogic::size_class(at_)), used, total));
    pips_->show(used, total);

    int64_t level = MoonLogic::terminal_level(at_);
    terminal_->text(level > 0 ? fmt(tr("ui.moons.terminal_on"), level, MoonLogic::total_per_min(at_)) : tr("ui.moons.terminal_none"));
    terminal_->colour(level > 0 ? CYAN : MUTED);
    for (Text id : MoonLogic::building_ids()) buildings_->add<LevelCard>(offer_of(at_, id));
}

void MoonPanel::fill_head() {
    const Body planet = SystemGen::body(MoonLogic::parent_of(at_));
    Text head = planet.empty() ? tr("ui.moons.small_body") : fmt(tr("ui.moons.moon_of"), planet.name());
    Text rich = MoonLogic::richness_text(at_);
    head_->text(rich.empty() ? head : head + "\n" + rich);
    head_->colour(MoonLogic::richness(at_) >= Richness::Lavish ? CYAN : WHITE);
}

// Whatever is built here comes up from a landing pad.
void MoonPanel::fill_link() {
    int64_t pad = MoonLogic::spaceport_level(MoonLogic::parent_of(at_));
    const Place colony = MoonLogic::parent_colony(at_);
    const Text name = ColonyLogic::colony(colony).name;
    if (pad > 0) link_->text(fmt(tr("moon.link.ok"), colony.empty() ? tr("moon.link.system") : name, pad));
    else if (MoonLogic::is_out_of_reach(at_)) link_->text(SpaceTexts::moon_refusal("no_land", {}, at_).text);
    else link_->text(colony.empty() ? tr("moon.link.no_colony") : fmt(tr("moon.link.no_pad"), name));
    link_->colour(pad > 0 ? CYAN : ORANGE);
}

void MoonPanel::fill_composition() {
    std::vector<std::pair<int64_t, Text>> groups;
    for (auto [id, percent] : MoonLogic::composition(at_)) groups.push_back({percent.whole(), id});
    std::stable_sort(groups.begin(), groups.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    List parts;
    for (const auto& [percent, id] : groups) {
        parts.append(fmt("[color=#%s]%s %s[/color]", StorageLogic::color(id).to_hex(), StorageLogic::name_of(id), fmt_percent(percent)));
    }
    composition_->text(labelled(tr("moon.comp"), text::join(parts, " · ")));
}
