#include "screens/colony/ColonyGrid.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/text.h"
#include "kit/Shapes.h"
#include "rules/core/Clock.h"
#include "screens/colony/BuildingArt.h"
#include "screens/colony/BuildingPlans.h"
#include "screens/colony/ColonyGround.h"
#include "screens/colony/ColonyTexts.h"

namespace {

constexpr double FRAME = 1.0 / 20, VALID_PERIOD = 0.5, FX_PERIOD = 0.1;

float pulse(double time) { return 0.5f + 0.5f * float(std::sin(3.4 * time)); }

Record pending_of(const Record& colony, int64_t task) { return colony.record("pending").record(text::number(double(task))); }

}


ColonyGrid::ColonyGrid() { pointer(Pointer::Stop).clip(true, 10); }

void ColonyGrid::build() {
    ground_ = &add<ColonyGround>().cover();
    ground_->behind(true);
}

void ColonyGrid::view(const View& view) {
    if (!(view == view_)) checked_ = -1;
    view_ = view;
    refresh();
}

void ColonyGrid::refresh() {
    if (!ground_) return;

    plan_ = ColonyPlan::fit(size());
    colony_ = ColonyLogic::get_colony(view_.colony);
    taken_ = colony_.empty() ? Record() : ColonyLogic::occupancy(view_.colony);
    ground_->show_colony(colony_, plan_);
    redraw();
}

void ColonyGrid::resized() { refresh(); }

void ColonyGrid::step(double dt) {
    if (!visible_in_tree()) return;

    time_ += dt;
    waited_ += dt;
    if (waited_ < FRAME) return;
    waited_ = 0;
    track();
    redraw();
}

// What began, ended or vanished since the last look. Another colony begins with a clean slate.
void ColonyGrid::track() {
    if (colony_.empty() || time_ - tracked_ < FX_PERIOD) return;

    tracked_ = time_;
    if (effects_.place() != view_.colony) effects_.reset(view_.colony);
    effects_.update(BuildFx::snapshot(colony_), time_);
}

double ColonyGrid::time_at(Cell cell) const { return time_ + 1.7 * double(cell.x) + 2.9 * double(cell.y); }

void ColonyGrid::each_back_to_front(const std::function<void(Cell)>& visit) const {
    for (int64_t row = 0; row <= 2 * ColonyLogic::GRID - 2; ++row)
        for (int64_t x = 0; x < ColonyLogic::GRID; ++x)
            if (Cell cell{x, row - x}; ColonyLogic::in_grid(cell)) visit(cell);
}


// The cells where what is being placed may go. The check is a long one, so it is not made for each picture.
void ColonyGrid::find_valid() {
    const Text wanted = fmt("%s|%s|%d|%d", view_.colony, view_.placing, view_.turned, taken_.size());
    if (wanted == checked_for_ && checked_ >= 0 && time_ - checked_ < VALID_PERIOD) return;

    checked_for_ = wanted;
    checked_ = time_;
    valid_.clear();
    if (view_.placing.empty()) return;
    each_back_to_front([this](Cell cell) {
        if (taken_.has(ColonyLogic::cell_key(cell.x, cell.y))) return;
        if (ColonyLogic::find_placement(view_.colony, cell.x, cell.y, view_.placing, view_.turned).text("code").empty()) valid_.push_back(cell);
    });
}

bool ColonyGrid::is_valid(Cell cell) const { return std::find(valid_.begin(), valid_.end(), cell) != valid_.end(); }

void ColonyGrid::find_ghost() {
    ghost_.clear();
    const Cell cell = is_valid(hover_) ? hover_ : is_valid(view_.selected) ? view_.selected : Cell{};
    if (!ColonyLogic::in_grid(cell)) return;

    const Record place = ColonyLogic::find_placement(view_.colony, cell.x, cell.y, view_.placing, view_.turned);
    if (place.text("code").empty()) ghost_ = ColonyLogic::footprint_cells(place.whole("x"), place.whole("y"), view_.placing, place.flag("rot"));
}

// The middle of all the cells that the building covers.
Vec2 ColonyGrid::foot_of(Cell cell, const Record& entry) const {
    const Record built = colony_.record("cells").record(ColonyLogic::cell_key(cell.x, cell.y));
    const Record record = entry.text("state") == "building" ? pending_of(colony_, entry.whole("task")) : built;
    if (record.flag("legacy_fp") || record.flag("legacy")) return plan_.centre(cell);
    return plan_.centre(ColonyLogic::footprint_cells(cell.x, cell.y, entry.text("module"), record.flag("rot")));
}

// A free cell behind a tall building belongs to the building: that is what the player sees there.
ColonyGrid::Cell ColonyGrid::pick_at(Vec2 point) const {
    const Cell under = plan_.cell_at(point);
    const bool inside = ColonyLogic::in_grid(under);
    if (colony_.empty() || !view_.placing.empty() || (inside && taken_.has(ColonyLogic::cell_key(under.x, under.y)))) return under;

    Cell found = under;
    each_back_to_front([&](Cell cell) {
        const Record entry = taken_.record(ColonyLogic::cell_key(cell.x, cell.y));
        if (entry.empty() || entry.has("part_of") || (inside && cell.x + cell.y <= under.x + under.y)) return;

        const Vec2 foot = foot_of(cell, entry);
        const float high = BuildingArt::height(entry.text("module"), ColonyLogic::level_at(view_.colony, cell.x, cell.y), plan_.tile);
        const bool covers = std::abs(point.x - foot.x) <= 0.4f * plan_.tile && point.y >= foot.y - high - 0.05f * plan_.tile && point.y <= foot.y + 0.2f * plan_.tile;
        if (covers) found = cell;                      // the last one stands in front
    });
    return found;
}

bool ColonyGrid::input(const Event& event) {
    if (event.kind == Event::Move) {
        if (const Cell cell = plan_.cell_at(event.at); cell != hover_) {
            hover_ = cell;
            redraw();
        }
        return false;
    }
    if (!event.release(Mouse::Left) || event.cancelled || !area().has(event.at)) return event.press(Mouse::Left);

    const Cell cell = pick_at(event.at);
    if (ColonyLogic::in_grid(cell)) cell_tapped(cell);
    return true;
}

void ColonyGrid::notified(Notice notice) {
    if (notice != Notice::PointerOut) return;
    hover_ = {};
    redraw();
}


void ColonyGrid::draw(Canvas& canvas) {
    if (colony_.empty()) return;

    find_valid();
    find_ghost();
    sites_.clear();
    draw_pulses(canvas);
    draw_marks(canvas);
    each_back_to_front([&](Cell cell) { draw_cell(canvas, cell); });
    for (int number : {0, 1}) draw_drone(canvas, number);
    for (const Site& site : sites_) draw_site(canvas, site);
    for (const BuildFx::Effect& effect : effects_.effects()) draw_effect(canvas, effect);
}

// Supplies on their way to the command centre.
void ColonyGrid::draw_pulses(Canvas& canvas) {
    const float width = std::max(2.0f, 0.06f * plan_.tile);
    for (auto [at, value] : colony_.record("cells")) {
        const Record cell = value.record();
        const Cell from = ColonyLogic::parse_cell(at);
        if (from == ColonyLogic::CENTER || cell.has("part_of")) continue;

        const auto route = ColonyGround::conduit(plan_, from);
        const float first = route[0].distance(route[1]), second = route[1].distance(route[2]);
        const double turns = 0.35 * time_ + 0.37 * double(from.x) + 0.61 * double(from.y);
        const float way = float(turns - std::floor(turns)) * (first + second);
        const Vec2 dot = way < first ? route[0].lerp(route[1], way / first) : route[1].lerp(route[2], (way - first) / std::max(second, 1.0f));
        const Colour colour = ColonyGround::conduit_colour(cell.text("module")).lightened(0.6f);
        canvas.disc(dot, 2.2f * width, colour.with_alpha(0.18f));
        canvas.disc(dot, 0.9f * width, colour.with_alpha(0.95f));
    }
}

void ColonyGrid::draw_cell_outline(Canvas& canvas, const std::vector<Cell>& cells, const Colour& colour, float width, float glow) {
    for (Cell cell : cells)
        if (ColonyLogic::in_grid(cell)) UiKit::draw_glow_outline(canvas, plan_.diamond(cell), colour, width, glow, 3);
}

void ColonyGrid::draw_marks(Canvas& canvas) {
    const float p = pulse(time_);
    for (Cell cell : valid_) {
        canvas.polygon(plan_.diamond(cell), palette::CYAN.with_alpha(0.09f + 0.08f * p));
        canvas.polyline(plan_.diamond(cell), palette::CYAN.with_alpha(0.35f + 0.25f * p), 1.2f, true);
    }
    if (ColonyLogic::in_grid(hover_)) {
        const bool wrong = !view_.placing.empty() && !is_valid(hover_) && !taken_.has(ColonyLogic::cell_key(hover_.x, hover_.y));
        canvas.polyline(plan_.diamond(hover_), (wrong ? palette::RED : palette::WHITE).with_alpha(0.55f), 1.5f, true);
    }
    draw_cell_outline(canvas, {view_.recommended}, palette::CYAN, 1.8f, 0.5f + 0.7f * p);
    draw_cell_outline(canvas, ghost_, palette::CYAN, 1.6f, 0.7f + 0.4f * p);

    std::vector<Cell> chosen = {view_.selected};
    const Record cell = colony_.record("cells").record(ColonyLogic::cell_key(view_.selected.x, view_.selected.y));
    if (ColonyLogic::in_grid(view_.selected) && ColonyLogic::cells_of(cell.text("module")) > 1 && !cell.flag("legacy_fp"))
        chosen = ColonyLogic::footprint_cells(view_.selected.x, view_.selected.y, cell.text("module"), cell.flag("rot"));
    draw_cell_outline(canvas, chosen, palette::CYAN, 2, 0.8f + 0.6f * p);
}

void ColonyGrid::draw_cell(Canvas& canvas, Cell cell) {
    if (!ghost_.empty() && ghost_.front() == cell)
        BuildingArt::draw(canvas, plan_.centre(ghost_), plan_.tile, view_.placing, 1, time_, BuildingArt::State::Preview);

    const Record entry = taken_.record(ColonyLogic::cell_key(cell.x, cell.y));
    if (entry.empty() || entry.has("part_of")) return;

    const Text id = entry.text("module");
    const Vec2 foot = foot_of(cell, entry);
    if (entry.text("state") == "building") {
        const Record task = Clock::task(entry.whole("task"));
        const double progress = task.empty() ? 1 : Clock::task_progress(task);
        BuildingArt::draw(canvas, foot, plan_.tile, id, 1, time_at(cell), BuildingArt::State::Rising, progress);
        const Record order = pending_of(colony_, entry.whole("task"));
        sites_.push_back({foot - Vec2{0, 0.55f * plan_.tile}, progress, task.empty() ? 0 : Clock::task_remaining(task),
                          ColonyLogic::footprint_cells(cell.x, cell.y, id, order.flag("rot")), ColonyLogic::cell_key(cell.x, cell.y)});
        return;
    }

    // A new building grows a little as it appears.
    const int64_t level = ColonyLogic::level_at(view_.colony, cell.x, cell.y);
    const double shown = effects_.reveal(ColonyLogic::cell_key(cell.x, cell.y), time_);
    const float scale = shown < 0 ? 1 : 0.92f + 0.08f * float(1 - std::pow(1 - shown, 3));
    canvas.push(foot, 0, {scale, scale});
    BuildingArt::draw(canvas, {}, plan_.tile, id, level, time_at(cell), cell == view_.selected ? BuildingArt::State::Selected : BuildingArt::State::Built);
    canvas.pop();
    const Record order = ColonyLogic::upgrading(view_.colony, cell.x, cell.y);
    draw_pips(canvas, foot, id, level, !order.empty());
    if (order.empty()) return;
    const Record task = Clock::task(order.whole("task"));
    sites_.push_back({foot - Vec2{0, 0.35f * plan_.tile}, task.empty() ? 1 : Clock::task_progress(task), task.empty() ? 0 : Clock::task_remaining(task), {}, {}});
}

// One for each level, and one that blinks while the next is on its way.
void ColonyGrid::draw_pips(Canvas& canvas, Vec2 at, const Text& id, int64_t level, bool rising) {
    const float r = std::max(1.6f, 0.028f * plan_.tile);
    const int64_t count = level + rising;
    const Colour colour = BuildingPlans::accent(id).mix(palette::WHITE, 0.3f);
    for (int64_t i = 0; i < count; ++i) {
        const Vec2 c = at + Vec2{(float(i) - float(count - 1) / 2) * 2.8f * r, 0.25f * plan_.tile - 2.6f * r};
        const Vec2 pip[] = {c - Vec2{r, 0}, c - Vec2{0, r}, c + Vec2{r, 0}, c + Vec2{0, r}};
        const float blink = 0.4f + 0.5f * std::abs(float(std::sin(4 * time_)));
        canvas.polygon(pip, i < level ? colour : palette::ORANGE.with_alpha(blink));
    }
}

void ColonyGrid::draw_drone(Canvas& canvas, int number) {
    const float i = float(number), t = float(time_), tile = plan_.tile, size = std::max(3.0f, 0.07f * tile);
    const float phase = t * (0.22f + 0.07f * i) + 2.4f * i, wide = ColonyPlan::N * tile;
    const Vec2 ground = plan_.origin + Vec2{std::cos(phase) * wide * 0.3f, wide * 0.25f + std::sin(1.3f * phase) * wide * 0.13f};
    const Vec2 body = ground - Vec2{0, tile * (1.25f + 0.08f * std::sin(2 * t + i))};
    canvas.ellipse(ground, 0.9f * size, 0.45f * size, {0, 0, 0, 0.22f});
    canvas.ellipse(body, size, 0.35f * size, palette::MUTED.darkened(0.35f));
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 rotor = body + Vec2{1.5f * side * size, -0.3f * size};
        const Vec2 blade = {0.8f * size * std::abs(std::sin(30 * t + i)), 0};
        canvas.line(body, rotor, palette::MUTED.darkened(0.2f), 1.2f);
        canvas.line(rotor - blade, rotor + blade, palette::WHITE.with_alpha(0.5f));
    }
    canvas.disc(body + Vec2{0, 0.3f * size}, 0.3f * size, palette::CYAN.with_alpha(0.6f + 0.4f * std::sin(6 * t + i)));
}

float ColonyGrid::text_size() const { return std::round(clamp(0.17f * plan_.tile, 10.0f, 16.0f)); }

void ColonyGrid::draw_site(Canvas& canvas, const Site& site) {
    if (!site.cells.empty()) {
        const double begun = effects_.phase(site.anchor, BuildFx::Kind::Start, time_);
        const double share = begun < 0 ? 1 : begun / BuildFx::duration(BuildFx::Kind::Start);
        BuildFx::draw_outline(canvas, plan_.outline(site.cells), float(clamp(share, 0.0, 1.0)), time_);
    }
    BuildFx::draw_ring(canvas, site.at, clamp(0.14f * plan_.tile, 8.0f, 17.0f), site.progress, site.seconds, text_size());
}

void ColonyGrid::draw_effect(Canvas& canvas, const BuildFx::Effect& effect) {
    const Cell at = ColonyLogic::parse_cell(effect.cell);
    if (!ColonyLogic::in_grid(at)) return;

    const auto outline = plan_.outline(ColonyLogic::footprint_cells(at.x, at.y, effect.building, effect.turned));
    const double phase = time_ - effect.began;
    if (effect.kind == BuildFx::Kind::Complete) BuildFx::draw_complete(canvas, outline, phase, ColonyTexts::finished_label(effect.building, effect.level), text_size(), 0.5f);
    if (effect.kind == BuildFx::Kind::Upgrade) BuildFx::draw_upgrade(canvas, outline, phase, effect.from, effect.level, text_size());
    if (effect.kind == BuildFx::Kind::Demolish) BuildFx::draw_demolish(canvas, outline, phase, hash_text(effect.cell), 0.5f);
}
