#include "kit/audio/Effects.h"

#include "base/clock.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/terms.h"
#include "kit/audio/AudioHub.h"

namespace {

constexpr int64_t GAP = 60, INTERFACE_GAP = 90;        // milliseconds between two starts of one sound
constexpr double PITCH_JITTER = 0.035;
constexpr size_t REMEMBERED = 64;

// Sounds that are heard all day: softer, and further apart.
struct Habit {
    const char* id;
    double trim;                                       // decibels
    int64_t gap = INTERFACE_GAP;
};

constexpr Habit HABITS[] = {
    {"ui_confirm", -7.5},
    {"ui_close", -7.5},
    {"ui_decline", -6},
    {"tab_switch", -8},
    {"scroll_soft", -11, 450},
    {"resource_credit", -7.5, 700},
    {"timer_complete", -4},
};

// The last one of those asked for in a frame is heard: a button that closes a dialog closes, it does not confirm.
constexpr std::array CLICKS{"ui_confirm", "tab_switch", "ui_decline", "ui_close"};

int64_t click_rank(const Text& id) { return named(CLICKS, id, int64_t(-1)); }

Habit habit(const Text& id) {
    for (const Habit& known : HABITS)
        if (id == known.id) return known;
    return {"", 0, GAP};
}

}


void remember_played(List& played, const Text& id) { push(played, id, REMEMBERED); }

void Effects::build() {
    for (auto& player : players_) player = &add<SoundPlayer>(AudioHub::BUS_SFX);
}

void Effects::play(const Text& id, double gain_db) {
    if (id.empty() || !AudioHub::can_play()) return;
    if (click_rank(id) >= 0) click(id);
    else play_now(id, gain_db);
}

void Effects::click(const Text& id) {
    if (click_.empty()) later([this] { play_now(std::exchange(click_, {}), 0); });
    if (click_.empty() || click_rank(id) > click_rank(click_)) click_ = id;
}

void Effects::play_now(const Text& id, double gain_db) {
    const Habit habits = habit(id);
    const int64_t now = wall::milliseconds();
    auto before = started_.find(id);
    if (before != started_.end() && now - before->second < habits.gap) return;

    auto sound = Sound::load(AudioHub::sfx_path(id));
    if (!sound) return;
    started_[id] = now;

    SoundPlayer& player = *players_[next_];
    next_ = (next_ + 1) % PLAYERS;
    player.level(gain_db + habits.trim);
    player.pitch(click_rank(id) < 0 ? 1 : 1 + decoration().real(-PITCH_JITTER, PITCH_JITTER));
    player.play(sound);
    remember_played(played_, id);
}
