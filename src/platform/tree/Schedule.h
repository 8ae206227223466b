// What happens later: timers, calls put off to the end of the frame, waits for frames. Nobody is called after the owner
// is gone.
#pragma once
#include "base/signal.h"
#include "base/values.h"
#include "platform/tree/Timer.h"

#include <functional>
#include <vector>

class Schedule {
public:
    // `held` answers whether an owner stands still in the pause. While something is `pressed`, slow timers wait.
    using Held = bool (*)(const Owner*);

    Timer start(const Owner* owner, double seconds, bool again, std::function<void()> what);
    void run_timers(double dt, bool pressed, Held held);

    void later(const Owner* owner, std::function<void()> what);
    void later_once(const Owner* owner, Key name, std::function<void()> what);
    void after_frames(const Owner* owner, int frames, std::function<void()> what);
    void begin_frame();                                // waits whose frame has come join the calls
    bool run_calls();                                  // one round; false: there were none
    double due() const;                                // seconds until something is; 0: in the next frame

private:
    struct Call {
        std::weak_ptr<const Owner*> life;
        const Owner* owner;
        Text name;
        int frames;
        std::function<void()> what;
    };
    using Timers = std::vector<std::shared_ptr<Timer::Work>>;

    std::shared_ptr<Timers> timers_ = std::make_shared<Timers>();
    std::vector<Call> calls_, waits_;
};
