// Game time and the queue of timed tasks. Base time follows the wall clock, also while the game is closed, for seven
// days at most; ship time is the mothership's own and runs slower while it flies.
#pragma once
#include "base/signal.h"
#include "base/typed_record.h"

namespace Clock {

constexpr double TICK_PERIOD = 0.25;
constexpr double MAX_OFFLINE_SECONDS = 7 * 86400.0;

// Timed work. Who owns a kind hears of its end.
struct Task : TypedRecord {
    Task() = default;
    Task(std::initializer_list<Field> fields) : TypedRecord(Record(fields)) {}
    Task(const Value& value) : TypedRecord(value) {}
    explicit Task(const Record& record) : TypedRecord(record) {}

    int64_t id() const { return whole("id"); }
    Text kind() const { return text("kind"); }
    Text frame() const { return text("frame"); }   // whose time counts: "base" or "ship"
    Record payload() const { return record("payload"); }
    double started_at() const { return real("started_at"); }
    double ends_at() const { return real("ends_at"); }
};

extern Signal<double, double> tick;        // base and ship seconds, after every advance
extern Signal<> stretch_passed;            // of a time away; what ended in it is announced after that
extern Signal<Task> task_started;
extern Signal<Task> task_finished;       // it has left the queue by then
extern Signal<Task> task_cancelled;


// Seconds since the game began, as of the last advance.
double base_seconds();
double ship_seconds();
int64_t day();                             // of the game, from 0
double gamma();                            // base time over ship time
double time_scale();
void set_gamma(double value);
double gamma_for(double v_over_c);


Task start_task(const Text& kind, double duration, const Record& payload = {}, const Text& frame = "base");
bool cancel_task(int64_t id);
List tasks();                              // as queued
List tasks_of_kind(const Text& kind);
Task task(int64_t id);                     // empty when it has ended
double task_progress(const Task& task);    // 0..1
double task_remaining(const Task& task);
double tier_duration(int64_t tier, double factor = 1);


void step(double frame_seconds);           // once a frame
void advance_to_now();
void catch_up();                           // the same, but a time away is lived through as if the game had been open
void skip(double seconds);                 // developers: a time away that is over at once
void reset();
Record to_dict();
void resume(const Record& clock);          // at the moment in which it was saved
void from_dict(const Record& clock);       // and finishes what came due meanwhile
int64_t catching_up();                     // which time this is; 0 when nothing is being made up for
double back_at();                          // base seconds when the time away ends that is being made up for, else 0
int64_t left_until(double moment, double unit);   // whole minutes or hours, from the return on; 0 when it's over by then
bool is_telling();                         // of tasks that have ended: some may still be to come


Text format_duration(double seconds);      // "1:05", "2:00:00", "3d 04:00:00"
Text days_text(int64_t days);

}
