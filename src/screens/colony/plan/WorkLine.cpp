#include "screens/colony/plan/WorkLine.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "rules/core/Clock.h"

namespace {

constexpr float BAR = 10, THIN_BAR = 4;

}


void WorkLine::build() {
    auto& row = add<Row>(8);
    if (!title_.empty()) UiKit::style_label(row.add<Label>(title_).wrap()).expand_x().center_y();
    time_ = &UiKit::style_label(row.add<Label>(), UiKit::Role::Mono, palette::CYAN);
    if (title_.empty()) time_->wrap().expand_x();
    bar_ = &add<NeonProgress>(palette::CYAN, title_.empty() ? BAR : THIN_BAR);
    every(0.25, [this] { refresh(); });
    refresh();
}

// A task that is no longer there is done.
void WorkLine::refresh() {
    const Clock::Task task = Clock::task(task_);
    const double done = Clock::task_progress(task);
    const Text time = Clock::format_duration(Clock::task_remaining(task));
    const Text words = words_ ? fmt(tr(words_), time) : tr("colonyui.remaining") + " " + time;
    time_->text(title_.empty() ? joined({words, fmt_percent(100 * done)}) : time);
    bar_->value(done);
}
