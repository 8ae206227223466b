#include "screens/planetary_ops/BuildOrders.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "platform/tree/Stage.h"
#include "rules/research/ColonialArmy.h"
#include "screens/planetary_ops/FieldBrush.h"

using FieldOrders::State;

namespace {

// Near the corners of the pane.
void draw_ticks(Canvas& canvas, Vec2 size) {
    for (float y : {7.0f, size.y - 7})
        for (float x : {13.0f, size.x - 28}) canvas.line({x, y}, {x + 15, y}, {0.42f, 0.9f, 0.95f, 0.22f});
}

// What a vehicle does is told with its figures.
Text use_text(const Text& id) {
    using Landing::Vehicle;
    const Text text = tr("surface.use." + id);
    const Vehicle role = named(id, Vehicle::Standard);
    const FieldOrders::Design& design = FieldOrders::design_of(role);
    const float sight = design.sight / FieldOrders::design_of(Vehicle::Standard).sight;
    return role == Vehicle::Scout ? fmt(text, int(std::lround(100 * sight - 100)), design.damage) : fmt(text, design.damage, design.splash);
}

}

// Picture, name and price.
class BuildOrders::Tile : public Fluent<BuildOrders::Tile, Button> {
public:
    Tile(const Text& id, bool vehicle) : id_(id), vehicle_(vehicle) {
        CommandKit::button(*this).bare().toggles(true);
    }
    const Text& id() const { return id_; }
    void price(const Text& price, bool affordable) {
        if (price == price_ && affordable == affordable_) return;
        price_ = price;
        affordable_ = affordable;
        const Text named = listed(List::of(tr("surface.item." + id_), price));
        accessible(named).tooltip(named);
        redraw();
    }

protected:
    void draw(Canvas& canvas) override {
        const bool lit = on(), over = hovered();
        const Colour fill = Colour::hex(lit ? 0x2f5330 : over ? 0x25668e : 0x1d5578), edge = Colour::hex(lit ? 0xb9e96d : 0x77bedb);
        const Colour ink = Colour::hex(0xf0f8ff);
        UiKit::draw_bevel_box(canvas, area(), fill, edge, 6, 1);
        const float letters = UiKit::readable(15), foot = 2.6f * letters + 10, room = size().y - foot;
        const float side = std::min(room * 1.06f, size().x - 10);
        canvas.ellipse({size().x / 2, room * 0.78f}, side * 0.42f, side * 0.12f, Colour::hex(0x04121c, lit ? 0.28f : 0.40f));
        if (vehicle_) {
            const Texture cell = FieldArt::drive(Landing::Unit::Reserve, named(id_, Landing::Vehicle::Standard)).cell(1, 0);
            const float wide = std::min(size().x - 12, room * 1.25f), high = wide * cell.size().y / cell.size().x;
            canvas.texture(cell, {(size().x - wide) / 2, room * 0.80f - 0.74f * high, wide, high});
        } else {
            const Texture cell = FieldArt::stages(id_).cell(19);
            canvas.texture(cell, {(size().x - side) / 2, room * 0.80f - 0.76f * side, side, side});
        }
        const float middle = size().x / 2, name_at = size().y - foot + 0.65f * letters, price_at = size().y - 0.75f * letters - 4;
        HubKit::draw_centered(canvas, UiKit::FONT_BOLD, {middle, name_at}, tr("surface.item." + id_), letters, ink);
        const Colour price = affordable_ || lit ? ink.with_alpha(0.85f) : FieldColours::RED;
        HubKit::draw_centered(canvas, UiKit::FONT_MONO, {middle, price_at}, (lit ? "✓ " : "") + price_, letters * 0.86f, price);
        if (has_focus()) UiKit::draw_bevel_box(canvas, area().grown(-2), {0, 0, 0, 0}, {1, 1, 1, 1}, 6, 2);
    }

private:
    Text id_, price_;
    bool vehicle_, affordable_ = true;
};

BuildOrders::BuildOrders(const Field& field, bool vehicles, const Text& first) : field_(field), vehicles_(vehicles), chosen_(first) {
    veil = {0.018f, 0.042f, 0.065f, 0.69f};
    if (first.empty()) chosen_ = FieldOrders::first_choice(field, vehicles);
}

Node& BuildOrders::add_panel() {
    auto& panel = CommandKit::surface(add<Panel>(), UiKit::is_phone() ? 10.0f : 14.0f);
    panel.adopt_internal(make<Drawing>(draw_ticks)).cover();
    return panel.tight().pointer(Pointer::Stop);
}

void BuildOrders::fill_head() {
    auto& name = head->add<Label>(tr(vehicles_ ? "surface.build.vehicles" : "surface.build.title"));
    name.font(UiKit::FONT_DISPLAY).font_size(UiKit::readable(22)).shorten().expand();
    signals_ = &head->add<SignalGlyphs>().center_y();
    auto& cross = head->add<Button>("×");
    CommandKit::button(cross).min_size(UiKit::touchable(48), UiKit::touchable(46));
    cross.tooltip(tr("surface.build.close")).accessible(tr("surface.build.close"));
    cross.pressed.connect(this, [this] { close(); });
}

void BuildOrders::fill() {
    funds_ = &content->add<Label>().font_size(UiKit::readable(14)).colour(FieldColours::GOLD);
    auto& grid = content->add<Grid>(3, 6);
    tiles_.clear();
    for (const FieldOrders::Offer& offer : FieldOrders::offers(field_, vehicles_)) add_tile(grid, offer.id);
    use_ = &content->add<Label>().font_size(UiKit::readable(15)).wrap();
    status_ = &content->add<Label>().font_size(UiKit::readable(14)).colour(FieldColours::ROUTE).wrap();
    launch_ = &foot->add<Button>();
    CommandKit::button(*launch_, true).min_height(UiKit::touchable(50));
    launch_->pressed.connect(this, [this] { launch(); });
    choose(chosen_);
    for (Tile* tile : tiles_) if (tile->id() == chosen_) tile->grab_focus();
}

void BuildOrders::add_tile(Node& grid, const Text& id) {
    auto& tile = grid.add<Tile>(id, vehicles_).expand_x();
    const float room = stage().size().y - 2 * UiKit::touchable(46) - 7 * UiKit::readable(15) - 90;     // beside all other rows
    tile.min_size(90, clamp(room / (vehicles_ ? 2.0f : 1.0f) - 6, 118.0f, UiKit::is_phone() ? 170.0f : 190.0f));
    tile.pressed.connect(this, [this, id] { choose(id); });
    tiles_.push_back(&tile);
}

FieldOrders::Offer BuildOrders::chosen() const {
    for (const FieldOrders::Offer& offer : FieldOrders::offers(field_, vehicles_)) if (offer.id == chosen_) return offer;
    return {};
}

void BuildOrders::launch() {
    if (chosen().state != State::Ready) return choose(chosen_);
    ordered(vehicles_ ? "train_" + chosen_ : chosen_);
    close();
}

// Of a vehicle, or of any at all: a workshop would stand idle.
bool BuildOrders::lacks_design(const FieldOrders::Offer& offer) const {
    if (vehicles_) return offer.state == State::Unavailable;
    return offer.id == "workshop" && (offer.state == State::Ready || offer.state == State::Short) && field_.army_units.empty();
}

Text BuildOrders::state_text(const FieldOrders::Offer& offer) const {
    if (lacks_design(offer)) {
        const Text vehicle = vehicles_ ? offer.id : FieldOrders::first_choice(field_, true);
        return fmt(tr("surface.build.unknown"), tr("tech." + ColonialArmy::tech_of(vehicle) + ".name"));
    }
    if (vehicles_ && field_.reserve_ready) return tr("surface.build.taken");

    const bool unarmed = field_.supply && (vehicles_ || offer.id == "turret");         // in a duel over supplies
    const Text warning = unarmed ? tr("surface.build.unarmed") : Text();
    if (offer.state == State::Short) return joined({warning, fmt(tr("surface.build.short"), offer.price - field_.balance)});
    const Text time = fmt(tr(vehicles_ ? "surface.build.workshop_time" : "surface.build.time"), offer.seconds);
    if (offer.state == State::Ready) return joined({warning, time});
    return tr(vehicles_ ? "surface.build.assembling" : "surface.build." + word_of(offer.state));
}

void BuildOrders::choose(const Text& id) {
    chosen_ = id;
    const std::vector<FieldOrders::Offer> offers = FieldOrders::offers(field_, vehicles_);
    for (size_t i = 0; i < tiles_.size(); ++i) {
        const State state = offers[i].state;
        const Text price = state == State::Unavailable ? tr("surface.build.research") : fmt(tr("surface.build.price"), offers[i].price);
        tiles_[i]->on(offers[i].id == id);
        tiles_[i]->price(price, state != State::Short);
        if (offers[i].id == id) signals_->select_mark(int(i));
    }
    const State state = chosen().state;
    const bool missing = state == State::Short || lacks_design(chosen());
    const Text text = state_text(chosen());
    funds_->text(fmt(tr("surface.build.funds"), field_.balance));
    use_->text(use_text(id));
    status_->text(text);
    status_->colour(missing ? FieldColours::GOLD : state == State::Ready ? FieldColours::LIME : FieldColours::ROUTE);
    launch_->text(tr(vehicles_ ? "surface.build.assemble" : "surface.build.build") + " · " + tr("surface.item." + id));
    launch_->enabled(state == State::Ready && !field_.paused && !field_.ended).accessible(launch_->text(), text);
}
