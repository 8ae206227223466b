// Small readouts: a round gauge, a sparkline, a threat scale of five pips, a tier chip, a pulsing dot.
#pragma once
#include "base/palette.h"
#include "kit/Motion.h"

class NeonMeter : public Fluent<NeonMeter> {
public:
    enum Kind : unsigned char { Gauge, Spark, Threat, Tier, Dot };

    static Owned<NeonMeter> gauge(double ratio, const Colour& accent = palette::NEON_BLUE, const Text& caption = {});
    static Owned<NeonMeter> sparkline(const List& values, const Colour& accent = palette::NEON_BLUE);
    static Owned<NeonMeter> threat(int level);
    static Owned<NeonMeter> tier(int level);
    static Owned<NeonMeter> dot(const Text& state = "ok");
    static Colour state_color(std::string_view state); // "ok", "warn", "bad", else idle

    explicit NeonMeter(Kind kind, const Colour& accent = palette::NEON_BLUE);
    NeonMeter& ratio(double ratio);
    NeonMeter& caption(const Text& caption) { return redraw_with(caption_, caption); }
    NeonMeter& series(const List& values);
    NeonMeter& level(int level);
    NeonMeter& state(const Text& state) { state_ = state; settle(); redraw(); return *this; }

protected:
    void draw(Canvas& canvas) override;
    void step(double dt) override;
    void notified(Notice notice) override;

private:
    void settle();
    void draw_gauge(Canvas& canvas);
    void draw_spark(Canvas& canvas);
    void draw_threat(Canvas& canvas);
    void draw_tier(Canvas& canvas);
    void draw_dot(Canvas& canvas);

    Kind kind_;
    Colour accent_;
    UiKit::Gliding ratio_;
    double time_ = 0;
    Text caption_, state_ = "ok";
    std::vector<float> series_;
    int level_ = 0;
};
