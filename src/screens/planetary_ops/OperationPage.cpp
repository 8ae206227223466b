#include "screens/planetary_ops/OperationPage.h"

#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "platform/tree/Stage.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/WorldKinds.h"
#include "screens/planetary_ops/CommandKit.h"
#include "screens/planetary_ops/FieldBrush.h"

namespace {

constexpr float SIDE_BY_SIDE = 1000, SIDE_BY_SIDE_PHONE = 800;

// The land of the world, dim where texts stand.
void land(Canvas& canvas, Vec2 size, const Landing::Dossier& dossier) {
    canvas.rect({{}, size}, Colour::hex(0x060d14));
    Texture picture = SpaceBuilderArt::landscape(dossier.body_id);
    if (!picture) picture = FieldArt::get().terrain.cell(dossier.biome);
    SpaceBuilderArt::cover(canvas, picture, {{}, size}, {1, 1, 1, 0.92f}, 0.35f);
    const Colour night = Colour::hex(0x050b12, 0.82f), dusk = night.with_alpha(0.30f), clear = night.with_alpha(0.0f);
    const float horizon = std::min(0.34f * size.y, 330.0f);
    const Vec2 above[] = {{0, 0}, {size.x, 0}, {size.x, horizon}, {0, horizon}};
    const Vec2 below[] = {{0, horizon}, {size.x, horizon}, size, {0, size.y}};
    canvas.polygon(above, std::vector<Colour>{night.with_alpha(0.5f), clear, dusk, dusk});
    canvas.polygon(below, std::vector<Colour>{dusk, dusk, night, night});
}

}

void OperationPage::build() {
    add<Drawing>([this](Canvas& canvas, Vec2 size) { land(canvas, size, dossier_); }).cover();
    auto& layout = add<Column>(0).cover();
    layout.backdrop(true);                             // the land, for the glass of the panes
    scroll_ = &layout.add<Scroll>().expand();
    const bool phone = UiKit::is_handheld();           // however it is turned: only the rows are made anew then
    auto& page = scroll_->add<Margin>(phone ? 8.0f : 28.0f, phone ? 10.0f : 20.0f).add<Column>(phone ? 10.0f : 16.0f);
    head_ = &page.add<Column>(4);
    panes_ = &page.add<Box>(false, phone ? 10.0f : 14.0f);
    footer_ = &layout.add<Margin>(phone ? 8.0f : 28.0f, 10).add<Row>(10);
    refresh();
}

void OperationPage::notified(Notice notice) {
    if (notice == Notice::Translated) dossier_.name = SystemGen::body(dossier_.at).text("name", dossier_.name);
    if (notice == Notice::WindowResized || notice == Notice::Translated) later_once("refresh", [this] { refresh(); });
}

void OperationPage::refresh() {
    if (!head_) return;
    const Vec2 place = scroll_->value();
    for (Node* part : {&*head_, static_cast<Node*>(&*panes_), &*footer_}) part->free_children();
    panes_->upright_below(UiKit::on_phone(SIDE_BY_SIDE_PHONE, SIDE_BY_SIDE));
    fill_head(*head_);
    fill(*panes_);
    fill_footer(*footer_);
    scroll_->value(place);
}

Column& OperationPage::pane(Node& panes, float share) {
    auto& glass = panes.add<Panel>().expand_x(share).align_y(Align::Begin);
    CommandKit::surface(glass, UiKit::is_phone() ? 10.0f : 16.0f);
    return glass.add<Column>(10);
}

Label& OperationPage::title(Node& in, const Text& text, const Colour& colour) {
    return in.add<Label>(text).font(UiKit::FONT_DISPLAY).font_size(UiKit::readable(19)).colour(colour).wrap();
}

Label& OperationPage::text(Node& in, const Text& text, const Colour& colour, float size) {
    return in.add<Label>(text).font_size(UiKit::readable(size)).colour(colour).wrap();
}

Button& OperationPage::button(Node& in, const Text& text, bool primary) {
    auto& button = in.add<Button>(text).wrap();
    CommandKit::button(button, primary).min_height(UiKit::is_handheld() ? UiKit::touchable(46) : 50);
    return button;
}

Button& OperationPage::option(Node& in, const Text& text, bool chosen, const Texture& icon) {
    Button& option = button(in, text);
    option.toggles(true).on(chosen);
    if (icon) option.icon(icon, 34, 8).text_align(Align::Begin);
    return option;
}

void OperationPage::portrait(Node& row, const Texture& picture, float side) {
    auto& frame = row.add<Panel>(UiKit::bevel_style(Colour::hex(0x0a1620), Colour::hex(0x54788a), 6).all_margins(1));
    frame.min_size(side, side).center_y();
    frame.add<TextureRect>(picture, PictureFit::Cover).clip(true, 5);
}

float OperationPage::room_for_sky() { return UiKit::is_phone() ? 6 : std::clamp(0.16f * (stage().size().y - 660), 6.0f, 70.0f); }


namespace OperationArt {

Texture chapter(int chapter) {
    constexpr int CELLS[] = {0, 2, 1, 2, 3, 1};
    return FieldSheet("history-scenes", 2, 2).cell(CELLS[std::clamp(chapter, 0, 5)]);
}

Texture speaker(int chapter) {
    constexpr int CELLS[] = {5, 0, 4, 3, 2, 1};
    return FieldSheet("faction-portraits", 3, 2).cell(CELLS[std::clamp(chapter, 0, 5)]);
}

Texture people(const Text& id) {
    constexpr std::array HUMANS = {"shaft_humans", "ice_humans", "delta_humans"};
    constexpr std::array OTHERS = {"", "orbital_humans", "", "augmented", "machine", "coexistence", "veil_life", "imprints"};
    if (const int human = named(HUMANS, id, -1); human >= 0) return FieldSheet("human-settlements", 3, 1).cell(human);
    const int other = id.empty() ? -1 : named(OTHERS, id, -1);
    return other < 0 ? Texture() : FieldSheet("inhabitants", 4, 2).cell(other);
}

Texture trophy(const Text& id) {
    for (int biome = 0; biome < WorldKinds::COUNT; ++biome)
        if (id == WorldKinds::of(biome).trophy) return FieldSheet("trophies", 4, 2).cell(biome);
    return {};
}

}
