#include "screens/system/SurveyReport.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/NeonButton.h"
#include "kit/NeonPanel.h"
#include "kit/NeonProgress.h"
#include "kit/Type.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyBenefit.h"
#include "screens/system/SpecTexts.h"
#include "screens/system/Touch.h"

using namespace palette;

namespace {

constexpr int LAYER = 80;
constexpr float WIDEST = 520, BUTTON = 44, WINDOW_FRAME = 80, LEAST_SHEET = 80;
constexpr float CLOSED_ROW = 0.5f;

float edge() { return Data::is_phone() ? float(Data::px(16)) : 24; }

}


// The report itself. Its lines stay as they are until there is something new to read.
class SurveyReport::Sheet : public Fluent<Sheet, Column> {
public:
    Sheet(int64_t system, int64_t body) : Fluent(10), system_(system), body_(body) {}

    void refresh() {
        if (!report_ || !Sim::started()) return;
        refresh_action();
        Record entry = OrbitalSurvey::get_entry(fmt("%d:%d", system_, body_));
        Text now = canonical(List::of(entry.record("levels"), entry.record("prev"), translations::locale()));
        if (now == shown_) return;
        shown_ = now;
        report_->free_children();
        fill_report();
    }

protected:
    void build() override {
        action_ = &for_touch(add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).emoji("scan", 20), BUTTON);
        action_->pressed.connect(this, [this] {
            OrbitalSurvey::start(system_, body_);
            refresh();
        });
        progress_ = &add<NeonProgress>(CYAN, NeonProgress::Thin);
        hint_ = &add<Label>().wrap();
        UiKit::style_label(*hint_, UiKit::Role::Caption, MUTED);
        report_ = &add<Column>(16);

        auto later = [this] { later_once("refresh", [this] { refresh(); }); };
        Sim::state_changed.connect(this, later);
        Sim::resources_changed.connect(this, later);
        Clock::tick.connect(this, [this] { refresh(); });
        refresh();
    }
    void translated() override { refresh(); }

private:
    bool is_complete() const {
        for (Text section : OrbitalSurvey::sections())
            if (OrbitalSurvey::stored_level(system_, body_, section) < OrbitalSurvey::MAX_LEVEL) return false;
        return OrbitalSurvey::has_report(system_, body_);
    }

    void refresh_action() {
        Record task = OrbitalSurvey::active_task(system_, body_);
        Text refusal = OrbitalSurvey::check(system_, body_);
        bool busy = !task.empty(), can = refusal.empty() && !busy, complete = is_complete();
        action_->variant(can ? NeonButton::Primary : NeonButton::Ghost).text(busy ? running(task) : title(refusal)).enabled(can).visible(!complete);
        progress_->visible(busy);
        if (busy) progress_->value(OrbitalSurvey::progress(system_, body_));
        hint_->text(busy ? Text() : hint(refusal)).visible(!busy && !complete);
    }

    static Text running(const Record& task) { return fmt(tr("ui.orbs.running"), Clock::format_duration(Clock::task_remaining(task))); }

    Text title(const Text& refusal) const {
        int64_t level = OrbitalSurvey::current_level();
        if (refusal == "no_new") return tr("ui.orbs.refine_none");
        if (!OrbitalSurvey::has_report(system_, body_)) return fmt(tr("ui.orbs.start"), level);
        return fmt(tr("ui.orbs.refine"), OrbitalSurvey::report_level(system_, body_), level);
    }

    Text hint(const Text& refusal) const {
        if (refusal == "no_new") return tr("ui.orbs.err.no_new");
        Text why = refusal.empty() ? Text() : refusal_text(refusal, {"ui.orbs.err"});
        return joined({why, NativesLogic::cost_text(OrbitalSurvey::cost(system_, body_)),
                       Clock::format_duration(OrbitalSurvey::seconds(system_, body_))});
    }

    void add_line(const Text& text, const Colour& colour) { UiKit::style_label(report_->add<Label>(text).wrap(), UiKit::Role::Body, colour); }

    void fill_report() {
        bool known = OrbitalSurvey::has_report(system_, body_);
        if (!known) {
            add_line(tr("ui.orbs.no_report"), MUTED);
            add_line(tr("ui.orbs.bonus.locked"), MUTED);
        }
        if (Text gain = SurveyBenefit::kind(system_, body_); !gain.empty()) add_line(tr("ui.orbs.bonus." + gain), LIME);
        if (!known) return;

        add_line(fmt(tr("ui.orbs.level"), OrbitalSurvey::report_level(system_, body_), OrbitalSurvey::MAX_LEVEL), WHITE);
        for (const auto& section : OrbitalSurvey::report(system_, body_)) add_section(section);
    }

    void add_section(const OrbitalSurvey::Section& section) {
        auto& block = report_->add<Column>(6);
        auto& head = block.add<Row>(10);
        UiKit::style_header(head.add<Label>(tr("ui.orbs.sec." + section.id)).shorten().expand_x(), UiKit::Role::Caption, CYAN);
        Colour ink = section.level < OrbitalSurvey::MAX_LEVEL ? ORANGE : LIME;
        UiKit::style_label(head.add<Label>(fmt(tr("ui.orbs.sec_level"), section.level, OrbitalSurvey::MAX_LEVEL)), UiKit::Role::Caption, ink);
        block.add<ColourRect>(CYAN.with_alpha(0.25f)).min_height(1);
        for (const auto& row : section.rows) add_row(block, row);
    }

    static void add_row(Node& block, const OrbitalSurvey::Row& row) {
        auto& line = block.add<Row>(12);
        UiKit::style_label(line.add<Label>(row.label).wrap().expand_x(), UiKit::Role::Body, MUTED).opacity(row.open ? 1 : CLOSED_ROW);
        Text value = !row.open ? fmt(tr("ui.orbs.need"), row.need) : row.is_new ? tr("ui.orbs.new") + "  " + row.value : row.value;
        auto& text = line.add<Label>(value).wrap().text_align(Align::End).expand_x(1.4f);
        UiKit::style_label(text, UiKit::Role::Body, row.is_new && row.open ? LIME : WHITE).opacity(row.open ? 1 : CLOSED_ROW);
    }

    int64_t system_, body_;
    Text shown_;
    Handle<NeonButton> action_;
    Handle<NeonProgress> progress_;
    Handle<Label> hint_;
    Handle<Column> report_;
};


SurveyReport& SurveyReport::open(Node& host, int64_t system, int64_t body) {
    return host.top().add<Layer>(LAYER).add<SurveyReport>(system, body);
}

void SurveyReport::close() { parent()->free(); }       // its layer

void SurveyReport::build() {
    cover().pointer(Pointer::Stop);
    add<ColourRect>(Colour{0, 0, 0, 0.74f}).cover().pointer(Pointer::Ignore);
    window_ = &add<NeonPanel>(NEON_BLUE).padding(14).floating(true).pointer(Pointer::Stop);
    window_->set_title(tr("ui.orbs.title"), "scan", SystemGen::ensure(system_).list("bodies").at(body_).record().text("name"));
    auto& column = window_->add<Column>(10);
    scroll_ = &column.add<Scroll>();
    sheet_ = &scroll_->add<Sheet>(system_, body_);
    sheet_->when(Notice::MinimumChanged).connect(this, [this] { later_once("fit", [this] { fit(); }); });
    auto& shut = for_touch(column.add<NeonButton>(tr("ui.orbs.close")), BUTTON);
    shut.pressed.connect(this, [this] { close(); });
    fit();
}

void SurveyReport::resized() { fit(); }

void SurveyReport::fit() {
    if (!sheet_ || width() < 2) return;

    const float margin = edge(), wide = std::min(width() - 2 * margin, touch(WIDEST)), most = height() - 2 * margin;
    float room = std::max(most - WINDOW_FRAME - touch(BUTTON), LEAST_SHEET);
    scroll_->min_height(clamp(sheet_->least_height(std::max(wide - 36, 100.0f)), LEAST_SHEET, room));
    float high = std::min(window_->least_height(wide), most);
    window_->rect({std::round((width() - wide) / 2), std::round((height() - high) / 2), wide, high});
}

bool SurveyReport::input(const Event& event) {
    if (event.primary() && !window_->rect().has(event.at)) close();
    return event.pointer();
}

bool SurveyReport::input_last(const Event& event) {
    if (!event.cancel()) return false;
    close();
    return true;
}
