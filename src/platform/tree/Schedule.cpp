#include "platform/tree/Schedule.h"

#include <algorithm>

namespace {

constexpr double SLOW = 0.5;                           // seconds; faster ones move something or measure the press

}

struct Timer::Work {
    std::weak_ptr<const Owner*> life;
    const Owner* owner;
    double interval, left;
    bool again, running = true, listed = false;
    bool begun = false;                                // before this frame, whose time counts then
    std::function<void()> what;
    std::weak_ptr<std::vector<std::shared_ptr<Work>>> timers;

    void start(const std::shared_ptr<Work>& self) {
        auto list = timers.lock();
        running = list != nullptr;
        begun = false;
        if (running && !std::exchange(listed, true)) list->push_back(self);
    }
};


bool Timer::running() const { return work_ && work_->running && !work_->life.expired(); }

void Timer::stop() {
    if (work_) work_->running = false;
}

void Timer::restart() {
    if (work_) restart(work_->interval);
}

void Timer::restart(double seconds) {
    if (!work_ || work_->life.expired()) return;
    work_->interval = work_->left = seconds;
    work_->start(work_);
}


Timer Schedule::start(const Owner* owner, double seconds, bool again, std::function<void()> what) {
    auto work = std::make_shared<Timer::Work>();
    work->life = owner->life();
    work->owner = owner;
    work->interval = work->left = seconds;
    work->again = again;
    work->what = std::move(what);
    work->timers = timers_;
    work->start(work);
    return Timer(work);
}

void Schedule::run_timers(double dt, bool pressed, Held held) {
    auto& timers = *timers_;
    const size_t count = timers.size();               // those started meanwhile count from the next frame on
    for (size_t i = 0; i < count; ++i) {
        auto timer = timers[i];
        if (!timer->running || timer->life.expired() || held(timer->owner)) continue;
        if (timer->begun) timer->left -= dt;
        if (timer->left > 0 || (pressed && timer->interval >= SLOW)) continue;

        // After a long frame it fires once, not for every interval that was missed.
        if (timer->again) timer->left = std::max(timer->left + timer->interval, 0.0);
        else timer->running = false;
        timer->what();
    }
    std::erase_if(timers, [](auto& timer) {
        if (timer->running && !timer->life.expired()) return false;
        timer->listed = false;
        return true;
    });
}


double Schedule::due() const {
    if (!calls_.empty() || !waits_.empty()) return 0;
    double least = 1e9;
    for (const auto& timer : *timers_)
        if (timer->running) least = std::min(least, std::max(timer->left, 0.0));
    return least;
}

void Schedule::later(const Owner* owner, std::function<void()> what) {
    calls_.push_back({owner->life(), owner, {}, 0, std::move(what)});
}

void Schedule::later_once(const Owner* owner, Key name, std::function<void()> what) {
    for (const Call& call : calls_)
        if (call.owner == owner && call.name == name.view() && !call.life.expired()) return;
    calls_.push_back({owner->life(), owner, name.view(), 0, std::move(what)});
}

void Schedule::after_frames(const Owner* owner, int frames, std::function<void()> what) {
    if (frames <= 0) return later(owner, std::move(what));
    waits_.push_back({owner->life(), owner, {}, frames, std::move(what)});
}

void Schedule::begin_frame() {
    for (auto& timer : *timers_) timer->begun = true;
    for (Call& wait : waits_)
        if (--wait.frames == 0) calls_.push_back(std::move(wait));
    std::erase_if(waits_, [](const Call& wait) { return wait.frames <= 0 || wait.life.expired(); });
}

bool Schedule::run_calls() {
    if (calls_.empty()) return false;
    std::vector<Call> now;
    now.swap(calls_);
    for (Call& call : now)
        if (!call.life.expired()) call.what();
    return true;
}
