#include "screens/planetary_ops/ConstructionCamera.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "platform/canvas/Material.h"
#include "platform/tree/Stage.h"
#include "screens/planetary_ops/CommandKit.h"
#include "screens/planetary_ops/FieldBrush.h"

namespace {

using Landing::Drones;

constexpr double SAMPLE = 0.05, STAYS = 1.5;

}

void ConstructionCamera::build() {
    backdrop(true);                                    // the field as it stands now is what the lens reads
    auto& panel = add<Panel>();
    panel_ = &panel;
    CommandKit::surface(panel, 8).pointer(Pointer::Stop);
    auto& column = panel.add<Column>(4);
    auto& head = column.add<Row>(6);
    head.add<Label>(tr("surface.cam.title") + " · 3×").font(UiKit::FONT_BOLD).font_size(14).colour(Colour::hex(0x9ccdd8)).expand();
    auto& close = head.add<Button>("×");
    CommandKit::button(close).min_size(44, 44).tooltip(tr("ui.orbs.close"));
    close.pressed.connect(this, [this] { free(); });

    feed_ = &column.add<ColourRect>();
    feed_->material(Material::of("construction_lens"));
    bar_ = &column.add<ProgressBar>(100.0f).min_height(5);
    StyleBox track, filled;
    track.fill = Colour::hex(0x0a1820);
    filled.fill = FieldColours::LIME;
    bar_->look(track, filled);
    state_ = &column.add<Label>().font_size(13).wrap();
    stock_ = &column.add<Label>().font(UiKit::FONT_MONO).font_size(12).colour(Colour::hex(0x9fb4c0)).wrap();
    close.grab_focus();
    later([this] { sample(); });
}

void ConstructionCamera::step(double dt) {
    if (!UiKit::reduce_motion() && !field_.paused) clock_ += dt;
    if ((interval_ -= dt) <= 0) {
        interval_ = SAMPLE;
        sample();
    }
    if (field_.drone_state == Drones::Docked && !field_.paused && (docked_ += dt) >= STAYS) free();
}

bool ConstructionCamera::input_first(const Event& event) {
    if (!event.cancel()) return false;
    free();
    return true;
}

void ConstructionCamera::sample() {
    if (!map_) return free();
    const Rect region = map_->window_rect();
    const Vec2 screen = stage().size();
    if (region.w < 1 || region.h < 1 || screen.x < 1) return;

    show_state();
    // a large window shows larger buildings, so its monitor grows too: the whole site must fit
    const float factor = std::max(1.0f, UiKit::px(1)), grown = std::max(1.0f, map_->span() / 85);
    const float inner = clamp(region.w / factor - 10, 150.0f, 292 * grown), width = inner * factor;
    feed_->min_size(inner - 16, clamp(region.h / factor * 0.41f, 62.0f, 170 * grown));
    const float height = panel_->least_height(width);
    const float x = field_.drone_site.x > 0.5f ? region.x + 4 * factor : region.right() - width - 4 * factor;
    const float y = std::min(region.y + 4 * factor, screen.y - height - 3);
    const Rect own = window_rect();
    panel_->zoom(factor).rect({std::max(x, 0.0f) - own.x, std::max(y, 0.0f) - own.y, width, height});
    aim(region, feed_->size() * factor);
}

void ConstructionCamera::aim(const Rect& region, Vec2 feed) {
    Vec2 point = field_.drone_site;
    const std::vector<Vec2> drones = field_.construction_drones();
    const bool flying = field_.drone_state == Drones::Outbound || field_.drone_state == Drones::Return;
    if (flying && drones.size() > 1) point = (drones[0] + drones[1]) / 2;

    const Vec2 screen = stage().size();
    const Vec2 half = {std::min(feed.x / (2 * ZOOM), 0.48f * region.w), std::min(feed.y / (2 * ZOOM), 0.48f * region.h)};
    Vec2 middle = region.position() + region.size() * point - Vec2{0, 0.36f * map_->span()};
    middle = {clamp(middle.x, region.x + half.x, region.right() - half.x), clamp(middle.y, region.y + half.y, region.bottom() - half.y)};
    const auto& lens = feed_->material();
    lens->set("focus", middle / screen);
    lens->set("half_span", half / screen);
    lens->set("bounds_min", (region.position() + Vec2{1, 1}) / screen);
    lens->set("bounds_max", (region.end() - Vec2{1, 1}) / screen);
    lens->set("clock_seconds", float(clock_));
}

void ConstructionCamera::show_state() {
    const int prepared = int(std::round(100 * field_.construction_site_prep)), stage = field_.construction_stage();
    const Drones drones = field_.drone_state;
    const bool done = drones == Drones::Return || drones == Drones::Docked;
    if (drones == Drones::Outbound) state_->text(joined({tr("surface.cam.outbound"), fmt_percent(prepared)}));
    else if (done) state_->text(tr("surface.cam." + word_of(drones)));
    else state_->text(stage > 0 ? fmt(tr("surface.cam.stage"), stage) : fmt(tr("surface.cam.prep"), prepared));
    bar_->value(done ? 100 : stage > 0 ? 100 * field_.construction_fraction() : 100 * field_.construction_site_prep);
    stock_->text(fmt(tr("surface.cam.stock"), field_.delivered, field_.balance));
}
