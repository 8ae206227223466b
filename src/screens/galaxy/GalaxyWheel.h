// The command wheel about a tapped sun, or about a group of pirates.
#pragma once
#include "screens/galaxy/PirateMarks.h"
#include "screens/galaxy/SystemFacts.h"
#include "screens/system/wheel/PlanetRadial.h"

class GalaxyWheel : public Fluent<GalaxyWheel, PlanetRadial> {
public:
    GalaxyWheel(GalaxyMap& map, PirateMarks& pirates);

    void open_system(const SystemFacts& facts);
    void open_pirates(const Text& group, const SystemFacts& facts);
    void keep_current(const SystemFacts& facts) { facts_ = facts; }
    bool is_about_system(int64_t system) const { return is_open() && pirates_picked_.empty() && facts_.index == system; }

    Signal<> travel_chosen;

private:
    std::vector<RadialSpec> actions();
    void add_ways(std::vector<RadialSpec>& actions);
    Rect room() const;
    MapSpot anchor() const;
    Info about() const;
    RadialSpec entry(const Text& id, const Text& icon, const Text& title, const Text& sub, std::function<void()> then);

    GalaxyMap* map_;                                   // both stand beside it, as long as it does
    PirateMarks* pirates_;
    SystemFacts facts_;
    Text pirates_picked_;
};
