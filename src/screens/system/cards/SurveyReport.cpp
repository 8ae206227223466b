#include "screens/system/cards/SurveyReport.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SurveyBenefit.h"
#include "screens/system/map/MapWindow.h"

using namespace palette;

namespace {

constexpr float BUTTON = 44, CLOSED_ROW = 0.5f;

}


SurveyReport::SurveyReport(Place at) : Fluent(10), at_(at) {}

MapWindow& SurveyReport::open(Node& host, Place at) {
    return MapWindow::open(host, {"ui.orbs.title", "scan", SystemGen::body(at).name()}, [at] { return make<SurveyReport>(at); });
}

void SurveyReport::refresh() {
    if (!report_ || !Sim::started()) return;
    refresh_action();
    const OrbitalSurvey::Entry known = OrbitalSurvey::get_entry(at_);
    List values;                                       // deposits shrink while they are mined
    for (const auto& section : OrbitalSurvey::report(at_))
        for (const auto& row : section.rows) values.append(row.value);
    if (!shown_.anew(known.levels(), known.before(), values)) return;
    report_->free_children();
    fill_report();
}

void SurveyReport::build() {
    action_ = &Pieces::for_touch(add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).emoji("scan", 20), BUTTON);
    action_->pressed.connect(this, [this] {
        OrbitalSurvey::start(at_);
        refresh();
    });
    progress_ = &add<NeonProgress>(CYAN);
    hint_ = &add<Label>().wrap();
    UiKit::style_label(*hint_, UiKit::Role::Caption, MUTED);
    report_ = &add<Column>(16);

    auto later = [this] { later_once("refresh", [this] { refresh(); }); };
    Sim::state_changed.connect(this, later);
    Sim::resources_changed.connect(this, later);
    Clock::tick.connect(this, [this] { refresh(); });
    refresh();
}

void SurveyReport::translated() { refresh(); }

bool SurveyReport::is_complete() const {
    for (Text section : OrbitalSurvey::sections())
        if (OrbitalSurvey::stored_level(at_, section) < OrbitalSurvey::MAX_LEVEL) return false;
    return OrbitalSurvey::has_report(at_);
}

void SurveyReport::refresh_action() {
    Clock::Task task = OrbitalSurvey::active_task(at_);
    Text refusal = OrbitalSurvey::check(at_);
    const bool busy = !task.empty(), can = refusal.empty(), complete = is_complete();
    const Text running = fmt(tr("ui.orbs.running"), Clock::format_duration(Clock::task_remaining(task)));
    action_->variant(can ? NeonButton::Primary : NeonButton::Ghost).text(busy ? running : title(refusal)).enabled(can).visible(!complete);
    progress_->visible(busy);
    if (busy) progress_->value(OrbitalSurvey::progress(at_));
    const Refusal about = hint(refusal);
    hint_->visible(!busy && !complete);
    ReqLink::lead(*hint_, about.text, about.way);
}

Text SurveyReport::title(const Text& refusal) const {
    int64_t level = OrbitalSurvey::current_level();
    if (refusal == "no_new") return tr("ui.orbs.refine_none");
    if (!OrbitalSurvey::has_report(at_)) return fmt(tr("ui.orbs.start"), level);
    return fmt(tr("ui.orbs.refine"), OrbitalSurvey::report_level(at_), level);
}

Refusal SurveyReport::hint(const Text& refusal) const {
    if (refusal == "no_new") {
        const int64_t level = OrbitalSurvey::current_level();          // which each level of planetology raises
        if (level >= OrbitalSurvey::MAX_LEVEL) return tr("ui.orbs.err.no_new");
        return {joined({tr("ui.orbs.err.no_new"), ResearchLogic::level_needed("planets", level)}), ResearchLogic::way_to_level("planets")};
    }
    Text why = refusal.empty() ? Text() : refusal_text(refusal, {"ui.orbs.err"});
    return joined({why, Price::counted(OrbitalSurvey::cost()), Clock::format_duration(OrbitalSurvey::seconds())});
}

void SurveyReport::add_line(const Text& text, const Colour& colour) {
    UiKit::style_label(report_->add<Label>(text).wrap(), UiKit::Role::Body, colour);
}

void SurveyReport::fill_report() {
    bool known = OrbitalSurvey::has_report(at_);
    if (!known) {
        add_line(tr("ui.orbs.no_report"), MUTED);
        add_line(tr("ui.orbs.bonus.locked"), MUTED);
    }
    if (Text gain = word_of(SurveyBenefit::kind(at_)); !gain.empty()) add_line(tr("ui.orbs.bonus." + gain), LIME);
    if (!known) return;

    add_line(fmt(tr("ui.orbs.level"), OrbitalSurvey::report_level(at_), OrbitalSurvey::MAX_LEVEL), WHITE);
    for (const auto& section : OrbitalSurvey::report(at_)) add_section(section);
}

void SurveyReport::add_section(const OrbitalSurvey::Section& section) {
    auto& block = report_->add<Column>(6);
    auto& head = block.add<Row>(10);
    UiKit::style_header(head.add<Label>(tr("ui.orbs.sec." + section.id)).shorten().expand_x(), UiKit::Role::Caption, CYAN);
    Colour ink = section.level < OrbitalSurvey::MAX_LEVEL ? ORANGE : LIME;
    UiKit::style_label(head.add<Label>(fmt(tr("ui.orbs.sec_level"), section.level, OrbitalSurvey::MAX_LEVEL)), UiKit::Role::Caption, ink);
    block.add<ColourRect>(CYAN.with_alpha(0.25f)).min_height(1);
    for (const auto& row : section.rows) add_row(block, row);
}

void SurveyReport::add_row(Node& block, const OrbitalSurvey::Row& row) {
    auto& line = block.add<Row>(12);
    UiKit::style_label(line.add<Label>(row.label).wrap().expand_x(), UiKit::Role::Body, MUTED).opacity(row.open ? 1 : CLOSED_ROW);
    Text value = !row.open ? fmt(tr("ui.orbs.need"), row.need) : row.is_new ? tr("ui.orbs.new") + "  " + row.value : row.value;
    auto& text = line.add<Label>(value).wrap().text_align(Align::End).expand_x(1.4f);
    UiKit::style_label(text, UiKit::Role::Body, row.is_new && row.open ? LIME : WHITE).opacity(row.open ? 1 : CLOSED_ROW);
}
