// Timed work. Whoever has some says which kinds of tasks do it, where in the saved game its orders lie, and what finishes
// one:
//
//     void finish(const Orders::Done& craft) { ... }
//     const Orders crafts({"material_craft"}, "material_crafts.#", finish);
//
// An order is noted when its task begins. When the task ends, the order is struck off and then finished, once. What the
// clock has lost is found by the next tick of the economy, and finished then.
#pragma once
#include "rules/core/Clock.h"

#include <functional>
#include <initializer_list>
#include <vector>

class Orders {
public:
    struct Work {
        const char* kind;
        double seconds;
        Record payload;                                // what others may read of it while it runs
        const char* frame = "base";                    // of the clock
    };

    struct Done {
        std::vector<Text> at;                          // what the stars of the place stand for
        Text key;                                      // the task's id
        Value order;                                   // as it was noted
        Clock::Task task;                              // as it left the clock; empty when it was lost
    };

    // Orders lie under the id of their task, as in "colonies.*.pending.#", or beside it in a record with a field for it,
    // as in "surveys.*.task_deep", where 0 means none. Without a place the clock alone knows of them: the order is the
    // task's payload, and is lost with it.
    Orders(std::initializer_list<const char*> kinds, const char* place, void (*finish)(const Done& done));
    Orders(const Orders&) = delete;

    // The started task. Fields `task`, `started_at` and `ends_at` of what is noted are filled in from it.
    Clock::Task begin(const Work& work, const Value& order = {}, std::initializer_list<Text> at = {}) const;
    Clock::Task running(std::initializer_list<Text> at = {}) const;  // the task that the field there names, or empty

    static List kinds();                               // of all the work there is
    static Clock::Task task(const Text& key);          // of an order that lies under its id; empty when it has ended
    static void settle(const Clock::Task& task);       // that has left the clock
    static int64_t reconcile();                        // finishes what the clock has lost; so many orders

private:
    using Each = std::function<void(const Record& in, const std::vector<Text>& at, const Text& key)>;

    void for_each(const Each& each) const;
    void look(const Record& in, size_t step, std::vector<Text>& at, const Each& each) const;
    void finish(Record in, const std::vector<Text>& at, const Text& key, const Clock::Task& task) const;
    bool owns(const Clock::Task& task) const;

    std::vector<Text> kinds_, way_;                    // the way leads to the records in which orders lie
    Text field_;
    void (*finish_)(const Done& done);
};
