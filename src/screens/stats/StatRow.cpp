#include "screens/stats/StatRow.h"

#include <algorithm>

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr float HIGH = 36, LOW = 28, BAR_ROOM = 10, BELOW_BAR = 4, BAR = 3, GAP = 12, VALUE_SIZE = 14, LABEL_SIZE = 13;
constexpr double GROW_SECONDS = 0.55;

}


StatRow::StatRow(const Text& label, const Colour& accent) : label_(label), accent_(accent) { expand_x().pointer(Pointer::Ignore); }

StatRow& StatRow::value(const Text& value) {
    if (value == value_) return *this;

    value_ = value;
    accessible(label_, value);
    redraw();
    return *this;
}

StatRow& StatRow::ratio(double ratio) {
    if (ratio == ratio_) return *this;

    ratio_ = ratio;
    content_changed();
    redraw();
    return *this;
}

void StatRow::grow_in(double delay) {
    if (ratio_ < 0) return;

    growth_.stop();
    growth_ = animate();
    growth_.run(0, 1, GROW_SECONDS, [this](float shown) {
        shown_ = shown;
        redraw();
    }).delay(delay).ease(Ease::CubicOut);
}

float StatRow::content_height(float) { return std::round(u(ratio_ < 0 ? LOW : HIGH)); }

void StatRow::draw(Canvas& canvas) {
    float middle = (height() - (ratio_ < 0 ? 0 : u(BAR_ROOM))) / 2;
    float left = width() - UiKit::FONT_MONO.width(value_, fs(VALUE_SIZE));
    HubKit::draw_text(canvas, UiKit::FONT_MONO, left, middle, value_, fs(VALUE_SIZE), WHITE);

    float room = std::max(left - u(GAP), 1.0f);
    Text label = HubKit::ellipsize(UiKit::FONT_REGULAR, label_, fs(LABEL_SIZE), room);
    HubKit::draw_text(canvas, UiKit::FONT_REGULAR, 0, middle, label, fs(LABEL_SIZE), MUTED.mix(WHITE, 0.25f));
    if (ratio_ >= 0) draw_bar(canvas);
}

void StatRow::draw_bar(Canvas& canvas) const {
    float thick = std::max(std::round(u(BAR)), 2.0f);
    Rect track = {0, height() - thick - std::round(u(BELOW_BAR)), width(), thick}, fill = track;
    canvas.rect(track, LINE);
    fill.w *= std::clamp(float(ratio_), 0.0f, 1.0f) * shown_;
    if (fill.w <= 0.5f) return;

    canvas.rect({fill.x - 1, fill.y - 1, fill.w + 2, fill.h + 2}, accent_.with_alpha(0.22f));
    canvas.rect(fill, accent_);
    canvas.rect({fill.x, fill.y, fill.w, 1}, WHITE.with_alpha(0.4f));
}
