#include "kit/audio/EventSounds.h"

#include "base/clock.h"
#include "kit/audio/AudioHub.h"
#include "kit/audio/VoiceVariants.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Reward.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"

namespace {

constexpr double BATCH_SECONDS = 0.25;
constexpr int64_t TIMER_GAP = 8000, POWER_GAP = 60000; // milliseconds

}


void EventSounds::build() {
    timer_heard_ = wall::milliseconds() - TIMER_GAP;
    power_changed_ = wall::milliseconds() - POWER_GAP;
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "log" && Sim::started()) log_changed();
    });
    Clock::task_finished.connect(this, [this] { raise("timer"); });
    AsteroidLogic::harvest_credited.connect(this, [this] { raise("harvest_credit"); });
    Reward::claimed.connect(this, [this] { raise("credit"); });
}

void EventSounds::log_changed() {
    const Sim::LogEntry entry = Sim::log().last();
    if (entry.missing()) return;
    raise(GameSounds::kind_for_log(entry));
    VoiceVariants::request_log(entry);
}

void EventSounds::raise(const Text& kind) {
    if (!GameSounds::has_kind(kind) || !AudioHub::can_play()) return;
    if (kind == "timer") {
        const int64_t now = wall::milliseconds();
        if (now - timer_heard_ < TIMER_GAP) return;
        timer_heard_ = now;
    }
    batch_.push_back(kind);
    if (!window_.running()) window_ = after(BATCH_SECONDS, [this] { flush(); });
}

void EventSounds::flush() { heard(GameSounds::resolve(std::exchange(batch_, {}))); }

// The first report only tells how things stand. Later ones may flicker: a change counts once a minute.
void EventSounds::power(bool critical) {
    const bool first = !std::exchange(power_known_, true);
    if (first) power_critical_ = critical;
    if (!critical && Sim::started() && EnergyLogic::balance_per_min() < 0) return;                // what comes in is gone at once
    const int64_t now = wall::milliseconds();
    if (critical == power_critical_ || now - power_changed_ < POWER_GAP) return;
    power_critical_ = critical;
    power_changed_ = now;
    raise(critical ? "power_critical" : "power_restored");
}
