#include "screens/fleet/ShipDossier.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/vessa/FleetSkins.h"
#include "screens/fleet/ShipCard.h"
#include "screens/fleet/ShipOrders.h"
#include "screens/fleet/ShipTexts.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float WIDEST = 980, TWO_HALVES = 748, BANNER = 250, FACT = 150;
constexpr size_t LONGEST_CHIP = 28;                    // letters
constexpr const char* BACKDROPS = "assets/scenes/fleet/dossiers/backdrops.webp";
constexpr Vec2 BACKDROP_GRID = {2, 3};

// A painted yard behind the ship; light ships have one of their own.
class Banner : public Fluent<Banner> {
public:
    explicit Banner(const Text& ship)
        : yard_(Texture::load(BACKDROPS)), hull_(Texture::load(FleetSkins::texture_for(ship))),
          light_(FleetSkins::class_of(ship) == "agile"),
          glow_(FleetLogic::tier_color(FleetSkins::tier_of(ship))) {
        clip(true, 8).pointer(Pointer::Ignore);
    }

protected:
    void draw(Canvas& canvas) override {
        canvas.rect(area(), GRAPHITE);
        if (yard_) draw_yard(canvas);
        canvas.disc(area().center(), 0.6f * height(), glow_.with_alpha(0.22f), glow_.with_alpha(0));
        const Vec2 room = {0.9f * width(), 0.88f * height()};
        if (hull_) canvas.texture(hull_, FleetSkins::fit_rect(hull_.size(), {(size() - room) / 2, room}));
        const Vec2 corners[] = {{0, 0.7f * height()}, {width(), 0.7f * height()}, size(), {0, height()}};
        const Colour clear = GRAPHITE.with_alpha(0), dark = GRAPHITE.with_alpha(0.7f), shade[] = {clear, clear, dark, dark};
        canvas.polygon(corners, shade);
    }

private:
    void draw_yard(Canvas& canvas) const {
        const Vec2 cell = yard_.size() / BACKDROP_GRID;
        const float scale = std::max(width() / cell.x, height() / cell.y);
        const Vec2 seen = size() / scale, corner = {light_ ? cell.x : 0, 0};
        canvas.texture_part(yard_, area(), {corner + (cell - seen) / 2, seen}, {0.75f, 0.8f, 0.9f, 1});
    }

    Texture yard_, hull_;
    bool light_;
    Colour glow_;
};

}


ShipDossier::ShipDossier(const Text& ship) : Fluent(ShipTexts::name(ship), WIDEST, Below), ship_(ship) {
    Clock::tick.connect(this, [this](double, double) { orders_->follow_work(); });
}

void ShipDossier::add_tags(Node& head) { ShipCard::add_tags(head.add<Row>(6).center_y(), ship_); }

void ShipDossier::furnish() {
    const Vec2 window = stage().size();
    auto& halves = content->add<Box>(window.x < std::max(TWO_HALVES, window.y), 16.0f);
    add_story(halves.add<Column>(10).expand_x());
    add_numbers(halves.add<Column>(10).expand_x());
    orders_ = &foot->add<ShipOrders>(ship_, false);
    abilities_shown_ = counts_shown_ = {};
}

void ShipDossier::add_story(Node& column) {
    column.add<Banner>(ship_).min_height(UiKit::touchable(BANNER));
    line(column, tr("starfleet.ship." + ship_ + ".desc"), Role::Body);
    heading(column, tr("yard.notes.title"));
    mission_ = &line(column, {}, Role::Body, HubKit::TEXT_SOFT);
    service_ = &line(column, {}, Role::Body, HubKit::TEXT_SOFT);
}

void ShipDossier::add_numbers(Node& column) {
    heading(column, tr("fleet6.sec.stats"));
    abilities_ = &column.add<Column>(10);
    heading(column, tr("fleet6.sec.status"));
    counts_ = &column.add<Grid>(2, 6.0f).cell_width(UiKit::touchable(FACT));
    heading(column, tr("fleet6.sec.cost"));
    price_ = &column.add<ResourceCostLedger>();
}

void ShipDossier::refresh() {
    std::vector<ResourceCostLedger::Item> items;
    const Record price = ShipTexts::price(ship_);
    for (Text id : Price::ids(price))
        items.push_back({id, StorageLogic::name_of(id), StorageLogic::icon(id), price.real(id), Sim::get_resource(id)});
    price_->show_cost(items);
    const Text mission = ShipTexts::mission(ship_);
    mission_->text(mission).visible(!mission.empty());
    service_->text(ShipTexts::service(ship_));
    show_abilities();
    show_counts();
    orders_->refresh();
    orders_->follow_work();
    if (FleetLogic::check_build(ship_).empty()) UiKit::set_cta(orders_->find<NeonButton>("Build " + ship_));
}

void ShipDossier::show_abilities() {
    ShipTexts::Facts facts = ShipTexts::effects(ship_);
    for (const ShipTexts::Fact& strength : ShipTexts::strengths(ship_)) facts.push_back(strength);
    if (Text now = ShipTexts::told(facts); now == std::exchange(abilities_shown_, now)) return;

    abilities_->free_children();
    auto& chips = abilities_->add<Flow>(6);
    for (const ShipTexts::Fact& fact : facts) {
        const Text whole = ShipTexts::told({fact});
        if (text::length(whole) > LONGEST_CHIP) line(*abilities_, whole, Role::Body, HubKit::TEXT_SOFT);     // a chip doesn't break
        else HubKit::chip(chips, fact.icon, fact.value, fact.caption);
    }
}

void ShipDossier::show_counts() {
    const ShipTexts::Facts facts = ShipTexts::counts(ship_);
    if (Text now = ShipTexts::told(facts); now == std::exchange(counts_shown_, now)) return;

    counts_->free_children();
    for (const ShipTexts::Fact& fact : facts) {
        Chip::Content shown = HubKit::chip_of(fact.icon, fact.value, fact.caption);
        if (fact.marked) shown.edge = shown.value_colour = ORANGE;
        counts_->add<Chip>(shown);
    }
}
