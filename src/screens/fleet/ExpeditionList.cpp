#include "screens/fleet/ExpeditionList.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "screens/fleet/AncientFinds.h"
#include "screens/fleet/ExpeditionCard.h"
#include "screens/fleet/ExpeditionReport.h"
#include "screens/fleet/FleetFormation.h"
#include "screens/fuel/FuelPick.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float CARD = 320, FUEL = 280, FUEL_WIDE = 440, VOYAGE = 56, BADGE = 1.6f;   // BADGE: half of what a flight takes, in its units

// What research and the chosen fuel make of today's trips.
List terms() {
    const Record group = ExpeditionLogic::auto_group();
    List terms;
    for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i)
        terms.append(List::of(ExpeditionLogic::check_send(i, group), ExpeditionLogic::duration(i, group), ExpeditionLogic::risk(i, group),
                              ExpeditionLogic::weights(ExpeditionLogic::target(i).distance, group)));
    return terms;
}

}


// The ships of a trip on their way: out to the right, and back.
class ExpeditionList::Voyage : public Fluent<Voyage> {
public:
    explicit Voyage(const Record& ships) : ships_(ships.copy()) {
        pointer(Pointer::Ignore);
        min_height(UiKit::touchable(VOYAGE));
    }

    void progress(double share) {
        if (std::abs(share - share_) * width() < 0.5) return;
        share_ = share;
        redraw();
    }

protected:
    void draw(Canvas& canvas) override {
        const bool outward = share_ < 0.5;
        const float edge = UiKit::touchable(VOYAGE) / 2, way = float(outward ? 2 * share_ : 2 - 2 * share_), y = height() / 2;
        canvas.dashed({edge, y}, {width() - edge, y}, 4, NEON_BLUE.with_alpha(0.35f));
        canvas.disc({width() - edge / 2, y}, 3, CYAN);
        FleetFormation::paint_flight(canvas, ships_, {edge + way * (width() - 2 * edge), y}, {outward ? 1.0f : -1.0f, 0}, edge / BADGE);
    }

private:
    Record ships_;
    double share_ = 0;
};


ExpeditionList::ExpeditionList() : Fluent(10) { expand_x(); }

void ExpeditionList::build() {
    title_ = &UiKit::style_label(add<Label>(), Role::Title);
    hint_ = &line(*this, {}, Role::Caption, MUTED);
    fuel_ = &add<FuelPick>("fleet").min_width(UiKit::on_phone(FUEL, FUEL_WIDE)).align_x(Align::Begin);
    targets_ = &add<Grid>(1, 10.0f).cell_width(UiKit::touchable(CARD));
    finds_ = &add<AncientFinds>();
    active_ = &add<Column>(8);
    report_ = &add<Column>();
    auto refresh_once = [this] { later_once("refresh", [this] { refresh(); }); };
    UiKit::on_visible(*this, Sim::state_changed, refresh_once);
    UiKit::on_visible(*this, Sim::resources_changed, refresh_once);     // without fuel ships are slow
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { follow_work(); });
    refresh();
}

void ExpeditionList::translated() {
    shown_ = {};
    if (targets_) refresh();
}

void ExpeditionList::prefer(const Text& kind) {
    preferred_ = kind;
    refresh();
}

void ExpeditionList::refresh() {
    if (!Sim::started()) return;

    const std::vector<ExpeditionLogic::Goal> targets = ExpeditionLogic::targets();
    const int64_t out = int64_t(ExpeditionLogic::active().size()), most = ExpeditionLogic::max_parallel();
    title_->text(fill(tr("fleet2.exp.title"), {{"n", out}, {"max", most}}));
    hint_->text(tr("fleet2.exp.hint"));
    fuel_->visible(FuelLogic::enabled());
    fuel_->refresh();
    if (odds_open_.empty() && !targets.empty()) odds_open_.set(targets[0].id, true);   // once, so that everybody knows what that is
    if (shown_.anew(Sim::events(), odds_open_, ReconLogic::ui_sig(), terms(), preferred_)) {
        fill_active();
        fill_targets();
        report_->free_children();
        if (const auto last = ExpeditionLogic::last_report()) report_->add<ExpeditionReport>(*last);
    }
    follow_work();
}

int64_t ExpeditionList::first_ready(const Record& group) const {
    int64_t first = -1;
    for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i) {
        if (!ExpeditionLogic::check_send(i, group).empty()) continue;
        if (ExpeditionLogic::target(i).kind == preferred_) return i;
        if (first < 0) first = i;
    }
    return first;
}

void ExpeditionList::fill_targets() {
    targets_->free_children();
    const Record group = ExpeditionLogic::auto_group();
    const int64_t next = first_ready(group);
    next_ = {};
    for (int64_t i = 0; i < int64_t(ExpeditionLogic::targets().size()); ++i) {
        const Text id = ExpeditionLogic::target(i).id;
        auto& card = targets_->add<ExpeditionCard>(i, group, odds_open_.flag(id));
        auto& send = *card.find<NeonButton>("Send");
        if (i == next) next_ = &send;
        else send.variant(NeonButton::Ghost);          // only one order is bright
        card.odds_toggled.connect(this, [this, id] {
            odds_open_.set(id, !odds_open_.flag(id));
            later_once("refresh", [this] { refresh(); });
        });
    }
}

void ExpeditionList::fill_active() {
    active_->free_children();
    trips_.clear();
    const std::vector<ExpeditionLogic::Flight> active = ExpeditionLogic::active();
    active_->visible(!active.empty());
    heading(*active_, tr("fleet2.exp.active"));
    for (const ExpeditionLogic::Flight& flight : active) {
        auto& row = active_->add<Column>(3);
        line(row, fmt("%s · %s", flight.goal.code, ExpeditionCard::group_text(flight.ships)));
        row.add<Voyage>(flight.ships);
        UiKit::style_label(row.add<Label>().name("Time"), Role::Caption, CYAN);
        row.add<NeonProgress>(CYAN);
        trips_.push_back({flight.task, &row});
    }
}

void ExpeditionList::follow_work() {
    for (const Trip& trip : trips_) {
        const Clock::Task task = Orders::task(trip.task);
        if (task.empty() || !trip.row) continue;
        trip.row->find<Label>("Time")->text(Clock::format_duration(Clock::task_remaining(task)));
        trip.row->find<NeonProgress>()->value(Clock::task_progress(task));
        trip.row->find<Voyage>()->progress(Clock::task_progress(task));
    }
    finds_->refresh();
}
