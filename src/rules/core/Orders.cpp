#include "rules/core/Orders.h"

#include "rules/core/Sim.h"

#include "base/terms.h"
#include "base/text.h"

#include <map>
#include <unordered_map>

namespace {

constexpr const char *ANY = "*", *BY_ID = "#";

// By their names, so that they are asked in the same order everywhere.
std::map<Text, const Orders*>& all() {
    static std::map<Text, const Orders*> orders;
    return orders;
}

int64_t id_of(const Text& key) {
    int64_t id = 0;
    text::read_whole(key, id);
    return id;
}

Text key_of(int64_t id) { return std::to_string(id); }

}


Orders::Orders(std::initializer_list<const char*> kinds, const char* place, void (*finish)(const Done& done))
    : kinds_(kinds.begin(), kinds.end()), way_(text::split(place, ".")), field_(way_.back()), finish_(finish) {
    way_.pop_back();
    all()[fmt("%s %s", place, kinds_[0])] = this;
}

// Other work may end while the task begins, so the place is looked up after that.
Clock::Task Orders::begin(const Work& work, const Value& order, std::initializer_list<Text> at) const {
    const Clock::Task task = Clock::start_task(work.kind, work.seconds, work.payload, work.frame);
    if (field_.empty()) return task;

    const int64_t id = task.id();
    Record in = Sim::state(), noted = order.record();
    auto name = at.begin();
    for (const Text& step : way_) in = in.ensure_record(step == ANY ? *name++ : step);
    for (auto [field, of_task] : {std::pair{"task", "id"}, {"started_at", "started_at"}, {"ends_at", "ends_at"}})
        if (noted.has(field)) noted.set(field, task.get(of_task));
    if (field_ == BY_ID) {
        in.set(key_of(id), order);
    } else {
        for (auto [field, value] : noted) in.set(field, value);
        in.set(field_, id);
    }
    if (Clock::task(id).empty()) settle(task);         // it took no time
    return task;
}

Clock::Task Orders::running(std::initializer_list<Text> at) const {
    Record in = Sim::state();
    auto name = at.begin();
    for (const Text& step : way_) in = in.record(step == ANY ? *name++ : step);
    const Clock::Task task = in.whole(field_) > 0 ? Clock::task(in.whole(field_)) : Clock::Task();
    return owns(task) ? task : Clock::Task();
}


List Orders::kinds() {
    List kinds;
    for (const auto& [name, orders] : all())
        for (const Text& kind : orders->kinds_) kinds.append(kind);
    return kinds;
}

Clock::Task Orders::task(const Text& key) { return Clock::task(id_of(key)); }

void Orders::settle(const Clock::Task& task) {
    if (!Sim::started()) return;

    const Text key = key_of(task.id());
    for (const auto& [name, orders] : all()) {
        if (!orders->owns(task)) continue;
        if (orders->field_.empty()) orders->finish_({{}, key, task.payload(), task});
        else orders->for_each([&, own = orders](const Record& in, const std::vector<Text>& at, const Text& found) {
            if (found == key) own->finish(in, at, key, task);
        });
    }
}

// Not while the clock tells of tasks that have ended: those that are still to come aren't lost.
int64_t Orders::reconcile() {
    if (!Sim::started() || Clock::is_telling()) return 0;

    int64_t lost = 0;
    std::unordered_map<int64_t, Clock::Task> running;
    for (Clock::Task task : Clock::tasks()) running[task.id()] = task;
    for (const auto& [name, orders] : all())
        orders->for_each([&, own = orders](const Record& in, const std::vector<Text>& at, const Text& key) {
            const auto known = running.find(id_of(key));
            const bool runs = own->owns(known != running.end() ? known->second : task(key));   // begun just now
            if (!runs) own->finish(in, at, key, {});
            lost += !runs;
        });
    return lost;
}


void Orders::for_each(const Each& each) const {
    std::vector<Text> at;
    if (!field_.empty()) look(Sim::state(), 0, at, each);
}

void Orders::look(const Record& in, size_t step, std::vector<Text>& at, const Each& each) const {
    if (step < way_.size() && way_[step] != ANY) return look(in.record(way_[step]), step + 1, at, each);
    if (step < way_.size()) {
        for (auto [name, inner] : in) {
            at.push_back(name);
            look(inner, step + 1, at, each);
            at.pop_back();
        }
    } else if (field_ == BY_ID) {
        for (auto [key, order] : in) each(in, at, key);
    } else if (const int64_t id = in.whole(field_); id > 0) {
        each(in, at, key_of(id));
    }
}

// Struck off first, so that whatever follows from it counts without it and nothing can finish it again.
void Orders::finish(Record in, const std::vector<Text>& at, const Text& key, const Clock::Task& task) const {
    const Done done{at, key, field_ == BY_ID ? in.get(key) : Value(in), task};
    if (field_ != BY_ID) in.set(field_, 0);
    else if (!in.erase(key)) return;
    finish_(done);
}

bool Orders::owns(const Clock::Task& task) const { return is_one_of(task.kind(), kinds_); }
