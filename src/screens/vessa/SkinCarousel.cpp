#include "screens/vessa/SkinCarousel.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/NeonButton.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"

namespace {

constexpr float DOTS = 26, GAP = 4, ARROW = 48, EDGE = 8;
constexpr float APART = 0.84f, SMALLER = 0.22f, FAINTER = 0.58f, HIDDEN_FROM = 2.6f;
constexpr float TWO_CARDS = 0.5f + APART + 0.5f * (1 - SMALLER);    // widths: the current one and what shows of the next
constexpr float TALLEST = 1.3f;                        // widths: the ship fills what is no taller
constexpr float BEYOND_END = 0.35f;                    // of a card, while it is pulled
constexpr float TAP = 8, FLING_SECONDS = 0.18f;
constexpr double GLIDE = 11;                           // share of the way that is left, a second

}


void SkinCarousel::build() {
    clip().pointer(Pointer::Stop).own_drag(true);
    row_ = &add<Node>().cover();
    dots_ = &add<Drawing>([this](Canvas& canvas, Vec2 size) { draw_dots(canvas, size); });
    for (auto [arrow, sign, by] : {std::tuple{&back_, "‹", -1}, {&on_, "›", 1}}) {
        *arrow = &add<NeonButton>(sign).min_size(UiKit::touchable(ARROW), UiKit::touchable(ARROW));
        (*arrow)->name(by < 0 ? "Previous" : "Next").order(2);         // above the current card, too
        (*arrow)->pressed.connect(this, [this, by = by] { step_by(by); });
    }
}

void SkinCarousel::show_skins(const Text& kind, const List& ids, int first) {
    row_->free_children();
    slides_.clear();
    for (Text id : ids) slides_.push_back(Handle<SkinSlide>(&row_->add<SkinSlide>(kind, id)));
    position_ = target_ = float(clamp(first, 0, std::max(last(), 0)));
    resized();
    turned();
}

void SkinCarousel::refresh() {
    for (auto& slide : slides_) slide->refresh();
}

int SkinCarousel::current() const { return clamp(int(std::lround(target_)), 0, std::max(last(), 0)); }

void SkinCarousel::step_by(int cards) { aim(float(current() + cards)); }

void SkinCarousel::aim(float target) {
    const int before = current();
    target_ = clamp(target, 0.0f, float(std::max(last(), 0)));
    if (UiKit::reduce_motion()) position_ = target_;
    place_slides();
    if (current() != before) turned();
}

float SkinCarousel::apart() const { return std::max(APART * slide_.x, 1.0f); }

float SkinCarousel::middle() const { return std::round(upright_ ? width() / 2 : beside() + slide_.x / 2); }

float SkinCarousel::beside() const { return back_->minimum_size().x + EDGE; }

void SkinCarousel::resized() {
    const float w = width(), h = height() - DOTS - GAP;
    upright_ = UiKit::is_phone() || stage().root().height() > stage().root().width();
    const float room = w - 2 * beside();
    slide_.x = std::round(upright_ ? std::min(room, 1.6f * h) : std::min(room / TWO_CARDS, 1.5f * h));
    slide_.y = std::max(std::min(h - 2 * GAP, upright_ ? TALLEST * slide_.x : h), 1.0f);
    for (auto& slide : slides_) slide->rect({{std::round(middle() - slide_.x / 2), std::round((h - slide_.y) / 2)}, slide_});
    dots_->rect({middle() - w / 2, h + GAP, w, DOTS});
    const Vec2 arrow = back_->minimum_size();
    back_->rect({{0, (h - arrow.y) / 2}, arrow});
    on_->rect({{w - arrow.x, (h - arrow.y) / 2}, arrow});
    place_slides();
}

void SkinCarousel::place_slides() {
    for (size_t i = 0; i < slides_.size(); ++i) {
        const float away = float(i) - position_, distance = std::fabs(away), near = 1 - std::min(distance, 1.0f);
        const float inside = clamp(away < 0 || upright_ ? 1 - distance : 2 - away, 0.0f, 1.0f);    // none is cut off by an edge
        SkinSlide& slide = *slides_[i];
        slide.visible(distance < HIDDEN_FROM).order(distance < 0.5f).opacity(inside * (1 - FAINTER * (1 - near))).nearness(near);
        slide.motion({away * apart(), 0}).scale(1 - SMALLER * (1 - near));
    }
    back_->visible(target_ > 0.01f);
    on_->visible(target_ < float(last()) - 0.01f);
    dots_->redraw();
}

void SkinCarousel::step(double dt) {
    if (dragged_ || position_ == target_) return;
    position_ += (target_ - position_) * float(std::min(1.0, GLIDE * dt));
    if (std::fabs(target_ - position_) < 0.002f) position_ = target_;
    place_slides();
}

bool SkinCarousel::input(const Event& event) {
    if (event.press(Mouse::Left)) {
        dragged_ = true;
        way_ = speed_ = 0;
        moved_at_ = stage().seconds();
    } else if (event.kind == Event::Move && dragged_) {
        const double now = stage().seconds();
        speed_ = (speed_ + event.by.x / float(std::max(now - std::exchange(moved_at_, now), 0.001))) / 2;
        way_ += std::fabs(event.by.x);
        const int before = current();
        position_ = target_ = clamp(position_ - event.by.x / apart(), -BEYOND_END, float(last()) + BEYOND_END);
        place_slides();
        if (current() != before) turned();
    } else if (event.release(Mouse::Left) && std::exchange(dragged_, false)) {
        let_go(event);
    }
    return event.pointer() && event.kind != Event::Wheel;
}

void SkinCarousel::let_go(const Event& event) {
    if (event.cancelled) return aim(std::round(position_));
    if (way_ >= TAP) return aim(std::round(position_ - speed_ * FLING_SECONDS / apart()));
    const float beside = event.at.x - middle();
    step_by(beside > apart() / 2 ? 1 : beside < -apart() / 2 ? -1 : 0);
}

void SkinCarousel::draw_dots(Canvas& canvas, Vec2 size) const {
    const float each = std::min(18.0f, size.x / float(std::max(last() + 1, 1)));
    for (int i = 0; i <= last(); ++i) {
        const Vec2 at = {size.x / 2 + each * (float(i) - float(last()) / 2), size.y / 2};
        if (i == current()) canvas.line(at - Vec2{4, 0}, at + Vec2{4, 0}, palette::CYAN, 4);
        else canvas.disc(at, 2, palette::MUTED.with_alpha(0.5f));
    }
}
