// What megastructures and the nodes of the Nexus have in common: holders, assaults, counter-attacks and a log.
#pragma once
#include "base/catalogue.h"
#include "base/typed_record.h"
#include "rules/core/Orders.h"
#include "rules/core/settlement.h"
#include "rules/mega/MegaLogic.h"

#include <cmath>
#include <vector>

namespace Holdings {

struct Holder : TypedRecord {                          // {owner, strength, since}
    using TypedRecord::TypedRecord;

    Text owner() const { return text("owner"); }
    double strength() const { return real("strength"); }
};
Holder holder(Record all, const Text& id, double strength);   // dormant at first
void hand_over(Record holder, const Text& to, double strength, double at);
List systems();                                        // of the galaxy, made only when there are none
List lines_of(const Record& bonuses, const Text& reveal_key);
void reveal(const Record& section, const Text& id);
double radius_of(const List& systems);                 // of the home galaxy, in map units

// Where things lie follows from these alone, and is asked for many times a frame.
struct Sky {
    int64_t seed = 0, systems = 0, throne = -1, version = 0;
    Text shape;

    static Sky now(Catalogue& catalogue);
    bool operator==(const Sky&) const = default;
};

// An empty one when there is none.
template <class Thing, class Value> const Thing& find(const std::vector<Thing>& all, Value Thing::* field, const Value& value) {
    static const Thing none;
    for (const Thing& thing : all)
        if (thing.*field == value) return thing;
    return none;
}

void note(const Record& section, const Record& entry);
std::vector<MegaLogic::Event> log_of(const Record& section, const Text& id, size_t limit);

// Assaults: the outcome is fixed when they start.
double chance_against(double strength);
double seconds_of(double hours);
bool any_assault();
Clock::Task assault_on(const char* kind, const Text& id);              // its task; empty when nobody attacks
Text check_way_to(int64_t system);                     // "", "traveling", "wrong_system" or "no_power"

// Sends the fleet. The payload names at least id, target (the strength it meets) and from (the holder).
using Roll = double (*)(const Text& salt);             // 0 <= x < 1
Clock::Task launch(const Orders& assaults, const Orders::Work& work, Record section, Roll roll, double roll_override);

struct Outcome { bool won = false; int64_t losses = 0; };              // losses: of the fleet, in per cent
Outcome fight(const Record& section, const Record& payload, const Text& from);

// Counter-attacks of the rivals. Every choice comes from a roll.
double defense_in(int64_t system);                     // fleet and colonies
bool under_shield(int64_t system);
Text rival_of(double roll);
Text attacker_of(Roll roll, const Text& id, int64_t hour, double chance);      // mostly nobody
double counter_strength(Roll roll, const Text& id, int64_t hour, double strength);

// Calls `each` for every hour since the last time, with its end and its number. How many there were.
template <class Each> int64_t catch_up(const Record& section, double now, Each each) {
    constexpr int64_t MOST = 720;
    const double last = section.real("last_tick_at", now);
    const int64_t hours = settle(section, "last_tick_at", now, HOUR, MOST), first = int64_t(std::floor(last / HOUR));
    for (int64_t k = 1; k <= hours; ++k) each(last + double(k) * HOUR, first + k);
    return hours;
}

}
