#include "screens/colony/plan/SectorGrid.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"
#include "screens/colony/ColonyTexts.h"

#include <cmath>

namespace {

constexpr Colour LAMP = Colour::hex(0xffe6b8);

std::array<Vec2, 4> corners(const Rect& r) { return {r.position(), Vec2{r.right(), r.y}, r.end(), Vec2{r.x, r.bottom()}}; }

float fraction(double value) { return float(value - std::floor(value)); }

// Columns and rows that the cells take.
Vec2 extent(const std::vector<Cell>& cells) {
    auto by_x = std::minmax_element(cells.begin(), cells.end(), [](auto a, auto b) { return a.x < b.x; });
    auto by_y = std::minmax_element(cells.begin(), cells.end(), [](auto a, auto b) { return a.y < b.y; });
    return {float(by_x.second->x - by_x.first->x + 1), float(by_y.second->y - by_y.first->y + 1)};
}

// The part of a picture that lies in a window.
void draw_part(Canvas& canvas, const Texture& texture, const Rect& place, const Rect& window, const Colour& tint,
               Blend blend = Blend::Normal) {
    const Rect seen = place.clipped(window);
    if (!texture || seen.empty()) return;
    const Vec2 scale = texture.size() / place.size();
    canvas.texture(texture.cell({(seen.position() - place.position()) * scale, seen.size() * scale}), seen, tint, blend);
}

}


void SectorGrid::build() {
    PlanView::build();
    kept_ = &add<Snapshot>(Vec2{2, 2}).small_copies(false).cover().pointer(Pointer::Ignore);
    kept_->behind(true);
    ground_ = &kept_->add<SectorGround>().cover();
    auto layer = [this](void (SectorGrid::*draw)(Canvas&)) {
        Drawing& drawing = add<Drawing>([this, draw](Canvas& canvas, Vec2) { (this->*draw)(canvas); }).cover();
        drawing.behind(true);
        return &drawing;
    };
    traffic_ = layer(&SectorGrid::draw_traffic);
    roofs_ = layer(&SectorGrid::draw_roofs);
    lay_plan_out();
}

void SectorGrid::step(double dt) {
    PlanView::step(dt);
    if (!stage().beats() || (UiKit::reduce_motion() && time_ - traffic_drawn_ < 0.5)) return;

    if (int64_t(traffic_drawn_) != int64_t(time_)) kept_->render();   // its materials may have arrived since
    traffic_drawn_ = time_;
    traffic_->redraw();
    const auto& buildings = ground_->buildings();
    if (std::any_of(buildings.begin(), buildings.end(), [](const SectorGround::Standing& one) { return one.is_site; })) roofs_->redraw();
}

// All that the ground shows. A building that is just appearing is left to this view.
Text SectorGrid::signature() const {
    Text all = fmt("%s|%s|%d|%d", view_.colony.key(), colony_.body_id, int64_t(width()), int64_t(height()));
    for (const ColonyLogic::Standing& building : colony_.buildings)
        all = all + fmt("|%s%s%d%d%d%d", building.at.key(), building.module, building.level, building.rising, building.task > 0,
                        effects_.reveal(building.at, time_) >= 0);
    return all;
}

void SectorGrid::lay_plan_out() {
    if (!roofs_ || colony_.empty()) return;
    if (!shown_.anew(signature())) return;

    plan_ = SectorPlan::fit(size());
    std::vector<SectorGround::Standing> buildings;
    for (const ColonyLogic::Standing& building : colony_.buildings) {
        const Cells cells = building.cells();
        const Vec2 spread = extent(cells);
        const Roof& roof = Roofs::of(building.module, building.level, spread.y > spread.x);
        buildings.push_back({building.at, plan_.building(cells), spread, roof, building.level, building.rising, building.task > 0,
                             effects_.reveal(building.at, time_) >= 0});
    }
    ground_->show_colony(colony_, plan_, SectorSun::over(colony_.body_id), std::move(buildings));
    kept_->inner_size(size(), stage().scale() * stage().density());
    kept_->render();
    roofs_->redraw();
}

float SectorGrid::text_size() const { return std::floor(UiKit::on_phone(11, clamp(0.16f * plan_.lot_width, 9.0f, 14.0f))); }


void SectorGrid::draw(Canvas& canvas) {
    if (colony_.empty()) return;

    lay_plan_out();
    find_places();
    draw_motions(canvas);
    draw_places(canvas);
    draw_chosen(canvas);
    draw_badges(canvas);
    draw_ghost(canvas);
    for (const BuildFx::Effect& effect : effects_.effects()) draw_effect(canvas, effect);
}

// Lights round the decks, cars on the lit streets, and what crosses the bridges.
void SectorGrid::draw_traffic(Canvas& canvas) {
    if (colony_.empty()) return;

    const double t = clock();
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
            const Vec2 a = street.segments[2 * ride], b = street.segments[2 * ride + 1], at = a.lerp(b, phase <= 1 ? phase : 2 - phase);
            const Vec2 ahead = (b - a).normalized() * (phase <= 1 ? 1 : -1) * std::max(1.8f, 0.24f * plan_.road);
            canvas.line(at - ahead + Vec2{1, 1}, at + ahead + Vec2{1, 1}, {0, 0, 0, 0.4f}, 1.5f * ahead.length());
            canvas.line(at - ahead, at + ahead, street.colour.lightened(0.5f).with_alpha(0.95f), 1.3f * ahead.length());
            canvas.disc(at + ahead * 3, 2.6f * ahead.length(), LAMP.with_alpha(0.25f + 0.5f * ground_->sun().night), LAMP.with_alpha(0));
        }
    }
    for (const SectorGround::Bridge& bridge : ground_->bridges())
        for (double start : {0.0, 0.5}) {
            const float u = fraction(0.45 * t + start);
            canvas.disc(bridge.from.lerp(bridge.to, u), 1.8f, bridge.first.mix(bridge.second, u).lightened(0.4f));
        }
    draw_dust(canvas, t);
}

// The wind carries it along the ravine and over the edges.
void SectorGrid::draw_dust(Canvas& canvas, double t) {
    const float middle = (plan_.decks[0].bottom() + plan_.decks[2].y) / 2, night = ground_->sun().night;
    const Colour dust = ground_->soil().lightened(0.45f).mix_rgb({0.3f, 0.4f, 0.6f}, 0.6f * night);
    for (int i = 0; i < 5; ++i) {
        const float way = fraction(0.011 * t * (1 + 0.25 * i) + 0.23 * i);
        const float strength = 0.17f * (1 - 0.5f * night) * std::min({1.0f, 6 * way, 6 * (1 - way)});
        const Vec2 at = {way * width(), middle + 0.35f * plan_.lot_height * float(std::sin(0.21 * t + 2.1 * i))};
        canvas.push(at, -0.08f, {2.6f, 1});
        canvas.disc({}, plan_.lot_height * (0.22f + 0.06f * float(i % 3)), dust.with_alpha(strength), dust.with_alpha(0));
        canvas.pop();
    }
}

// From the rear to the front, so that each covers what stands behind it.
void SectorGrid::draw_roofs(Canvas& canvas) {
    if (colony_.empty()) return;

    const std::vector<Site> work = sites();
    for (const SectorGround::Standing& building : ground_->buildings()) {
        const auto site = std::find_if(work.begin(), work.end(), [&](const Site& one) { return one.is_new && one.at == building.at; });
        if (site != work.end()) draw_rising(canvas, *site, building.plot);
        else if (!building.is_site && !building.hidden) ground_->draw_building(canvas, building);
    }
    ground_->draw_signs(canvas);
}

// Smoke, beacons, dishes.
void SectorGrid::draw_motions(Canvas& canvas) {
    const double still = clock();
    for (const SectorGround::Standing& building : ground_->buildings()) {
        if (building.is_site || building.hidden) continue;
        const Vec2 lot = Roof::lot(building.plot, building.columns_rows);
        for (const Roof::Item& item : building.roof.items)
            Roofs::draw_item(canvas, item, building.plot.center() + item.at * lot, std::min(lot.x, lot.y), still);
    }
}

// The rest of the settlement steps back, and where it may go there is a cross of light.
void SectorGrid::draw_places(Canvas& canvas) {
    if (view_.placing.empty()) return;

    const Text sector = ColonyLogic::sector_for_building(view_.placing);
    const Colour colour = SectorPlan::colour(sector).lightened(0.25f);
    const int64_t deck = ColonyLogic::SECTORS.find(sector);
    for (int64_t i = 0; i < 4; ++i)
        if (deck >= 0 && i != deck) canvas.rect(plan_.decks[size_t(i)].grown(plan_.rim), {0.01f, 0.015f, 0.035f, 0.5f});
    if (deck >= 0) {
        canvas.rect_outline(plan_.decks[size_t(deck)].grown(-1), colour.with_alpha(0.5f + 0.4f * pulse()), 2);
        ground_->draw_title(canvas, size_t(deck));     // lies on that line
    }
    for (Cell cell : valid_) {
        const Rect pad = plan_.pad(cell);
        const Vec2 arm = {0.09f * std::min(pad.w, pad.h), 0}, c = pad.center();
        canvas.rect(pad, colour.with_alpha(0.13f + 0.12f * pulse()));
        canvas.rect_outline(pad, colour.with_alpha(0.6f + 0.4f * pulse()), 1.5f);
        canvas.line(c - arm, c + arm, colour.with_alpha(0.9f), 2);
        canvas.line(c - arm.across(), c + arm.across(), colour.with_alpha(0.9f), 2);
    }
}

// Red stripes: not here.
void SectorGrid::draw_refusal(Canvas& canvas, const Rect& pad) {
    const float step = std::max(7.0f, std::min(pad.w, pad.h) / 8);
    canvas.rect(pad, palette::RED.with_alpha(0.16f));
    for (float o = step; o < pad.w + pad.h; o += step)
        canvas.line({pad.x + std::max(0.0f, o - pad.h), pad.y + std::min(o, pad.h)},
                    {pad.x + std::min(o, pad.w), pad.y + std::max(0.0f, o - pad.w)}, palette::RED.with_alpha(0.3f), 2);
    canvas.rect_outline(pad, palette::RED.with_alpha(0.95f), 2);
}

void SectorGrid::draw_chosen(Canvas& canvas) {
    if (is_wrong(hover_)) draw_refusal(canvas, plan_.pad(hover_));
    else if (ColonyLogic::in_grid(hover_)) canvas.rect_outline(plan_.pad(hover_).grown(1), palette::WHITE.with_alpha(0.6f), 1.5f);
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
    const float size = std::floor(UiKit::on_phone(11, clamp(0.17f * plan_.lot_width, 9.0f, 15.0f)));
    for (const SectorGround::Standing& building : ground_->buildings()) {
        if (building.is_site) continue;
        if ((building.level < 2 && !building.raised) || effects_.phase(building.at, BuildFx::Kind::Upgrade, time_) >= 0) continue;

        const float wide = (building.raised ? 1.7f : 1.0f) * size;
        const Rect badge = {building.plot.right() - 4 - wide, building.plot.y + 4, wide, 1.3f * size};
        canvas.rect(badge, {0.02f, 0.03f, 0.05f, 0.85f});
        const Text text = fmt(building.raised ? "%d▲" : "%d", building.level);
        canvas.text(UiKit::FONT_MONO, {badge.x, badge.center().y + 0.36f * size}, text.view(), size,
                    building.raised ? palette::ORANGE : palette::CYAN, Align::Center, wide);
    }
}

// Light in the form of what will stand here.
void SectorGrid::draw_ghost(Canvas& canvas) {
    if (ghost_.empty()) return;
    const Vec2 spread = extent(ghost_);
    const Roof& roof = Roofs::of(view_.placing, 1, spread.y > spread.x);
    const Rect place = roof.place(plan_.building(ghost_), spread);
    canvas.texture(roof.day, place, {0.62f, 0.92f, 1, 0.55f + 0.2f * pulse()});
    canvas.texture(roof.light, roof.light_place(plan_.building(ghost_), spread), {0.6f, 0.6f, 0.6f, 1}, Blend::Add);
}

void SectorGrid::draw_site(Canvas& canvas, const Site& site) {
    const Rect plot = plan_.building(cells_of(site.at));
    if (site.is_new) BuildFx::draw_outline(canvas, corners(plot), float(effects_.begun(site.at, time_)), time_);
    const Vec2 time = {UiKit::FONT_MONO.width(BuildFx::time_left(site.seconds), text_size()), 3 * text_size()};
    const bool told = time.x < plot.w && time.y < plot.h;          // else over its neighbours
    BuildFx::draw_ring(canvas, plot.center(), clamp(0.2f * std::min(plot.w, plot.h), 9.0f, 18.0f), site.progress,
                       site.seconds, told ? text_size() : 0);
}

// A line of light climbs over the lot with the work. Below it the building stands, above it there is only its image.
void SectorGrid::draw_rising(Canvas& canvas, const Site& site, const Rect& plot) {
    const Vec2 spread = extent(cells_of(site.at));
    const Roof& roof = Roofs::of(site.building, 1, spread.y > spread.x);
    const Roof& scaffold = Roofs::thing(spread.x * spread.y > 2 ? "site_large" : spread.x > 1 ? "site_long"
                                        : spread.y > 1 ? "site_turned" : "site");
    const SectorSun& sun = ground_->sun();
    const Rect place = roof.place(plot, spread), frame = scaffold.place(plot, spread);
    const float progress = float(clamp(site.progress, 0.0, 1.0)), high = Roof::lot(plot, spread).y, top = place.y + 0.16f * high;
    const float y = plot.bottom() + (top - plot.bottom()) * progress;

    // Its shadow on the neighbours comes when it is finished.
    const Rect built = {place.x, y, plot.right() - place.x, place.bottom() - y};
    canvas.texture(roof.day, place, {0.2f, 0.5f, 0.95f, 0.5f}, Blend::Add);
    draw_part(canvas, roof.day, place, built, sun.tint);
    draw_part(canvas, roof.light, roof.light_place(plot, spread), built, {sun.lamps, sun.lamps, sun.lamps, 1}, Blend::Add);

    // The scaffold grows ahead of the building, and goes when that is nearly done.
    const float stands = std::min(1.0f, 0.2f + 1.7f * progress), there = std::min(1.0f, 9 * (1 - progress));
    const Rect poles = {frame.x, frame.bottom() - stands * frame.h, plot.right() + 0.17f * high - frame.x, stands * frame.h};
    draw_part(canvas, scaffold.day, frame, poles, sun.tint.with_alpha(there));
    if (UiKit::reduce_motion()) return;

    const float tail = std::max(4.0f, 0.13f * plot.h);
    const Vec2 glow[] = {{plot.x, y}, {plot.right(), y}, {plot.right(), y + tail}, {plot.x, y + tail}};
    const Colour bright = palette::CYAN.with_alpha(0.42f), gone = palette::CYAN.with_alpha(0), fades[] = {bright, bright, gone, gone};
    canvas.polygon(glow, fades);
    canvas.line({plot.x, y}, {plot.right(), y}, palette::CYAN.with_alpha(0.35f), 5);
    canvas.line({plot.x, y}, {plot.right(), y}, Colour::hex(0xd6f4ff), 1.6f);
    for (int i = 0; i < 3; ++i) {                      // sparks where the welders are
        const float at = fraction(0.23 * time_ * (1 + 0.4 * i) + 0.37 * i), flash = fraction(7.1 * time_ + 0.31 * i);
        if (flash < 0.45f) canvas.disc({plot.x + at * plot.w, y}, 0.05f * plot.h + 2, {1, 0.93f, 0.75f, 0.9f}, {1, 0.7f, 0.3f, 0});
    }
}

void SectorGrid::draw_effect(Canvas& canvas, const BuildFx::Effect& effect) {
    if (!ColonyLogic::in_grid(effect.at)) return;

    const Cells cells = ColonyLogic::footprint_cells(effect.at, effect.building, effect.turned);
    const Rect plot = plan_.building(cells);
    if (const double shown = effects_.reveal(effect.at, time_); shown >= 0 && effect.kind == BuildFx::Kind::Complete) {
        const float scale = 0.92f + 0.08f * float(1 - std::pow(1 - shown, 3)), strength = float(clamp(1.6 * shown, 0.0, 1.0));
        const Vec2 spread = extent(cells);
        const Roof& roof = Roofs::of(effect.building, effect.level, spread.y > spread.x);
        canvas.push(plot.center() * (1 - scale), 0, {scale, scale});
        Roofs::draw(canvas, roof, plot, spread, ground_->sun().tint.with_alpha(strength), strength);
        canvas.pop();
    }
    const Text label = ColonyTexts::finished_label(colony_.place, {effect.building, effect.at, effect.level});
    BuildFx::draw_end(canvas, corners(plot), effect, time_, label, text_size());
}
