#include "screens/colony/build/BuildRec.h"

#include "base/clock.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/widgets/Pieces.h"
#include "rules/research/ResearchLogic.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingIcon.h"
#include "screens/colony/plan/WorkLine.h"

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr double SNOOZE = 1800;                        // seconds, also while the game is closed


// Stands in saved games.
Text signature_of(const ColonyLogic::Step& step) {
    static constexpr const char* KINDS[] = {"", "max", "tech", "core", "upgrade", "build"};
    const Text place = step.raises() ? fmt("%d|%d", step.at.x, step.at.y) : Text("|");
    return fmt("%s|%s|%s|%d", KINDS[step.kind], step.building, place, step.level);
}

Record store() { return ColonyLogic::col_section().ensure_record("rec_snooze"); }

Text progress_line(Place colony) {
    const ColonyLogic::CoreNeeds needs = ColonyLogic::core_requirements(colony);
    if (needs.empty()) return {};
    return fill(tr("b156.rec.why.step"), {{"name", tr(ColonyLogic::step_key(needs.level))},
                                          {"lvl", needs.of_level},
                                          {"have", std::min<int64_t>(needs.have, 99)},
                                          {"need", needs.count}});
}

}


bool BuildRec::is_aside(Place colony, const Step& step) {
    const Record entry = store().record(colony.key());
    return entry.text("sig") == signature_of(step) && entry.real("until") > wall::now();
}

BuildRec::BuildRec() : Fluent(palette::LILAC.with_alpha(0.75f)) {
    cut(10).glow(0.25f).white_tick(false).padding(18);
}

void BuildRec::build_panel() { list_ = &add<Column>(8); }

void BuildRec::refresh(Place colony) {
    colony_ = colony;
    step_ = ColonyLogic::next_step(colony);
    if (!list_ || !has_something()) return;

    const bool aside = is_aside(colony, step_);
    task_ = step_.kind == Step::Tech ? ResearchLogic::task_of(step_.tech).id() : ColonyLogic::building_at(colony, step_.at).task;
    if (!shown_.anew(Sim::events(), colony.key(), signature_of(step_), aside)) return;
    list_->free_children();
    if (aside) fill_bar(list_->add<Row>(8));
    else fill_full(*list_);
}

// What it brings, and how far the colony has come.
Text BuildRec::reason() const {
    const int64_t to = step_.level, from = to - 1;
    if (step_.kind == Step::Tech) return fill(tr("b156.rec.why.tech"), {{"name", tr(ColonyLogic::step_key(to))}});
    if (step_.kind == Step::Upgrade)
        return joined({ColonyTexts::changes(colony_, {step_.building, step_.at, from}, to).at(0), progress_line(colony_)});
    if (step_.builds()) return joined({ColonyTexts::gives_line(colony_, {step_.building, {}, 1}), progress_line(colony_)});
    if (step_.kind == Step::Build) return progress_line(colony_);
    return text::join(ColonyTexts::growth(from, to), " · ");
}

void BuildRec::fill_full(Node& column) {
    const Text why = reason();
    auto& head = column.add<Row>(12);
    if (!step_.building.empty()) head.add<BuildingIcon>(step_.building, 64.0f).align_y(Align::Begin);
    auto& about = head.add<Column>(3).expand_x();
    line(about, "★ " + capitals(tr("b156.rec.caption")), Role::Caption, palette::LILAC_SMALL);
    line(about, ColonyTexts::step(step_), Role::Title);
    if (!why.empty()) UiKit::style_label(about.add<Label>(why).wrap().lines_at_most(3), Role::Caption, palette::WHITE.with_alpha(0.8f));
    if (task_ > 0) column.add<WorkLine>(task_);        // what is being done already needs no button

    auto& buttons = column.add<Flow>(8);
    if (task_ == 0) add_order(buttons);
    if (!step_.building.empty()) {
        auto& info = button(buttons, tr("b156.info"), "info", NeonButton::Ghost, palette::LILAC);
        info.pressed.connect(this, [this] { info_pressed(step_); });
    }
    auto& later = button(buttons, tr("b156.rec.snooze"), "clock", NeonButton::Ghost, palette::MUTED);
    later.tooltip(tr("b156.rec.snooze_hint"));
    later.pressed.connect(this, [this] { put_aside(true); });
}

void BuildRec::add_order(Node& buttons) {
    const char *words = step_.builds() ? "build.next.btn_build" : "build.btn", *sign = "build";
    if (step_.kind == Step::Tech) words = "b156.rec.open_tech", sign = "research";
    if (step_.raises()) words = "build.next.btn_upgrade", sign = "bolt";
    auto& order = button(buttons, tr(words), sign, NeonButton::Primary, palette::LILAC.mix(palette::NEON_BLUE, 0.45f));
    order.name("do").pressed.connect(this, [this] { do_pressed(step_); });
}

void BuildRec::fill_bar(Node& row) {
    line(row, tr("b156.rec.hidden"), Role::Caption, palette::MUTED).expand_x().center_y();
    button(row, tr("b156.rec.show"), "eye", NeonButton::Ghost, palette::LILAC).pressed.connect(this, [this] { put_aside(false); });
}

void BuildRec::put_aside(bool aside) {
    if (aside) {
        store().set(colony_.key(), Record{{"sig", signature_of(step_)}, {"until", wall::now() + SNOOZE}});
        AudioHub::sfx("ui_confirm");
    } else {
        store().erase(colony_.key());
    }
    refresh(colony_);
    put_aside_changed();
}
