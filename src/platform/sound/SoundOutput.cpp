#include "platform/sound/SoundOutput.h"

#include "base/files.h"
#include "base/worker.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <thread>
#include <unordered_map>
#include <utility>

namespace {

constexpr std::chrono::milliseconds PATIENCE(500), MOMENT(2);

struct Device {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    unsigned number = 0;
    std::atomic<bool> opening = false;                 // by the worker, who has it for himself then
    Worker worker;

    ~Device() {
        if (opening) std::_Exit(EXIT_SUCCESS);         // the thread can't be called back, and all is saved by now
        close();
    }

    bool open() {
        if (!device) device = alcOpenDevice(nullptr);
        if (device && !context) context = alcCreateContext(device, nullptr);
        ++number;
        return context && alcMakeContextCurrent(context);
    }

    void close() {
        worker.join();
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(std::exchange(context, nullptr));
        if (device) alcCloseDevice(std::exchange(device, nullptr));
    }

    bool is_lost() const {
        if (!device || !alcIsExtensionPresent(device, "ALC_EXT_disconnect")) return false;
        ALCint connected = 1;
        alcGetIntegerv(device, alcGetEnumValue(device, "ALC_CONNECTED"), 1, &connected);
        return !connected;
    }
};

struct Bus {
    double decibels = 0;
    bool muted = false;
};

Device& output() {
    static Device device;
    return device;
}

std::unordered_map<Text, Bus, NameHash>& buses() {
    static std::unordered_map<Text, Bus, NameHash> all;
    return all;
}

Bus bus(const Text& name) {
    auto found = buses().find(name);
    return found == buses().end() ? Bus() : found->second;
}

}


// One that takes longer is heard as soon as it answers.
bool sound_output::open() {
    if (is_open()) return true;
    setenv("ALSOFT_CONF", packaged::path("assets/audio/openal.conf").c_str(), 0);      // unless the player has one
    stay_open();
    for (auto left = PATIENCE; output().opening && left > MOMENT; left -= MOMENT) std::this_thread::sleep_for(MOMENT);
    return output().opening || is_open();
}

void sound_output::close() { output().close(); }

bool sound_output::is_open() {
    const Device& out = output();
    return !out.opening && out.context && alcGetCurrentContext() == out.context;
}

unsigned sound_output::device() { return is_open() ? output().number : 0; }

// A service that is just starting may take half a minute to answer, and no picture waits for that.
void sound_output::stay_open() {
    Device& out = output();
    if (out.opening || (is_open() && !out.is_lost())) return;
    out.close();
    out.opening = true;
    const bool starts = out.worker.start([&out] {
        out.open();
        out.opening = false;
    });
    if (starts) return;
    out.opening = false;                               // a browser gives no thread, and nobody waits there
    out.open();
}

void sound_output::silence(bool silent) {
    if (is_open()) alListenerf(AL_GAIN, silent ? 0 : 1);
}


void sound_output::add_bus(const Text& name) { buses().try_emplace(name); }

bool sound_output::has_bus(const Text& name) { return buses().count(name) > 0; }

void sound_output::set_bus(const Text& name, double decibels, bool muted) {
    if (has_bus(name)) buses()[name] = {decibels, muted};
}

double sound_output::decibels(const Text& name) { return bus(name).decibels; }

bool sound_output::muted(const Text& name) { return bus(name).muted; }

double sound_output::gain(const Text& name) {
    Bus found = bus(name);
    return found.muted ? 0 : std::pow(10, found.decibels / 20);
}
