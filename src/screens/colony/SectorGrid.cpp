#include "screens/colony/SectorGrid.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/Type.h"
#include "screens/colony/ColonyTexts.h"

#include <cmath>

namespace {

std::array<Vec2, 4> corners(const Rect& r) { return {r.position(), Vec2{r.right(), r.y}, r.end(), Vec2{r.x, r.bottom()}}; }

float fraction(double value) { return float(value - std::floor(value)); }

}


void SectorGrid::build() {
    ground_ = &add<SectorGround>().cover();
    ground_->behind(true);
    lay_plan_out();
}

// All that the ground shows. A building that is just appearing is left to this view.
Text SectorGrid::signature() const {
    Text all = fmt("%s|%s|%d|%d|%s", view_.colony, colony_.text("body_id"), int64_t(width()), int64_t(height()), translations::locale());
    for (auto [at, value] : taken_) {
        const Record cell = value.record();
        all = all + "|" + at + cell.text("module") + cell.text("state") + (effects_.reveal(at, time_) >= 0 ? "*" : "");
    }
    return all;
}

Footprint SectorGrid::footprint(const Text& building, Cell at, const Rect& room) const {
    return Footprint::of(building, room, SectorPlan::colour(ColonyLogic::sector_of_cell(at.x, at.y)), hash_text(view_.colony) + 7 * at.x + 13 * at.y);
}

void SectorGrid::lay_plan_out() {
    if (!ground_ || colony_.empty()) return;
    const Text now = signature();
    if (now == std::exchange(shown_, now)) return;

    plan_ = SectorPlan::fit(size());
    std::vector<SectorGround::Standing> buildings;
    for (auto [key, value] : taken_) {
        const Record entry = value.record();
        const Cell at = ColonyLogic::parse_cell(key);
        if (entry.has("part_of")) continue;
        const Rect room = plan_.building(cells_of(at));
        buildings.push_back({at, room, footprint(entry.text("module"), at, room), entry.text("state") == "building", effects_.reveal(key, time_) >= 0});
    }
    ground_->show_colony(colony_, taken_, plan_, std::move(buildings));
}

float SectorGrid::text_size() const { return std::floor(clamp(0.16f * plan_.lot_width, 9.0f, 14.0f)); }


void SectorGrid::draw(Canvas& canvas) {
    if (colony_.empty()) return;

    lay_plan_out();
    find_places();
    draw_traffic(canvas);
    const double still = UiKit::reduce_motion() ? 0 : time_;
    for (const SectorGround::Standing& building : ground_->buildings())
        if (!building.is_site)
            for (const Footprint::Item& item : building.footprint.items) Footprint::draw(canvas, item, still);
    draw_places(canvas);
    draw_chosen(canvas);
    draw_badges(canvas);
    draw_ghost(canvas);
    for (const Site& site : sites()) draw_site(canvas, site);
    for (const BuildFx::Effect& effect : effects_.effects()) draw_effect(canvas, effect);
}

// Lights round the decks, cars on the lit streets, and what crosses the bridges.
void SectorGrid::draw_traffic(Canvas& canvas) {
    const double t = UiKit::reduce_motion() ? 0 : time_;
    for (size_t sector = 0; sector < 4; ++sector) {
        const auto border = SectorGround::border(plan_.decks[sector]);
        const Colour colour = ground_->streets()[sector].colour;
        float around = 0;
        for (size_t i = 0; i < border.size(); ++i) around += border[i].distance(border[(i + 1) % border.size()]);
        float way = float(std::fmod(40 * t, std::max(around, 1.0f)));
        for (size_t i = 0; i < border.size(); ++i) {
            const Vec2 a = border[i], b = border[(i + 1) % border.size()];
            const float edge = a.distance(b);
            if (way <= edge) {
                const Vec2 runner = a.lerp(b, way / std::max(edge, 0.001f));
                canvas.disc(runner, 4, colour.with_alpha(0.25f));
                canvas.disc(runner, 1.6f, {1, 1, 1, 0.9f});
                break;
            }
            way -= edge;
        }
    }
    for (const SectorGround::Street& street : ground_->streets()) {
        const size_t segments = street.segments.size() / 2;
        for (size_t car = 0; car < std::min<size_t>(segments, 7); ++car) {
            const size_t ride = (5 * car + 3) % segments;
            const float phase = float(std::fmod(t * (0.18 + 0.05 * double(car % 3)) + 0.37 * double(car), 2.0));
            const Vec2 at = street.segments[2 * ride].lerp(street.segments[2 * ride + 1], phase <= 1 ? phase : 2 - phase);
            canvas.disc(at, std::max(1.4f, 0.2f * plan_.road), street.colour.lightened(0.5f).with_alpha(0.95f));
        }
    }
    for (const SectorGround::Bridge& bridge : ground_->bridges())
        for (double start : {0.0, 0.5}) {
            const float u = fraction(0.45 * t + start);
            canvas.disc(bridge.from.lerp(bridge.to, u), 1.8f, bridge.first.mix(bridge.second, u).lightened(0.4f));
        }
}

void SectorGrid::draw_places(Canvas& canvas) {
    if (view_.placing.empty()) return;

    const Text sector = ColonyLogic::sector_for_building(view_.placing);
    const Colour colour = SectorPlan::colour(sector);
    const int64_t deck = ColonyLogic::SECTORS.find(sector);
    if (deck >= 0) canvas.rect_outline(plan_.decks[size_t(deck)].grown(-1), colour.with_alpha(0.35f + 0.4f * pulse()), 2);
    for (Cell cell : valid_) {
        canvas.rect(plan_.pad(cell), colour.with_alpha(0.06f + 0.1f * pulse()));
        canvas.rect_outline(plan_.pad(cell), colour.with_alpha(0.45f + 0.45f * pulse()), 1.5f);
    }
}

void SectorGrid::draw_chosen(Canvas& canvas) {
    if (ColonyLogic::in_grid(hover_)) canvas.rect_outline(plan_.pad(hover_).grown(1), (is_wrong(hover_) ? palette::RED : palette::WHITE).with_alpha(0.6f), 1.5f);
    if (ColonyLogic::in_grid(view_.recommended)) {
        const Rect pad = plan_.pad(view_.recommended).grown(1);
        canvas.rect(pad, palette::CYAN.with_alpha(0.12f + 0.14f * pulse()));
        canvas.rect_outline(pad, palette::CYAN.with_alpha(0.6f + 0.4f * pulse()), 2);
    }
    if (!ColonyLogic::in_grid(view_.selected)) return;

    const Rect chosen = plan_.building(cells_of(view_.selected)).grown(2);
    canvas.rect_outline(chosen.grown(2), palette::CYAN.with_alpha(0.18f + 0.2f * pulse()), 4);
    canvas.rect_outline(chosen.grown(1), {0.01f, 0.03f, 0.06f, 0.9f}, 4);
    canvas.rect_outline(chosen, palette::CYAN.with_alpha(0.95f), 2);
}

// The level, from the second on, or with an arrow while the next is on its way.
void SectorGrid::draw_badges(Canvas& canvas) {
    const float size = std::floor(clamp(0.17f * plan_.lot_width, 9.0f, 15.0f));
    for (const SectorGround::Standing& building : ground_->buildings()) {
        if (building.is_site) continue;
        const int64_t level = record(building.at).whole("level", 1);
        const bool rising = !ColonyLogic::upgrading(view_.colony, building.at.x, building.at.y).empty();
        const Text key = ColonyLogic::cell_key(building.at.x, building.at.y);
        if ((level < 2 && !rising) || effects_.phase(key, BuildFx::Kind::Upgrade, time_) >= 0) continue;

        const float wide = (rising ? 1.7f : 1.0f) * size;
        const Rect badge = {building.room.right() - 4 - wide, building.room.y + 4, wide, 1.3f * size};
        canvas.rect(badge, {0.02f, 0.03f, 0.05f, 0.85f});
        const Text text = fmt(rising ? "%d▲" : "%d", level);
        canvas.text(UiKit::FONT_MONO, {badge.x, badge.center().y + 0.36f * size}, text.view(), size, rising ? palette::ORANGE : palette::CYAN, Align::Center, wide);
    }
}

void SectorGrid::draw_ghost(Canvas& canvas) {
    if (ghost_.empty()) return;
    const Rect room = plan_.building(ghost_);
    canvas.picture(footprint(view_.placing, ghost_.front(), room).body, {}, {1, 1, 1, 0.4f + 0.15f * pulse()});
}

void SectorGrid::draw_site(Canvas& canvas, const Site& site) {
    const Rect room = plan_.building(cells_of(site.at));
    if (site.is_new) {
        const double begun = effects_.phase(ColonyLogic::cell_key(site.at.x, site.at.y), BuildFx::Kind::Start, time_);
        BuildFx::draw_outline(canvas, corners(room), begun < 0 ? 1 : float(clamp(begun / BuildFx::duration(BuildFx::Kind::Start), 0.0, 1.0)), time_);
    }
    BuildFx::draw_ring(canvas, room.center(), clamp(0.2f * std::min(room.w, room.h), 9.0f, 18.0f), site.progress, site.seconds, text_size());
}

void SectorGrid::draw_effect(Canvas& canvas, const BuildFx::Effect& effect) {
    const Cell at = ColonyLogic::parse_cell(effect.cell);
    if (!ColonyLogic::in_grid(at)) return;

    const Rect room = plan_.building(ColonyLogic::footprint_cells(at.x, at.y, effect.building, effect.turned));
    const double phase = BuildFx::Tracker::phase(effect, time_);
    if (const double shown = effects_.reveal(effect.cell, time_); shown >= 0 && effect.kind == BuildFx::Kind::Complete) {
        const float scale = 0.92f + 0.08f * float(1 - std::pow(1 - shown, 3)), strength = float(clamp(1.6 * shown, 0.0, 1.0));
        canvas.push(room.center() * (1 - scale), 0, {scale, scale});
        canvas.picture(footprint(effect.building, at, room).body, {}, {1, 1, 1, strength});
        canvas.pop();
    }
    if (effect.kind == BuildFx::Kind::Complete) BuildFx::draw_complete(canvas, corners(room), phase, ColonyTexts::finished_label(effect.building, effect.level), text_size());
    if (effect.kind == BuildFx::Kind::Upgrade) BuildFx::draw_upgrade(canvas, corners(room), phase, effect.from, effect.level, text_size());
    if (effect.kind == BuildFx::Kind::Demolish) BuildFx::draw_demolish(canvas, corners(room), phase, hash_text(effect.cell));
}
