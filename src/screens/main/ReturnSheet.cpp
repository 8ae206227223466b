#include "screens/main/ReturnSheet.h"

#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/Unread.h"
#include "kit/hub/HubParts.h"
#include "kit/hub/HubWidgets.h"
#include "screens/hub/HubDash.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float WIDEST = 620, ICON = 26, HIGH = 44;

}

ReturnSheet* ReturnSheet::greet(Node& in) {
    std::vector<Absence::Line> lines = Absence::lines();
    const Text title = fmt(tr("away.title"), HubDash::short_left(Absence::away()));
    Absence::see();
    if (lines.empty()) return nullptr;

    auto& sheet = in.add<ReturnSheet>(title, std::move(lines));
    sheet.add<Unread>();
    return &sheet;
}

ReturnSheet::ReturnSheet(const Text& title, std::vector<Absence::Line> lines)
    : Fluent(title, "hourglass", WIDEST), lines_(std::move(lines)) {
    name("ReturnSheet");
}

void ReturnSheet::fill() {
    for (const Absence::Line& line : lines_) add_line(line);
    HubWidgets::btn(*foot, tr("tips.ui.got_it")).name("Understood").pressed.connect(this, [this] { close(); });
}

void ReturnSheet::add_line(const Absence::Line& line) {
    auto& way = content->add<HubKit::Pressable>().min_height(u(HIGH));
    auto& row = way.add<Row>(u(12));
    row.add<NeonIcon>(line.icon, u(ICON)).animated().center_y();
    auto& text = HubKit::label(row, line.told(), 15, line.lost ? RED.lightened(0.35f) : WHITE);
    text.font(UiKit::FONT_REGULAR).wrap().expand_x().center_y();
    if (line.comes_at > 0) text.every(1, [&text, line] { text.text(line.told()); });
    HubKit::label(row, "›", 18, CYAN).center_y();
    way.pressed.connect(this, [this, line] {
        close();
        if (line.to.screen == "storage") Navigator::current()->open_storage({});
        else Navigator::go(line.to);
        followed();
    });
}
