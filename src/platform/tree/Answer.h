// A question that is answered exactly once. When whoever should answer goes without a word, the answer is the one given
// at the start: a dialog whose host is freed counts as cancelled.
#pragma once
#include <functional>
#include <utility>

template <class T> class Answer {
public:
    Answer() = default;
    Answer(std::function<void(const T&)> asker, T otherwise)
        : asker_(std::move(asker)), otherwise_(std::move(otherwise)) {}
    Answer(Answer&& other) noexcept
        : asker_(std::exchange(other.asker_, nullptr)), otherwise_(std::move(other.otherwise_)) {}
    Answer& operator=(Answer&& other) noexcept {
        std::swap(asker_, other.asker_);
        std::swap(otherwise_, other.otherwise_);
        return *this;
    }
    ~Answer() { give(otherwise_); }

    bool open() const { return asker_ != nullptr; }
    void give(const T& answer) {
        if (auto asker = std::exchange(asker_, nullptr)) asker(answer);
    }

private:
    std::function<void(const T&)> asker_;
    T otherwise_{};
};
