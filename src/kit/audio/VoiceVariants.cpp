#include "kit/audio/VoiceVariants.h"

#include "base/clock.h"
#include "base/text.h"
#include "kit/audio/AudioHub.h"

#include <unordered_map>
#include <unordered_set>

namespace {

constexpr int64_t KEY_GAP = 60000, ROUTINE_GAP = 12000;    // milliseconds between lines that nobody asked for
constexpr int64_t ALERT = 80, ROUTINE = 35;                // priorities

struct Event {
    const char* key;
    bool automatic;
    int64_t priority;
};

// The recorded files carry the number of their row.
constexpr Event EVENTS[] = {
    {"log.storage_full", true, ROUTINE},
    {"log.fleet_disabled", true, ALERT},
    {"log.harvest_intercepted", true, ALERT},
    {"log.material_crafted", false, ROUTINE},
    {"log.moon_terminal", true, ROUTINE},
    {"log.capture_started", false, ROUTINE},
    {"log.capture_done", false, ROUTINE},
    {"log.capture_lost_orbit", true, ALERT},
    {"log.vessa_construct_start", true, ROUTINE},
    {"log.vessa_deploy_start", true, ROUTINE},
    {"log.moon_surveyed", false, ROUTINE},
    {"log.survey_deep", true, ROUTINE},
    {"log.cos.wormhole_stable", true, ROUTINE},
    {"log.biocode_stage", true, ROUTINE},
    {"log.devourer_evolved", true, ALERT},
    {"log.renew.comet", true, ALERT},
    {"log.renew.impact", true, ALERT},
    {"log.renew.reborn", true, ROUTINE},
    {"log.cyber.wave", false, ROUTINE},
    {"log.cyber.sortie", false, ROUTINE},
    {"log.cyber.void", true, ALERT},
    {"log.cyber.down", false, ROUTINE},
    {"log.cyberlore.dossier", false, ROUTINE},
    {"log.cyberlore.intercept", false, ROUTINE},
    {"log.threat.truce", true, ROUTINE},
    {"log.pirate.lair_cleared", false, ROUTINE},
    {"log.pirate.lair_retreat", false, ROUTINE},
    {"log.natives_pact_broken", true, ALERT},
    {"log.natives_uprising", true, ALERT},
    {"log.nexus_control", true, ROUTINE},
};
static_assert(std::size(EVENTS) == 30);

struct Memory {
    std::unordered_map<Text, int64_t, NameHash> turns, heard;   // variant that comes next; milliseconds
    int64_t routine_heard = -ROUTINE_GAP;
    std::unordered_set<Text, NameHash> said_once;
};
Memory memory;

const Event* event_of(const Text& key) {
    for (const Event& event : EVENTS)
        if (key == event.key) return &event;
    return nullptr;
}

// "13_cos_wormhole_stable_B"
Text voice_of(const Event& event, int64_t variant) {
    constexpr const char* LETTERS[] = {"A", "B", "C"};
    Text name = text::replace(text::cut(event.key, 4), ".", "_");
    return fmt("%02d_%s_%s", &event - EVENTS + 1, name, LETTERS[variant]);
}

bool too_soon(const Event& event, int64_t now) {
    auto before = memory.heard.find(event.key);
    if (before != memory.heard.end() && now - before->second < KEY_GAP) return true;
    return event.priority < ALERT && now - memory.routine_heard < ROUTINE_GAP;
}

}


bool VoiceVariants::has_key(const Text& key) { return event_of(key) != nullptr; }

bool VoiceVariants::request(const Text& key, bool manual) {
    const Event* event = event_of(key);
    const int64_t now = wall::milliseconds();
    if (!event || !AudioHub::can_speak()) return false;
    if (!manual && (!event->automatic || too_soon(*event, now))) return false;

    int64_t& turn = memory.turns[key];
    const Text voice = voice_of(*event, turn);
    if (AudioHub::voice_path(voice).empty()) return false;
    turn = (turn + 1) % 3;
    if (!manual) {
        memory.heard[key] = now;
        if (event->priority < ALERT) memory.routine_heard = now;
    }
    AudioHub::voice(voice, event->priority, "context_" + key);
    return true;
}

void VoiceVariants::request_log(const Sim::LogEntry& entry) {
    const Record params = entry.params();
    const Text key = entry.key();
    if (params.missing() || (key == "log.moon_terminal" && params.whole("level", 1) != 1)) return;
    if (key != "log.storage_full") {
        request(key);
        return;
    }
    // A full store stays full: each resource is mentioned once while the game runs.
    const Text mark = key + ":" + params.text("res");
    if (memory.said_once.count(mark) == 0 && request(key)) memory.said_once.insert(mark);
}

void VoiceVariants::forget() { memory = {}; }
