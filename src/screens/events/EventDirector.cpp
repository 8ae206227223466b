#include "screens/events/EventDirector.h"

#include "rules/core/DebugArgs.h"
#include "rules/core/ModalQueue.h"
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/research/CosmologyLogic.h"
#include "screens/events/EventDialog.h"

namespace {

constexpr double NEXT = 0.9, LATER = 1;
constexpr int64_t SHOWN_FOR_DEVELOPERS = 20261108;

}

EventDirector::EventDirector() { name("EventDirector"); }

void EventDirector::build() {
    retry_ = after(LATER, [this] { show_next(); });
    Clock::task_finished.connect(this, [this](const Clock::Task& task) { roll(task); });
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "all") take_up();
    });
    take_up();
    if (Text event = DebugArgs::value("--event="); !event.empty()) {
        rng_ = Random(SHOWN_FOR_DEVELOPERS);
        open(event);
    }
}

// Events of the saved game that nobody has answered yet come again.
void EventDirector::take_up() {
    rolled_ = 0;
    if (!Sim::started()) return;

    reseed();
    retry_.restart(LATER);
}

void EventDirector::reseed() {
    rng_ = Random(hash_value(List::of(Sim::seed(), EventLogic::section().whole("rolls"))));
}

// What waits is kept with the game until it is answered: an event that comes only once must not be lost when the
// program ends.
void EventDirector::roll(const Clock::Task& task) {
    const EventLogic::Occasion occasion = Sim::started() ? EventLogic::context_for_task(task) : EventLogic::Occasion();
    if (occasion.empty()) return;

    EventLogic::section().add("rolls", 1);
    reseed();
    Text event = EventLogic::roll(occasion, rng_);
    if (event.empty()) event = CosmologyLogic::roll_event();
    if (event.empty()) return;

    EventLogic::pending().insert(rolled_++, event);
    show_next();
}

void EventDirector::show_next() {
    if (dialog_ || !Sim::started() || EventLogic::next_pending().empty()) return;

    ModalQueue::enqueue("event", this, [this] {
        rolled_ = std::max(rolled_, 1);
        open(EventLogic::next_pending());
    });
}

void EventDirector::open(const Text& event) {
    if (EventLogic::get_event(event).empty()) return;

    dialog_ = &add<EventDialog>(event, rng_);
    dialog_->closed.connect(this, [this] {
        dialog_ = nullptr;
        rolled_ = std::max(0, rolled_ - 1);
        retry_.restart(NEXT);
    });
}
