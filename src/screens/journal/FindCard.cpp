#include "screens/journal/FindCard.h"

#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/hub/HubWidgets.h"

using namespace palette;
using HubKit::u;
using UiKit::Role;

namespace {

constexpr Colour FILL = {0.043f, 0.055f, 0.098f, 0.88f}, DARK_FILL = {0.03f, 0.038f, 0.07f, 0.8f};
constexpr float PAD = 10, GAP = 3, RADIUS = 14;
constexpr int NAME_LINES = 2, PLACE_LINES = 2;

int hint_lines() { return UiKit::is_handheld() ? 5 : 4; }

float picture_height() { return u(UiKit::is_phone() ? 92 : 100); }
float line(Role role) { return UiKit::font_for(role).line_height(HubWidgets::fs(role)); }

}


// Names take two lines, and so may places; hints four where there is no name yet. The picture takes the rest.
float FindCard::height() {
    return std::ceil(picture_height() + 2 * u(PAD) + 3 * u(GAP) + 2 * line(Role::Title) + float(hint_lines()) * line(Role::Caption));
}

FindCard::FindCard(const JournalLogic::Find& find) : find_(find) {
    name(find.id);
    accessible(find.name, find.kind_name);
}

void FindCard::build() {
    const bool known = find_.known;
    auto& column = add<Margin>(u(PAD)).clip(true, u(RADIUS)).add<Column>(u(GAP));
    picture_ = &column.add<FindPicture>(find_).min_height(picture_height()).expand_y();
    HubWidgets::lbl(column, find_.name, Role::Title, known ? WHITE : MUTED).lines_at_most(NAME_LINES);
    HubWidgets::lbl(column, find_.kind_name, Role::Caption, known ? COSMIC_SMALL : MUTED, false).shorten();
    auto& where = HubWidgets::lbl(column, find_.whereabouts, Role::Caption, MUTED.with_alpha(known ? 1 : 0.8f));
    where.lines_at_most(known ? PLACE_LINES : hint_lines());
    selected(selected_);
}

void FindCard::selected(bool selected) {
    selected_ = selected;
    if (picture_) picture_->lively(selected);
    redraw();
}

void FindCard::read() {
    find_.unread = false;
    redraw();
}

void FindCard::draw(Canvas& canvas) {
    const bool is_new = find_.unread && find_.known;
    StyleBox plate;
    plate.fill = find_.known ? FILL : DARK_FILL;
    plate.border = selected_ ? NEON_BLUE : is_new ? NEON_BLUE.with_alpha(0.5f) : LINE.mix(NEON_BLUE.with_alpha(0.55f), hover());
    plate.all_borders(selected_ ? 2 : 1).all_radii(u(RADIUS));
    if (selected_ || is_new) {
        plate.glow = NEON_BLUE.with_alpha(selected_ ? 0.35f : 0.28f);
        plate.glow_size = u(selected_ ? 10 : 9);
    }
    canvas.box(plate, area());
    if (!is_new) return;

    Vec2 mark = {width() - u(14), u(14)};
    UiKit::draw_glow_circle(canvas, mark, u(3.5), NEON_BLUE);
    canvas.disc(mark, u(3), CYAN);
}
