#include "kit/widgets/NeonButton.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/audio/AudioHub.h"
#include "platform/input/InputRouter.h"
#include "platform/tree/Stage.h"

namespace {

constexpr const char* PRIMARY_GROUP = "neon_primary";
constexpr double SETTLED = 2.5;                        // tabs chosen while the game starts do not animate
constexpr double SHINE_TIME = 0.7;
constexpr float NO_TOUCH = -1, EMOJI_TO_TEXT = 1.25f;

int plate_variant(NeonButton::Variant variant, bool enabled, bool active) {
    if (variant == NeonButton::Ghost && active) variant = NeonButton::Primary;
    bool plain = variant == NeonButton::Ghost || (!enabled && variant != NeonButton::Tab);
    return plain ? 1 : int(variant) + 1;
}

}

NeonButton::NeonButton(const Text& text, Variant variant, const Colour& accent) : Fluent(text), variant_(variant), accent_(accent) {
    bare().focus_box({});                              // the plate has a ring of its own
    icon_room(0, 8);
    steps(false);
}

NeonButton& NeonButton::variant(Variant variant) {
    variant_ = variant;
    if (in_tree()) variant == Primary ? join_group(PRIMARY_GROUP) : leave_group(PRIMARY_GROUP);
    sync();
    return *this;
}

NeonButton& NeonButton::emoji(const Text& id, float size, float dy) {
    if (emoji_) emoji_->free();
    emoji_size_ = size;
    emoji_dy_ = dy;
    if (!id.empty()) emoji_ = &adopt_internal(make<NeonIcon>(id, size)).animated();
    fit_emoji();
    return *this;
}

void NeonButton::fit_emoji() { icon_room(emoji_ ? std::max(emoji_size_, std::round(EMOJI_TO_TEXT * letters())) : 0); }

float NeonButton::letters() const { return text_size_ > 0 ? text_size_ : UiKit::font_size(UiKit::Role::Body); }

void NeonButton::size_text() {
    text_style({UiKit::FONT_DISPLAY, letters()});
    fit_emoji();
}

float NeonButton::content_width() {
    const float width = Button::content_width() + 2 * side_room_;
    return least_height_ > 0 ? UiKit::for_thumb(width) : width;
}

NeonButton& NeonButton::least_height(float height) {
    least_height_ = height > 0 ? UiKit::for_thumb(height) : 0;
    if (plate_) min_height(least_height_);             // made inside the tree, it was built before this was said
    return *this;
}

NeonButton& NeonButton::active(bool active) {
    if (active == active_) return *this;

    active_ = active;
    sync();
    active_changed(active);
    return *this;
}

void NeonButton::build() {
    size_text();
    if (minimum_size().y < least_height_) min_height(least_height_);
    plate_ = &PlateBackdrop::attach(*this);
    if (variant_ == Primary) join_group(PRIMARY_GROUP);
    next_shine_ = decoration().real(1, 6);

    went_down.connect(this, [this] { hold(true); });
    went_up.connect(this, [this] { hold(false); });
    pressed.connect(this, [this] { flash(); });
    sync();
}

bool NeonButton::is_cta() const { return UiKit::is_cta(*this); }

bool NeonButton::lively() const { return enabled() && !UiKit::reduce_motion(); }

void NeonButton::send(Key name, const Material::Setting& value) {
    if (plate_) plate_->set_param(name, value);
}

void NeonButton::sync() {
    if (!plate_) return;

    bool enabled = this->enabled(), next_step = enabled && variant_ == Primary && is_cta();
    send("accent", !enabled ? palette::MUTED.with_alpha(0.8f) : next_step ? palette::NEON_LIME : accent_);
    send("cut", cut_);
    send("corners", corners_);
    send("variant", plate_variant(variant_, enabled, active_));
    send("fill_alpha", 0.8f);
    send("glow", enabled ? 0.9f : 0.15f);
    send("tint", 0.18f);
    send("shadow", 0.3f);
    send("texture_strength", 0.3f);
    show_focus(ringed_);
    colour_text();
    settle_steps();
    select();
    redraw();
}

void NeonButton::colour_text() {
    Colour normal = palette::WHITE, hovered = normal;
    if (variant_ == Ghost) hovered = accent_.mix(palette::WHITE, 0.3f);
    if (variant_ == White) normal = hovered = palette::GRAPHITE;
    if (variant_ == Tab) normal = hovered = palette::MUTED.mix(accent_, selection_);

    colours(State::Normal, {}, normal).colours(State::Pressed, {}, normal);
    colours(State::Hover, {}, hovered).colours(State::HoverPressed, {}, normal);
    colours(State::Disabled, {}, palette::MUTED.with_alpha(0.6f));
}

void NeonButton::hover(bool over) {
    if (!plate_) return;

    hover_.to(*this, over, UiKit::T_HOVER, [this](float value) {
        send("hover", value);
        send("chroma", enabled() ? std::max(value, 0.7f * selection_) : 0.0f);
        plate_->motion({0, -value});                   // the plate rises a little toward the pointer
    });
}

void NeonButton::hold(bool down) {
    press_.to(*this, down, down ? UiKit::T_PRESS_IN : UiKit::T_PRESS_OUT, [this](float value) { send("press", value); });
    UiKit::press(*this, down);
    if (!down) return;

    UiKit::haptic(variant_ == Primary);
    ripple();
}

void NeonButton::ripple() {
    if (!plate_ || !lively()) return;

    Vec2 pointer = stage().pointer() - window_rect().position();
    Vec2 from = area().has(touch_) ? touch_ : area().has(pointer) ? pointer : area().center();
    ripple_.from(0.001f).to(*this, 1, UiKit::T_RIPPLE, [this, from](float value) { send("ripple", Colour{from.x, from.y, value}); });
}

void NeonButton::flash() {
    touch_ = {NO_TOUCH, NO_TOUCH};
    if (!plate_ || UiKit::reduce_motion()) return;

    flash_.from(1).to(*this, 0, 0.26, [this](float value) { send("flash", value); });
}

void NeonButton::select() {
    float target = variant_ == Tab && active_ ? 1 : 0;
    if (selection_ == target && !selection_.moves()) return;

    auto follow = [this](float value) {
        send("sel", value);
        send("chroma", std::max<float>(hover_, 0.7f * value));
        if (variant_ == Tab) colour_text();
    };
    selection_.to(*this, target, in_tree() && stage().seconds() >= SETTLED ? UiKit::T_HOVER + 0.03 : 0, follow);
}

void NeonButton::refuse() {
    AudioHub::sfx("ui_decline");
    UiKit::shake(*this);
}

// The ring guides those who use keys. Who has just pressed a button knows where it is.
void NeonButton::show_focus(bool ringed) {
    ringed_ = ringed;
    send("focus", ringed ? 1.0f : 0.0f);
}

bool NeonButton::input(const Event& event) {
    if (event.kind == Event::KeyPress && has_focus()) show_focus(true);
    if (event.press(Mouse::Left)) {
        touch_ = event.at;
        if (!enabled()) refuse();
    }
    return Button::input(event);
}

void NeonButton::notified(Notice notice) {
    Button::notified(notice);
    switch (notice) {
        case Notice::Arranged:                         // in its place before the first frame is seen
            if (emoji_) emoji_->rect(icon_rect().moved({0, emoji_dy_}));
            break;
        case Notice::PointerIn: hover(true); break;
        case Notice::PointerOut: hover(false); break;
        case Notice::FocusIn: show_focus(InputRouter::by_keys()); break;
        case Notice::FocusOut: show_focus(false); break;
        case Notice::Shown:
        case Notice::Hidden: settle_steps(); break;
        case Notice::WindowResized:
            if (text_size_ == 0) size_text();
            break;
        default: break;
    }
}

void NeonButton::settle_steps() {
    steps(in_tree() && visible_in_tree() && (variant_ == Primary || is_cta()));
}

void NeonButton::cta_changed() { sync(); }

void NeonButton::step(double dt) {
    if (!plate_) return;
    if (!lively()) {
        if (shine_time_ >= 0) send("shine", 0.0f);
        shine_time_ = -1;
        return;
    }
    clock_ += dt;
    if (is_cta() && UiKit::signs_move()) send("glow", UiKit::cta_glow(clock_));
    if (variant_ == Primary) shine_on(dt);
}

void NeonButton::shine_on(double dt) {
    if (shine_time_ < 0) {
        next_shine_ -= dt;
        if (next_shine_ > 0 || !UiKit::signs_move()) return;

        next_shine_ = decoration().real(6, 9);
        int seen = 0;
        for (Node* node : stage().group(PRIMARY_GROUP)) seen += node->visible_in_tree();
        if (seen <= UiKit::MAX_SHINE) shine_time_ = 0;
        return;
    }
    shine_time_ += dt;
    float k = float(clamp(shine_time_ / SHINE_TIME, 0.0, 1.0));
    if (k >= 1 || UiKit::step_is_due()) send("shine", k < 1 ? 1 - (1 - k) * (1 - k) : 0.0f);
    if (k >= 1) shine_time_ = -1;
}

void NeonButton::draw(Canvas& canvas) {
    Button::draw(canvas);
    if (was_enabled_ != enabled()) {
        was_enabled_ = enabled();
        later([this] { sync(); });
    }
    if (emoji_) {
        Rect place = icon_rect();
        emoji_->rect(place.moved({0, emoji_dy_})).opacity(enabled() ? 1 : 0.45f);
    }
}
