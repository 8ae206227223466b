// Hears of what happens in the game. Events of a quarter of a second are heard together: one effect, and the lines that
// matter most.
#pragma once
#include "kit/audio/GameSounds.h"
#include "platform/tree/Node.h"

class EventSounds : public Node {
public:
    void raise(const Text& kind);
    void power(bool critical);

    Signal<GameSounds::Heard> heard;

private:
    void build() override;
    void log_changed();
    void flush();

    std::vector<Text> batch_;
    Timer window_;
    int64_t timer_heard_ = 0, power_changed_ = 0;      // milliseconds
    bool power_known_ = false, power_critical_ = false;
};
