#include "rules/core/Clock.h"

#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/shop/ShopLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Clock {

Signal<double, double> tick;
Signal<> stretch_passed;
Signal<Task> task_started, task_finished, task_cancelled;

namespace {

constexpr double TIER_BASE_SECONDS[] = {10, 300, 7200, 72000};
constexpr double FASTEST = 0.999999;
constexpr double MAX_TIME_SCALE = 1000;
constexpr double STRETCH = 20 * MINUTE;        // shorter ones come closer to an open game, and make the return slower
constexpr double MAX_GAMMA = 1e6;
constexpr int64_t MAX_ID = int64_t(1) << 53;   // what a saved game gives back exactly

struct Frames { double base = 0, ship = 0; };

struct State {
    Frames now;
    Frames anchor;                 // both frames at `anchor_wall`, from which they are reckoned
    double anchor_wall = wall::now();
    double last_wall = anchor_wall;
    double scale = 1, gamma = 1;
    double since_tick = 0;
    int64_t next_id = 1;
    List tasks;
};

int64_t times_behind = 0;
double end_of_absence = 0;         // base seconds, while it is lived through
int64_t telling = 0;

State& clock() {
    static State state;
    return state;
}

// A wall clock that was set back neither turns the game back nor stops it, and no gap counts for more than a week.
double read_wall() {
    State& c = clock();
    if (end_of_absence > 0) return c.last_wall;        // it is no later yet
    double now = wall::now();
    double gap = now - c.last_wall;
    c.anchor_wall += gap - clamp(gap, 0.0, Sim::waits() ? 0.0 : MAX_OFFLINE_SECONDS);
    c.last_wall = now;
    return now;
}

Frames frames_at(double wall_time) {
    State& c = clock();
    double elapsed = std::max(0.0, wall_time - c.anchor_wall) * c.scale;
    return {c.anchor.base + elapsed, c.anchor.ship + elapsed / c.gamma};
}

// What has passed keeps the pace it had; a new one applies from here on.
void rebase() {
    State& c = clock();
    double now = read_wall();
    c.now = c.anchor = frames_at(now);
    c.anchor_wall = now;
}

double now_in(const Text& frame) { return frame == "ship" ? clock().now.ship : clock().now.base; }

bool is_due(const Task& task) { return now_in(task.frame()) >= task.ends_at(); }

// Due tasks leave the queue before the first of them is announced, since listeners start and cancel others.
void finish_due_tasks() {
    std::vector<Task> due;
    List rest;
    for (Task task : clock().tasks) {
        if (is_due(task)) due.push_back(task);
        else rest.append(task);
    }
    if (due.empty()) return;

    std::stable_sort(due.begin(), due.end(), [](const Task& a, const Task& b) { return a.ends_at() < b.ends_at(); });
    clock().tasks = rest;
    ++telling;
    for (const Task& task : due) task_finished(task);
    --telling;
}

// A stretch ends with a task or a raid, or when it is long enough. What lies more than a day back earns nothing and is
// passed in one go. All of a stretch is settled as its end finds things, so it ends before a shield does.
double next_stop() {
    const double now = base_seconds();
    double stretch = std::max(STRETCH, end_of_absence - DAY - now);
    for (const Task task : tasks())
        if (const double left = task_remaining(task) * (task.frame() == "ship" ? gamma() : 1); left > 0)
            stretch = std::min(stretch, std::ceil(left));
    for (const ThreatLogic::Threat& raid : ThreatLogic::upcoming(1))
        stretch = std::min(stretch, std::ceil(std::max(raid.at, end_of_absence - DAY) - now));
    return std::min(now + std::min(stretch, ShopLogic::until_next_end()), end_of_absence);
}

// The task as it goes on the queue, or an empty record when it is damaged.
Task restored(const Record& saved) {
    int64_t id = saved.get("id").is_number() ? saved.whole("id") : -1;
    bool sound = id >= 0 && id < MAX_ID && saved.get("kind").is_text() && saved.get("frame").is_text() &&
                 saved.real("started_at", -1) >= 0 && saved.real("ends_at", -1) >= 0;
    if (!sound) return {};

    Task task(saved);
    task.set("id", id);
    task.ensure_record("payload");
    return task;
}

}


double base_seconds() { return clock().now.base; }

double ship_seconds() { return clock().now.ship; }

int64_t day() { return to_whole(std::floor(clock().now.base / 86400)); }

double gamma() { return clock().gamma; }

double time_scale() { return clock().scale; }

void set_gamma(double value) {
    rebase();
    clock().gamma = value > 1 ? value : 1;
}

double gamma_for(double v_over_c) {
    double b = clamp(v_over_c, 0.0, FASTEST);
    return 1 / std::sqrt(1 - b * b);
}


Task start_task(const Text& kind, double duration, const Record& payload, const Text& frame) {
    catch_up();
    double now = now_in(frame);
    const Task task = {{"id", clock().next_id++}, {"kind", kind}, {"frame", frame}, {"payload", payload},
                       {"started_at", now}, {"ends_at", now + (duration > 0 ? duration : 0)}};
    clock().tasks.append(task);
    task_started(task);
    if (!(duration > 0)) finish_due_tasks();
    return task;
}

bool cancel_task(int64_t id) {
    const Task found = task(id);
    if (found.empty()) return false;

    List rest;
    for (Record other : clock().tasks)
        if (!other.same(found)) rest.append(other);
    clock().tasks = rest;
    task_cancelled(found);
    return true;
}

List tasks() { return clock().tasks; }

List tasks_of_kind(const Text& kind) {
    List found;
    for (Task task : clock().tasks)
        if (task.kind() == kind) found.append(task);
    return found;
}

Task task(int64_t id) {
    for (Task task : clock().tasks)
        if (task.id() == id) return task;
    return {};
}

double task_progress(const Task& task) {
    const double length = task.ends_at() - task.started_at();
    return length > 0 ? clamp((now_in(task.frame()) - task.started_at()) / length, 0.0, 1.0) : 1;
}

double task_remaining(const Task& task) { return std::max(0.0, task.ends_at() - now_in(task.frame())); }

double tier_duration(int64_t tier, double factor) {
    return TIER_BASE_SECONDS[clamp<int64_t>(tier, 1, 4) - 1] * factor;
}


void step(double frame_seconds) {
    State& c = clock();
    c.since_tick += frame_seconds;
    if (c.since_tick < TICK_PERIOD) return;

    c.since_tick = 0;
    catch_up();
}

void advance_to_now() {
    if (end_of_absence > 0) return;                    // each stretch is settled before anything ends in it

    clock().now = frames_at(read_wall());
    finish_due_tasks();
    tick(base_seconds(), ship_seconds());
}

void catch_up() {
    State& c = clock();
    const double now = read_wall(), end = frames_at(now).base;
    if (end - c.now.base > MINUTE) {
        ++times_behind;
        end_of_absence = end;
        while (end - c.now.base > MINUTE) {
            c.last_wall = now - (end - next_stop()) / c.scale;
            c.now = frames_at(c.last_wall);
            stretch_passed();
            finish_due_tasks();
        }
        end_of_absence = 0;
    }
    advance_to_now();
}

void reset() { clock() = State(); }

Record to_dict() {
    rebase();
    const State& c = clock();
    return {{"anchor_unix", c.anchor_wall}, {"base_seconds", c.now.base}, {"ship_seconds", c.now.ship},
            {"time_scale", c.scale},        {"gamma", c.gamma},           {"next_id", c.next_id},
            {"tasks", Value(c.tasks).copy()}};
}

void resume(const Record& saved) {
    State c;
    c.anchor_wall = c.last_wall = saved.real("anchor_unix", wall::now());
    c.anchor = {std::max(0.0, saved.real("base_seconds")), std::max(0.0, saved.real("ship_seconds"))};
    c.now = c.anchor;
    c.scale = DebugArgs::enabled() ? clamp(saved.real("time_scale", 1), 0.0, MAX_TIME_SCALE) : 1;
    c.gamma = clamp(saved.real("gamma", 1), 1.0, MAX_GAMMA);
    c.next_id = clamp<int64_t>(saved.whole("next_id", 1), 1, MAX_ID);
    for (Record found : saved.list("tasks")) {
        const Task task = restored(found);
        if (task.empty()) continue;
        c.tasks.append(task);
        c.next_id = std::max(c.next_id, task.id() + 1);
    }
    clock() = c;
}

void from_dict(const Record& saved) {
    resume(saved);
    advance_to_now();
}

int64_t catching_up() { return end_of_absence > 0 ? times_behind : 0; }

double back_at() { return end_of_absence; }

int64_t left_until(double moment, double unit) {
    const double left = moment - std::max(base_seconds(), back_at());
    return left > 0 ? std::max<int64_t>(nearest_whole(left / unit), 1) : 0;
}

bool is_telling() { return telling > 0; }


void skip(double seconds) {
    if (clock().scale <= 0) return;                    // time stands still
    clock().anchor_wall -= seconds / clock().scale;
    catch_up();
}


Text format_duration(double seconds) {
    int64_t s = std::max<int64_t>(0, to_whole(std::ceil(seconds)));
    int64_t days = s / 86400;
    if (days == 0) return fmt_time(double(s));
    if (s % 86400 == 0) return days_text(days);
    return fmt("%d%s %02d:%02d:%02d", days, tr("ui.time.day_short"), s / 3600 % 24, s / 60 % 60, s % 60);
}

Text days_text(int64_t days) {
    Text pattern = tr("ui.ux3.days");
    return fmt(text::has(pattern, "%d") ? pattern : Text("%dd"), days);
}

}
