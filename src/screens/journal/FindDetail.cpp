#include "screens/journal/FindDetail.h"

#include "base/clock.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubWidgets.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "kit/widgets/Pieces.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/journal/FindPicture.h"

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
void show_on_map(Place at) {
    if (at.system != GalaxyLogic::current_index()) Navigator::go({"galaxy", "system", fmt("%d", at.system)});
    else if (at.body < 0) Navigator::go({"system"});
    else Navigator::go({"system", "body", at.key()});
}

}


FindDetail::FindDetail(const JournalLogic::Find& find) : Fluent(u(10)), find_(find) {}

void FindDetail::build() {
    const bool known = find_.known;
    add_picture();
    HubWidgets::title(*this, find_.name, Role::H2, known ? WHITE : MUTED).wrap().expand_x().name("Title");
    auto& line = HubWidgets::flow(*this, 8);
    HubKit::tag(line, {}, {}, find_.kind_name);
    if (known) HubWidgets::lbl(line, find_.whereabouts, Role::Body, MUTED, false).center_y();
    if (known) add_findings();
    else add_search();
}

// Over the picture.
void FindDetail::add_head(Node& frame) {
    auto& head = frame.add<Row>(u(8)).align_y(Align::Begin);
    if (find_.unread && find_.known) HubKit::tag(head, "new", {}, tr("jrnui.new"), "lit").center_y();
    head.spacer();
    Pieces::cross(head).tooltip(tr("jrnui.close")).pressed.connect(this, [this] { closed(); });
}

void FindDetail::add_picture() {
    auto& frame = add<Panel>(box(SKY, 14, 8, 8)).clip(true, u(14));
    Texture art = find_.known ? IllustrationAtlas::texture("journal", find_.kind) : Texture();
    if (art) IllustrationAtlas::make_card(frame, art, u(UiKit::is_phone() ? 155 : 195));
    else frame.add<FindPicture>(find_, true).min_height(u(UiKit::is_phone() ? 130 : 170));
    add_head(frame);
}

void FindDetail::add_findings() {
    HubWidgets::lbl(*this, find_.about, Role::Body, WHITE.with_alpha(0.88f));
    add_facts();
    if (find_.seen_at > 0)
        HubWidgets::lbl(*this, fmt(tr("jrnui.discovered"), short_date(double(find_.seen_at), false)), Role::Caption, MUTED);
    add_way();
}

void FindDetail::add_facts() {
    if (find_.facts.empty()) return;

    auto& facts = HubWidgets::flow(*this, 8);
    for (const JournalLogic::Fact& fact : find_.facts) {
        auto& column = facts.add<Panel>(box({1, 1, 1, 0.035f}, 10, 10, 5)).add<Column>();
        HubWidgets::lbl(column, tr(fact.key), Role::Caption, MUTED, false);
        HubWidgets::lbl(column, fact.value, Role::Mono, WHITE, false);
    }
}

void FindDetail::add_way() {
    const bool placed = find_.at.system >= 0 && !SystemGen::body(find_.at).devoured();
    auto& way = add<NeonButton>(tr(placed ? "jrnui.locate" : "jrnui.locate_na"), NeonButton::Primary, NEON_BLUE);
    way.text_size(HubWidgets::fs(Role::Title)).least_height(u(46)).enabled(placed).name("Locate");
    if (placed) UiKit::set_cta(&way);
    way.pressed.connect(this, [at = find_.at] { show_on_map(at); });
}

void FindDetail::add_search() {
    HubWidgets::lbl(*this, find_.whereabouts, Role::Body, MUTED);
    if (find_.first_reward > 0)
        HubWidgets::lbl(*this, fmt(tr("jrnui.reward"), find_.first_reward), Role::Body, CYAN).font(UiKit::FONT_BOLD);
}
