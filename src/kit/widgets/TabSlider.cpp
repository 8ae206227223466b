#include "kit/widgets/TabSlider.h"

TabSlider& TabSlider::attach(Node& tabs) { return tabs.adopt_internal(make<TabSlider>(tabs)); }

TabSlider::TabSlider(Node& tabs) : tabs_(&tabs) { pointer(Pointer::Ignore).hide(); }

void TabSlider::build() {
    tabs_->when(Notice::Arranged).connect(this, [this] { snap(); });
    later([this] { snap(); });
}

void TabSlider::watch(NeonButton& tab) {
    if (std::any_of(watched_.begin(), watched_.end(), [&](auto& other) { return other == &tab; })) return;

    watched_.push_back(&tab);
    tab.active_changed.connect(this, [this, handle = Handle<NeonButton>(&tab)](bool active) {
        if (active && handle) move_to(*handle);
    });
}

// Under the chosen tab at once; nowhere when there is none.
void TabSlider::snap() {
    target_ = nullptr;
    for (NeonButton* tab : tabs_->children<NeonButton>()) {
        watch(*tab);
        if (!target_ && tab->variant() == NeonButton::Tab && tab->active()) target_ = tab;
    }
    visible(bool(target_));
    if (target_ && !move_.running()) take(target_->rect_in(*tabs_));
}

void TabSlider::take(const Rect& place) {
    rect(place);
    redraw();
}

void TabSlider::move_to(NeonButton& tab) {
    visible(true);
    target_ = &tab;
    Rect to = tab.rect_in(*tabs_);
    bool glides = !UiKit::reduce_motion() && in_tree() && width() > 0;
    move_.stop();
    Tween move = glides ? UiKit::tween(*this) : Tween();
    move_ = move;
    if (!move) return take(to);

    Rect from = rect();
    move.run(0, 1, UiKit::T_TAB + 0.04, [this, from, to](float t) {
        take({from.position().lerp(to.position(), t), from.size().lerp(to.size(), t)});
    }).ease(UiKit::EMPH);
}

// The row may scroll or be laid out anew below it.
void TabSlider::step(double) {
    if (!target_ || !target_->visible_in_tree()) return hide(), void();
    if (!move_.running() && !(rect() == target_->rect_in(*tabs_))) take(target_->rect_in(*tabs_));
}

void TabSlider::draw(Canvas& canvas) {
    float y = height() - 1.5f;
    UiKit::draw_glow_line(canvas, {10, y}, {std::max(10.0f, width() - 10), y}, palette::NEON_BLUE, 2, 0.8f);
}
