#include "kit/widgets/NeonProgress.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/short_texts.h"
#include "kit/hub/HubKit.h"
#include "platform/tree/Stage.h"

using namespace palette;
using HubKit::fs, HubKit::u;

namespace {

constexpr double SWEEP_T = 0.9, FULL = 0.999;
constexpr float TEXT = 12, MARK = 6.5f, SEGMENT = 7, THINNEST = 6;   // of a bar with segments

}

NeonProgress::NeonProgress(const Colour& accent, float thickness) : accent_(accent), thickness_(thickness) {
    pointer(Pointer::Ignore).steps(false);
}

NeonProgress& NeonProgress::time_left(double seconds) {
    if (time_.empty()) content_changed();
    return redraw_with(time_, fmt_time(seconds));
}

NeonProgress& NeonProgress::marks(std::vector<float> places, std::vector<bool> done) {
    marks_ = std::move(places);
    done_ = std::move(done);
    content_changed();
    redraw();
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
    if (ratio() >= 1 && !was_full && !shown_.is_new() && !UiKit::reduce_motion()) {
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
    if (drawn_ < 0 || std::fabs(double(shown_) - drawn_) * double(width() * stage().scale()) >= SEEN ||
        (shown_ >= FULL) != (drawn_ >= FULL))
        redraw();
}

void NeonProgress::build() {
    shown_.from(float(ratio()));
    arm_sheen();
}

void NeonProgress::notified(Notice notice) {
    if (notice == Notice::Shown) arm_sheen();
}

bool NeonProgress::in_progress() const {
    return !dim_ && ratio() > 0 && ratio() < 1 && visible_in_tree() && !UiKit::reduce_motion();
}

void NeonProgress::arm_sheen() {
    if (next_sheen_.running() || !in_tree() || !in_progress()) return;

    next_sheen_ = after(decoration().real(3.5, 5), [this] {
        if (in_progress() && stage().awake()) {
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
    const bool over = flash_ <= 0 && sweep_ < 0;
    if (over) steps(false);
    if (over || UiKit::step_is_due()) redraw();
}

// --- drawing

float NeonProgress::content_width() { return u(40); }

float NeonProgress::content_height(float) {
    if (!caption_.empty()) return std::round(fs(TEXT) + u(12 + thickness_));
    return std::round(std::max({u(thickness_), marks_.empty() ? 0 : u(18), time_.empty() ? 0 : fs(TEXT)}));
}

void NeonProgress::draw(Canvas& canvas) {
    drawn_ = shown_;
    const float thick = std::round(u(thickness_)), time = time_.empty() ? 0 : UiKit::FONT_MONO.width(time_, fs(TEXT)) + u(8);
    const float top = caption_.empty() ? (height() - thick) / 2 : height() - thick - 1;
    const Rect track = {0, top, std::max(width() - time, 1.0f), thick};
    StyleBox box;
    box.fill = HubKit::TRACK;
    box.border = LINE.with_alpha(0.9f);
    canvas.box(box.all_borders(1).all_radii(2), track);
    draw_fill(canvas, track);
    draw_segments(canvas, track);
    draw_marks(canvas, track);
    if (!caption_.empty()) draw_texts(canvas, track.y - u(6));
    if (time > 0) HubKit::draw_text(canvas, UiKit::FONT_MONO, track.right() + u(8), track.center().y, time_, fs(TEXT), WHITE);
    if (line_ < 0) return;
    const float x = clamp(track.w * line_, 1.0f, std::max(1.0f, track.w - 1));
    canvas.line({x, track.y - 2}, {x, track.bottom() + 2}, WHITE.with_alpha(0.85f), 1.5f);
}

void NeonProgress::draw_texts(Canvas& canvas, float baseline) const {
    const float size = fs(TEXT), amount = UiKit::FONT_MONO.width(amount_, size + 1);
    const float fitting = HubKit::fit_size(UiKit::FONT_DISPLAY, caption_, size, width() - amount - u(10));
    canvas.text(UiKit::FONT_DISPLAY, {0, baseline}, caption_, fitting, MUTED);
    canvas.text(UiKit::FONT_MONO, {width() - amount, baseline}, amount_, size + 1, dim_ ? MUTED : WHITE);
}

void NeonProgress::draw_fill(Canvas& canvas, const Rect& track) const {
    const float share = shown_;
    if (share <= 0.004f) return;

    const Colour colour = share >= FULL && !dim_ && lime_on_full_ && time_.empty() ? NEON_LIME : accent_;
    Rect fill = track;
    fill.w = std::max(track.h, track.w * share);
    HubKit::rounded(canvas, fill, colour.with_alpha(dim_ ? 0.55f : 1), 2, colour.with_alpha(dim_ ? 0 : 0.38f), dim_ ? 0 : std::floor(u(5)));
    if (sweep_ >= 0 && fill.w > 12) draw_sheen(canvas, fill);
    if (flash_ > 0) canvas.rect(fill, Colour{1, 1, 1, 0.45f * float(flash_)});
    if (track.h < 6) return;
    const float half = track.h / 2, y = track.y + 1.5f;
    canvas.line({half, y}, {std::max(fill.w - half, half), y}, WHITE.with_alpha(0.28f));
}

void NeonProgress::draw_segments(Canvas& canvas, const Rect& track) const {
    if (thickness_ < THINNEST) return;

    const int count = std::max(int(track.w / u(SEGMENT)), 4);
    for (int i = 1; i < count; ++i) {
        const float x = track.x + track.w * float(i) / float(count);
        canvas.line({x, track.y + 1}, {x, track.bottom() - 1}, GRAPHITE, 1.5f);
    }
}

void NeonProgress::draw_sheen(Canvas& canvas, const Rect& fill) const {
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

void NeonProgress::draw_marks(Canvas& canvas, const Rect& track) const {
    const float radius = u(MARK), y = track.center().y;
    for (size_t i = 0; i < marks_.size(); ++i) {
        const bool done = i < done_.size() && done_[i];
        const float x = clamp(track.w * marks_[i], radius + 1, std::max(radius + 1, track.w - radius - 1));
        const Vec2 diamond[] = {{x, y - radius}, {x + radius, y}, {x, y + radius}, {x - radius, y}};
        canvas.polygon(diamond, done ? CYAN : Colour(0.03f, 0.06f, 0.13f));
        canvas.polyline(diamond, done ? HubKit::rovideze(2) : MUTED.with_alpha(0.7f), 1.3f, true);
    }
}
