#include "screens/system/map/MapWindow.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "platform/widgets/Picture.h"

namespace {

constexpr int LAYER = 80;
constexpr float WIDEST = 520, BUTTON = 44, FRAME = 80, SIDES = 36, LEAST_SHEET = 80, BESIDE_BAR = 8;

float edge() { return UiKit::on_phone(16, 24); }

}

MapWindow& MapWindow::open(Node& host, const Head& head, Owned<Node> content) {
    return host.top().add<Layer>(LAYER).add<MapWindow>(head, std::move(content));
}

MapWindow::MapWindow(Head head, Owned<Node> content) : head_(std::move(head)), waiting_(std::move(content)) {}

void MapWindow::close() { parent()->free(); }          // its layer

void MapWindow::build() {
    cover().pointer(Pointer::Stop);
    keep_focus(true);
    add<ColourRect>(Colour{0, 0, 0, 0.74f}).cover().pointer(Pointer::Ignore);
    window_ = &add<NeonPanel>(palette::NEON_BLUE).padding(14).floating(true).pointer(Pointer::Stop);
    auto& column = window_->add<Column>(10);
    scroll_ = &column.add<Scroll>();
    sheet_ = &scroll_->add<Margin>();
    content_ = &sheet_->adopt(std::move(waiting_));
    content_->when(Notice::MinimumChanged).connect(this, [this] { later_once("fit", [this] { fit(); }); });
    shut_ = &Pieces::for_touch(column.add<NeonButton>(), BUTTON).name("CloseWindow");
    shut_->pressed.connect(this, [this] { close(); });
    translated();
    fit();
}

void MapWindow::resized() { fit(); }

void MapWindow::translated() {
    if (!shut_) return;
    window_->set_title(tr(head_.title), head_.icon, head_.aside);
    shut_->text(tr("ui.orbs.close"));
}

void MapWindow::fit() {
    if (!content_ || width() < 2) return;

    const float margin = edge(), wide = std::min(width() - 2 * margin, UiKit::touchable(WIDEST)), most = height() - 2 * margin;
    const float room = std::max(most - FRAME - UiKit::touchable(BUTTON), LEAST_SHEET);
    const float sheet = content_->least_height(std::max(wide - SIDES, 100.0f));
    sheet_->margins(0, 0, sheet > room ? BESIDE_BAR : 0, 0);
    scroll_->min_height(clamp(sheet, LEAST_SHEET, room));
    const float high = std::min(window_->least_height(wide), most);
    window_->rect({std::round((width() - wide) / 2), std::round((height() - high) / 2), wide, high});
}

bool MapWindow::input(const Event& event) {
    if (event.primary() && !window_->rect().has(event.at)) close();
    return event.pointer();
}

bool MapWindow::input_last(const Event& event) {
    if (!event.cancel()) return false;
    close();
    return true;
}
