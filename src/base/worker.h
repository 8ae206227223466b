// Works in a thread of its own. The system may refuse to give one, and `std::thread` would end the program then.
#pragma once
#include <functional>
#include <pthread.h>
#include <utility>

class Worker {
public:
    Worker() = default;
    Worker(const Worker&) = delete;
    ~Worker() { join(); }

    // After what it did before. False: refused, as always in a browser.
    bool start(std::function<void()> work) {
        join();
        work_ = std::move(work);
        auto run = [](void* self) -> void* {
            static_cast<Worker*>(self)->work_();
            return nullptr;
        };
        return started_ = pthread_create(&thread_, nullptr, run, this) == 0;
    }

    void join() {
        if (std::exchange(started_, false)) pthread_join(thread_, nullptr);
    }

private:
    std::function<void()> work_;
    pthread_t thread_ = {};
    bool started_ = false;
};
