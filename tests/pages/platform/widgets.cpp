// Each widget in its states.
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/Range.h"
#include "platform/widgets/RichText.h"
#include "platform/widgets/TextField.h"
#include "tests/pages/pages.h"
#include "tests/pages/platform/samples.h"

namespace {

using namespace look;

constexpr float CARD = 290;

// A card with a heading; what it shows is added below.
Column& card(Node& page, const char* title) {
    auto& column = page.add<Panel>(panel(CYAN.with_alpha(0.4f))).add<Column>(6);
    column.add<Label>(title).font_size(11).colour(MUTED);
    return column;
}

StyleBox filled(const Colour& fill, const Colour& border = {0, 0, 0, 0}) {
    StyleBox box = panel(border);
    box.fill = fill;
    return box.all_radii(4);
}

void add_labels(Node& page) {
    const Text words = "The crew reports a field of ice below the northern ridge. Überlicht bereit, 艦隊が出発した、колония растёт.";
    auto& labels = card(page, "labels");
    labels.add<Label>(words).wrap().name("wrapped");
    labels.add<Label>(words).shorten().colour(GOLD).name("shortened");
    labels.add<Label>(words).wrap().lines_at_most(2).colour(CYAN).line_spacing(-2);
    labels.add<Label>(words).wrap().shown_share(0.4f).text_align(Align::End);

    auto& styles = card(page, "styles");
    TextStyle style{FontRole::Bold, 28, WHITE};
    style.outline = PINK.darkened(0.5f);
    style.outline_size = 6;
    styles.add<Label>("12 480").style(style);
    style = {FontRole::Logo, 28, WHITE};
    style.glow = CYAN;
    style.glow_size = 12;
    styles.add<Label>("VESSA").style(style).text_align(Align::Center);
    styles
        .add<RichText>(
            "[b]Bold[/b], [color=#ff60c0]pink[/color], a [url=x]link[/url] and [unknown] marks that are shown as they were written")
        .name("rich");
}

Button& button(Node& into, const char* text) {
    using State = Button::State;
    auto& made = into.add<Button>(text);
    made.colours(State::Normal, filled(PANEL, CYAN), WHITE).colours(State::Hover, filled(CYAN.darkened(0.5f), CYAN), WHITE);
    made.colours(State::Pressed, filled(GOLD), GROUND).colours(State::HoverPressed, filled(GOLD, WHITE), GROUND);
    made.colours(State::Disabled, filled(PANEL.darkened(0.3f)), MUTED).focus_box(filled({0, 0, 0, 0}, WHITE));
    return made;
}

void add_buttons(Node& page) {
    auto& buttons = card(page, "buttons");
    auto& row = buttons.add<Flow>(6);
    button(row, "Normal").name("normal");
    button(row, "On").toggles(true).name("on");
    row.find<Button>("on")->on(true);
    button(row, "Disabled").enabled(false);
    button(row, "Focus").grab_focus();
    button(row, "Icon").icon(checkers(), 20);
    button(row, "Above").icon(checkers(), 28).icon_above(true);
    button(buttons, "A caption that is too long for its button is cut").shorten();
    button(buttons, "A caption that wraps makes its button as high as it needs").wrap().name("wrapping");
}

void add_fields(Node& page) {
    auto& fields = card(page, "fields");
    auto field = [&](const Text& text) -> TextField& {
        auto& made = fields.add<TextField>().boxes(filled(GROUND, MUTED), filled(GROUND, CYAN)).hint("Name of the ship");
        made.text(text);
        return made;
    };
    field("");
    field("Вояджер").clear_button(true);
    field("secret").secret(true).text_align(Align::Center);
    field("A text that is longer than its field shows its end").name("long");
}

void add_ranges(Node& page) {
    auto& ranges = card(page, "ranges");
    ranges.add<Slider>(0.0f, 10.0f).look(filled(MUTED), filled(CYAN), WHITE).name("slider");
    ranges.find<Slider>()->value(7);
    for (float share : {0.0f, 0.02f, 0.5f, 1.0f}) {
        auto& bar = ranges.add<ProgressBar>().look(filled(GROUND), filled(GOLD));
        bar.min_height(8);
        bar.value(share);
    }
    ranges.find<ProgressBar>()->name("empty");
}

void add_pictures(Node& page) {
    auto& pictures = card(page, "pictures: whole, cover, stretched; a cell").add<Row>(6);
    for (PictureFit fit : {PictureFit::Whole, PictureFit::Cover, PictureFit::Stretch})
        pictures.add<TextureRect>(checkers(), fit).min_size(70, 40);
    pictures.add<TextureRect>(checkers().cell({0, 0, 8, 8})).min_size(30, 30).name("cell");
}

void add_menus(Node& page) {
    auto& menus = card(page, "choice with its menu");
    menus.add<Choice>().items({{"Ice", 1}, {"Iron", 2}, {"Helium", 3}}).name("choice");
    menus.find<Choice>()->value(Value(2));
    MenuStyle style;
    style.box = panel(GOLD).all_margins(4);
    style.hovered = filled(CYAN.darkened(0.6f));
    Handle<Node> room = &menus.add<Node>().min_height(110);
    page.later([room, style] {
        if (room) Menu::open(*room, {room->window_rect().position(), {120, 0}}, {{"Ice", 1}, {"Iron", 2, {}, false}, {"Helium", 3}}, style);
    });
}

void widgets(Node& root) {
    root.add<ColourRect>(GROUND).cover();
    auto& page = root.add<Scroll>().cover(8).add<Grid>(1, 8).cell_width(CARD);
    add_labels(page);
    add_buttons(page);
    add_fields(page);
    add_ranges(page);
    add_pictures(page);
    add_menus(page);
}

Page widgets_page("platform_widgets", widgets, 0.1);

}
