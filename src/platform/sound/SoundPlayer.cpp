#include "platform/sound/SoundPlayer.h"

#include "platform/sound/SoundOutput.h"

#include <AL/al.h>
#include <cmath>

SoundPlayer::SoundPlayer(const Text& bus) : bus_(bus) { steps(false); }

SoundPlayer::~SoundPlayer() {
    if (heard()) alDeleteSources(1, &source_);
}


void SoundPlayer::play(std::shared_ptr<Sound> sound, bool loops) {
    stop();
    sound_ = std::move(sound);
    loops_ = loops;
    if (!sound_) return;

    steps(true);
    if (sound_->is_here()) start();
}

void SoundPlayer::start() {
    started_ = true;
    make_source();
    if (!heard()) return;
    alSourcei(source_, AL_BUFFER, ALint(sound_->buffer()));
    alSourcei(source_, AL_LOOPING, loops_);
    alSourcef(source_, AL_PITCH, float(pitch_));
    apply_gain();
    alSourcePlay(source_);
}

void SoundPlayer::stop() {
    sound_ = nullptr;
    paused_ = started_ = false;
    played_ = 0;
    steps(false);
    if (!heard()) return;
    alSourceStop(source_);
    alSourcei(source_, AL_BUFFER, 0);
}

void SoundPlayer::pause(bool paused) {
    if (!sound_ || paused_ == paused) return;
    paused_ = paused;
    if (heard() && started_) paused ? alSourcePause(source_) : alSourcePlay(source_);
}


void SoundPlayer::level(double decibels) {
    level_ = decibels;
    apply_gain();
}

void SoundPlayer::pitch(double factor) {
    pitch_ = factor;
    if (heard()) alSourcef(source_, AL_PITCH, float(factor));
}

Tween SoundPlayer::fade(double decibels, double seconds) {
    fade_.stop();
    fade_ = animate().run(float(level_), float(decibels), seconds, [this](float now) { level(double(now)); });
    return fade_;
}


// There are only so many sources on a device; one that gets none plays silently.
void SoundPlayer::make_source() {
    if (device_ != sound_output::device()) source_ = 0;
    device_ = sound_output::device();
    if (source_ || !device_) return;
    alGetError();
    alGenSources(1, &source_);
    if (alGetError() != AL_NO_ERROR) source_ = 0;
}

bool SoundPlayer::heard() const { return source_ && device_ == sound_output::device(); }

void SoundPlayer::apply_gain() {
    if (heard()) alSourcef(source_, AL_GAIN, float(std::pow(10, level_ / 20) * sound_output::gain(bus_)));
}

bool SoundPlayer::at_end(double dt) {
    if (loops_) return false;                          // nor when its device is gone: it goes on with the next one
    if (heard()) {
        ALint state = AL_PLAYING;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        return state == AL_STOPPED;
    }
    played_ += dt * pitch_;
    return played_ >= sound_->seconds();
}

void SoundPlayer::step(double dt) {
    if (paused_ || !sound_->is_here()) return;
    if (!started_ || device_ != sound_output::device()) start();
    apply_gain();                                      // the bus may have another level by now
    if (!at_end(dt)) return;
    stop();
    finished();
}
