// Everything that the player can tell an expedition, and what it costs. What can't be done is refused without a sound.
#pragma once
#include "rules/planetary_ops/Field.h"

#include <array>

namespace FieldOrders {

// The catalogue of the engineer, in the order in which it is shown.
struct Structure {
    const char* id;
    int price;
    float seconds;
    Vec2 site;
};

struct Vehicle {
    const char* id;
    int price;
    float speed, cooldown;
    int damage, splash;                                // splash: to everybody near the one who is hit
    float sight;
};

constexpr std::array<Structure, 3> STRUCTURES = {{
    {"turret", 12, 10, Field::TURRET},
    {"workshop", 18, 13.5f, Field::WORKSHOP},
    {"relay", 24, 12, Field::RELAY},
}};
constexpr std::array<Vehicle, 6> VEHICLES = {{
    {"scout", 12, 0.215f, 0.6f, 4, 0, 0.36f},
    {"standard", 14, 0.15f, 0.6f, 6, 0, 0.245f},
    {"support", 18, 0.11f, 1.1f, 12, 5, 0.245f},
    {"veil", 16, 0.19f, 0.6f, 6, 0, 0.42f},
    {"quorum", 20, 0.1f, 1.1f, 6, 0, 0.245f},
    {"foundry", 17, 0.13f, 0.6f, 6, 0, 0.245f},
}};

const Structure* structure(const Text& id);            // null for anything else
const Vehicle* vehicle(const Text& role);
const Vehicle& vehicle_of(const Text& role);           // the standard one for anything else

Text build_state(const Field& field, const Text& structure);   // "ready", "short", "busy", "building", "built" or "unavailable"
Text train_state(const Field& field, const Text& role);        // the same
int price(const Text& id);                             // alloy for a structure or vehicle; 0 for anything else
int seconds(const Field& field, const Text& id);       // how long it will take, rounded up
int specialist_price(const Field& field);
bool can_use_special(const Field& field);


// True when the order was taken.
bool select(Field& field, const Text& unit);
bool order(Field& field, const Text& kind);            // "mine", "halt", "reserve_d2", "turret", "relay", "workshop", "train", "train_scout"…,
                                                       // "defend", "secure", "intercept", "special", "supply_act"

// A click or tap on the map. A right click only commands, a left one or a long press only chooses a unit, a tap does both.
struct Tap {
    Vec2 at, radius;                                   // how near a unit must be
    bool command_only = false, touch = false, inspect_only = false;
};
// Where the engineer is sent to a building site, the player wants the catalogue: "build" or "vehicles", and what to choose.
struct Catalogue { Text mode, chosen; };
Catalogue map_order(Field& field, const Tap& tap);

bool can_open_catalogue(const Field& field);
Text first_choice(const Field& field, bool vehicles);  // what the catalogue opens with

void note(Field& field, const char* text);             // shown for a moment

void toggle_pause(Field& field);                       // going on also takes back a wish to leave
void evacuate(Field& field);                           // asks first; the second time the expedition leaves
void request_evacuation(Field& field);                 // asks only

}
