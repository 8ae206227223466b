#include "kit/audio/VoiceChannel.h"

#include "base/clock.h"
#include "kit/audio/AudioHub.h"
#include "kit/audio/Effects.h"

namespace {

constexpr int64_t THREAT = 100, NARRATION = THREAT - 1;
constexpr const char* NARRATION_ID = "@file";

}


void VoiceChannel::build() {
    line_ = &add<SoundPlayer>(AudioHub::BUS_VOICE);
    narration_ = &add<SoundPlayer>(AudioHub::BUS_VOICE);
    line_->finished.connect(this, [this] { line_ended(); });
    narration_->finished.connect(this, [this] { file_ended(); });
}

void VoiceChannel::say(const Text& id, int64_t priority, const Text& group, bool force) {
    if (!AudioHub::can_speak() || AudioHub::voice_path(id).empty()) return;
    if (force) queue_.forget(id);
    if (queue_.request(id, priority < 0 ? AudioHub::voice_priority(id) : priority, group, wall::seconds()) != VoiceQueue::Answer::Play)
        return;
    narration_->pause(true);
    start(id);
}

void VoiceChannel::start(const Text& id) {
    auto sound = Sound::load(AudioHub::voice_path(id));
    if (!sound) return line_ended();
    line_->play(sound);
    remember_played(played_, id);
    speaking(true);
}

void VoiceChannel::start_next() {
    Text next = queue_.finished(wall::seconds());
    if (next.empty()) speaking(false);
    else start(next);
}

// An interrupted narration goes on before any line that waits.
void VoiceChannel::line_ended() {
    if (!narration_->paused()) return start_next();
    queue_.hold(NARRATION_ID, NARRATION);
    narration_->pause(false);
}


bool VoiceChannel::play_file(const Text& file) {
    stop_file();
    if (file.empty() || !AudioHub::can_speak()) return false;
    auto sound = Sound::load(file);
    if (!sound) return false;

    file_ = file;
    narration_->play(sound);
    if (line_->playing() && queue_.priority() >= THREAT) {
        narration_->pause(true);
    } else {
        line_->stop();
        queue_.hold(NARRATION_ID, NARRATION);
    }
    speaking(true);
    return true;
}

void VoiceChannel::stop_file() {
    if (file_.empty()) return;
    file_ = {};
    narration_->stop();
    if (queue_.current() == NARRATION_ID) start_next();
}

void VoiceChannel::file_ended() {
    const Text ended = file_;
    stop_file();
    AudioHub::file_finished(ended);
}

void VoiceChannel::silence() {
    file_ = {};
    narration_->stop();
    line_->stop();
    queue_ = {};
    speaking(false);
}
