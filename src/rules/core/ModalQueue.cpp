#include "rules/core/ModalQueue.h"

#include "base/catalogue.h"

#include <algorithm>
#include <deque>

namespace ModalQueue {

namespace {

struct Entry {
    Text id;
    std::function<void()> open;
};

std::deque<Entry>& queue() {
    static std::deque<Entry> waiting;
    return waiting;
}

const OnReset hook([] { clear(); });                   // nobody speaks to the player of another game

}


void enqueue(const Text& id, std::function<void()> opener) {
    bool waits = std::any_of(queue().begin(), queue().end(), [&](const Entry& entry) { return entry.id == id; });
    if (!waits) queue().push_back({id, std::move(opener)});
}


void enqueue(const Text& id, const Owner* owner, std::function<void()> opener) {
    enqueue(id, [owner = Handle<const Owner>(owner), opener = std::move(opener)] {
        if (owner) opener();
    });
}


bool pump(bool busy) {
    if (busy || queue().empty()) return false;

    Entry next = std::move(queue().front());
    queue().pop_front();
    next.open();
    return true;
}


List pending() {
    List ids;
    for (const Entry& entry : queue()) ids.append(entry.id);
    return ids;
}


void clear() {
    queue().clear();
}

}
