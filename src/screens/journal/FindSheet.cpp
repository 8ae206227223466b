#include "screens/journal/FindSheet.h"

#include "kit/Surfaces.h"
#include "kit/hub/HubKit.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float HIGHEST = 0.6f, HIGHEST_LYING = 0.88f, PAD = 14, BELOW = 18;  // of the window; kit units
constexpr double RISES = 0.24;

StyleBox glass() {
    StyleBox style;
    style.fill = {0.03f, 0.04f, 0.075f, 0.96f};
    style.border = NEON_BLUE.with_alpha(0.5f);
    style.all_borders(1).all_margins(u(PAD));
    style.radius[0] = style.radius[1] = u(18);
    style.margin[3] = u(BELOW);
    return style;
}

}


FindSheet::FindSheet() {
    cover().pointer(Pointer::Stop);
    keep_focus(true);
}

void FindSheet::build() {
    UiKit::scrim(*this, 0.6f, {0, 0, 0.02f});
    panel_ = &add<Panel>(glass()).pointer(Pointer::Stop);
    scroll_ = &panel_->add<Scroll>();
}

FindDetail& FindSheet::show_entry(const Record& entry, int64_t reward) {
    detail_ = &scroll_->add<FindDetail>(entry, reward);
    later([this] {
        fit();
        if (Tween rise = UiKit::tween(*panel_)) rise.motion({0, panel_->height()}, {}, RISES).ease(UiKit::OUT);
    });
    return *detail_;
}

void FindSheet::fit() {
    if (!detail_) return;
    float needed = detail_->least_height(width() - 2 * u(PAD)) + u(PAD + BELOW);
    float high = std::min(std::ceil(needed), std::round((width() > height() ? HIGHEST_LYING : HIGHEST) * height()));
    panel_->rect({0, height() - high, width(), high});
}

bool FindSheet::input(const Event& event) {
    if (event.kind == Event::Press && !panel_->rect().has(event.at)) closed();
    return event.pointer();
}

bool FindSheet::input_last(const Event& event) {
    if (event.cancel()) closed();
    return event.kind == Event::KeyPress;
}
