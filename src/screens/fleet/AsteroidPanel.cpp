#include "screens/fleet/AsteroidPanel.h"

#include "base/random.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/hub/HubParts.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/FleetSkins.h"
#include "screens/fleet/DriftArt.h"
#include "screens/fleet/ShipOrders.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/fleet/ShipView.h"
#include "screens/shop/TaskBoost.h"
#include "screens/space/SpaceTexts.h"

using namespace Pieces;
using namespace palette;
using AsteroidLogic::Goal;
using UiKit::Role;

namespace {

constexpr float CARD = 330, PICTURE = 104, SHIP_WIDE = 120, SHIP_HIGH = 76;
constexpr float ROCK_SIZES[] = {0.62f, 0.8f, 0.98f};   // of the room for its picture
constexpr int64_t RICHEST = 3, TIERS_ON_SALE = 2;      // later ones are found in the yard above

Text dots(int64_t richness) {
    Text row;
    for (int64_t i = 0; i < RICHEST; ++i) row = row + (i < richness ? "●" : "○");
    return row;
}

bool is_rock_waiting(int64_t system) {
    for (const AsteroidLogic::Rock& rock : AsteroidLogic::discovered(system))
        if (!rock.is_harvested && AsteroidLogic::active_task(system, rock.id).empty()) return true;
    return false;
}

}


void AsteroidPanel::build() {
    auto refresh_once = [this] { later_once("refresh", [this] { refresh(); }); };
    UiKit::on_visible(*this, Sim::state_changed, refresh_once);
    UiKit::on_visible(*this, Sim::resources_changed, refresh_once);
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { refresh(); });
    refresh();
}

void AsteroidPanel::translated() { refresh(); }

void AsteroidPanel::set_system(int64_t system) {
    if (std::exchange(system_, system) != system) refresh();
}

void AsteroidPanel::refresh() {
    visible(Sim::started() && system_ >= 0);
    if (!visible() || !in_tree()) return;

    if (shown_.anew(signature())) fill();
    for (const Handle<ShipOrders>& orders : orders_)
        if (orders) orders->refresh();
    follow_work();
}

// What is left of a time is no part of it: that runs on by itself.
Text AsteroidPanel::signature() const {
    List parts = List::of(system_, Sim::events(), AsteroidLogic::debris_worth(system_), CometLogic::present(system_),
                          CometLogic::visible_for(system_));
    auto add = [&](const Goal& goal) { parts.append(AsteroidLogic::check_harvest_task(goal)); };
    for (const AsteroidLogic::Rock& rock : AsteroidLogic::discovered(system_)) add({system_, rock.id});
    add({system_, 0, Goal::Debris});
    add({system_, CometLogic::current(system_).n, Goal::Comet});
    return canonical(parts);
}

void AsteroidPanel::fill() {
    free_children();
    work_.clear();
    countdowns_.clear();
    orders_.clear();
    one_shines_ = false;
    UiKit::style_header(add<Label>(tr("ui.asteroids.title")).shorten(), Role::H2, CYAN);
    const bool seen = AsteroidLogic::has_scope(system_);
    const std::vector<AsteroidLogic::Rock> rocks = AsteroidLogic::discovered(system_);
    if (seen) add_harvesters();
    else ReqLink::lead(line(*this, {}, Role::Body, ORANGE), tr("ui.asteroids.no_scope"),
                       SpaceTexts::to_building(StationLogic::colonies_in(system_).at(0), AsteroidLogic::SCOPE_BUILDING));

    auto& cards = add<Grid>(1, 10.0f).cell_width(UiKit::touchable(CARD));
    add_wreckage(cards);
    add_comet(cards);
    if (!seen) return;

    for (const AsteroidLogic::Rock& rock : rocks) add_rock(cards, rock);
    if (rocks.empty()) line(*this, tr("ui.asteroids.none_found"), Role::Body, MUTED);
    add_yard();
}

void AsteroidPanel::add_harvesters() {
    using AsteroidLogic::harvesters_of, AsteroidLogic::busy_of;
    auto& tags = add<Flow>(6);
    const Record tiers = {{"t1", harvesters_of(1)}, {"t2", harvesters_of(2)}, {"b1", busy_of(1)}, {"b2", busy_of(2)}};
    auto& owned = HubKit::chip(tags, "drill", text::number(AsteroidLogic::harvesters()), tr("fleet6.ast.harv"));
    owned.tooltip(::fill(tr("fleet2.harv.tiers"), tiers));
    HubKit::chip(tags, "asteroid", text::number(AsteroidLogic::busy_harvesters()), tr("fleet6.ast.busy"));
    if (const int64_t hidden = AsteroidLogic::hidden_count(system_); hidden > 0) {
        auto& chip = HubKit::chip(tags, "telescope", text::number(hidden), tr("fleet6.ast.hidden"));
        countdowns_.push_back([&chip, system = system_] {
            const double next = AsteroidLogic::next_discovery_in(system);
            if (next >= 0) chip.caption(::fill(tr("fleet6.ast.hidden_t"), {{"t", Clock::format_duration(next)}}));
        });
    }
    if (AsteroidLogic::free_harvesters() == 0 && is_rock_waiting(system_))
        line(*this, SpaceTexts::harvest_refusal("no_harvester").text, Role::Caption, ORANGE);          // the yard stands below
}


// --- what is there

Column& AsteroidPanel::add_card(Node& cards, const Text& name, Drawing::Paint picture) {
    auto& row = cards.add<HubKit::GlassBox>(12.0f).expand_x().add<Row>(12).upright_below();
    row.add<Drawing>(std::move(picture)).min_size(UiKit::touchable(PICTURE), UiKit::touchable(PICTURE)).center_y();
    auto& column = row.add<Column>(6).expand_x();
    UiKit::style_label(column.add<Label>(name).shorten(), Role::Title);
    return column;
}

void AsteroidPanel::add_wreckage(Node& cards) {
    const Record goods = AsteroidLogic::debris_worth(system_);
    if (DebrisLogic::field(system_).empty()) return;

    const Texture hull = Texture::load(FleetSkins::enemy_texture("pirate_khorr", 3));
    auto paint = [hull](Canvas& canvas, Vec2 room) { DriftArt::draw_wreck(canvas, room, hull); };
    auto& card = add_card(cards, tr("p3.harv.target.debris"), paint);
    card.add<CostChips>().show_refund(goods);
    add_live(card, "hourglass", tr("fleet6.ast.vanish"), [system = system_] { return DebrisLogic::remaining(system); });
    add_order(card, {system_, 0, Goal::Debris});
}

void AsteroidPanel::add_comet(Node& cards) {
    const CometLogic::Comet comet = CometLogic::active_visible(system_);
    if (comet.empty()) {
        if (!CometLogic::present(system_)) return;
        if (!CometLogic::visible_for(system_))
            return ReqLink::bind_link(line(*this, tr("p3.comet.hidden"), Role::Caption, MUTED), "tech", "cos_tails");
        auto& next = line(*this, {}, Role::Caption, MUTED);
        countdowns_.push_back([&next, system = system_] {
            next.text(::fill(tr("p3.comet.next"), {{"t", Clock::format_duration(CometLogic::next_at(system) - Clock::base_seconds())}}));
        });
        return;
    }
    auto& card = add_card(cards, comet.name, DriftArt::draw_comet);
    add_live(card, "telescope", tr("fleet6.ast.visible"), [until = comet.until] { return until - Clock::base_seconds(); });
    line(card, CometLogic::loot_hint(), Role::Caption, HubKit::TEXT_SOFT);
    add_order(card, {system_, comet.n, Goal::Comet});
}

void AsteroidPanel::add_rock(Node& cards, const AsteroidLogic::Rock& rock) {
    const auto& [id, size, richness, name, found, harvested] = rock;
    const bool gone = harvested;
    const DriftArt::Rock look = {hash_numbers({system_, id}), ROCK_SIZES[size - 1], richness};
    auto& card = add_card(cards, name, [look, gone](Canvas& canvas, Vec2 room) {
        if (gone) DriftArt::draw_dust(canvas, room, look.seed);
        else DriftArt::draw_rock(canvas, room, look);
    });
    card.name(fmt("Rock %d", id));
    if (gone) {
        line(card, tr("ui.asteroids.done"), Role::Caption, MUTED);
        const Record loot = AsteroidLogic::last_loot(system_, id);
        const Text brought = loot.empty() ? tr("ui.asteroids.full") : Price::listed(loot);
        if (!loot.missing()) line(card, fmt(tr("ui.asteroids.loot"), brought), Role::Caption, HubKit::TEXT_SOFT);
        return;
    }
    line(card, fmt(tr("ui.asteroids.size"), size) + "   " + dots(richness), Role::Body, HubKit::TEXT_SOFT);
    add_order(card, {system_, id});
}


// --- orders

// A flight that is under way, or the button that starts one.
void AsteroidPanel::add_order(Column& card, const Goal& goal) {
    card.spacer();
    if (!AsteroidLogic::running_harvest(goal).empty()) {
        auto& row = card.add<Row>(10);
        auto& words = row.add<Column>(3).expand_x().center_y();
        UiKit::style_label(words.add<Label>().shorten(), Role::Caption, CYAN);
        words.add<NeonProgress>(CYAN);
        row.add<TaskBoost>(true).center_y();
        work_.push_back({goal, &row});
        return;
    }
    const Text refusal = AsteroidLogic::check_harvest_task(goal), time = Clock::format_duration(AsteroidLogic::harvest_task_seconds(goal));
    const bool leads = refusal.empty() && !std::exchange(one_shines_, true);   // one at a time
    auto& order = button(card, fmt(tr("ui.asteroids.harvest"), time), "drill", leads ? NeonButton::Primary : NeonButton::Ghost, NEON_BLUE);
    order.name("Harvest").shorten().enabled(refusal.empty());
    order.pressed.connect(this, [goal] { AsteroidLogic::start_harvest_task(goal); });
    if (refusal.empty() || refusal == "no_harvester") return;
    const Refusal why = SpaceTexts::harvest_refusal(refusal);
    ReqLink::lead(line(card, {}, Role::Caption, ORANGE), why.text, why.way);
}

void AsteroidPanel::add_live(Node& tags, const Text& icon, const Text& caption, std::function<double()> seconds) {
    auto& chip = HubKit::chip(tags, icon, Text(), caption).align_x(Align::Begin);
    countdowns_.push_back([&chip, seconds = std::move(seconds)] { chip.value(Clock::format_duration(seconds())); });
}

void AsteroidPanel::follow_work() {
    for (const auto& count_down : countdowns_) count_down();
    for (const Work& work : work_) {
        const Clock::Task task = AsteroidLogic::running_harvest(work.goal);
        if (task.empty() || !work.row) continue;
        work.row->find<Label>()->text(::fill(tr("p3.harv.running_left"), {{"t", Clock::format_duration(Clock::task_remaining(task))}}));
        work.row->find<NeonProgress>()->value(Clock::task_progress(task));
        work.row->find<TaskBoost>()->bind_task(task);
    }
    for (const Handle<ShipOrders>& orders : orders_)
        if (orders) orders->follow_work();
}


// --- the ships for it

void AsteroidPanel::add_yard() {
    auto& cards = add<Grid>(1, 10.0f).cell_width(UiKit::touchable(CARD));
    for (int64_t tier = 1; tier <= TIERS_ON_SALE; ++tier) {
        const Text ship = fmt("harvester_%d", tier);
        auto& column = cards.add<HubKit::GlassBox>(12.0f).expand_x().add<Column>(8);
        auto& head = column.add<Row>(12);
        head.add<ShipView>(ship).min_size(UiKit::touchable(SHIP_WIDE), UiKit::touchable(SHIP_HIGH)).center_y();
        auto& words = head.add<Column>(4).expand_x().center_y();
        UiKit::style_label(words.add<Label>(::fill(tr("fleet2.harv.tier"), {{"n", tier}})).shorten(), Role::Title);
        line(words, ShipTexts::told(ShipTexts::effects(ship)), Role::Caption, HubKit::TEXT_SOFT);
        orders_.push_back(&column.add<ShipOrders>(ship));
    }
}
