// A fleet sent against something on the map: its flight, its arrival, and the fire of both sides where they meet.
#pragma once
#include "base/typed_record.h"
#include "screens/fleet/BattlePicture.h"
#include "screens/system/map/SystemMap.h"

class MapAssault {
public:
    MapAssault() = default;
    // As it is saved, alike for all enemies. It also remembers which sounds were heard.
    struct Attack : TypedRecord {
        using TypedRecord::TypedRecord;

        double started_at() const { return real("started_at"); }
        Record group() const { return record("group"); }
        Record battle() const { return record("battle"); }
    };
    MapAssault(const Attack& attack, BattleSide enemy, double arrives, double ends);

    bool is(const Attack& attack) const { return !attack_.empty() && attack_.started_at() == attack.started_at(); }
    void follow(const Attack& attack, const SystemMap& map, const MapSpot& target, float time);   // each frame, before it is drawn
    void draw(Canvas& canvas) const;

    bool under_way() const { return !attack_.empty(); }
    bool arrived() const { return under_way() && now_ >= arrives_; }
    const BattleSide& player() const { return player_; }
    const BattleSide& enemy() const { return enemy_; }
    BattleMoment moment() const { return BattleMoment::of(attack_.battle(), now_ - arrives_, ends_ - arrives_, time_); }
    const Rect& view() const { return view_; }
    int64_t system() const { return system_; }

private:
    void draw_flight(Canvas& canvas, Vec2 to, float unit) const;
    void draw_way(Canvas& canvas, Vec2 at, Vec2 to, float share) const;
    void draw_arrow(Canvas& canvas, const FleetFormation::EdgeAim& aim) const;
    void write_time(Canvas& canvas, Vec2 at, const Rect& fleet) const;
    void draw_contact(Canvas& canvas, const BattlePlace& here, const BattlePlace& there) const;

    Attack attack_;
    int64_t system_ = -1;
    BattleSide player_, enemy_;
    double arrives_ = 0, ends_ = 0, now_ = 0;
    Vec2 home_;
    float home_reach_ = 0;                             // of the Vessa
    MapSpot target_;
    Rect view_;                                        // the part of the map that nothing covers
    std::vector<Rect> marks_;                          // what stands on it with a name, in the last frame
    float time_ = 0;
};
