#include "kit/widgets/NeonMeter.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/Shapes.h"
#include "kit/Type.h"

namespace {

constexpr Vec2 SIZES[] = {{56, 56}, {88, 28}, {70, 14}, {34, 22}, {14, 14}};
constexpr float BEGIN = float(0.75 * PI), WHOLE = float(1.5 * PI);     // the gauge leaves its gap at the bottom
constexpr int TICKS = 28;

}

Owned<NeonMeter> NeonMeter::gauge(double ratio, const Colour& accent, const Text& caption) {
    auto meter = make<NeonMeter>(Gauge, accent);
    meter->ratio(ratio).caption(caption);
    return meter;
}

Owned<NeonMeter> NeonMeter::sparkline(const List& values, const Colour& accent) {
    auto meter = make<NeonMeter>(Spark, accent);
    meter->series(values);
    return meter;
}

Owned<NeonMeter> NeonMeter::threat(int level) {
    auto meter = make<NeonMeter>(Threat);
    meter->level(level);
    return meter;
}

Owned<NeonMeter> NeonMeter::tier(int level) {
    auto meter = make<NeonMeter>(Tier, palette::of_tier(level));
    meter->level(level);
    return meter;
}

Owned<NeonMeter> NeonMeter::dot(const Text& state) {
    auto meter = make<NeonMeter>(Dot);
    meter->state(state);
    return meter;
}

Colour NeonMeter::state_color(std::string_view state) {
    if (state == "ok") return palette::LIME;
    if (state == "warn") return palette::ORANGE;
    return state == "bad" ? palette::RED : palette::MUTED;
}

NeonMeter::NeonMeter(Kind kind, const Colour& accent) : kind_(kind), accent_(accent) {
    pointer(Pointer::Ignore).min_size(SIZES[kind]);
    settle();
}

NeonMeter& NeonMeter::ratio(double ratio) {
    ratio_.to(*this, float(clamp(ratio, 0.0, 1.0)), UiKit::T_COUNT);
    return *this;
}

NeonMeter& NeonMeter::series(const List& values) {
    series_.clear();
    for (const Value& value : values) series_.push_back(float(value.real()));
    redraw();
    return *this;
}

NeonMeter& NeonMeter::level(int level) {
    level_ = clamp(level, 0, 5);
    settle();
    redraw();
    return *this;
}

void NeonMeter::settle() {
    bool pulses = (kind_ == Dot && state_ != "idle") || (kind_ == Threat && level_ >= 5);
    steps(pulses && visible_in_tree() && !UiKit::reduce_motion());
}

void NeonMeter::notified(Notice notice) {
    if (notice == Notice::Shown || notice == Notice::Hidden || notice == Notice::Entered) settle();
}

void NeonMeter::step(double dt) {
    time_ += dt;
    redraw();
}

void NeonMeter::draw(Canvas& canvas) {
    switch (kind_) {
        case Gauge: return draw_gauge(canvas);
        case Spark: return draw_spark(canvas);
        case Threat: return draw_threat(canvas);
        case Tier: return draw_tier(canvas);
        case Dot: return draw_dot(canvas);
    }
}

void NeonMeter::draw_gauge(Canvas& canvas) {
    Vec2 center = area().center();
    float radius = std::min(width(), height()) / 2 - 4, thick = std::max(3.0f, 0.16f * radius);
    const float shown = ratio_;
    for (int i = 0; i < TICKS; ++i) {
        float share = float(i) / float(TICKS - 1), angle = BEGIN + WHOLE * share;
        float outer = radius + (i % 9 == 0 ? 4.5f : 3.4f);
        Colour colour = (share <= shown ? accent_ : palette::LINE).with_alpha(0.9f);
        canvas.line(center + Vec2::from_angle(angle, radius + 2.5f), center + Vec2::from_angle(angle, outer), colour);
    }

    float middle = radius - thick / 2, end = BEGIN + WHOLE * shown;
    canvas.arc(center, middle, BEGIN, BEGIN + WHOLE, palette::LINE.with_alpha(0.55f), thick, 48);
    if (shown > 0) {
        for (int halo = 3; halo > 0; --halo) {
            canvas.arc(center, middle, BEGIN, end, accent_.with_alpha(0.1f), thick + 2 * float(halo), 48);
        }
        canvas.arc(center, middle, BEGIN, end, accent_, thick, 48);
        canvas.disc(center + Vec2::from_angle(end, middle), 0.55f * thick, {1, 1, 1, 1});
    }
    canvas.circle(center, radius - thick - 3, palette::EGGPLANT_LIGHT.with_alpha(0.35f));

    float size = clamp(std::round(0.62f * radius), 9.0f, 20.0f);
    Text text = caption_.empty() ? fmt("%d", nearest_whole(double(shown) * 100)) : caption_;
    canvas.text(UiKit::FONT_MONO, {0, center.y + 0.36f * size}, text, size, palette::WHITE, Align::Center, width());
}

void NeonMeter::draw_spark(Canvas& canvas) {
    Rect frame = area().grown(-1);
    canvas.rect(frame, palette::GRAPHITE.with_alpha(0.9f));
    canvas.rect_outline(frame, palette::LINE.with_alpha(0.8f));
    for (float share : {0.25f, 0.5f, 0.75f}) {
        float y = frame.y + frame.h * share;
        canvas.line({frame.x, y}, {frame.right(), y}, palette::LINE.with_alpha(0.35f));
    }
    if (series_.size() < 2) return;

    auto [lowest, highest] = std::minmax_element(series_.begin(), series_.end());
    float low = *lowest, span = std::max(*highest - low, 0.0001f);
    std::vector<Vec2> line;
    for (size_t i = 0; i < series_.size(); ++i) {
        float share = float(i) / float(series_.size() - 1);
        line.push_back({frame.x + 3 + (frame.w - 6) * share, frame.bottom() - 3 - (frame.h - 6) * (series_[i] - low) / span});
    }
    std::vector<Vec2> below = line;
    below.push_back({line.back().x, frame.bottom() - 1});
    below.push_back({line.front().x, frame.bottom() - 1});
    canvas.polygon(below, accent_.with_alpha(0.14f));
    canvas.polyline(line, accent_.with_alpha(0.25f), 3);
    canvas.polyline(line, accent_, 1.2f);
    canvas.disc(line.back(), 2.2f, {1, 1, 1, 1});
}

void NeonMeter::draw_threat(Canvas& canvas) {
    float wide = (width() - 12) / 5;
    Colour colour = palette::of_tier(std::max(level_, 1));
    for (int i = 0; i < 5; ++i) {
        float high = (0.5f + 0.1f * float(i)) * height();
        auto pip = UiKit::chamfer({float(i) * (wide + 3), height() - high, wide, high}, 2.5f);
        bool lit = i < level_;
        float pulse = level_ == 5 && i == 4 ? 0.6f + 0.4f * float(std::sin(6 * time_)) : 1;
        canvas.polygon(pip, lit ? colour.with_alpha(0.85f * pulse) : palette::GRAPHITE_3);
        canvas.polyline(pip, lit ? palette::WHITE.with_alpha(0.35f * pulse) : palette::LINE.with_alpha(0.9f), 1, true);
    }
}

void NeonMeter::draw_tier(Canvas& canvas) {
    Rect frame = area().grown(-1);
    Colour colour = palette::of_tier(level_);
    auto outline = UiKit::chamfer(frame, 6);
    canvas.polygon(outline, colour.with_alpha(0.14f));
    canvas.polyline(outline, colour.with_alpha(0.9f), 1, true);
    canvas.text(UiKit::FONT_DISPLAY, {0, height() / 2 + 0.36f * 12}, fmt("T%d", clamp(level_, 1, 5)), 12, colour, Align::Center, width());
    for (int i = 0; i < level_; ++i) {
        Vec2 from = {frame.x + 6 + 4 * float(i), frame.bottom() - 2};
        canvas.line(from, from + Vec2{2, 0}, colour.with_alpha(0.9f));
    }
}

void NeonMeter::draw_dot(Canvas& canvas) {
    Vec2 center = area().center();
    float radius = std::min(width(), height()) / 2 - 4;
    Colour colour = state_color(state_);
    if (state_ != "idle") {
        float phase = float(posmod(0.9 * time_, 1));
        canvas.circle(center, radius + 5 * phase, colour.with_alpha(0.5f * (1 - phase)));
    }
    canvas.disc(center, radius + 1.5f, colour.with_alpha(0.18f));
    canvas.disc(center, radius, colour);
    canvas.disc(center - Vec2{radius, radius} / 4, 0.3f * radius, palette::WHITE.with_alpha(0.55f));
}
