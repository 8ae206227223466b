#include "screens/journal/FindSheet.h"

#include "kit/hub/HubKit.h"
#include "platform/tree/Stage.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float HIGHEST = 0.6f, HIGHEST_LYING = 0.88f, PAD = 14, BELOW = 18;  // of the window; kit units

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


Node& FindSheet::add_panel() { return add<Panel>(glass()).tight().pointer(Pointer::Stop); }

Sheet::Room FindSheet::room(Vec2 window) const { return {window.x, {}, window.x > window.y ? HIGHEST_LYING : HIGHEST, Below}; }

void FindSheet::come_in(Node& panel) { UiKit::slide_in(panel, UiKit::Side::Bottom, HIGHEST * stage().size().y); }

// Its name, the way out and the way there are in sight however long the rest is.
void FindSheet::fill() {
    auto& detail = content->add<FindDetail>(find_);
    detail.closed.connect(this, [this] { close(); });
    detail.find("Title")->move_to(*head);
    detail.find("Close")->move_to(*head);
    if (Node* way = detail.find("Locate")) way->move_to(*foot);
}
