#include "screens/planetary_ops/FieldMap.h"

#include "base/numbers.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "screens/planetary_ops/ExplorationFog.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/FieldTerrain.h"

namespace {

constexpr float TAP_DRIFT = 20, CLICK_DRIFT = 16, PICK = 28;
constexpr double HOLD = 0.45;

FieldBrush brush_of(Canvas& canvas, const Field& field, const FieldMotion& motion, Vec2 size) {
    return {canvas, field, motion, size, FieldBrush::span_of(size), UiKit::reduce_motion()};
}

}

class FieldMap::Signs : public Fluent<FieldMap::Signs> {
public:
    explicit Signs(const FieldMap& map) : map_(map) { cover().pointer(Pointer::Ignore); }

protected:
    void draw(Canvas& canvas) override {
        if (size().y > 0) FieldDrawing::signs(brush_of(canvas, map_.field_, map_.motion, size()));
    }

private:
    const FieldMap& map_;
};

FieldMap::FieldMap(const Field& field) : field_(field) { pointer(Pointer::Stop).min_height(132).clip(); }

void FieldMap::build() {
    add<FieldTerrain>(field_);
    add<ExplorationFog>(field_);
    signs_ = &add<Signs>(*this);
}

float FieldMap::span() const { return FieldBrush::span_of(size()); }

void FieldMap::step(double) {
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
    struct Piece { Text id; Vec2 at; bool drives; const Field::Hostile* hostile = nullptr; };
    const Field& f = field_;
    std::vector<Piece> pieces = {{"harvester", f.carrier, true}, {"engineer", f.engineer, true}, {"guard", f.guard, true}, {"hq", Field::BASE, false}};
    pieces.push_back({"refinery", Field::REFINERY - Vec2{0, 0.15f * brush.span / size().y}, false});
    for (auto [id, at] : {std::pair{"turret", Field::TURRET}, {"relay", Field::RELAY}, {"workshop", Field::WORKSHOP}})
        if (f.has(id)) pieces.push_back({id, at, false});
    if (f.reserve_ready) pieces.push_back({"reserve", f.reserve, true});
    if (f.specialist_hired) pieces.push_back({"specialist", f.specialist, true});
    if (f.mission == "siege" && brush.knows(Field::GATE)) pieces.push_back({"station", Field::GATE, false});
    for (const Field::Hostile& hostile : f.hostiles)
        if (brush.sees(hostile.pos)) pieces.push_back({"drone", hostile.pos, true, &hostile});

    for (Piece& piece : pieces)
        if (const FieldMotion::Pose* pose = motion.pose(piece.id)) piece.at = pose->stand;
    std::stable_sort(pieces.begin(), pieces.end(), [](const Piece& a, const Piece& b) { return a.at.y < b.at.y; });
    if (!brush.still && f.elapsed < FieldBrush::ROLL_OUT) std::erase_if(pieces, [](const Piece& piece) { return piece.id != "hq"; });
    for (const Piece& piece : pieces) {
        if (piece.drives) FieldDrawing::vehicle(brush, piece.id, piece.at, piece.hostile);
        else FieldDrawing::structure(brush, piece.id, piece.at);
    }
}

bool FieldMap::input(const Event& event) {
    if (event.touch()) {
        if (event.kind == Event::TouchPress && finger_ < 0) {
            finger_ = event.finger;
            pressed_at_ = event.at;
            pressed_when_ = stage().seconds();
        } else if (event.kind == Event::TouchRelease && event.finger == finger_) {
            finger_ = -1;
            if (!event.cancelled && event.at.distance(pressed_at_) < UiKit::touchable(TAP_DRIFT)) command(event.at, false, true, stage().seconds() - pressed_when_ > HOLD);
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
    if (field_.selection == "harvester" && !field_.fog.explored(point) && !inspect) return;      // it is never sent where nobody has been
    const Vec2 radius = Vec2{1, 1} * UiKit::touchable(PICK) / size();
    commanded({direct ? point : unit_under(point, std::max(radius.x, radius.y)), radius, direct, touch, inspect});
}

// Machines at home are chosen where they are shown.
Vec2 FieldMap::unit_under(Vec2 point, float radius) const {
    for (const char* unit : {"harvester", "engineer", "specialist"})
        if (const FieldMotion::Pose* pose = motion.pose(unit); pose && pose->stand.distance(point) < radius) return pose->position;
    return point;
}
