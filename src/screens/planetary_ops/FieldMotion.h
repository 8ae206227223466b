// Makes movement out of the bare state of a sortie: smooth places and headings, prints of tracks, scars, and bursts, the
// short sights of a fight. Nothing of it is saved; a clock that runs backwards starts it anew.
#pragma once
#include "rules/planetary_ops/Field.h"

#include <optional>

class FieldMotion {
public:
    using Unit = Landing::Unit;
    static constexpr float FIRST_HEADING = 2.5341f;    // to the left and down

    struct Pose {
        Vec2 position, stand;                          // parts of the map; beside the buildings when it is at home
        Vec2 visual, velocity;                         // where it is drawn, on its way to the stand
        float heading = FIRST_HEADING, right = 0, speed = 0, travel = 0, track_rest = 0;
        Vec2 aim, recoil_direction;
        float aim_until = -1, recoil_at = -100;
        int facing = 3, facing_before = 3;             // of eight, clockwise from the right: the picture shown, and the last one
        float turned_at = -100;
    };
    struct Track { Vec2 position, direction; float time; bool wheels, heavy; };
    enum class Sight : uint8_t { Shot, Shell, Wreck, Breach, Disruption, Delivery, Relay };
    struct Burst { Sight kind; Vec2 source, destination; float time, duration; };
    struct Mark { Vec2 position; float time; };

    void sample(const Field& field, Vec2 size);        // once for each new time of the field
    const Pose* pose(Unit unit) const;                 // null for who is not on the field
    float time() const { return time_; }               // below 0 before the first sample

    std::vector<Track> tracks;
    std::vector<Burst> bursts;
    std::vector<Mark> ground_marks;

private:
    void begin(const Field& field);
    void remember(const Field& field);
    void move(Unit unit, Vec2 to, Vec2 size, float dt, Landing::Vehicle role = Landing::Vehicle::Standard);
    void leave_tracks(Unit unit, Pose& pose, Vec2 to, Vec2 size, Landing::Vehicle role);
    void choose_facing(Pose& pose) const;
    void face(Pose* pose, Vec2 target, Vec2 size, float dt);
    void notice_shots(const Field& field, Vec2 size);
    void notice_events(const Field& field);
    void add_burst(Sight kind, Vec2 from, Vec2 to, float time, float duration);
    void add_mark(Vec2 at);
    void expire();
    Pose* find(Unit unit) { return const_cast<Pose*>(pose(unit)); }

    std::array<std::optional<Pose>, WORDS<Unit>.size()> poses_;
    float time_ = -1, hp_ = 100;
    int newest_shot_ = 0, intercepted_ = 0, lost_ = 0, disruptions_ = 0, loads_ = 0, peak_ = 0;
    bool relay_ = false;
};
