/*
 * Moves values over time. Calls on a Tween append tracks to the last step of a Work that its
 * handles share with Tweens, and Tweens::run feeds each Work the frame's time. A Work runs the
 * tracks of its present step side by side, goes on to the next step when the longest is over, and
 * calls `done` after the last. Callbacks run in the midst of these loops, so `running` and the
 * node are checked again around them.
 */
#include "platform/tree/Tween.h"

#include "base/numbers.h"
#include "platform/tree/Node.h"

#include <deque>

// BackOut goes past 1 before it settles: at t = 0.5 it gives about 1.09, at t = 1 exactly 1.
// Setters therefore have to bear values a little beyond the target.
float eased(Ease ease, float t) {
    const float left = 1 - t;
    switch (ease) {
        case Ease::Linear: return t;
        case Ease::CubicIn: return t * t * t;
        case Ease::CubicOut: return 1 - left * left * left;
        case Ease::QuadOut: return 1 - left * left;
        case Ease::QuintOut: return 1 - left * left * left * left * left;
        case Ease::SineOut: return float(std::sin(t * PI / 2));
        case Ease::SineInOut: return float((1 - std::cos(t * PI)) / 2);
        case Ease::BackOut: return 1 - left * left * (2.70158f * left - 1.70158f);
    }
    return t;
}


// `begin` runs when it is the track's turn, before its delay; `apply` gets the eased share of the way.
struct Tween::Track {
    // With 0 seconds a track jumps to its end as soon as its delay has passed.
    double seconds, delay = 0;
    Ease ease = Ease::Linear;
    std::function<void()> begin;
    std::function<void(double)> apply;
    // Keeps a short track from being applied again while longer ones in the same step still run.
    bool ended = false;
};

// Setters may stop the tween, free its node or add to it, so everything is looked at anew after each call. In a deque
// the track that is being called stays where it is.
struct Tween::Work {
    Handle<Node> node;
    // Starts with one empty step and none is ever taken out, so `steps.back()` is valid at any
    // time.
    std::deque<std::deque<Track>> steps{1};
    size_t step = 0;
    // Seconds since the present step began; delays count from there too.
    double time = 0;
    bool running = true;
    std::function<void()> done;

    void run(double dt);
    void finish();

private:
    double run_tracks();
    void begin_step();
    void end();
};

void Tween::Work::begin_step() {
    // A `begin` sees the new step at time 0; `run` puts the time that was left over back
    // afterwards.
    time = 0;
    for (size_t i = 0; running && node && i < steps[step].size(); ++i)
        if (steps[step][i].begin) steps[step][i].begin();
}

// Answers how long the present step takes.
double Tween::Work::run_tracks() {
    double longest = 0;
    for (size_t i = 0; running && node && i < steps[step].size(); ++i) {
        Track& track = steps[step][i];
        // Counted before the `continue`, so that ended and waiting tracks still hold the step open
        // for their full length.
        longest = std::max(longest, track.delay + track.seconds);
        if (track.ended || time < track.delay) continue;

        // With a delay of 0.5 and 2 seconds, time 1.5 gives a share of 0.5.
        double share = track.seconds > 0 ? std::min((time - track.delay) / track.seconds, 1.0) : 1;
        // Set before the call: a setter that calls `finish` would otherwise get this track's end
        // value twice.
        track.ended = share >= 1;
        if (track.apply) track.apply(share >= 1 ? 1 : double(eased(track.ease, float(share))));
    }
    return longest;
}

void Tween::Work::run(double dt) {
    // Time beyond the end of a step goes to the next one, so long frames don't slow a chain: 0.5
    // seconds on a step of 0.2 leave 0.3. A tween without tracks ends at its first run and still
    // calls `done`.
    time += dt;
    while (running && node) {
        const double longest = run_tracks();
        if (!running || time < longest) return;
        const double left = time - longest;
        if (++step >= steps.size()) return end();
        begin_step();
        time = left;
    }
}

void Tween::Work::finish() {
    while (running && node) {
        // Far beyond usual delays and lengths, so one pass brings each track that has not ended to
        // its end. Later steps still get their `begin` first.
        time = 1e9;
        run_tracks();
        if (!running) return;
        if (++step >= steps.size()) return end();
        begin_step();
    }
}

void Tween::Work::end() {
    // Cleared before `done` is called, so tracks added from inside it are ignored. The function is
    // moved out first, so it can't be called twice and may set another without destroying itself.
    running = false;
    if (auto last = std::exchange(done, nullptr); last && node) last();
}


Tween& Tween::add(double seconds, std::function<void()> begin, std::function<void(double)> apply) {
    if (!running()) return *this;
    // In the step that already runs, `begin` has to be called here, as `begin_step` is past. Such
    // a track also shares the step's clock: added at time 0.3 with 0.5 seconds, it starts at a
    // share of 0.6.
    const bool its_turn = work_->steps.size() == work_->step + 1;
    if (its_turn && begin) begin();
    work_->steps.back().push_back({seconds, 0, Ease::Linear, std::move(begin), std::move(apply)});
    return *this;
}

namespace {

// At t = 1 it returns `b` itself, since the sum could miss it by a rounding error.
float between(float a, float b, double t) { return t == 1 ? b : float(a + (b - a) * t); }
Vec2 between(Vec2 a, Vec2 b, double t) { return {between(a.x, b.x, t), between(a.y, b.y, t)}; }
Colour between(const Colour& a, const Colour& b, double t) { return t == 1 ? b : a.mix(b, float(t)); }

}

template <class T, class Setter> Tween& Tween::run_from(const T& from, const T& to, double seconds, Setter setter) {
    // Both functions hold copies of the values and the setter, so the caller's may go.
    return add(seconds, [=] { setter(from); }, [=](double t) { setter(between(from, to, t)); });
}

// Without a start it begins at what holds when its delay has passed.
template <class T, class Getter, class Setter>
Tween& Tween::run_on(const T& to, double seconds, Getter getter, Setter setter) {
    return add(seconds, nullptr, [=, from = T(), known = false](double t) mutable {
        // Only the first call asks the getter. Asking each time would start from the value just
        // set and bend the movement.
        if (!std::exchange(known, true)) from = getter();
        setter(between(from, to, t));
    });
}

Tween& Tween::run(float from, float to, double seconds, std::function<void(float)> setter) {
    return run_from(from, to, seconds, std::move(setter));
}

Tween& Tween::run(Vec2 from, Vec2 to, double seconds, std::function<void(Vec2)> setter) {
    return run_from(from, to, seconds, std::move(setter));
}

Tween& Tween::run(const Colour& from, const Colour& to, double seconds, std::function<void(const Colour&)> setter) {
    return run_from(from, to, seconds, std::move(setter));
}


// The setters below keep this bare pointer. That holds because Work checks its own handle before
// it calls a track.
Node* Tween::node() const { return work_ ? work_->node.get() : nullptr; }

Tween& Tween::opacity(float to, double seconds) {
    return run_on(to, seconds, [node = node()] { return node->opacity(); }, [node = node()](float v) { node->opacity(v); });
}

Tween& Tween::opacity(float from, float to, double seconds) {
    return run_from(from, to, seconds, [node = node()](float v) { node->opacity(v); });
}

Tween& Tween::motion(Vec2 to, double seconds) {
    return run_on(to, seconds, [node = node()] { return node->motion(); }, [node = node()](Vec2 v) { node->motion(v); });
}

Tween& Tween::motion(Vec2 from, Vec2 to, double seconds) {
    return run_from(from, to, seconds, [node = node()](Vec2 v) { node->motion(v); });
}

Tween& Tween::scale(float to, double seconds) {
    // Goes by Vec2 because the node's present scale may differ in x and y; both run to the same
    // value.
    return run_on(Vec2{to, to}, seconds, [node = node()] { return node->scale(); }, [node = node()](Vec2 v) { node->scale(v); });
}

Tween& Tween::scale(float from, float to, double seconds) {
    return run_from(from, to, seconds, [node = node()](float v) { node->scale(v); });
}

Tween& Tween::position(Vec2 to, double seconds) {
    return run_on(to, seconds, [node = node()] { return node->position(); }, [node = node()](Vec2 v) { node->position(v); });
}

Tween& Tween::size(Vec2 to, double seconds) {
    return run_on(to, seconds, [node = node()] { return node->size(); }, [node = node()](Vec2 v) { node->size(v); });
}


Tween& Tween::ease(Ease ease) {
    // Right after `then` the last step is empty and this does nothing, so ease and delay have to
    // follow their track.
    if (work_ && !work_->steps.back().empty()) work_->steps.back().back().ease = ease;
    return *this;
}

Tween& Tween::delay(double seconds) {
    if (work_ && !work_->steps.back().empty()) work_->steps.back().back().delay = seconds;
    return *this;
}

Tween& Tween::then() {
    // A second `then` in a row adds no further step.
    if (work_ && work_->running && !work_->steps.back().empty()) work_->steps.emplace_back();
    return *this;
}

Tween& Tween::done(std::function<void()> what) {
    if (work_) work_->done = std::move(what);
    return *this;
}

void Tween::stop() {
    if (work_) work_->running = false;
}

void Tween::finish() {
    // The copy keeps the Work alive if a callback clears or replaces this handle.
    if (auto work = work_) work->finish();
}

bool Tween::running() const { return work_ && work_->running && work_->node; }


Tween Tweens::start(Node& node) {
    auto work = std::make_shared<Tween::Work>();
    work->node = &node;
    // The list shares ownership, so the tween runs on when the caller drops the handle.
    tweens_.push_back(work);
    return Tween(work);
}

void Tweens::run(double dt) {
    // Tweens started by a callback wait for the next call.
    const size_t count = tweens_.size();
    for (size_t i = 0; i < count; ++i) {
        // A copy, since a callback may start a tween and so move the vector's contents.
        auto tween = tweens_[i];
        // While the node is out of the tree or doesn't run, the tween only pauses: it stays in the
        // list and its time stands still.
        if (tween->running && tween->node && tween->node->in_tree() && tween->node->runs()) tween->run(dt);
    }
    std::erase_if(tweens_, [](auto& tween) { return !tween->running || !tween->node; });
}

int Tweens::count() const {
    auto runs = [](const std::shared_ptr<Tween::Work>& tween) { return tween->running && tween->node; };
    return int(std::count_if(tweens_.begin(), tweens_.end(), runs));
}
