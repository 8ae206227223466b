// What a character longs for. A drive has a level from 0 to 1 and a setpoint; what is missing between them presses,
// and all that presses makes the mood. Levels sink by themselves and change with what happens.
#pragma once
#include "base/values.h"
#include "rules/mind/drives.h"

namespace MindDrives {

using drives::IDS;

constexpr double REST_GAP = 0.15;                      // so far below its setpoint a drive comes to rest
constexpr double MAX_DT = 36000;                       // the longest span of one decay

// Of somebody's record.
double level(const Record& agent, const Text& drive);
double rest_level(const Record& agent, const Text& drive);
double deficit(const Record& agent, const Text& drive);
double pressure(const Record& agent, const Text& drive);
Record pressures(const Record& agent);
double threat(const Record& agent);                    // to life and limb
Text top(const Record& agent);                         // the drive that presses most
double total_pressure(const Record& agent);

// By the persona alone; nothing is made.
Record defaults(const Text& id);
double setpoint(const Text& id, const Text& drive);

void decay(const Text& id, double seconds);
void satisfy(const Text& id, const Text& drive, double amount, const Text& cause);
Record apply_effects(const Text& id, const Record& effects, const Text& cause);   // what MindAppraisal makes of them
void update_affect(const Text& id);

}
