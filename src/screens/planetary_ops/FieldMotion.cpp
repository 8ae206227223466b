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
struct Bay { const char* unit; Vec2 home, aside; };    // aside: in spans
constexpr Bay BAYS[] = {{"harvester", Field::BASE, {-0.80f, 0.42f}}, {"engineer", {0.225f, 0.73f}, {0.80f, 0.36f}}, {"specialist", {0.12f, 0.63f}, {-0.36f, -0.12f}}};
constexpr double BAY = 0.07;                           // so far from home nothing is moved any more

Vec2 stand_of(const Text& unit, Vec2 at, Vec2 size) {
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

const FieldMotion::Pose* FieldMotion::pose(const Text& unit) const {
    auto found = poses_.find(unit);
    return found == poses_.end() ? nullptr : &found->second;
}

FieldMotion::Pose* FieldMotion::find(const Text& unit) { return const_cast<Pose*>(pose(unit)); }

void FieldMotion::sample(const Field& field, Vec2 size) {
    if (size.x <= 0 || size.y <= 0) return;

    const bool fresh = time_ < 0 || field.elapsed < time_;
    const float dt = time_ < 0 ? 0 : clamp(field.elapsed - time_, 0.0f, 0.1f);
    time_ = field.elapsed;
    if (fresh) begin(field);

    move("harvester", field.carrier, size, dt);
    move("engineer", field.engineer, size, dt);
    move("guard", field.guard, size, dt);
    if (field.reserve_ready) move("reserve", field.reserve, size, dt, field.reserve_role);
    if (field.specialist_hired) move("specialist", field.specialist, size, dt);
    if (field.drilling > 0.3f && !field.laden) face(find("harvester"), Field::REFINERY, size, dt);

    expire();
    notice_shots(field, size);
    for (const char* unit : {"guard", "reserve"})
        if (Pose* pose = find(unit); pose && pose->aim_until > time_ && pose->speed < 0.2f) face(pose, pose->aim, size, dt);
    notice_events(field);
}

void FieldMotion::begin(const Field& field) {
    poses_.clear();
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
void FieldMotion::move(const Text& unit, Vec2 to, Vec2 size, float dt, const Text& role) {
    auto [at, made] = poses_.try_emplace(unit);
    Pose& pose = at->second;
    if (made) {
        pose.position = to;
        pose.visual = pose.stand = stand_of(unit, to, size);
        return;
    }
    const Vec2 step = (to - pose.position) * size, from = pose.position;
    pose.position = to;
    pose.stand = stand_of(unit, to, size);
    if (dt <= 0) return;

    const Vec2 offset = pose.visual - pose.stand;
    if (offset.dot(offset) > 0.018f) {
        pose.visual = pose.stand;
        pose.velocity = {};
    } else {
        const float rate = unit == "harvester" || unit == "reserve" ? 23.0f : 30.0f, decay = std::exp(-rate * dt);
        const Vec2 impulse = pose.velocity + offset * rate;
        pose.visual = pose.stand + (offset + impulse * dt) * decay;
        pose.velocity = (pose.velocity - impulse * (rate * dt)) * decay;
    }

    const float ease = float(smoothing(12, double(dt)));
    const bool moving = step.length() / dt > 0.5f;
    if (moving) {
        pose.heading = turned(pose.heading, step.angle(), ease);
        pose.travel = std::fmod(pose.travel + step.length(), 1000.0f);
        if (unit != "specialist" && step.length() < 0.16f * size.length()) {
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

void FieldMotion::leave_tracks(const Text& unit, Pose& pose, Vec2 to, Vec2 size, const Text& role) {
    const float step = clamp(size.y * 0.02f, 4.0f, 9.0f), length = ((to - pose.position) * size).length();
    const bool scout = unit == "reserve" && role == "scout", heavy = unit == "harvester" || (unit == "reserve" && role == "support");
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
        const bool heavy = shot.kind == "support";
        add_burst(heavy ? "support" : "shot", shot.from, shot.to, time_ - std::max(0.0f, 0.16f - shot.life), heavy ? 0.64f : 0.39f);
        for (const char* unit : {"guard", "reserve"}) {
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
        add_burst("wreck", at, at, time_, 0.68f);
        add_mark(at);
    }
    if (field.base_hp < hp_ - 1) {
        add_burst("breach", Field::BASE, Field::BASE, time_, 0.48f);
        add_mark(Field::BASE);
    }
    if (field.supply_losses > lost_) add_burst("breach", field.carrier, field.carrier, time_, 0.48f);
    if (field.relay_disruptions > disruptions_) add_burst("disruption", Field::RELAY, Field::RELAY, time_, 0.68f);
    if (field.unloads > loads_) add_burst("delivery", Field::REFINERY, Field::REFINERY, time_, 1.5f);
    if (field.relay_done && !relay_) add_burst("relay", Field::RELAY, Field::RELAY, time_, 0.85f);
    if (field.relay_done && int(field.captured / 2) > peak_) add_burst("relay", Field::RELAY, Field::RELAY, time_, 0.7f);
    remember(field);
}

void FieldMotion::add_burst(const Text& kind, Vec2 from, Vec2 to, float time, float duration) {
    drop_oldest(bursts, MOST_BURSTS);
    bursts.push_back({kind, from, to, time, duration});
}

void FieldMotion::add_mark(Vec2 at) {
    drop_oldest(ground_marks, MOST_MARKS);
    ground_marks.push_back({at, time_});
}
