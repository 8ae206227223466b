#include "screens/fleet/ShipDossier.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "kit/widgets/Scrim.h"
#include "platform/layout/Scroll.h"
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

constexpr int LAYER = 60;
constexpr float WIDEST = 980, HIGHEST = 720, EDGE = 24, PHONE_EDGE = 8, PHONE_SHARE = 0.85f, TWO_HALVES = 700;
constexpr float BANNER = 250, INSET = 14, FACT = 150;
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


ShipDossier::ShipDossier(const Text& ship) : Fluent(LAYER), ship_(ship) {}

void ShipDossier::build() {
    keep_focus(true);
    auto& scrim = add<Scrim>(0.8f).cover();
    scrim.pressed.connect(this, [this](Vec2) { close(); });
    scrim_ = &scrim;
    window_ = &add<NeonPanel>(NEON_BLUE).glow(1).white_tick(false).padding(20).floating(true).pointer(Pointer::Stop);
    auto& column = window_->add<Column>(10);
    add_head(column);
    halves_ = &column.add<Scroll>().expand().add<Box>(false, 16.0f);
    add_story(halves_->add<Column>(10).expand_x());
    add_numbers(halves_->add<Column>(10).expand_x());
    orders_ = &column.add<ShipOrders>(ship_, false);

    Sim::state_changed.connect(this, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    Sim::resources_changed.connect(this, [this](const Record&) { later_once("refresh", [this] { refresh(); }); });
    Clock::tick.connect(this, [this](double, double) { orders_->follow_work(); });
    refresh();
    resized();
    UiKit::fade(*scrim_, 0, 1);
    UiKit::pop_in(*window_);
}

void ShipDossier::add_head(Node& column) {
    auto& head = column.add<Row>(10);
    UiKit::style_header(head.add<Label>(ShipTexts::name(ship_)).shorten(), Role::H2, CYAN).expand_x().center_y();
    auto& tags = head.add<Row>(6).center_y();
    ShipCard::add_tags(tags, ship_);
    auto& leave = button(head, {}, "cross", NeonButton::Ghost, MUTED);
    leave.name("CloseDossier").accessible(tr("build.close")).pressed.connect(this, [this] { close(); });
}

void ShipDossier::add_story(Node& column) {
    column.add<Banner>(ship_).min_height(UiKit::touchable(BANNER));
    line(column, tr("starfleet.ship." + ship_ + ".desc"), Role::Body);
    heading(column, tr("yard.notes.title"));
    for (const Text& note : {ShipTexts::mission(ship_), ShipTexts::service(ship_)})
        if (!note.empty()) line(column, note, Role::Body, HubKit::TEXT_SOFT);
}

void ShipDossier::add_numbers(Node& column) {
    heading(column, tr("fleet6.sec.stats"));
    auto& facts = column.add<Flow>(6);
    for (const ShipTexts::Facts& group : {ShipTexts::effects(ship_), ShipTexts::strengths(ship_)})
        for (const ShipTexts::Fact& fact : group) HubKit::chip(facts, fact.icon, fact.value, fact.caption);
    heading(column, tr("fleet6.sec.status"));
    counts_ = &column.add<Grid>(2, 6.0f).cell_width(UiKit::touchable(FACT));
    heading(column, tr("fleet6.sec.cost"));
    price_ = &column.add<ResourceCostLedger>();
}

void ShipDossier::refresh() {
    if (!Sim::started() || closing_) return;

    std::vector<ResourceCostLedger::Item> items;
    const Record price = ShipTexts::price(ship_);
    for (Text id : Price::ids(price))
        items.push_back({id, StorageLogic::name_of(id), StorageLogic::icon(id), price.real(id), Sim::get_resource(id)});
    price_->show_cost(items);
    show_counts();
    orders_->refresh();
    orders_->follow_work();
    if (FleetLogic::check_build(ship_).empty()) UiKit::set_cta(orders_->find<NeonButton>("Build " + ship_));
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


void ShipDossier::close() {
    if (std::exchange(closing_, true)) return;
    UiKit::fade(*scrim_, 1, 0, UiKit::D_EXIT);
    UiKit::pop_out(*window_, [this] { free(); });
}

// It is made for one language; whoever changes that opens it again.
void ShipDossier::translated() { close(); }

bool ShipDossier::input_last(const Event& event) {
    if (!event.cancel()) return false;
    close();
    return true;
}

void ShipDossier::notified(Notice notice) {
    if (notice == Notice::BackRequest) close();
}

// In the middle of a desktop, along the lower edge of a phone; no higher than what there is to read.
void ShipDossier::resized() {
    if (!window_) return;
    const bool sheet = height() > 1.05f * width();
    const float edge = sheet ? PHONE_EDGE : EDGE, wide = std::min(width() - 2 * edge, sheet ? width() : WIDEST);
    halves_->upright(sheet || wide < TWO_HALVES);
    const float wanted = window_->least_height(wide) + halves_->least_height(wide - 2 * INSET);
    const float high = std::min(wanted, sheet ? PHONE_SHARE * height() : std::min(height() - 2 * edge, HIGHEST));
    const float top = sheet ? height() - high - edge : (height() - high) / 2;
    window_->rect({std::round((width() - wide) / 2), std::round(top), wide, std::round(high)});
}
