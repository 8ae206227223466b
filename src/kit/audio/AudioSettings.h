// How loud the player wants effects, voices and the background, and whether there is sound at all.
// Owner of the section [audio] of the preferences. A change is heard at once and written by `save_settings`.
#pragma once
#include "base/signal.h"
#include "base/values.h"

namespace AudioSettings {

inline constexpr const char* BUS_SFX = "SFX";
inline constexpr const char* BUS_VOICE = "Voice";
inline constexpr const char* BUS_AMBIENCE = "Ambience";
inline constexpr double SILENT = 0.001;                // a volume up to this one is muted

extern Signal<Text> settings_changed;                  // "enabled", "sfx", "voice" or "ambience"

bool is_enabled();
double volume(const Text& which);                      // 0..1 of "sfx", "voice" or "ambience"
void set_enabled(bool on);
void set_volume(const Text& which, double volume);
void save_settings();

void ensure_buses();                                   // for players outside the hub too
void apply_buses();

}
