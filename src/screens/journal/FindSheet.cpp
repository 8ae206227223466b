#include "screens/journal/FindSheet.h"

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
    auto& column = panel_->add<Column>(u(PAD));
    scroll_ = &column.add<Scroll>().expand_y();
    foot_ = &column.add<Column>();
}

FindDetail& FindSheet::tell(const JournalLogic::Find& find) {
    detail_ = &scroll_->add<FindDetail>(find);
    if (Node* way = detail_->find("Locate")) way->move_to(*foot_);
    later([this] {
        fit();
        if (Tween rise = UiKit::tween(*panel_)) rise.motion({0, panel_->height()}, {}, RISES).ease(UiKit::OUT);
    });
    return *detail_;
}

void FindSheet::fit() {
    if (!detail_) return;
    const float wide = width() - 2 * u(PAD), needed = detail_->least_height(wide) + foot_->least_height(wide) + u(2 * PAD + BELOW);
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
