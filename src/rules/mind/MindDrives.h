// What a character longs for. A drive has a level from 0 to 1 and a setpoint; what is missing between them presses,
// and all that presses makes the mood. Levels sink by themselves and change with what happens.
#pragma once
#include "base/values.h"
#include "rules/mind/drives.h"

namespace MindDrives {

using drives::Drive;

constexpr double REST_GAP = 0.15;                      // so far below its setpoint a drive comes to rest
constexpr double MAX_DT = 36000;                       // the longest span of one decay

// Of somebody's record.
double level(const Record& agent, Drive drive);
double rest_level(const Record& agent, Drive drive);
double deficit(const Record& agent, Drive drive);
double pressure(const Record& agent, Drive drive);
std::array<double, drives::IDS.size()> pressures(const Record& agent);
double threat(const Record& agent);                    // to life and limb
Drive top(const Record& agent);                        // the drive that presses most
double total_pressure(const Record& agent);

// By the persona alone; nothing is made.
Record defaults(const Text& id);
double setpoint(const Text& id, Drive drive);

void decay(const Text& id, double seconds);
void satisfy(const Text& id, Drive drive, double amount, const Text& cause);
double apply_effects(const Text& id, const drives::Effects& effects, const Text& cause);    // how good they are, from -1 to 1
void update_affect(const Text& id);

}
