#include "screens/profile/LobbySheet.h"

#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/PhoneSizes.h"
#include "platform/layout/Scroll.h"

using namespace palette;
using HubKit::u;

LobbySheet::LobbySheet(const Text& title, const Text& icon, float widest, bool tall)
    : title_(title), icon_(icon), widest_(widest), tall_(tall) {
    cover().order(90).pointer(Pointer::Stop).focus(Focus::All).name("LobbySheet");
}

void LobbySheet::build() {
    keep_focus(true);
    scrim_ = &UiKit::scrim(*this, 0.62f);
    auto& room = add<Margin>(std::round(u(10)), std::round(u(14))).cover()
        .add<Center>(Vec2{std::max(widest_, u(widest_)), tall_ ? 1e6f : 0});
    panel_ = &room.add<NeonPanel>(NEON_BLUE).padding(22).fill_alpha(0.86f);
    auto& column = panel_->add<Column>(std::round(u(12)));
    auto& head = column.add<Row>(std::round(u(10)));
    if (!icon_.empty()) head.add<NeonIcon>(icon_, u(38)).ring().center_y();
    heading_ = &HubKit::label(head, title_, 21).font(UiKit::FONT_DISPLAY).shorten().expand_x().center_y();
    UiKit::glow_text(*heading_, NEON_BLUE, 0.5f).colour(WHITE);
    auto& cross = HubWidgets::btn(head, "", "close").center_y().accessible(tr("tips.ui.close"));
    cross.pressed.connect(this, [this] { close(); });
    content = &column.add<Column>(std::round(u(10))).expand_y();
    UiKit::pop_in(*panel_);
}

void LobbySheet::title(const Text& title) { heading_->text(title); }

bool LobbySheet::input(const Event& event) {
    if (event.kind == Event::Press && panel_ && !panel_->window_rect().has(event.window)) close();
    return event.pointer();
}

bool LobbySheet::input_last(const Event& event) {
    if (!event.cancel()) return false;
    close();
    return true;
}

void LobbySheet::close() {
    if (std::exchange(closing_, true)) return;

    closed();
    UiKit::scrim_out(&*scrim_);
    UiKit::pop_out(*panel_, [this] { free(); });
}


PanelSheet::PanelSheet(const Text& title, const Text& icon, Owned<Node> panel)
    : Fluent(title, icon, 720.0f, true), panel_(std::move(panel)) {
    panel_->meta().set("hub_embedded", true);
}

void PanelSheet::build() {
    LobbySheet::build();
    content->add<Scroll>().expand().adopt(std::move(panel_));
}
