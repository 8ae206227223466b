// Everything that the player can tell an expedition, and what it costs. What can't be done is refused without a sound.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace FieldOrders {

using namespace Landing;

struct Plan {
    Building building;
    int price;
    float seconds;
    Vec2 site;
};

struct Design {
    Vehicle role;
    int price;
    float speed, cooldown;
    int damage, splash;                                // splash: to everybody near the one who is hit
    float sight;
};

// What the engineer builds, and what the workshop does, in the order in which it is shown.
constexpr std::array<Plan, 3> STRUCTURES = {{
    {Building::Turret, 12, 10, Field::TURRET},
    {Building::Workshop, 18, 13.5f, Field::WORKSHOP},
    {Building::Relay, 24, 12, Field::RELAY},
}};
constexpr std::array<Design, 6> VEHICLES = {{
    {Vehicle::Scout, 12, 0.215f, 0.6f, 4, 0, 0.36f},
    {Vehicle::Standard, 14, 0.15f, 0.6f, 6, 0, 0.245f},
    {Vehicle::Support, 18, 0.11f, 1.1f, 12, 5, 0.245f},
    {Vehicle::Veil, 16, 0.19f, 0.6f, 6, 0, 0.42f},
    {Vehicle::Quorum, 20, 0.1f, 1.1f, 6, 0, 0.245f},
    {Vehicle::Foundry, 17, 0.13f, 0.6f, 6, 0, 0.245f},
}};

const Plan* plan_of(Building building);                // null for what nobody builds
inline const Design& design_of(Vehicle role) { return VEHICLES[size_t(role)]; }

enum class State : uint8_t { Ready, Short, Busy, Building, Built, Unavailable };
State build_state(const Field& field, Building building);
State train_state(const Field& field, Vehicle role);

// The catalogue of the engineer or of the workshop. Its names are orders, too: "relay", "train_scout".
struct Offer {
    Text id;
    State state = State::Unavailable;
    int price = 0, seconds = 0;                        // how long it will take, rounded up
};
std::vector<Offer> offers(const Field& field, bool vehicles);
bool can_open_catalogue(const Field& field);
Text first_choice(const Field& field, bool vehicles);  // what it opens with

int specialist_price(const Field& field);
bool can_use_special(const Field& field);
bool lacks_work(const Field& field, Unit unit);        // stands about, or could build what the mission is for

// True when the order was taken.
bool select(Field& field, Unit unit);
bool order(Field& field, const Text& kind);            // "mine", "halt", "reserve_d2", "turret", "relay", "workshop", "train",
                                                       // "train_scout"…, "defend", "secure", "intercept", "special", "supply_act"

// A click or tap on the map. A right click only commands, a left one or a long press only chooses a unit, a tap does both.
struct Tap {
    Vec2 at, radius;                                   // how near a unit must be
    bool command_only = false, touch = false, inspect_only = false;
};
// Where the engineer is sent to a building site, the player wants a catalogue, and may have chosen already.
struct Catalogue {
    enum Kind { None, Structures, Vehicles } kind = None;
    Text chosen;
};
Catalogue map_order(Field& field, const Tap& tap);

void note(Field& field, const char* text);             // shown for a moment

void toggle_pause(Field& field);                       // going on also takes back a wish to leave
void evacuate(Field& field);                           // asks first; the second time the expedition leaves
void request_evacuation(Field& field);                 // asks only

}

template <> inline constexpr std::array WORDS<FieldOrders::State>{"ready", "short", "busy", "building", "built", "unavailable"};
