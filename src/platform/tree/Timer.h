// A handle on something that happens later or again and again; copies are the same timer.
// Made by Node::after, Node::every or Stage::after; it ends with its owner.
#pragma once
#include <memory>

class Timer {
public:
    Timer() = default;

    bool running() const;
    void stop();
    void restart();                                    // counts from now, also after it ran out
    void restart(double seconds);                      // with another interval

    struct Work;

private:
    friend class Schedule;
    explicit Timer(std::shared_ptr<Work> work) : work_(std::move(work)) {}
    std::shared_ptr<Work> work_;
};
