// The record of one thinking character of this library; those in the game live by rules/mind/MindCore. Its owner makes it,
// keeps it, saves it as it pleases and passes it to all modules; each has a part of it under a name of its own, and none grows
// beyond its bounds.
//
// Here lie the character's nature, the state of body and mind whose changes form a chain of hashes, and seven drives.
#pragma once
#include "base/values.h"

namespace CogAgent {

Record create(const Text& id, const Record& persona = {});   // {"warmth": 0.8}; what is not named is middling
void migrate(Record agent);                            // completes and heals
void clamp_all(Record agent);
Record norm_persona(const Record& persona);
Record default_drives(const Record& persona);

void commit(Record agent, const Text& cause, double now);
void harm(Record agent, double amount, const Text& cause, double now);
void repair(Record agent, double amount, const Text& cause, double now);
void recover(Record agent, double seconds);

void contact(Record agent, double now);
double isolation(const Record& agent, double now);     // seconds without anybody

double level(const Record& agent, const Text& drive);
double pressure(const Record& agent, const Text& drive);
bool threatened(const Record& agent);                  // then nothing but safety counts
Text top_drive(const Record& agent);
void satisfy(Record agent, const Text& drive, double delta);
Record on_event_drives(Record agent, const Record& event);   // drive -> change
void drift_drives(Record agent, double seconds, double now);

}
