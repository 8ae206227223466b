#include "screens/journal/FindDetail.h"

#include "base/clock.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubWidgets.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "rules/core/places.h"
#include "rules/journal/JournalLogic.h"
#include "rules/system/SystemLogic.h"
#include "screens/journal/FindPicture.h"
#include "screens/journal/FindTexts.h"

using namespace palette;
using HubKit::u;
using UiKit::Role;

namespace {

constexpr Colour SKY = {0.015f, 0.02f, 0.04f, 0.9f};

StyleBox box(const Colour& fill, float radius, float x, float y) {
    StyleBox style;
    style.fill = fill;
    style.border = LINE.with_alpha(0.9f);
    style.all_borders(1).all_radii(u(radius));
    style.margin[0] = style.margin[2] = u(x);
    style.margin[1] = style.margin[3] = u(y);
    return style;
}

// On the map of the system that the player is in, else on that of the galaxy.
void show_on_map(const Record& place) {
    const Place at = {place.whole("system_id"), place.whole("body_id")};
    if (at.system != SystemLogic::current_index()) Navigator::go({"galaxy", "system", fmt("%d", at.system)});
    else if (at.body < 0) Navigator::go({"system"});
    else Navigator::go({"system", "body", at.key()});
}

}


FindDetail::FindDetail(const Record& entry, int64_t reward) : Fluent(u(10)), entry_(entry), reward_(reward) {}

void FindDetail::build() {
    bool known = entry_.flag("known");
    add_picture();
    HubWidgets::title(*this, entry_.text("name"), Role::H2, known ? WHITE : MUTED).wrap();
    auto& line = HubWidgets::flow(*this, 8);
    HubKit::tag(line, {}, {}, FindTexts::kind(entry_));
    if (known) HubWidgets::lbl(line, FindTexts::place(entry_), Role::Body, MUTED, false).center_y();
    if (known) add_findings();
    else add_search();
}

// Over the picture.
void FindDetail::add_head(Node& frame) {
    auto& head = frame.add<Row>(u(8)).align_y(Align::Begin);
    if (entry_.flag("unread") && entry_.flag("known")) HubKit::tag(head, "new", {}, tr("jrnui.new"), "lit").center_y();
    head.spacer();
    auto& close = head.add<NeonButton>("×", NeonButton::Ghost, MUTED).cut(8).text_size(HubKit::fs(18)).least_height(u(40)).min_width(u(40));
    close.tooltip(tr("jrnui.close")).accessible(tr("jrnui.close")).name("Close");
    close.pressed.connect(this, [this] { closed(); });
}

void FindDetail::add_picture() {
    auto& frame = add<Panel>(box(SKY, 14, 8, 8)).clip(true, u(14));
    Texture art = entry_.flag("known") ? IllustrationAtlas::texture("journal", entry_.text("kind")) : Texture();
    if (art) IllustrationAtlas::make_card(frame, art, u(UiKit::is_phone() ? 155 : 195));
    else frame.add<FindPicture>(entry_, true).min_height(u(UiKit::is_phone() ? 130 : 170));
    add_head(frame);
}

void FindDetail::add_findings() {
    HubWidgets::lbl(*this, FindTexts::about(entry_), Role::Body, WHITE.with_alpha(0.88f));
    add_facts();
    if (int64_t found = entry_.whole("seen_at"); found > 0)
        HubWidgets::lbl(*this, fmt(tr("jrnui.discovered"), short_date(double(found), false)), Role::Caption, MUTED);
    add_way();
}

void FindDetail::add_facts() {
    if (entry_.list("facts").empty()) return;

    auto& facts = HubWidgets::flow(*this, 8);
    for (Record fact : entry_.list("facts")) {
        auto& column = facts.add<Panel>(box({1, 1, 1, 0.035f}, 10, 10, 5)).add<Column>();
        HubWidgets::lbl(column, tr(fact.text("key")), Role::Caption, MUTED, false);
        HubWidgets::lbl(column, fact.text("value"), Role::Mono, WHITE, false);
    }
}

void FindDetail::add_way() {
    Record place = JournalLogic::locate(entry_.text("id"));
    auto& way = add<NeonButton>(tr(place.empty() ? "jrnui.locate_na" : "jrnui.locate"), NeonButton::Primary, NEON_BLUE);
    way.text_size(HubWidgets::fs(Role::Title)).least_height(u(46)).enabled(!place.empty()).name("Locate");
    if (!place.empty()) UiKit::set_cta(&way);
    way.pressed.connect(this, [this] {
        if (Record place = JournalLogic::locate(entry_.text("id")); !place.empty()) show_on_map(place);
    });
}

void FindDetail::add_search() {
    HubWidgets::lbl(*this, FindTexts::hint(entry_), Role::Body, MUTED);
    if (reward_ > 0) HubWidgets::lbl(*this, fmt(tr("jrnui.reward"), reward_), Role::Body, CYAN).font(UiKit::FONT_BOLD);
}
