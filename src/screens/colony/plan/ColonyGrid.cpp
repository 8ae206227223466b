#include "screens/colony/plan/ColonyGrid.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "rules/core/Clock.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/art/BuildingPlans.h"
#include "screens/colony/art/ColonyGround.h"

void ColonyGrid::build() {
    PlanView::build();
    ground_ = &add<ColonyGround>().cover();
    ground_->behind(true);
    lay_plan_out();
}

void ColonyGrid::lay_plan_out() {
    if (!ground_) return;
    plan_ = ColonyPlan::fit(size());
    ground_->show_colony(colony_, plan_);
}

double ColonyGrid::time_at(Cell cell) const { return clock() + 1.7 * double(cell.x) + 2.9 * double(cell.y); }

void ColonyGrid::each_back_to_front(const std::function<void(Cell)>& visit) const {
    for (int64_t row = 0; row <= 2 * ColonyLogic::GRID - 2; ++row)
        for (int64_t x = 0; x < ColonyLogic::GRID; ++x)
            if (Cell cell{x, row - x}; ColonyLogic::in_grid(cell)) visit(cell);
}


// A free cell behind a tall building belongs to the building: that is what the player sees there.
Cell ColonyGrid::pick_at(Vec2 point) const {
    const Cell under = plan_.cell_at(point);
    const bool inside = ColonyLogic::in_grid(under);
    if (colony_.empty() || !view_.placing.empty() || (inside && !colony_.is_free(under))) return under;

    Cell found = under;
    each_back_to_front([&](Cell cell) {
        const ColonyLogic::Standing* building = colony_.on(cell);
        if (!building || building->at != cell || (inside && cell.x + cell.y <= under.x + under.y)) return;

        const Vec2 foot = plan_.centre(cells_of(cell));
        const float high = BuildingArt::height(building->module, building->level, plan_.tile);
        const Rect drawn = {foot.x - 0.4f * plan_.tile, foot.y - high - 0.05f * plan_.tile, 0.8f * plan_.tile, high + 0.25f * plan_.tile};
        if (drawn.has(point)) found = cell;            // the last one stands in front
    });
    return found;
}


void ColonyGrid::draw(Canvas& canvas) {
    if (colony_.empty()) return;

    find_places();
    draw_pulses(canvas);
    draw_marks(canvas);
    each_back_to_front([&](Cell cell) { draw_cell(canvas, cell); });
    for (int number : {0, 1}) draw_drone(canvas, number);
    for (const BuildFx::Effect& effect : effects_.effects()) draw_effect(canvas, effect);
}

// Supplies on their way to the command centre.
void ColonyGrid::draw_pulses(Canvas& canvas) {
    const float width = std::max(2.0f, 0.06f * plan_.tile);
    for (const ColonyLogic::Standing& building : colony_.buildings) {
        const Cell from = building.at;
        if (building.rising || from == ColonyLogic::CENTER) continue;

        const auto route = ColonyGround::conduit(plan_, from);
        const float first = route[0].distance(route[1]), second = route[1].distance(route[2]);
        const double turns = 0.35 * clock() + 0.37 * double(from.x) + 0.61 * double(from.y);
        const float way = float(turns - std::floor(turns)) * (first + second);
        const Vec2 dot = way < first ? route[0].lerp(route[1], way / first)
            : route[1].lerp(route[2], (way - first) / std::max(second, 1.0f));
        const Colour colour = ColonyGround::conduit_colour(building.module).lightened(0.6f);
        canvas.disc(dot, 2.2f * width, colour.with_alpha(0.18f));
        canvas.disc(dot, 0.9f * width, colour.with_alpha(0.95f));
    }
}

void ColonyGrid::draw_outlines(Canvas& canvas, const Cells& cells, float width, float glow) {
    for (Cell cell : cells)
        if (ColonyLogic::in_grid(cell)) UiKit::draw_glow_outline(canvas, plan_.diamond(cell), palette::CYAN, width, glow, 3);
}

void ColonyGrid::draw_marks(Canvas& canvas) {
    const float p = pulse();
    for (Cell cell : valid_) {
        canvas.polygon(plan_.diamond(cell), palette::CYAN.with_alpha(0.09f + 0.08f * p));
        canvas.polyline(plan_.diamond(cell), palette::CYAN.with_alpha(0.35f + 0.25f * p), 1.2f, true);
    }
    if (ColonyLogic::in_grid(hover_)) {
        canvas.polyline(plan_.diamond(hover_), (is_wrong(hover_) ? palette::RED : palette::WHITE).with_alpha(0.55f), 1.5f, true);
    }
    draw_outlines(canvas, {view_.recommended}, 1.8f, 0.5f + 0.7f * p);
    draw_outlines(canvas, ghost_, 1.6f, 0.7f + 0.4f * p);
    draw_outlines(canvas, cells_of(view_.selected), 2, 0.8f + 0.6f * p);
}

void ColonyGrid::draw_cell(Canvas& canvas, Cell cell) {
    if (!ghost_.empty() && ghost_.front() == cell)
        BuildingArt::draw(canvas, plan_.centre(ghost_), plan_.tile, view_.placing, 1, clock(), BuildingArt::State::Preview);

    const ColonyLogic::Standing* building = colony_.on(cell);
    if (!building || building->at != cell) return;

    const Vec2 foot = plan_.centre(building->cells());
    if (building->rising) {
        BuildingArt::draw(canvas, foot, plan_.tile, building->module, 1, time_at(cell), BuildingArt::State::Rising,
                          Clock::task_progress(Clock::task(building->task)));
        return;
    }

    // A new building grows a little as it appears.
    const double shown = effects_.reveal(cell, time_);
    const float scale = shown < 0 ? 1 : 0.92f + 0.08f * float(1 - std::pow(1 - shown, 3));
    canvas.push(foot, 0, {scale, scale});
    const auto state = cell == view_.selected ? BuildingArt::State::Selected : BuildingArt::State::Built;
    BuildingArt::draw(canvas, {}, plan_.tile, building->module, building->level, time_at(cell), state);
    canvas.pop();
    draw_pips(canvas, foot, building->module, building->level, building->task > 0);
}

// One for each level, and one that blinks while the next is on its way.
void ColonyGrid::draw_pips(Canvas& canvas, Vec2 at, const Text& id, int64_t level, bool rising) {
    const float r = std::max(1.6f, 0.028f * plan_.tile);
    const int64_t count = level + rising;
    const Colour colour = BuildingPlans::accent(id).mix(palette::WHITE, 0.3f);
    for (int64_t i = 0; i < count; ++i) {
        const Vec2 c = at + Vec2{(float(i) - float(count - 1) / 2) * 2.8f * r, 0.25f * plan_.tile - 2.6f * r};
        const Vec2 pip[] = {c - Vec2{r, 0}, c - Vec2{0, r}, c + Vec2{r, 0}, c + Vec2{0, r}};
        const float blink = 0.4f + 0.5f * std::abs(float(std::sin(4 * clock())));
        canvas.polygon(pip, i < level ? colour : palette::ORANGE.with_alpha(blink));
    }
}

void ColonyGrid::draw_drone(Canvas& canvas, int number) {
    const float i = float(number), t = float(clock()), tile = plan_.tile, size = std::max(3.0f, 0.07f * tile);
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

float ColonyGrid::text_size() const { return std::round(UiKit::on_phone(11, clamp(0.17f * plan_.tile, 10.0f, 16.0f))); }

float ColonyGrid::ring_radius() const { return clamp(0.14f * plan_.tile, 8.0f, 17.0f); }

Vec2 ColonyGrid::ring_at(const Site& site) const {
    return plan_.centre(cells_of(site.at)) - Vec2{0, (site.is_new ? 0.55f : 0.35f) * plan_.tile};
}

// What would lie on the ring or the time of a site in front is left to the list of works.
bool ColonyGrid::has_room_for_time(const Site& site) const {
    auto time_of = [this](const Site& one) {
        const float wide = UiKit::FONT_MONO.width(BuildFx::time_left(one.seconds), text_size());
        return Rect(ring_at(one) + Vec2{-wide / 2, ring_radius()}, {wide, 1.5f * text_size()});
    };
    const Rect time = time_of(site);
    if (UiKit::is_handheld() && time.w >= 0.8f * plan_.tile) return false;

    const std::vector<Site> all = sites();
    return std::none_of(all.begin(), all.end(), [&](const Site& other) {
        const Vec2 ring = ring_at(other);
        return ring.y > ring_at(site).y && (time.overlaps(Rect(ring, {}).grown(ring_radius())) || time.overlaps(time_of(other)));
    });
}

void ColonyGrid::draw_site(Canvas& canvas, const Site& site) {
    if (site.is_new) BuildFx::draw_outline(canvas, plan_.outline(cells_of(site.at)), float(effects_.begun(site.at, time_)), time_);
    BuildFx::draw_ring(canvas, ring_at(site), ring_radius(), site.progress, site.seconds, has_room_for_time(site) ? text_size() : 0);
}

void ColonyGrid::draw_effect(Canvas& canvas, const BuildFx::Effect& effect) {
    if (!ColonyLogic::in_grid(effect.at)) return;

    const auto outline = plan_.outline(ColonyLogic::footprint_cells(effect.at, effect.building, effect.turned));
    const Text label = ColonyTexts::finished_label(colony_.place, {effect.building, effect.at, effect.level});
    BuildFx::draw_end(canvas, outline, effect, time_, label, text_size(), 0.5f);
}
