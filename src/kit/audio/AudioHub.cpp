#include "kit/audio/AudioHub.h"

#include "base/files.h"
#include "base/terms.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/audio/Background.h"
#include "kit/audio/Effects.h"
#include "kit/audio/EventSounds.h"
#include "kit/audio/PressSounds.h"
#include "kit/audio/VoiceChannel.h"
#include "platform/sound/SoundOutput.h"
#include "platform/window/Device.h"
#include "rules/core/Absence.h"
#include "rules/cyber/CyberLogic.h"

namespace {

constexpr double CHIME_UNDER_VOICE = -7;               // decibels
constexpr double LOOK_FOR_DEVICE = 3;                  // seconds
constexpr const char* VOICES = "assets/audio/voice/";
constexpr const char* SHELVES[] = {"operations", "alerts", "story", "extras", "cyber", "variants"};
constexpr const char* THREATS[] = {"under_attack", "vessa_under_attack", "colony_under_attack", "raid_in_progress",
                                   "hostiles_inbound", "incoming_raid", "battle_report_ready", "raid_repelled",
                                   "power_critical", "hull_breach", "shields_down"};

class Hub : public Node {
public:
    Handle<Effects> effects;
    Handle<Background> background;
    Handle<VoiceChannel> voices;
    Handle<EventSounds> events;

    bool unlocked() const { return unlocked_; }

private:
    void build() override {
        name("AudioHub");
        runs_in_pause(true);
        AudioHub::ensure_buses();
        AudioHub::apply_buses();

        effects = &add<Effects>();
        background = &add<Background>();
        voices = &add<VoiceChannel>();
        events = &add<EventSounds>();
        add<PressSounds>();

        voices->speaking.connect(this, [this](bool on) { background->duck(on); });
        events->heard.connect(this, [this](const GameSounds::Heard& heard) { play(heard); });
        CyberLogic::wave_sighted.connect(this, [](const Text& sfx, const Text& voice) {
            AudioHub::sfx(sfx);
            AudioHub::voice(voice);
        });
        AudioHub::settings_changed.connect(this, [this](const Text& what) { follow_settings(what); });
        if (!device::headless()) every(LOOK_FOR_DEVICE, sound_output::stay_open);
    }

    void notified(Notice notice) override {
        if (notice == Notice::Paused || notice == Notice::Resumed) sound_output::silence(notice == Notice::Paused);
    }

    void play(const GameSounds::Heard& heard) {
        for (const GameSounds::Line& line : heard.lines) AudioHub::voice(line.voice, line.priority, line.group);
        const bool spoken = voices->speaks_line() && AudioHub::volume("voice") > AudioHub::SILENT;
        effects->play(heard.sfx, spoken && heard.sfx != "attack_warning" ? CHIME_UNDER_VOICE : 0);
    }

    void follow_settings(const Text& what) {
        if (!AudioHub::is_enabled() || AudioHub::volume("voice") <= AudioHub::SILENT) voices->silence();
        if (what == "enabled") background->refresh();
    }

    // Browsers let nobody make a sound before the player has done something.
    bool input_first(const Event& event) override {
        if (unlocked_) return Node::input_first(event);
        if (event.kind == Event::Press || event.kind == Event::TouchPress || event.kind == Event::KeyPress) {
            unlocked_ = true;
            background->refresh();
        }
        return false;
    }

    bool unlocked_ = !device::browser();
};

Handle<Hub>& hub() {
    static Handle<Hub> running;
    return running;
}

Text recorded(const Text& folder, const Text& id) {
    for (const char* shelf : SHELVES)
        for (const char* ending : {".wav", ".mp3"}) {
            Text file = folder + shelf + "/" + id + ending;
            if (packaged::exists(file)) return file;
        }
    return {};
}

}


void AudioHub::start(Node& parent) {
    if (hub()) return;
    hub() = &parent.add<Hub>();
    ambience(true);
}

bool AudioHub::can_play() { return hub() && hub()->unlocked() && is_enabled() && !Absence::is_old_news(); }

bool AudioHub::can_speak() { return can_play() && volume("voice") > SILENT; }


void AudioHub::sfx(const Text& id, double gain_db) {
    if (hub()) hub()->effects->play(id, gain_db);
}

void AudioHub::ambience(bool on) {
    if (hub()) hub()->background->want(on);
}

void AudioHub::bed(const Text& file, bool on) {
    if (hub()) hub()->background->bed(file, on);
}

Text AudioHub::sfx_path(const Text& id) { return "assets/audio/sfx/" + id + ".wav"; }


void AudioHub::voice(const Text& id, int64_t priority, const Text& group, bool force) {
    if (hub()) hub()->voices->say(id, priority, group, force);
}

int64_t AudioHub::voice_priority(const Text& id) {
    return is_one_of(id, THREATS) ? 100 : 20;
}

// The ship speaks the player's language where she has learned it, and English elsewhere.
Text AudioHub::voice_path(const Text& id) {
    if (id.empty()) return {};
    Text own = recorded(VOICES + translations::locale() + "/", id);
    return own.empty() ? recorded(VOICES, id) : own;
}

Signal<Text> AudioHub::file_finished;

bool AudioHub::play_file(const Text& file) { return hub() && hub()->voices->play_file(file); }

void AudioHub::stop_file() {
    if (hub()) hub()->voices->stop_file();
}

Text AudioHub::file_playing() { return hub() ? hub()->voices->file() : Text(); }


void AudioHub::event(const Text& kind) {
    if (hub()) hub()->events->raise(kind);
}

void AudioHub::power_state(bool critical) {
    if (hub()) hub()->events->power(critical);
}


List AudioHub::played_sfx() { return hub() ? hub()->effects->played() : List(); }

List AudioHub::played_voice() { return hub() ? hub()->voices->played() : List(); }
