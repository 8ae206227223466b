#include "screens/colony/build/BuildRec.h"

#include "base/clock.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/widgets/Pieces.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/economy/Price.h"
#include "rules/missions/MissionAim.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingIcon.h"

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr double SNOOZE = 1800;                        // seconds, also while the game is closed


// Stands in saved games.
Text signature_of(const ColonyLogic::Step& step) {
    static constexpr const char* KINDS[] = {"", "max", "tech", "core", "upgrade", "build", "scan"};
    const Text place = step.raises() ? fmt("%d|%d", step.at.x, step.at.y) : Text("|");
    return fmt("%s|%s|%s|%d", KINDS[step.kind], step.building, place, step.level);
}

Record store() { return ColonyLogic::col_section().ensure_record("rec_snooze"); }

Text progress_line(const Text& colony) {
    const ColonyLogic::CoreNeeds needs = ColonyLogic::core_requirements(colony);
    if (needs.empty()) return {};
    return fill(tr("b156.rec.why.step"), {{"name", tr(ColonyLogic::step_key(needs.level))},
                                          {"lvl", needs.of_level},
                                          {"have", std::min<int64_t>(needs.have, 99)},
                                          {"need", needs.count}});
}

}


ColonyLogic::Step BuildRec::step_for(const Text& colony) {
    const MissionAim aim = MissionAim::now();
    const bool asked = aim.card == "building" && aim.id != ColonyLogic::CC_ID && ColonyLogic::building_code(colony, aim.id).empty();
    if (asked && ColonyLogic::keys().at(0).text() == colony) return {.kind = Step::Build, .building = aim.id};
    return ColonyLogic::advised_step(colony);
}

bool BuildRec::is_aside(const Text& colony, const Step& step) {
    const Record entry = store().record(colony);
    return entry.text("sig") == signature_of(step) && entry.real("until") > wall::now();
}

BuildRec::BuildRec() : Fluent(palette::LILAC.with_alpha(0.75f)) {
    cut(10).glow(0.25f).white_tick(false).padding(18);
}

void BuildRec::build_panel() { list_ = &add<Column>(8); }

void BuildRec::refresh(const Text& colony) {
    colony_ = colony;
    step_ = step_for(colony);
    if (!list_ || !has_something()) return;

    const bool aside = is_aside(colony, step_);
    awaited_ = step_.kind == Step::Build && step_.building.empty() ? ColonyLogic::awaited_tech(colony) : Text();
    busy_ = (step_.raises() || step_.builds()) && ColonyLogic::slots_used(colony) >= ColonyLogic::slots_total(colony);
    if (!shown_.anew(colony, signature_of(step_), aside, progress_line(colony), awaited_, busy_)) return;
    list_->free_children();
    if (aside) fill_bar(list_->add<Row>(8));
    else fill_full(*list_);
}

BuildRec::Advice BuildRec::advice() const {
    if (step_.kind == Step::Tech) return to_research();
    if (step_.kind == Step::Scan) return to_dig_deeper();
    if (step_.kind == Step::Core) return to_grow();
    if (step_.kind == Step::Upgrade) return to_raise(step_.building, step_.level);
    return step_.builds() ? to_build(step_.building) : to_choose();
}

// What it brings and how far the colony has come; in a drought, that it ends. What has to wait says for what.
Text BuildRec::reason(const Text& building, const Text& gain) const {
    if (const Record lacking = ColonyLogic::lacking(step_); !lacking.empty()) return fmt(tr("npc.ui.need.res"), Price::text(lacking));
    if (building != ColonyLogic::WELL || !ColonyLogic::is_dry(colony_)) return joined({gain, progress_line(colony_)});
    return fill(tr("colonyui.dry"), {{"name", ColonyTexts::building(building)}});
}

BuildRec::Advice BuildRec::to_build(const Text& id) const {
    return {ColonyTexts::step(step_), reason(id, ColonyTexts::gives_line(id)), tr("build.next.btn_build"), "build", id};
}

BuildRec::Advice BuildRec::to_raise(const Text& id, int64_t level) const {
    return {ColonyTexts::step(step_), reason(id, ColonyTexts::changes(id, level - 1, level).at(0)), tr("build.next.btn_upgrade"), "bolt", id};
}

// Nothing that is wanted can be built: the player's own choice, or research.
BuildRec::Advice BuildRec::to_choose() const {
    const Text research = awaited_.empty() ? Text() : fill(tr("build.next.tech"), {{"name", ColonyTexts::tech(awaited_)}});
    return {ColonyTexts::step(step_), reason({}, research), tr("build.btn")};
}

BuildRec::Advice BuildRec::to_dig_deeper() const { return {tr("layer.confirm.title"), tr("layer.scan_tip"), tr("layer.scan_btn"), "telescope"}; }

BuildRec::Advice BuildRec::to_research() const {
    const Text stage = tr(ColonyLogic::step_key(step_.level));
    return {ColonyTexts::step(step_), fill(tr("b156.rec.why.tech"), {{"name", stage}}), tr("b156.rec.open_tech"), "research"};
}

BuildRec::Advice BuildRec::to_grow() const {
    const int64_t to = step_.level, from = to - 1;
    const int64_t area = ColonyLogic::area_for(from), larger = ColonyLogic::area_for(to);
    const int64_t crews = ColonyLogic::slots_for(from), more = ColonyLogic::slots_for(to);
    const Text why = crews == more ? fmt("%s %d → %d", tr("col.stat.area"), area, larger)
                                   : fill(tr("b156.rec.why.core"), {{"a", area}, {"b", larger}, {"s", crews}, {"t", more}});
    return {ColonyTexts::step(step_), why, tr("build.next.btn_upgrade"), "bolt", ColonyLogic::CC_ID};
}

void BuildRec::fill_full(Node& column) {
    const Advice advice = this->advice();
    auto& head = column.add<Row>(12);
    if (!advice.building.empty()) head.add<BuildingIcon>(advice.building, 64.0f).align_y(Align::Begin);
    auto& about = head.add<Column>(3).expand_x();
    line(about, "★ " + capitals(tr("b156.rec.caption")), Role::Caption, palette::LILAC_SMALL);
    line(about, advice.title, Role::Title);
    if (!advice.why.empty()) UiKit::style_label(about.add<Label>(advice.why).wrap().lines_at_most(3), Role::Caption, palette::WHITE.with_alpha(0.8f));

    auto& buttons = column.add<Flow>(8);
    auto& act = button(buttons, advice.button, advice.emoji, NeonButton::Primary, palette::LILAC.mix(palette::NEON_BLUE, 0.45f));
    act.name("do").enabled(!busy_);
    act.pressed.connect(this, [this] { do_pressed(step_); });
    if (!advice.building.empty()) button(buttons, tr("b156.info"), "info", NeonButton::Ghost, palette::LILAC).pressed.connect(this, [this] { info_pressed(step_); });
    if (!awaited_.empty()) {
        auto& research = button(buttons, tr("b156.rec.open_tech"), "research", NeonButton::Ghost, palette::LILAC);
        research.pressed.connect(this, [this] { do_pressed(Step{.kind = Step::Tech, .tech = awaited_}); });
    }
    auto& later = button(buttons, tr("b156.rec.snooze"), "clock", NeonButton::Ghost, palette::MUTED);
    later.tooltip(tr("b156.rec.snooze_hint"));
    later.pressed.connect(this, [this] { put_aside(true); });
    if (busy_) line(column, tr("b156.lock.slots"), Role::Caption, palette::MUTED);
}

void BuildRec::fill_bar(Node& row) {
    line(row, tr("b156.rec.hidden"), Role::Caption, palette::MUTED).expand_x().center_y();
    button(row, tr("b156.rec.show"), "eye", NeonButton::Ghost, palette::LILAC).pressed.connect(this, [this] { put_aside(false); });
}

void BuildRec::put_aside(bool aside) {
    if (aside) {
        store().set(colony_, Record{{"sig", signature_of(step_)}, {"until", wall::now() + SNOOZE}});
        AudioHub::sfx("ui_confirm");
    } else {
        store().erase(colony_);
    }
    refresh(colony_);
    put_aside_changed();
}
