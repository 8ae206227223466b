#include "kit/audio/VoiceQueue.h"

#include <algorithm>

namespace {

constexpr double REPEAT = 20, COMPLETION_REPEAT = 5;   // seconds before a line is heard again
constexpr double STALE = 12;                           // seconds after which a waiting line is no news
constexpr size_t MOST_WAITING = 3;

double repeat_after(const Text& group) {
    bool completion = group == "build" || group == "research" || group == "ship" || group == "repair";
    return completion ? COMPLETION_REPEAT : REPEAT;
}

}


VoiceQueue::Answer VoiceQueue::request(const Text& id, int64_t priority, const Text& group, double now) {
    const Line line{id, priority, group, now};
    if (id.empty() || recent(line, now) || id == current_.id) return Answer::Dropped;

    const bool speaking = !current_.id.empty();
    if (speaking && !group.empty() && group == current_.group && priority <= current_.priority) return Answer::Dropped;
    if (speaking && priority <= current_.priority) return wait(line);
    start(line, now);
    return Answer::Play;
}

// A line takes the place of a weaker one that says the same or belongs to the same group.
VoiceQueue::Answer VoiceQueue::wait(const Line& line) {
    for (Line& other : waiting_) {
        if (other.id != line.id && (line.group.empty() || other.group != line.group)) continue;
        if (line.priority <= other.priority) return Answer::Dropped;
        other = line;
        return Answer::Queued;
    }
    waiting_.push_back(line);
    if (waiting_.size() > MOST_WAITING)
        waiting_.erase(std::min_element(waiting_.begin(), waiting_.end(),
                                        [](const Line& a, const Line& b) { return a.priority < b.priority; }));
    return Answer::Queued;
}

Text VoiceQueue::finished(double now) {
    current_ = {};
    std::erase_if(waiting_, [&](const Line& line) { return now - line.asked > STALE; });
    while (!waiting_.empty()) {
        auto next = std::max_element(waiting_.begin(), waiting_.end(),
                                     [](const Line& a, const Line& b) { return a.priority < b.priority; });
        const Line line = *next;
        waiting_.erase(next);
        if (recent(line, now)) continue;
        start(line, now);
        return line.id;
    }
    return {};
}

void VoiceQueue::hold(const Text& id, int64_t priority) { current_ = {id, priority, {}, 0}; }


bool VoiceQueue::recent(const Line& line, double now) const {
    auto before = started_.find(line.id);
    return before != started_.end() && now - before->second < repeat_after(line.group);
}

void VoiceQueue::start(const Line& line, double now) {
    current_ = line;
    started_[line.id] = now;
}
