#include "screens/colony/plan/PlanView.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/audio/AudioHub.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Clock.h"
#include "screens/colony/ColonyTexts.h"

#include <cmath>

namespace {

constexpr double STILL_FRAME = 0.5, VALID_PERIOD = 0.5, FX_PERIOD = 0.1;

}


PlanView::PlanView() { pointer(Pointer::Stop).cursor(Cursor::Hand).focus(Focus::All).clip(true, 10); }

void PlanView::build() {
    every(1, [this] { redraw_sites(); });
}

// Each is a node of its own: its time goes on by the second, and little is painted for it.
void PlanView::redraw_sites() {
    for (size_t i = sites_.size(); i < colony_.orders.size(); ++i)
        sites_.push_back(&add<Drawing>([this, i](Canvas& canvas, Vec2) {
            if (const std::vector<Site> all = sites(); i < all.size()) draw_site(canvas, all[i]);
        }).cover().pointer(Pointer::Ignore));
    for (const auto& site : sites_) site->redraw();
}

void PlanView::view(const View& view) {
    if (!(view == view_)) checked_ = -1;
    view_ = view;
    refresh();
}

void PlanView::refresh() {
    colony_ = ColonyLogic::colony(view_.colony);
    if (in_tree()) lay_plan_out();
    redraw();
    redraw_sites();
}

void PlanView::resized() { refresh(); }

void PlanView::step(double dt) {
    if (!visible_in_tree()) return;

    time_ += dt;
    waited_ += dt;
    if (!stage().beats() || (UiKit::reduce_motion() && waited_ < STILL_FRAME)) return;
    waited_ = 0;
    track();
    redraw();
    redraw_sites();
}

// What began, ended or vanished since the last look. Another colony begins with a clean slate.
void PlanView::track() {
    if (colony_.empty() || time_ - tracked_ < FX_PERIOD) return;

    tracked_ = time_;
    if (effects_.place() != view_.colony) effects_.reset(view_.colony);
    BuildFx::Snapshot now = {{}, colony_.orders};
    for (const ColonyLogic::Standing& building : colony_.buildings)
        if (!building.rising) now.built.push_back(building);
    effects_.update(std::move(now), time_);
}

void PlanView::play(BuildFx::Kind kind, Cell cell) {
    const ColonyLogic::Standing* building = colony_.on(cell);
    const Built shown = building ? Built(*building) : Built{"mine", cell, 1};
    effects_.start({kind, cell, shown.module, shown.turned, shown.level, std::max<int64_t>(shown.level - 1, 1), time_});
    redraw();
}

double PlanView::clock() const { return UiKit::reduce_motion() ? 0 : time_; }

float PlanView::pulse() const { return UiKit::reduce_motion() ? 0.5f : 0.5f + 0.5f * float(std::sin(3.4 * time_)); }


PlanView::Cells PlanView::cells_of(Cell anchor) const {
    const ColonyLogic::Standing* building = colony_.on(anchor);
    return building ? building->cells() : Cells{anchor};
}

// A task that is no longer there is done.
std::vector<PlanView::Site> PlanView::sites() const {
    std::vector<Site> all;
    for (const BuildWork& order : colony_.orders) {
        const Clock::Task task = Clock::task(order.task);
        if (!ColonyLogic::in_grid(order.at)) continue;
        all.push_back({order.at, order.module, order.turned, !order.raises, Clock::task_progress(task), Clock::task_remaining(task)});
    }
    return all;
}


// The check is a long one, so it is not made for each picture.
void PlanView::find_valid() {
    const Text wanted = fmt("%s|%s|%d|%d", view_.colony.key(), view_.placing, view_.turned, colony_.area_used());
    if (wanted == checked_for_ && checked_ >= 0 && time_ - checked_ < VALID_PERIOD) return;

    checked_for_ = wanted;
    checked_ = time_;
    valid_.clear();
    if (view_.placing.empty()) return;
    for (Cell cell : ColonyLogic::grid())
        if (colony_.is_free(cell) && ColonyLogic::find_placement(view_.colony, cell, view_.placing, view_.turned).code.empty())
            valid_.push_back(cell);
}

void PlanView::find_places() {
    find_valid();
    ghost_.clear();
    const Cell cell = is_valid(hover_) ? hover_ : is_valid(view_.selected) ? view_.selected : Cell{};
    if (!ColonyLogic::in_grid(cell)) return;

    const ColonyLogic::Spot spot = ColonyLogic::find_placement(view_.colony, cell, view_.placing, view_.turned);
    ghost_turned_ = spot.turned;
    if (spot.code.empty()) ghost_ = ColonyLogic::footprint_cells(spot.at, view_.placing, ghost_turned_);
}

bool PlanView::is_valid(Cell cell) const { return std::find(valid_.begin(), valid_.end(), cell) != valid_.end(); }

bool PlanView::is_wrong(Cell cell) const { return !view_.placing.empty() && !is_valid(cell) && colony_.is_free(cell); }


void PlanView::point_at(Cell cell) {
    if (cell == hover_) return;
    hover_ = cell;
    redraw();
}

void PlanView::press(Cell cell) {
    AudioHub::sfx("tab_switch");
    cell_tapped(cell);
}

Cell PlanView::here() const {
    return ColonyLogic::in_grid(hover_) ? hover_ : ColonyLogic::in_grid(view_.selected) ? view_.selected : ColonyLogic::CENTER;
}

// Arrows go from cell to cell, Enter or Space presses.
bool PlanView::walk(const Event& event) {
    if (event.accept() && ColonyLogic::in_grid(hover_)) {
        press(hover_);
        return true;
    }
    const int64_t x = event.pressed(Keys::Right) - event.pressed(Keys::Left), y = event.pressed(Keys::Down) - event.pressed(Keys::Up);
    if (x == 0 && y == 0) return false;

    const Cell to = {here().x + x, here().y + y};
    if (ColonyLogic::in_grid(to)) point_at(to);
    return ColonyLogic::in_grid(to);
}

bool PlanView::input(const Event& event) {
    if (event.kind == Event::KeyPress) return walk(event);
    if (event.kind == Event::Move) {
        point_at(cell_at(event.at));
        return false;
    }
    if (tap_.tapped(event, area().has(event.at)))
        if (const Cell cell = pick_at(event.at); ColonyLogic::in_grid(cell)) press(cell);
    return TapWatch::hears(event);
}

void PlanView::notified(Notice notice) {
    if (notice == Notice::FocusIn) point_at(here());
    if (notice == Notice::PointerOut || notice == Notice::FocusOut) point_at({});
}

// What stands there.
Text PlanView::tooltip_at(Vec2 point) const {
    const ColonyLogic::Standing* building = colony_.on(pick_at(point));
    if (!building || !view_.placing.empty()) return {};

    const Text name = ColonyTexts::building(building->module);
    return name + " · " + (building->rising ? tr("col.card.constructing") : fill(tr("colonyui.level"), {{"n", building->level}}));
}
