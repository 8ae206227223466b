// What happens in the game, as kinds of events with an effect and a spoken line. Events of a quarter of a second are
// heard together: one effect, and the lines that matter most.
#pragma once
#include "platform/tree/Node.h"

namespace GameSounds {

struct Line {
    Text voice;
    int64_t priority = 0;
    Text group;
};

struct Heard {
    Text sfx;
    std::vector<Line> lines;                           // the most important first
};

Text kind_for_log(const Record& entry);                // "" when an entry of the log makes no sound
Heard resolve(const std::vector<Text>& kinds);

}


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
    int64_t timer_heard_, power_changed_;              // milliseconds
    bool power_known_ = false, power_critical_ = false;
};
