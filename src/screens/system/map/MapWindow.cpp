#include "screens/system/map/MapWindow.h"

#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"

namespace { constexpr float WIDEST = 560; }

MapWindow& MapWindow::open(Node& host, const Head& head, View view) {
    return host.top().add<MapWindow>(head, std::move(view));
}

MapWindow::MapWindow(const Head& head, View view)
    : Fluent(head.title, head.icon, std::move(view), WIDEST, Middle), aside_(head.aside), for_phones_(head.for_phones) {}

void MapWindow::add_tags(Node& head) {
    if (!aside_.empty() && (for_phones_ || !UiKit::is_phone())) HubKit::label(head, aside_, 14, palette::CYAN).center_y();
}
