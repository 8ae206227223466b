// The device that makes sound heard, and the buses: named shares of it with a level of their own.
#pragma once
#include "base/values.h"

namespace sound_output {

bool open();                                           // false without a device; players are silent then, and until it answers
void close();
bool is_open();
unsigned device();                                     // a new number each time it is opened: what was made on another is gone
void stay_open();                                      // opens it anew when the desktop's sound service was restarted
void silence(bool silent);                             // all of it, while the game is put aside

void add_bus(const Text& name);                        // a known one stays as it is
bool has_bus(const Text& name);
void set_bus(const Text& name, double decibels, bool muted);
double decibels(const Text& bus);
bool muted(const Text& bus);
double gain(const Text& bus);                          // 0 while muted, 1 for a bus that nobody added

}
