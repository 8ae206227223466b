// Events of the log that the ship comments on, each with three recorded lines that take turns.
#pragma once
#include "rules/core/Sim.h"

namespace VoiceVariants {

bool has_key(const Text& key);                         // of an entry of the log
bool request(const Text& key, bool manual = false);    // true when a line was handed on; manual: the player asked for it
void request_log(const Sim::LogEntry& entry);                 // a new entry, or one that happened again
void forget();                                         // whose turn it is and what was heard

}
