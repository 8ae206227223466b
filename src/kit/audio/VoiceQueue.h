// Who speaks next: one line at a time, the important ones first, none twice in a row. Knows no player and no clock.
#pragma once
#include "base/values.h"

#include <unordered_map>
#include <vector>

class VoiceQueue {
public:
    enum class Answer { Play, Queued, Dropped };

    Answer request(const Text& id, int64_t priority, const Text& group, double now);
    Text finished(double now);                         // the line to start next, or nothing
    void forget(const Text& id) { started_.erase(id); }    // it may be repeated at once
    void hold(const Text& id, int64_t priority);       // the channel belongs to something that is no line

    const Text& current() const { return current_.id; }
    int64_t priority() const { return current_.priority; }

private:
    struct Line {
        Text id;
        int64_t priority = 0;
        Text group;
        double asked = 0;
    };
    bool recent(const Line& line, double now) const;
    void start(const Line& line, double now);
    Answer wait(const Line& line);

    Line current_;
    std::vector<Line> waiting_;                        // as they came
    std::unordered_map<Text, double, NameHash> started_;
};
