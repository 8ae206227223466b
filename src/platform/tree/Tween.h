// Movement over time: a value runs from one number to another and is handed to a setter each frame.
// A tween belongs to a node and ends with it.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"

#include <functional>
#include <memory>
#include <vector>

class Node;

enum class Ease : unsigned char { Linear, CubicIn, CubicOut, QuadOut, QuintOut, SineOut, SineInOut, BackOut };

float eased(Ease ease, float t);

// A handle; copies are the same tween, an empty one does nothing.
//
//     fade_ = animate().opacity(0, 1, 0.2).ease(Ease::CubicOut).done([this] { free(); });
class Tween {
public:
    Tween() = default;

    // Tracks. They run side by side; after `then` the next ones wait for all before.
    // A track with a `from` sets it as soon as it is its turn, before its delay.
    Tween& run(float from, float to, double seconds, std::function<void(float)> setter);
    Tween& run(Vec2 from, Vec2 to, double seconds, std::function<void(Vec2)> setter);
    Tween& run(const Colour& from, const Colour& to, double seconds, std::function<void(const Colour&)> setter);

    // The node's own values; without a `from` they start from what holds then.
    Tween& opacity(float to, double seconds);
    Tween& opacity(float from, float to, double seconds);
    Tween& motion(Vec2 to, double seconds);
    Tween& motion(Vec2 from, Vec2 to, double seconds);
    Tween& scale(float to, double seconds);
    Tween& scale(float from, float to, double seconds);
    Tween& position(Vec2 to, double seconds);
    Tween& size(Vec2 to, double seconds);

    // About the track named last.
    Tween& ease(Ease ease);
    Tween& delay(double seconds);

    Tween& then();
    Tween& done(std::function<void()> what);           // at the end; never after `stop`

    void stop();                                       // where it is
    void finish();                                     // all end values at once, then `done`
    bool running() const;
    explicit operator bool() const { return running(); }

    struct Work;

private:
    friend class Tweens;
    struct Track;
    Node* node() const;
    explicit Tween(std::shared_ptr<Work> work) : work_(std::move(work)) {}
    Tween& add(double seconds, std::function<void()> begin, std::function<void(double)> apply);
    template <class T, class Setter> Tween& run_from(const T& from, const T& to, double seconds, Setter setter);
    template <class T, class Getter, class Setter>
    Tween& run_on(const T& to, double seconds, Getter getter, Setter setter);

    std::shared_ptr<Work> work_;
};

// All that run.
class Tweens {
public:
    Tween start(Node& node);
    void run(double dt);
    int count() const;

private:
    std::vector<std::shared_ptr<Tween::Work>> tweens_;
};
