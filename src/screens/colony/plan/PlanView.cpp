#include "screens/colony/plan/PlanView.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/audio/AudioHub.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "screens/colony/ColonyTexts.h"

#include <cmath>

namespace {

constexpr double STILL_FRAME = 0.5, VALID_PERIOD = 0.5, FX_PERIOD = 0.1;

}


PlanView::PlanView() { pointer(Pointer::Stop).cursor(Cursor::Hand).focus(Focus::All).clip(true, 10); }

void PlanView::view(const View& view) {
    if (!(view == view_)) checked_ = -1;
    view_ = view;
    refresh();
}

void PlanView::refresh() {
    colony_ = ColonyLogic::get_colony(view_.colony);
    taken_ = colony_.empty() ? Record() : ColonyLogic::occupancy(view_.colony);
    if (in_tree()) lay_plan_out();
    redraw();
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
}

// What began, ended or vanished since the last look. Another colony begins with a clean slate.
void PlanView::track() {
    if (colony_.empty() || time_ - tracked_ < FX_PERIOD) return;

    tracked_ = time_;
    if (effects_.place() != view_.colony) effects_.reset(view_.colony);
    effects_.update(BuildFx::snapshot(colony_), time_);
}

void PlanView::play(BuildFx::Kind kind, Cell cell) {
    const Record built = record(cell);
    const int64_t level = built.whole("level", 1);
    effects_.start({kind, ColonyLogic::cell_key(cell.x, cell.y), built.text("module", "mine"), built.flag("rot"), level, std::max<int64_t>(level - 1, 1), time_});
    redraw();
}

float PlanView::pulse() const { return UiKit::reduce_motion() ? 0.5f : 0.5f + 0.5f * float(std::sin(3.4 * time_)); }


Record PlanView::entry(Cell cell) const { return taken_.record(ColonyLogic::cell_key(cell.x, cell.y)); }

Record PlanView::record(Cell cell) const { return colony_.record("cells").record(ColonyLogic::cell_key(cell.x, cell.y)); }

PlanView::Cells PlanView::cells_of(Cell anchor) const {
    const Record taken = entry(anchor), built = record(anchor);
    const Record order = colony_.record("pending").record(text::number(double(taken.whole("task"))));
    const Record& place = taken.text("state") == "building" ? order : built;
    if (taken.empty() || place.flag("legacy_fp") || place.flag("legacy")) return {anchor};
    return ColonyLogic::footprint_cells(anchor.x, anchor.y, taken.text("module"), place.flag("rot"));
}

// A task that is no longer there is done.
std::vector<PlanView::Site> PlanView::sites() const {
    std::vector<Site> all;
    for (auto [id, value] : colony_.record("pending")) {
        const Record order = value.record(), task = Clock::task(order.whole("task"));
        const Cell at = ColonyLogic::parse_cell(order.text("cell"));
        if (!ColonyLogic::in_grid(at)) continue;
        all.push_back({at, order.text("module"), order.flag("rot"), !order.flag("upgrade"),
                       task.empty() ? 1 : Clock::task_progress(task), task.empty() ? 0 : Clock::task_remaining(task)});
    }
    return all;
}


// The check is a long one, so it is not made for each picture.
void PlanView::find_valid() {
    const Text wanted = fmt("%s|%s|%d|%d", view_.colony, view_.placing, view_.turned, taken_.size());
    if (wanted == checked_for_ && checked_ >= 0 && time_ - checked_ < VALID_PERIOD) return;

    checked_for_ = wanted;
    checked_ = time_;
    valid_.clear();
    if (view_.placing.empty()) return;
    for (int64_t y = 0; y < ColonyLogic::GRID; ++y)
        for (int64_t x = 0; x < ColonyLogic::GRID; ++x)
            if (entry({x, y}).empty() && ColonyLogic::find_placement(view_.colony, x, y, view_.placing, view_.turned).code.empty())
                valid_.push_back({x, y});
}

void PlanView::find_places() {
    find_valid();
    ghost_.clear();
    const Cell cell = is_valid(hover_) ? hover_ : is_valid(view_.selected) ? view_.selected : Cell{};
    if (!ColonyLogic::in_grid(cell)) return;

    const ColonyLogic::Spot spot = ColonyLogic::find_placement(view_.colony, cell.x, cell.y, view_.placing, view_.turned);
    ghost_turned_ = spot.turned;
    if (spot.code.empty()) ghost_ = ColonyLogic::footprint_cells(spot.at.x, spot.at.y, view_.placing, ghost_turned_);
}

bool PlanView::is_valid(Cell cell) const { return std::find(valid_.begin(), valid_.end(), cell) != valid_.end(); }

bool PlanView::is_wrong(Cell cell) const {
    return ColonyLogic::in_grid(cell) && !view_.placing.empty() && !is_valid(cell) && entry(cell).empty();
}


void PlanView::point_at(Cell cell) {
    if (cell == hover_) return;
    hover_ = cell;
    redraw();
}

void PlanView::press(Cell cell) {
    AudioHub::sfx("tab_switch");
    cell_tapped(cell);
}

// Arrows go from cell to cell, Enter or Space presses.
bool PlanView::walk(const Event& event) {
    if (event.accept() && ColonyLogic::in_grid(hover_)) {
        press(hover_);
        return true;
    }
    const int64_t x = event.pressed(Keys::Right) - event.pressed(Keys::Left), y = event.pressed(Keys::Down) - event.pressed(Keys::Up);
    if (x == 0 && y == 0) return false;

    const Cell from = ColonyLogic::in_grid(hover_) ? hover_ : ColonyLogic::in_grid(view_.selected) ? view_.selected : ColonyLogic::CENTER;
    const Cell to = {from.x + x, from.y + y};
    if (ColonyLogic::in_grid(to)) point_at(to);
    return ColonyLogic::in_grid(to);
}

bool PlanView::input(const Event& event) {
    if (event.kind == Event::KeyPress) return walk(event);
    if (event.kind == Event::Move) {
        point_at(cell_at(event.at));
        return false;
    }
    if (!event.release(Mouse::Left) || event.cancelled || !area().has(event.at)) return event.press(Mouse::Left);

    const Cell cell = pick_at(event.at);
    if (ColonyLogic::in_grid(cell)) press(cell);
    return true;
}

void PlanView::notified(Notice notice) {
    if (notice == Notice::PointerOut) point_at({});
}

// What stands there.
Text PlanView::tooltip_at(Vec2 point) const {
    const Cell cell = pick_at(point);
    const Record taken = entry(cell);
    if (taken.empty() || !view_.placing.empty()) return {};

    const Cell at = taken.has("part_of") ? ColonyLogic::parse_cell(taken.text("part_of")) : cell;
    const Text name = ColonyTexts::building(entry(at).text("module"));
    if (taken.text("state") == "building") return name + " · " + tr("col.card.constructing");
    return name + " · " + fill(tr("colonyui.level"), {{"n", record(at).whole("level", 1)}});
}
