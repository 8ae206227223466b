#include "screens/system/cards/LevelCard.h"

#include "base/translate.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"

#include <algorithm>

using namespace palette;

static StyleBox frame(bool built) {
    return UiKit::bevel_style(built ? CYAN.with_alpha(0.1f) : GRAPHITE_2.with_alpha(0.6f), built ? CYAN.with_alpha(0.5f) : LINE)
        .all_margins(10);
}

LevelCard::LevelCard(Offer offer) : Fluent(frame(!offer.level.empty())), offer_(std::move(offer)) {}

Value LevelCard::Offer::state() const {
    List texts = List::of(id, title, level, price, seconds, act, allowed, rising);
    for (const Line& line : lines) texts.append(line.text);
    return texts;
}

void LevelCard::build() {
    auto& column = add<Column>(5);
    auto& head = column.add<Row>(8);
    UiKit::style_label(head.add<Label>(offer_.title).wrap().expand_x(), UiKit::Role::Body, WHITE).font(UiKit::FONT_BOLD);
    const bool built = !offer_.level.empty();
    UiKit::style_label(head.add<Label>(built ? offer_.level : tr("moon.b.none")), UiKit::Role::Caption, built ? CYAN : MUTED);
    for (const Line& line : offer_.lines)
        if (!line.text.empty())
            ReqLink::lead(UiKit::style_label(column.add<Label>().wrap(), UiKit::Role::Caption, line.colour), line.text, line.way);
    if (!offer_.price.empty()) price_ = &column.add<CostChips>();

    progress_ = &column.add<NeonProgress>(CYAN);
    if (!offer_.act.empty() && (offer_.allowed || offer_.rising)) {    // else a line says what is missing
        button_ = &column.add<NeonButton>(offer_.act, offer_.allowed ? NeonButton::Primary : NeonButton::Ghost, CYAN);
        Pieces::for_touch(*button_, 40).enabled(offer_.allowed).name(offer_.id);
        button_->pressed.connect(this, [this] { offer_.start(); });
    }
    refresh();
}

void LevelCard::refresh() {
    if (price_) price_->show_cost(offer_.price, offer_.seconds);
    const Clock::Task task = offer_.rising ? offer_.task() : Clock::Task();
    progress_->visible(!task.empty());
    if (task.empty()) return;
    progress_->value(Clock::task_progress(task));
    if (button_) button_->text(fmt(tr("moon.b.building"), Clock::format_duration(Clock::task_remaining(task))));
}


static constexpr float PIP = 18, PIP_HEIGHT = 12;

LevelPips& LevelPips::show(int64_t used, int64_t total, bool rising) {
    used_ = used;
    total_ = std::max<int64_t>(total, 1);
    rising_ = rising;
    min_size(PIP * float(total_) + 4, PIP_HEIGHT + 4).pointer(Pointer::Ignore);
    redraw();
    return *this;
}

void LevelPips::draw(Canvas& canvas) {
    for (int64_t i = 0; i < total_; ++i) {
        const float x = 2 + PIP * float(i), y = 2;
        const Vec2 shape[] = {{x + 4, y}, {x + 14, y}, {x + 10, y + PIP_HEIGHT}, {x, y + PIP_HEIGHT}};
        canvas.polygon(shape, i < used_ ? CYAN.with_alpha(0.85f) : WHITE.with_alpha(0.05f));
        if (i < used_) UiKit::draw_glow_outline(canvas, shape, CYAN, 1, 0.5f, 2);
        else canvas.polyline(shape, rising_ && i == used_ ? CYAN : MUTED.with_alpha(0.5f), 1, true);
    }
}
