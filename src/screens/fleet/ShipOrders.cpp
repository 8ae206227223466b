#include "screens/fleet/ShipOrders.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/vessa/WorkList.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float WAY_ON = 150;                          // of the button, and of what is missing in its place

Destination way_on(const Text& ship, const Text& code) {
    const List missing = FleetLogic::missing_nodes(ship);
    if (code == "tech" && !missing.empty()) return {"research", "tech", missing.at(0)};
    if (code == "cp") return {"ship"};
    if (code == "yard") return {"system", "works"};
    if (!ShipTexts::must_grow(ship, code)) return {};

    const int64_t here = GalaxyLogic::current_index();     // the card of any world lets the devourer grow
    return {"system", "devourer", Place{here, std::max<int64_t>(VessaOrbit::body_in(here), 0)}.key()};
}

Text missing_resource(const Record& price, const Text& code) {
    if (code == "resources" || code == "materials")
        for (Text id : Price::ids(price))
            if (Sim::get_resource(id) < price.real(id)) return id;
    return {};
}

// How repairs stand, or what they take.
Text repair_text(const Text& ship) {
    const Text code = FleetLogic::check_repair(ship), note = ShipTexts::repair_note(ship);
    const Clock::Task running = FleetLogic::repair_task(ship);
    if (code == "slots") return tr("p2.repair.busy");
    if (code == "none" && !running.empty())
        return fill(tr("p2.repair.running"), {{"time", Clock::format_duration(Clock::task_remaining(running))}});

    const Text price = Clock::format_duration(FleetLogic::repair_seconds(ship)) + " · " + Price::text(FleetLogic::repair_cost(ship));
    return note.empty() ? price : note + "\n" + price;
}

}


ShipOrders::ShipOrders(const Text& ship, bool with_price) : Fluent(8), ship_(ship), with_price_(with_price) { expand_x(); }

void ShipOrders::build() {
    auto& row = add<Row>(8);
    price_ = &row.add<CostChips>().visible(with_price_);
    price_->expand_x().center_y();
    const float share = with_price_ ? 0 : 1;
    reason_ = &line(row, {}, Role::Caption, ORANGE).min_width(UiKit::touchable(WAY_ON)).expand_x(share).center_y();
    build_ = &button(row, {}, "build", NeonButton::Primary, NEON_BLUE).name("Build " + ship_);
    build_->wrap().min_width(UiKit::touchable(WAY_ON)).expand_x(share).center_y();
    build_->pressed.connect(this, [this] { build_ship(); });
    work_ = &add<WorkList>();
    repairs_ = &add<Row>(8);
    repair_note_ = &line(*repairs_, {}, Role::Caption, MUTED).expand_x().center_y();
    repair_ = &button(*repairs_, {}, "build").name("Repair " + ship_).min_width(UiKit::touchable(WAY_ON)).center_y();
    repair_->pressed.connect(this, [this] { FleetLogic::start_repair(ship_); });
    refresh();
}

void ShipOrders::build_ship() {
    if (const List missing = FleetLogic::missing_nodes(ship_); !missing.empty()) ReqLink::open_tech(missing.at(0));
    else FleetLogic::start_build(ship_);
}

void ShipOrders::refresh() {
    if (!build_ || !Sim::started()) return;

    const Text code = FleetLogic::check_build(ship_);
    const double seconds = FleetLogic::build_seconds(ship_);
    price_->show_cost(ShipTexts::price(ship_), seconds);

    const bool locked = code == "tech" && !FleetLogic::missing_nodes(ship_).empty(), leads_on = code.empty() || locked;
    const Text what = tr("starfleet.fleet.build") + (with_price_ ? Text() : " · " + Clock::format_duration(seconds));
    build_->emoji(locked ? "science" : "build", UiKit::touchable(18));
    build_->text(locked ? ShipTexts::refusal(ship_, code) : what);
    build_->variant(locked ? NeonButton::Ghost : NeonButton::Primary).enabled(leads_on).visible(leads_on);
    explain(locked ? Text() : code);
    offer_repair();
}

// What is missing stands where the way on would be.
void ShipOrders::explain(const Text& code) {
    const Text reason = ShipTexts::refusal(ship_, code);
    reason_->visible(!reason.empty());
    const Record price = ShipTexts::price(ship_);
    const Text lacks = missing_resource(price, code);
    if (lacks.empty()) return ReqLink::lead(*reason_, reason, way_on(ship_, code));
    reason_->text(reason);
    ReqLink::bind_resource(*reason_, lacks, price.real(lacks));
}

void ShipOrders::offer_repair() {
    const bool hurt = FleetLogic::damaged(ship_) > 0;
    repairs_->visible(hurt);
    if (!hurt) return;

    repair_note_->text(repair_text(ship_));
    repair_->text(tr("fleet5.radial.repair")).visible(FleetLogic::check_repair(ship_).empty());
}

void ShipOrders::follow_work() {
    if (work_ && Sim::started()) work_->show_tasks(List::of(FleetLogic::build_task(ship_), FleetLogic::repair_task(ship_)));
}
