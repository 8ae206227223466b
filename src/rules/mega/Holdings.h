// What megastructures and the nodes of the Nexus have in common: holders, assaults, counter-attacks and a log.
// A holder is {owner, strength, since}.
#pragma once
#include "base/catalogue.h"
#include "rules/core/Orders.h"

#include <optional>

namespace Holdings {

constexpr int64_t MAX_HOURS = 720;                     // that rivals catch up with at once

Record holder(Record all, const Text& id, double strength);   // dormant at first
void hand_over(Record holder, const Text& to, double strength, double at);
int64_t version_of(Catalogue& catalogue);              // grows when its content changes
List systems();                                        // of the galaxy, made only when there are none
List lines_of(const Record& bonuses, const Text& reveal_key);

void note(const Record& section, const Record& entry);
List log_of(const Record& section, const Text& id, int64_t limit);

// Assaults.
double chance_against(double strength);
double seconds_of(double hours);
bool any_assault();
Record assault_on(const char* kind, const Text& id);   // its task; empty when nobody attacks
Text check_way_to(int64_t system);                     // "", "traveling", "wrong_system" or "no_power"

// Sends the fleet. The payload names at least id, target (the strength it meets) and from (the holder).
using Roll = double (*)(const Text& salt);             // 0 <= x < 1
Record launch(const Orders& assaults, const Orders::Work& work, Record section, Roll roll, double roll_override);

struct Outcome { bool won = false; double chance = 0, losses = 0; };
Outcome fight(const Record& payload);                  // the fleet bears the losses
void note_assault(const Record& section, const Text& id, const Text& from, const Outcome& outcome);

// Counter-attacks of the rivals. Every choice comes from a roll.
double defense_in(int64_t system);                     // fleet and colonies
bool under_shield(int64_t system);
Text rival_of(double roll);
double counter_strength(Roll roll, const Text& id, int64_t hour, double strength);

struct Attack { Text rival; double strength = 0; };
std::optional<Attack> attack_on(Roll roll, const Text& id, int64_t hour, double chance, double strength);

}
