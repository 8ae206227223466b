#include "kit/audio/Background.h"

#include "kit/audio/AudioHub.h"

namespace {

constexpr double FADE_IN = 1.6, FADE_OUT = 1.12, BED_FADE_OUT = 0.8;       // seconds
constexpr double DUCK_SECONDS = 0.35, UNDUCK_SECONDS = 0.9;
constexpr double SILENCE = -50, DUCKED = -9, BED_START = -40, BED_LEVEL = -6;   // decibels

void fade_out(SoundPlayer& player, double seconds) {
    player.fade(SILENCE, seconds).done([&player] { player.stop(); });
}

}


void Background::build() {
    ambience_ = &add<SoundPlayer>(AudioHub::BUS_AMBIENCE).name("Ambience");
    bed_ = &add<SoundPlayer>(AudioHub::BUS_AMBIENCE).name("Bed");
}

void Background::want(bool on) {
    wanted_ = on;
    refresh();
}

void Background::refresh() {
    if (!wanted_ || !AudioHub::can_play()) {
        if (ambience_->playing()) fade_out(*ambience_, FADE_OUT);
        return;
    }
    if (!ambience_->playing()) {
        auto sound = Sound::load(AudioHub::sfx_path("bridge_ambience"));
        if (!sound) return;
        ambience_->level(SILENCE);
        ambience_->play(sound, true);
    }
    ambience_->fade(level_, FADE_IN);
}

void Background::duck(bool on) {
    level_ = on ? DUCKED : 0;
    if (wanted_ && AudioHub::can_play() && ambience_->playing()) ambience_->fade(level_, on ? DUCK_SECONDS : UNDUCK_SECONDS);
}

void Background::bed(const Text& file, bool on) {
    if (!on) {
        bed_file_ = {};
        if (bed_->playing()) fade_out(*bed_, BED_FADE_OUT);
        return;
    }
    if (!AudioHub::can_play() || file == bed_file_) return;
    auto sound = Sound::load(file);
    if (!sound) return;

    bed_file_ = file;
    bed_->level(BED_START);
    bed_->play(sound, true);
    bed_->fade(BED_LEVEL, FADE_IN);
}
