#include "screens/planetary_ops/FieldMotion.h"

#include "base/numbers.h"
#include "screens/planetary_ops/FieldBrush.h"

namespace {

constexpr size_t MOST_BURSTS = 18, MOST_TRACKS = 190, MOST_MARKS = 24;
constexpr float TRACK_LIFE = 16, MARK_LIFE = 12;

template <class T> void drop_oldest(std::vector<T>& list, size_t most) {
    while (list.size() >= most) list.erase(list.begin());
}

float turned(float from, float to, float share) {
    const double way = posmod(double(to) - double(from) + PI, TAU) - PI;
    return float(double(from) + way * double(share));
}

float toward(float from, float to, float share) { return from + (to - from) * share; }

// Where machines begin, buildings stand. There they are shown a little aside.
struct Bay { Landing::Unit unit; Vec2 home, aside; };    // aside: in spans
constexpr Bay BAYS[] = {{Landing::Unit::Harvester, Field::BASE, {-0.80f, 0.42f}},
                        {Landing::Unit::Engineer, Field::ENGINEERS_BAY, {0.80f, 0.36f}},
                        {Landing::Unit::Specialist, Field::SPECIALISTS_BAY, {-0.36f, -0.12f}}};
constexpr double BAY = 0.07;                           // so far from home nothing is moved any more

Vec2 stand_of(Landing::Unit unit, Vec2 at, Vec2 size) {
    for (const Bay& bay : BAYS) {
        const float home = 1 - float(smoothstep(0, BAY, double(at.distance(bay.home))));
        if (unit != bay.unit || home <= 0) continue;
        const float span = FieldBrush::span_of(size);
        const Vec2 aside = at + bay.aside * span / size * home;
        return {std::max(aside.x, std::min(at.x, 0.45f * span / size.x)), aside.y};
    }
    return at;
}

}

const FieldMotion::Pose* FieldMotion::pose(Unit unit) const {
    const std::optional<Pose>& known = poses_[size_t(unit)];
    return known ? &*known : nullptr;
}

void FieldMotion::sample(const Field& field, Vec2 size) {
    if (size.x <= 0 || size.y <= 0) return;

    const bool fresh = time_ < 0 || field.elapsed < time_;
    const float dt = time_ < 0 ? 0 : clamp(field.elapsed - time_, 0.0f, 0.1f);
    time_ = field.elapsed;
    if (fresh) begin(field);

    move(Unit::Harvester, field.carrier, size, dt);
    move(Unit::Engineer, field.engineer, size, dt);
    move(Unit::Guard, field.guard, size, dt);
    if (field.reserve_ready) move(Unit::Reserve, field.reserve, size, dt, field.reserve_role);
    if (field.specialist_hired) move(Unit::Specialist, field.specialist, size, dt);
    if (field.drilling > 0.3f && !field.laden) face(find(Unit::Harvester), Field::REFINERY, size, dt);

    expire();
    notice_shots(field, size);
    for (Unit unit : {Unit::Guard, Unit::Reserve})
        if (Pose* pose = find(unit); pose && pose->aim_until > time_ && pose->speed < 0.2f) face(pose, pose->aim, size, dt);
    notice_events(field);
}

void FieldMotion::begin(const Field& field) {
    poses_.fill({});
    tracks.clear();
    bursts.clear();
    ground_marks.clear();
    newest_shot_ = 0;
    remember(field);
}

// What comes after these counts is an event.
void FieldMotion::remember(const Field& field) {
    hp_ = field.base_hp;
    intercepted_ = field.intercepted;
    lost_ = field.supply_losses;
    disruptions_ = field.relay_disruptions;
    loads_ = field.unloads;
    relay_ = field.relay_done;
    peak_ = int(field.captured / 2);
}

// A critically damped spring follows the unit, so that orders never make it jerk.
void FieldMotion::move(Unit unit, Vec2 to, Vec2 size, float dt, Landing::Vehicle role) {
    std::optional<Pose>& known = poses_[size_t(unit)];
    if (!known) {
        known = Pose();
        known->position = to;
        known->visual = known->stand = stand_of(unit, to, size);
        return;
    }
    Pose& pose = *known;
    const Vec2 step = (to - pose.position) * size, from = pose.position;
    pose.position = to;
    pose.stand = stand_of(unit, to, size);
    if (dt <= 0) return;

    const Vec2 offset = pose.visual - pose.stand;
    if (offset.dot(offset) > 0.018f) {
        pose.visual = pose.stand;
        pose.velocity = {};
    } else {
        const float rate = unit == Unit::Harvester || unit == Unit::Reserve ? 23.0f : 30.0f, decay = std::exp(-rate * dt);
        const Vec2 impulse = pose.velocity + offset * rate;
        pose.visual = pose.stand + (offset + impulse * dt) * decay;
        pose.velocity = (pose.velocity - impulse * (rate * dt)) * decay;
    }

    const float ease = float(smoothing(12, double(dt)));
    const bool moving = step.length() / dt > 0.5f;
    if (moving) {
        pose.heading = turned(pose.heading, step.angle(), ease);
        pose.travel = std::fmod(pose.travel + step.length(), 1000.0f);
        if (unit != Unit::Specialist && step.length() < 0.16f * size.length()) {
            const Vec2 now = pose.position;
            pose.position = from;
            leave_tracks(unit, pose, now, size, role);
            pose.position = now;
        }
    }
    if (const float x = std::cos(pose.heading); std::fabs(x) > 0.17f) pose.right = toward(pose.right, x > 0 ? 1.0f : 0.0f, ease);
    pose.speed = toward(pose.speed, moving ? 1.0f : 0.0f, ease);
    choose_facing(pose);
}

// Between two pictures a unit keeps the one it has, so that none stands there half turned.
void FieldMotion::choose_facing(Pose& pose) const {
    const double octant = posmod(double(pose.heading), TAU) / (PI / 4);
    const double away = posmod(octant - double(pose.facing) + 4, 8.0) - 4;
    if (std::fabs(away) <= 0.58) return;
    pose.facing_before = pose.facing;
    pose.facing = int(std::lround(octant)) % 8;
    pose.turned_at = time_;
}

void FieldMotion::leave_tracks(Unit unit, Pose& pose, Vec2 to, Vec2 size, Landing::Vehicle role) {
    const float step = clamp(size.y * 0.02f, 4.0f, 9.0f), length = ((to - pose.position) * size).length();
    const bool made = unit == Unit::Reserve, scout = made && role == Landing::Vehicle::Scout;
    const bool heavy = unit == Unit::Harvester || (made && role == Landing::Vehicle::Support);
    for (float at = step - pose.track_rest; at <= length; at += step) {
        drop_oldest(tracks, MOST_TRACKS);
        tracks.push_back({pose.position.lerp(to, at / length), (to - pose.position).normalized(), time_, scout, heavy});
    }
    pose.track_rest = std::fmod(pose.track_rest + length, step);
}

void FieldMotion::face(Pose* pose, Vec2 target, Vec2 size, float dt) {
    if (!pose || dt <= 0) return;
    const Vec2 way = (target - pose->position) * size;
    if (way.dot(way) >= 0.01f) {
        pose->heading = turned(pose->heading, way.angle(), float(smoothing(7.5, double(dt))));
        choose_facing(*pose);
    }
}

void FieldMotion::expire() {
    std::erase_if(tracks, [this](const Track& t) { return time_ - t.time > TRACK_LIFE; });
    std::erase_if(ground_marks, [this](const Mark& m) { return time_ - m.time > MARK_LIFE; });
    std::erase_if(bursts, [this](const Burst& b) { return time_ - b.time > b.duration; });
}

void FieldMotion::notice_shots(const Field& field, Vec2 size) {
    int newest = newest_shot_;
    for (const Field::Shot& shot : field.streaks) {
        if (shot.serial <= newest_shot_) continue;
        newest = std::max(newest, shot.serial);
        const float begun = time_ - std::max(0.0f, Field::Shot().life - shot.life);
        add_burst(shot.heavy ? Sight::Shell : Sight::Shot, shot.from, shot.to, begun, shot.heavy ? 0.64f : 0.39f);
        for (Unit unit : {Unit::Guard, Unit::Reserve}) {
            Pose* pose = find(unit);
            if (!pose || pose->position.distance(shot.from) > 0.001f) continue;
            pose->aim = shot.to;
            pose->aim_until = time_ + 0.65f;
            pose->recoil_at = time_;
            pose->recoil_direction = (shot.to - shot.from) * size;
        }
    }
    newest_shot_ = newest;
}

void FieldMotion::notice_events(const Field& field) {
    if (field.intercepted > intercepted_ && !field.streaks.empty()) {
        const Vec2 at = field.streaks.back().to;
        add_burst(Sight::Wreck, at, at, time_, 0.68f);
        add_mark(at);
    }
    if (field.base_hp < hp_ - 1) {
        add_burst(Sight::Breach, Field::BASE, Field::BASE, time_, 0.48f);
        add_mark(Field::BASE);
    }
    if (field.supply_losses > lost_) add_burst(Sight::Breach, field.carrier, field.carrier, time_, 0.48f);
    if (field.relay_disruptions > disruptions_) add_burst(Sight::Disruption, Field::RELAY, Field::RELAY, time_, 0.68f);
    if (field.unloads > loads_) add_burst(Sight::Delivery, Field::REFINERY, Field::REFINERY, time_, 1.5f);
    if (field.relay_done && !relay_) add_burst(Sight::Relay, Field::RELAY, Field::RELAY, time_, 0.85f);
    if (field.relay_done && int(field.captured / 2) > peak_) add_burst(Sight::Relay, Field::RELAY, Field::RELAY, time_, 0.7f);
    remember(field);
}

void FieldMotion::add_burst(Sight kind, Vec2 from, Vec2 to, float time, float duration) {
    drop_oldest(bursts, MOST_BURSTS);
    bursts.push_back({kind, from, to, time, duration});
}

void FieldMotion::add_mark(Vec2 at) {
    drop_oldest(ground_marks, MOST_MARKS);
    ground_marks.push_back({at, time_});
}
