#include "screens/colony/BuildRec.h"

#include "base/clock.h"
#include "base/translate.h"
#include "kit/AudioHub.h"
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/BuildPieces.h"
#include "screens/colony/ColonyTexts.h"

using namespace build_pieces;
using UiKit::Role;

namespace {

constexpr double SNOOZE = 1800;                        // seconds, also while the game is closed


Text signature_of(const Record& step) {
    auto part = [&](const char* name) { return step.has(name) ? fmt("%s", step.get(name)) : Text(); };
    return fmt("%s|%s|%s|%s|%s", part("kind"), part("id"), part("x"), part("y"), part(step.has("level") ? "level" : "tech"));
}

Record store() { return ColonyLogic::col_section().ensure_record("rec_snooze"); }

Text progress_line(const Text& colony) {
    const Record needs = ColonyLogic::core_requirements(colony);
    if (needs.empty()) return {};
    return fill(tr("b156.rec.why.step"), {{"name", tr(ColonyLogic::step_key(needs.whole("level")))},
                                          {"lvl", needs.whole("need_level")},
                                          {"have", std::min<int64_t>(needs.whole("have"), 99)},
                                          {"need", needs.whole("need_count")}});
}

Text joined(const Text& a, const Text& b) { return a.empty() ? b : b.empty() ? a : a + " · " + b; }

}


bool BuildRec::is_aside(const Text& colony, const Record& step) {
    const Record entry = store().record(colony);
    return entry.text("sig") == signature_of(step) && entry.real("until") > wall::now();
}

BuildRec::BuildRec() : Fluent(palette::LILAC.with_alpha(0.75f)) {
    cut(10).glow(0.25f).white_tick(false).padding(18);
}

void BuildRec::build_panel() { list_ = &add<Column>(8); }

void BuildRec::refresh(const Text& colony) {
    colony_ = colony;
    step_ = ColonyLogic::advised_step(colony);
    if (!list_ || !has_something()) return;

    const bool aside = is_aside(colony, step_);
    awaited_ = step_.text("kind") == "build" && step_.text("id").empty() ? ColonyLogic::awaited_tech(colony) : Text();
    const Text now = fmt("%s|%s|%d|%s|%s|%s", colony, signature_of(step_), aside, translations::locale(), progress_line(colony), awaited_);
    if (now == shown_) return;
    shown_ = now;
    list_->free_children();
    if (aside) fill_bar(list_->add<Row>(8));
    else fill_full(*list_);
}

BuildRec::Advice BuildRec::advice() const {
    const Text kind = step_.text("kind"), id = step_.text("id"), name = ColonyTexts::building(id), progress = progress_line(colony_);
    const int64_t level = step_.whole("level", 2);
    const Text stage = tr(ColonyLogic::step_key(level));
    const bool thirst = id == ColonyLogic::WELL && ColonyLogic::is_dry(colony_);
    const Text need = thirst ? fill(tr("colonyui.dry"), {{"name", name}}) : Text();
    if (kind == "build" && id.empty()) {
        const Text research = awaited_.empty() ? Text() : fill(tr("build.next.tech"), {{"name", ColonyTexts::tech(awaited_)}});
        return {tr("col.next.free"), joined(research, progress), tr("build.btn")};
    }
    if (kind == "build") return {fill(tr("build.next.build"), {{"name", name}}), thirst ? need : joined(ColonyTexts::gives_line(id), progress), tr("build.next.btn_build"), "build", id};
    if (kind == "upgrade") {
        const List changes = ColonyTexts::changes(id, level - 1, level);
        return {fill(tr("build.next.upgrade"), {{"name", name}, {"n", level}}), thirst ? need : joined(changes.at(0).text(), progress), tr("build.next.btn_upgrade"), "bolt", id};
    }
    if (kind == "tech") {
        const Text title = fill(tr("build.next.tech"), {{"name", ColonyTexts::tech(step_.text("tech"))}});
        return {title, fill(tr("b156.rec.why.tech"), {{"name", stage}}), tr("b156.rec.open_tech"), "research"};
    }

    const Record gain = {{"a", ColonyLogic::area_for(level - 1)}, {"b", ColonyLogic::area_for(level)},
                         {"s", ColonyLogic::slots_for(level - 1)}, {"t", ColonyLogic::slots_for(level)}};
    const bool more_crews = ColonyLogic::slots_for(level - 1) != ColonyLogic::slots_for(level);
    const Text why = more_crews ? fill(tr("b156.rec.why.core"), gain) : fmt("%s %d → %d", tr("col.stat.area"), gain.whole("a"), gain.whole("b"));
    return {fill(tr("build.next.core"), {{"n", level}, {"name", stage}}), why, tr("build.next.btn_upgrade"), "bolt", ColonyLogic::CC_ID};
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
    act.name("do");
    act.pressed.connect(this, [this] { do_pressed(step_); });
    if (!advice.building.empty()) button(buttons, tr("b156.info"), "info", NeonButton::Ghost, palette::LILAC).pressed.connect(this, [this] { info_pressed(step_); });
    if (!awaited_.empty()) {
        auto& research = button(buttons, tr("b156.rec.open_tech"), "research", NeonButton::Ghost, palette::LILAC);
        research.pressed.connect(this, [this] { do_pressed(Record{{"kind", "tech"}, {"tech", awaited_}}); });
    }
    auto& later = button(buttons, tr("b156.rec.snooze"), "clock", NeonButton::Ghost, palette::MUTED);
    later.tooltip(tr("b156.rec.snooze_hint"));
    later.pressed.connect(this, [this] { put_aside(true); });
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
