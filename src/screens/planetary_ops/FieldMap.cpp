#include "screens/planetary_ops/FieldMap.h"

#include "base/numbers.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "platform/canvas/Material.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "screens/planetary_ops/ExplorationFog.h"
#include "screens/planetary_ops/FieldBrush.h"

using namespace Landing;

namespace {

constexpr float TAP_DRIFT = 20, CLICK_DRIFT = 16, PICK = 28;
constexpr float HOLD = 0.45f;

FieldBrush brush_of(Canvas& canvas, const Field& field, const FieldMotion& motion, Vec2 size) {
    return {canvas, field, motion, size, FieldBrush::span_of(size), UiKit::reduce_motion()};
}

}

FieldMap::FieldMap(const Field& field) : field_(field) { pointer(Pointer::Stop).min_height(132).clip(); }

void FieldMap::build() {
    auto ground = [this, &look = WorldLook::of(field_.biome)](Canvas& canvas, Vec2 size) {
        SpaceBuilderArt::cover(canvas, FieldArt::get().terrain.cell(field_.biome), {{}, size}, look.ground);
    };
    ground_ = &add<Drawing>(ground).cover().behind();
    const auto clouds = Material::of("field_ground");
    clouds->set("vapour", Texture::load("planetary_ops/art/atmospheric-noise.webp"));
    clouds->set("wind", WorldLook::of(field_.biome).wind);
    clouds->set("day", WorldLook::of(field_.biome).day);
    ground_->material(clouds);
    add<ExplorationFog>(field_);
    signs_ = &add<Drawing>([this](Canvas& canvas, Vec2 size) {
        if (size.y > 0) FieldDrawing::signs(brush_of(canvas, field_, motion, size));
    }).cover();
}

float FieldMap::span() const { return FieldBrush::span_of(size()); }

// The ground is drawn once; only the clouds above it move.
void FieldMap::step(double) {
    if (!UiKit::reduce_motion()) ground_->material()->set("clock_seconds", field_.elapsed);
    if (!visible_in_tree() || (motion.time() >= 0 && motion.time() == field_.elapsed)) return;
    motion.sample(field_, size());
    refresh();
}

void FieldMap::refresh() {
    redraw();
    if (signs_) signs_->redraw();
}

void FieldMap::draw(Canvas& canvas) {
    if (size().y <= 0) return;
    const FieldBrush brush = brush_of(canvas, field_, motion, size());
    FieldDrawing::ground(brush);
    FieldDrawing::rival(brush);
    FieldDrawing::help(brush);
    draw_pieces(brush);
    if (brush.still || field_.elapsed >= FieldBrush::ROLL_OUT) FieldDrawing::builders(brush);
    FieldDrawing::bursts(brush);
}

// Who stands further down covers who stands above.
void FieldMap::draw_pieces(const FieldBrush& brush) const {
    struct Piece { Vec2 at; Building building = Building::None; Unit unit = {}; const Field::Hostile* hostile = nullptr; };
    const Field& f = field_;
    std::vector<Piece> pieces = {{Field::BASE, Building::Headquarters}};
    if (brush.still || f.elapsed >= FieldBrush::ROLL_OUT) {
        pieces.push_back({Field::REFINERY - Vec2{0, 0.15f * brush.span / size().y}, Building::Refinery});
        if (brush.knows(Field::GATE) && f.has(Building::Station)) pieces.push_back({Field::GATE, Building::Station});
        for (const FieldOrders::Plan& plan : FieldOrders::STRUCTURES)
            if (f.has(plan.building)) pieces.push_back({plan.site, plan.building});
        for (Unit unit : {Unit::Harvester, Unit::Engineer, Unit::Guard, Unit::Reserve, Unit::Specialist})
            if (const FieldMotion::Pose* pose = motion.pose(unit)) pieces.push_back({pose->stand, Building::None, unit});
        for (const Field::Hostile& hostile : f.hostiles)
            if (brush.sees(hostile.pos)) pieces.push_back({hostile.pos, Building::None, {}, &hostile});
    }
    std::stable_sort(pieces.begin(), pieces.end(), [](const Piece& a, const Piece& b) { return a.at.y < b.at.y; });
    for (const Piece& piece : pieces) {
        if (piece.hostile) FieldDrawing::raider(brush, *piece.hostile);
        else if (piece.building != Building::None) FieldDrawing::structure(brush, piece.building, piece.at);
        else FieldDrawing::vehicle(brush, piece.unit, piece.at);
    }
}

bool FieldMap::input(const Event& event) {
    if (event.touch()) {
        if (event.kind == Event::TouchPress && finger_ < 0) {
            finger_ = event.finger;
            pressed_at_ = event.at;
            pressed_when_ = field_.elapsed;            // its time makes no leaps, however slow a device is
        } else if (event.kind == Event::TouchRelease && event.finger == finger_) {
            finger_ = -1;
            const bool stayed = event.at.distance(pressed_at_) < UiKit::touchable(TAP_DRIFT);
            if (!event.cancelled && stayed) command(event.at, false, true, field_.elapsed - pressed_when_ > HOLD);
        }
        return true;
    }
    if (event.emulated || (event.mouse != Mouse::Left && event.mouse != Mouse::Right)) return false;
    if (event.kind == Event::Press) {
        pressed_at_ = event.at;
        button_ = event.mouse;
    } else if (event.kind == Event::Release && event.mouse == button_) {
        button_ = Mouse::None;
        if (!event.cancelled && event.at.distance(pressed_at_) < CLICK_DRIFT) command(event.at, event.mouse == Mouse::Right, false, false);
    }
    return true;
}

void FieldMap::command(Vec2 at, bool direct, bool touch, bool inspect) {
    if (size().x <= 0 || size().y <= 0) return;
    const Vec2 share = at / size(), point = {clamp(share.x, 0.03f, 0.98f), clamp(share.y, 0.06f, 0.92f)};
    if (field_.selection == Unit::Harvester && !field_.fog.explored(point) && !inspect) return;      // never where nobody has been
    const Vec2 radius = Vec2{UiKit::touchable(PICK), PICK} / size();   // the larger share counts, and reaches far on flat maps
    commanded({direct ? point : unit_under(point, std::max(radius.x, radius.y)), radius, direct, touch, inspect});
}

// Machines are chosen where they are shown, which is beside their buildings when they are at home.
Vec2 FieldMap::unit_under(Vec2 point, float radius) const {
    Vec2 found = point;
    for (Unit unit : {Unit::Harvester, Unit::Engineer, Unit::Guard, Unit::Specialist, Unit::Reserve}) {
        const FieldMotion::Pose* pose = motion.pose(unit);
        const float distance = pose ? pose->stand.distance(point) : radius;
        if (distance < radius) found = pose->position, radius = distance;
    }
    return found;
}
