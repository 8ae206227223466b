#include "screens/colony/founding/WorldPreview.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "kit/widgets/Pieces.h"
#include "platform/textures/Texture.h"
#include "platform/tree/Stage.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/body/BodyGlobe.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/art/ColonyGround.h"

#include <cmath>

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr float GLOBE = 84, LINE = 46, LOW = 520;

}


void WorldPreview::build() {
    ground_ = &add<ColonyGround>().cover();
    ground_->behind(true);
    StyleBox box;
    box.fill = {0.02f, 0.03f, 0.06f, 0.62f};
    auto& plate = add<Panel>(box.all_radii(10).all_margins(12)).pointer(Pointer::Ignore);
    plate.anchors({0, 1, 1, 0}, 10, 0, -10, -10).grow(Align::Begin, Align::End);
    words_ = &plate.add<Column>(6);
}

void WorldPreview::show_world(int64_t system, int64_t index) {
    system_ = system;
    index_ = index;
    const Text id = index < 0 ? Text() : SystemGen::body({system, index}).id();
    const Text code = index < 0 ? Text() : ColonyLogic::check_surface_found({system, index});
    if (!shown_.anew(system, index, id, code)) return;

    can_settle_ = !id.empty() && !ColonyTexts::is_final(code);
    land_ = {};
    if (!id.empty()) land_.place = Place{system, index};
    land_.body_id = id;
    land_.habitable = ColonyLogic::is_habitable(id);
    fill_words();
    lay_out_plot();
}

void WorldPreview::resized() {
    const bool low = height() < LOW;
    if (std::exchange(low_, low) != low) fill_words();
    lay_out_plot();
}

void WorldPreview::lay_out_plot() {
    ground_->visible(can_settle_);
    if (can_settle_) ground_->show_colony(land_, ColonyPlan::fit(size()));
    redraw();
}

// The longest line only where there is room for it.
void WorldPreview::fill_words() {
    words_->free_children();
    words_->parent()->visible(index_ >= 0);
    if (index_ < 0) return;

    const StarSystem home = SystemGen::ensure(system_);
    const Body body = home.bodies().at(index_);
    const Text id = body.id(), role = "colony.role." + ColonyLogic::role(id);
    auto& row = words_->add<Row>(14);
    const float side = low_ ? GLOBE : UiKit::touchable(GLOBE);
    auto& globe = row.add<BodyGlobe>().min_size(side, side).center_y();
    globe.show_world(home.bodies(), index_, SystemGen::display_star(home, system_));
    auto& about = row.add<Column>(4).expand_x().center_y();
    line(about, body.name(), low_ ? Role::Title : Role::H1, palette::CYAN);
    line(about, Data::display_name(id) + " · " + labelled(tr("colonyui.role"), tr(role)), Role::Body);
    if (can_settle_ && !low_) line(about, tr(role + ".hint"), Role::Body, palette::WHITE.with_alpha(0.8f));
}


void WorldPreview::step(double dt) {
    if (!visible_in_tree() || UiKit::reduce_motion()) return;
    time_ += dt;
    if (stage().beats()) redraw();
}

void WorldPreview::draw(Canvas& canvas) {
    if (land_.empty()) draw_search(canvas);
    else if (can_settle_) draw_beacon(canvas);
    else ColonyGround::draw_landscape(canvas, land_, size());
}

// A beam runs over land that nobody has seen.
void WorldPreview::draw_search(Canvas& canvas) {
    canvas.rect(area(), {0.01f, 0.02f, 0.05f, 1});
    SpaceBuilderArt::cover(canvas, Texture::load("assets/art/colony_landscape/regolith.webp"), area(), {0.2f, 0.34f, 0.52f, 0.55f});
    for (float x = std::fmod(width() / 2, LINE); x < width(); x += LINE)
        canvas.line({x, 0}, {x, height()}, palette::NEON_BLUE.with_alpha(0.08f));
    for (float y = 0; y < height(); y += LINE) canvas.line({0, y}, {width(), y}, palette::NEON_BLUE.with_alpha(0.08f));

    const float beam = height() * (0.5f - 0.5f * float(std::cos(0.7 * time_ + 1)));
    const Colour clear = palette::CYAN.with_alpha(0), lit = palette::CYAN.with_alpha(0.2f);
    const Vec2 trail[] = {{0, beam - 90}, {width(), beam - 90}, {width(), beam}, {0, beam}};
    const Colour shades[] = {clear, clear, lit, lit};
    canvas.polygon(trail, shades);
    canvas.line({0, beam}, {width(), beam}, palette::CYAN.with_alpha(0.8f), 1.6f);
}

// Where the first building would stand, with a light that leads the ship down.
void WorldPreview::draw_beacon(Canvas& canvas) {
    const ColonyPlan plan = ColonyPlan::fit(size());
    const Vec2 foot = plan.centre(ColonyLogic::CENTER);
    const float tile = plan.tile;
    for (int i = 0; i < 3; ++i) {
        const double turn = time_ / 3 + i / 3.0;
        const float k = float(turn - std::floor(turn));
        canvas.push(foot, 0, {1, 0.5f});
        canvas.circle({}, tile * (0.4f + 1.1f * k), palette::CYAN.with_alpha(0.7f * (1 - k)), 2.5f);
        canvas.pop();
    }
    const float wide = 0.16f * tile, high = std::max(0.0f, foot.y);
    const Colour bright = palette::CYAN.with_alpha(0.3f), clear = palette::CYAN.with_alpha(0);
    const Vec2 beam[] = {foot + Vec2{-wide, 0}, foot + Vec2{-wide / 2, -high}, foot + Vec2{wide / 2, -high}, foot + Vec2{wide, 0}};
    const Colour shades[] = {bright, clear, clear, bright};
    canvas.polygon(beam, shades);
    BuildingArt::draw(canvas, foot, tile, ColonyLogic::CC_ID, 1, time_, BuildingArt::State::Preview);
}
