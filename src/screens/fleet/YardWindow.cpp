#include "screens/fleet/YardWindow.h"

#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "kit/widgets/Scrim.h"
#include "rules/core/Sim.h"

using namespace palette;

namespace {

constexpr int LAYER = 60;

}


YardWindow::YardWindow(const Text& title) : Fluent(LAYER), title_(title) {}

void YardWindow::build() {
    keep_focus(true);
    auto& scrim = add<Scrim>(0.8f).cover();
    scrim.pressed.connect(this, [this](Vec2) { close(); });
    scrim_ = &scrim;
    window_ = &add<NeonPanel>(NEON_BLUE).glow(1).white_tick(false).padding(20).floating(true).pointer(Pointer::Stop);
    auto& column = window_->add<Column>(10);
    auto& head = column.add<Row>(10);
    UiKit::style_header(head.add<Label>(title_).shorten(), UiKit::Role::H2, CYAN).expand_x().center_y();
    add_tags(head);
    auto& leave = Pieces::button(head, {}, "cross", NeonButton::Ghost, MUTED);
    leave.name("CloseYard").accessible(tr("build.close")).pressed.connect(this, [this] { close(); });
    furnish(column);

    auto update = [this] { later_once("refresh", [this] { if (!closing_ && Sim::started()) refresh(); }); };
    Sim::state_changed.connect(this, [update](const Text&) { update(); });
    Sim::resources_changed.connect(this, [update](const Record&) { update(); });
    if (Sim::started()) refresh();
    resized();
    UiKit::fade(scrim, 0, 1);
    UiKit::pop_in(*window_);
}

void YardWindow::close() {
    if (std::exchange(closing_, true)) return;
    UiKit::fade(*scrim_, 1, 0, UiKit::D_EXIT);
    UiKit::pop_out(*window_, [this] { free(); });
}

bool YardWindow::input_last(const Event& event) {
    if (!event.cancel()) return false;
    close();
    return true;
}

void YardWindow::notified(Notice notice) {
    if (notice == Notice::BackRequest) close();
}
