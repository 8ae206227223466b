#include "screens/planetary_ops/FieldSounds.h"

#include "base/text.h"
#include "kit/audio/AudioHub.h"
#include "kit/audio/Effects.h"
#include "platform/tree/Stage.h"

namespace {

constexpr size_t COMMANDS = 0, FIGHT = 1, WARNING = 3, DRONES = 4;    // a fight has two players
constexpr double UNDER_WARNING = -5, FILE_LEVEL = -11;                 // decibels
const Text FOLDER = "assets/planetary_ops/art/";

struct Cue { const char* id; double level, pause; size_t player; };
constexpr Cue CUES[] = {
    {"order", -4, 0.11, COMMANDS},      {"nav-lock", -6.5, 0.26, COMMANDS}, {"cargo-latch", -6, 0.55, COMMANDS},
    {"drive-online", -3.5, 0.5, COMMANDS}, {"construction", -3, 0.25, COMMANDS}, {"shot", -12.5, 0.16, FIGHT},
    {"support-shot", -6, 0.41, FIGHT},  {"hit", -10, 0.19, FIGHT},          {"destruction", -4.5, 0.35, FIGHT},
    {"warning", -1, 1.2, WARNING},      {"drone-launch", -6, 0.7, DRONES},  {"drone-dock", -7, 0.7, DRONES},
};

const Cue* cue_of(const Text& id) {
    for (const Cue& cue : CUES) if (id == cue.id) return &cue;
    return nullptr;
}

bool audible() { return AudioHub::can_play() && AudioHub::volume("sfx") > AudioHub::SILENT; }

}

void FieldSounds::build() {
    AudioHub::ensure_buses();
    for (auto& player : players_) player = &add<SoundPlayer>(AudioHub::BUS_SFX);
    file_ = &add<SoundPlayer>(AudioHub::BUS_SFX);
}

void FieldSounds::cue(const Text& id) {
    const Cue* cue = cue_of(id);
    if (!cue || !audible()) return;
    const double now = stage().seconds();
    if (const auto before = heard_.find(id); before != heard_.end() && now - before->second < cue->pause) return;
    heard_[id] = now;

    Text clip = id;
    if (id == "shot" && std::exchange(soft_, !soft_)) clip = "shot-soft";
    const bool fight = cue->player == FIGHT;
    const size_t index = fight ? FIGHT + fights_++ % 2 : cue->player;
    SoundPlayer& player = *players_[index];
    player.level(cue->level + (fight && players_[WARNING]->playing() ? UNDER_WARNING : 0));
    player.play(Sound::load(FOLDER + "audio/" + clip + ".wav"));
    remember_played(played_, clip);
}

void FieldSounds::file(const Text& id) {
    if (!audible()) return;
    file_->level(FILE_LEVEL);
    file_->play(Sound::load(FOLDER + id + ".wav"));
}
