#include "kit/audio/AudioSettings.h"

#include "base/preferences.h"
#include "platform/sound/SoundOutput.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr const char* SECTION = "audio";

struct Channel {
    const char* name;
    const char* bus;
    double volume;
};

constexpr Channel CHANNELS[] = {
    {"sfx", AudioSettings::BUS_SFX, 0.7},
    {"voice", AudioSettings::BUS_VOICE, 0.7},
    {"ambience", AudioSettings::BUS_AMBIENCE, 0.35},
};

bool unsaved = false;

void changed(const Text& what) {
    unsaved = true;
    AudioSettings::apply_buses();
    AudioSettings::settings_changed(what);
}

}

Signal<Text> AudioSettings::settings_changed;


bool AudioSettings::is_enabled() { return preferences::get(SECTION, "enabled").flag(true); }

double AudioSettings::volume(const Text& which) {
    for (const Channel& channel : CHANNELS)
        if (which == channel.name) return std::clamp(preferences::get(SECTION, channel.name).real(channel.volume), 0.0, 1.0);
    return 0.7;
}

void AudioSettings::set_enabled(bool on) {
    preferences::set(SECTION, "enabled", on);
    changed("enabled");
}

void AudioSettings::set_volume(const Text& which, double volume) {
    for (const Channel& channel : CHANNELS) {
        if (which != channel.name) continue;
        preferences::set(SECTION, which, std::clamp(volume, 0.0, 1.0));
        changed(which);
    }
}

void AudioSettings::save_settings() {
    if (!std::exchange(unsaved, false)) return;
    preferences::set(SECTION, "enabled", is_enabled());
    for (const Channel& channel : CHANNELS) preferences::set(SECTION, channel.name, volume(channel.name));
    preferences::save();
}


void AudioSettings::ensure_buses() {
    for (const Channel& channel : CHANNELS) sound_output::add_bus(channel.bus);
}

void AudioSettings::apply_buses() {
    for (const Channel& channel : CHANNELS) {
        double loud = volume(channel.name);
        sound_output::set_bus(channel.bus, 20 * std::log10(std::max(loud, SILENT)), !is_enabled() || loud <= SILENT);
    }
}
