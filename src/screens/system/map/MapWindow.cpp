#include "screens/system/map/MapWindow.h"

#include "base/translate.h"
#include "kit/hub/HubKit.h"

namespace { constexpr float WIDEST = 560; }

MapWindow& MapWindow::open(Node& host, const Head& head, Owned<Node> view) {
    return host.top().add<MapWindow>(head, std::move(view));
}

MapWindow::MapWindow(const Head& head, Owned<Node> view)
    : Fluent(tr(head.title), head.icon, WIDEST), head_(head), view_(std::move(view)) {}

void MapWindow::translated() {
    if (content) title(tr(head_.title));
}

void MapWindow::add_tags(Node& head) {
    if (!head_.aside.empty()) HubKit::label(head, head_.aside, 14, palette::CYAN).center_y();
}

void MapWindow::fill() { content->adopt(std::move(view_)); }
