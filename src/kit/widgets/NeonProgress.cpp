#include "kit/widgets/NeonProgress.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/short_texts.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"

namespace {

constexpr double SWEEP_T = 0.9;
constexpr double FULL = 0.999;

}

struct NeonProgress::Bar {
    Rect track, inner, fill;
    Text label;
    float label_size = 10, label_room = 0;
};

NeonProgress::NeonProgress(const Colour& accent, Variant variant) : accent_(accent), variant_(variant) {
    min_height(height_for(variant));
    steps(false);
}

float NeonProgress::height_for(Variant variant) { return variant == Thin ? 4 : variant == Large ? 18 : 10; }

NeonProgress& NeonProgress::label(const Text& text, LabelPlace place) {
    if (text == label_ && place == place_) return *this;

    label_ = text;
    place_ = place;
    redraw();
    return *this;
}

NeonProgress& NeonProgress::time_left(double seconds) {
    const Text before = timed_ ? label_shown() : Text();
    timed_ = true;
    time_left_ = seconds;
    if (label_shown() != before) redraw();
    return *this;
}

NeonProgress& NeonProgress::range(double least, double most) {
    if (least == least_ && most == most_) return *this;

    least_ = least;
    most_ = most;
    value_ = clamp(value_, least, most);
    shown_.from(float(ratio()));
    redraw();
    return *this;
}

double NeonProgress::ratio() const { return most_ > least_ ? clamp((value_ - least_) / (most_ - least_), 0.0, 1.0) : 0; }

NeonProgress& NeonProgress::value(double value) {
    value = clamp(value, least_, most_);
    if (value == value_) return *this;

    bool was_full = ratio() >= 1;
    value_ = value;
    if (ratio() >= 1 && !was_full && !UiKit::reduce_motion()) {
        flash_ = 1;
        steps(true);
    }
    shown_.to(*this, float(ratio()), UiKit::T_COUNT, [this](float) { look_again(); });
    arm_sheen();
    return *this;
}

// Bars of long tasks move by less than can be seen.
void NeonProgress::look_again() {
    constexpr double SEEN = 0.5;                       // pixels
    if (drawn_ < 0 || std::fabs(double(shown_) - drawn_) * double(width() * stage().scale()) >= SEEN || (shown_ >= FULL) != (drawn_ >= FULL)) redraw();
}

void NeonProgress::build() {
    shown_.from(float(ratio()));
    arm_sheen();
}

void NeonProgress::notified(Notice notice) {
    if (notice == Notice::Shown) arm_sheen();
}

bool NeonProgress::in_progress() const {
    return sheen_ && ratio() > 0 && ratio() < 1 && visible_in_tree() && !UiKit::reduce_motion();
}

void NeonProgress::arm_sheen() {
    if (next_sheen_.running() || !in_tree() || !in_progress()) return;

    next_sheen_ = after(decoration().real(3.5, 5), [this] {
        if (in_progress() && stage().untouched() < UiKit::READS_AFTER) {
            sweep_ = 0;
            steps(true);
        }
        later([this] { arm_sheen(); });
    });
}

void NeonProgress::step(double dt) {
    flash_ = std::max(0.0, flash_ - dt / UiKit::T_FLASH);
    if (sweep_ >= 0) {
        sweep_ += dt / SWEEP_T;
        if (sweep_ >= 1 || !in_progress()) sweep_ = -1;
    }
    if (flash_ <= 0 && sweep_ < 0) steps(false);
    redraw();
}

Text NeonProgress::label_shown() const {
    if (!timed_) return place_ == LabelPlace::None ? Text() : label_;
    return fmt_time(time_left_ >= 0 ? time_left_ : std::max(most_ - value_, 0.0));
}

Colour NeonProgress::fill_colour() const {
    return shown_ >= FULL && !timed_ && most_ > least_ ? palette::NEON_LIME : accent_;
}

void NeonProgress::draw(Canvas& canvas) {
    drawn_ = shown_;
    float high = height();
    Bar bar;
    bar.label = label_shown();
    if (variant_ == Large) bar.label_size = clamp(std::round(0.72f * high), 9.0f, 14.0f);
    bool beside = place_ == LabelPlace::Right || (timed_ && place_ == LabelPlace::None);
    if (!bar.label.empty() && beside) {
        bar.label_size = std::max(bar.label_size, 11.0f);
        bar.label_room = UiKit::FONT_MONO.width(bar.label, bar.label_size) + 8;
    }
    bar.track = {0, 0, std::max(width() - bar.label_room, 20.0f), high};
    bar.inner = variant_ == Thin ? bar.track : bar.track.grown(-1);
    bar.fill = bar.inner;
    bar.fill.w = std::max(bar.inner.w * shown_, 1.0f);

    float corner = variant_ == Thin ? 0 : std::min(cut_, high / 2);
    std::vector<Vec2> outline;
    if (corner > 0.5f) canvas.polygon(outline = UiKit::chamfer(bar.track, corner), palette::GRAPHITE.with_alpha(0.95f));
    else canvas.rect(bar.track, palette::GRAPHITE.with_alpha(0.95f));
    if (shown_ > 0) draw_fill(canvas, bar);

    if (variant_ == Thin) {
        canvas.rect_outline(bar.track, palette::LINE.with_alpha(0.5f));
    } else {
        int segments = std::max(int(bar.inner.w / (variant_ == Normal ? 7 : 9)), 4);
        for (int i = 1; i < segments; ++i) {
            float x = bar.inner.x + bar.inner.w * float(i) / float(segments);
            canvas.line({x, bar.inner.y}, {x, bar.inner.bottom()}, palette::GRAPHITE, 1.5f);
        }
        Colour edge = ratio() >= 1 ? fill_colour().with_alpha(0.9f) : palette::LINE;
        if (!outline.empty()) canvas.polyline(outline, edge, 1, true);
    }
    if (!bar.label.empty()) draw_label(canvas, bar);
}

void NeonProgress::draw_fill(Canvas& canvas, const Bar& bar) {
    Colour colour = fill_colour();
    const Rect& fill = bar.fill;
    canvas.rect(fill, colour.with_alpha(variant_ == Thin ? 0.9f : 0.55f));
    if (variant_ != Thin) canvas.rect({fill.x, fill.y, fill.w, fill.h * 0.45f}, colour.with_alpha(0.42f));
    if (sweep_ >= 0 && fill.w > 12) draw_sheen(canvas, fill);
    if (flash_ > 0) canvas.rect(fill, Colour{1, 1, 1, 0.45f * float(flash_)});
    canvas.line({fill.right(), fill.y}, {fill.right(), fill.bottom()}, {1, 1, 1, 0.85f});
    if (variant_ != Thin) {
        float below = height() + 0.5f;
        UiKit::draw_glow_line(canvas, {fill.x, below}, {fill.right(), below}, colour, 1, 0.5f);
    }
}

void NeonProgress::draw_sheen(Canvas& canvas, const Rect& fill) {
    float band = clamp(0.35f * fill.w, 14.0f, 70.0f), sweep = float(sweep_);
    float center = float(lerp(double(fill.x - band), double(fill.right() + 0.2f * band), sweep_));
    float left = std::max(center - band / 2, fill.x), right = std::min(center + band / 2, fill.right());
    if (right <= left) return;

    center = clamp(center, left, right);
    const Colour clear = {1, 1, 1, 0}, bright = {1, 1, 1, 0.34f * std::sin(sweep * float(PI))};
    const Vec2 rising[] = {{left, fill.y}, {center, fill.y}, {center, fill.bottom()}, {left, fill.bottom()}};
    const Vec2 falling[] = {{center, fill.y}, {right, fill.y}, {right, fill.bottom()}, {center, fill.bottom()}};
    const Colour up[] = {clear, bright, bright, clear}, down[] = {bright, clear, clear, bright};
    canvas.polygon(rising, up);
    canvas.polygon(falling, down);
}

void NeonProgress::draw_label(Canvas& canvas, const Bar& bar) {
    Vec2 at = {0, height() / 2 + 0.36f * bar.label_size};
    if (bar.label_room > 0) {
        at.x = bar.track.w + 8;
        canvas.text(UiKit::FONT_MONO, at, bar.label, bar.label_size, {1, 1, 1, 0.9f}, Align::Begin, bar.label_room);
    } else {
        const Align align = timed_ ? Align::End : Align::Center;
        const float room = bar.track.w - (timed_ ? 6 : 0);
        canvas.text_outline(UiKit::FONT_MONO, at, bar.label, bar.label_size, 3, palette::GRAPHITE.with_alpha(0.75f), align, room);
        canvas.text(UiKit::FONT_MONO, at, bar.label, bar.label_size, {1, 1, 1, 0.95f}, align, room);
    }
}
