#include "screens/events/EventDirector.h"

#include "kit/Navigator.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/research/CosmologyLogic.h"
#include "screens/events/EventDialog.h"

namespace {

constexpr double NEXT = 0.9, LATER = 1;
constexpr int64_t SHOWN_FOR_DEVELOPERS = 20261108;

}

EventDirector::EventDirector() : Fluent(NUMBER) { name("EventDirector"); }

void EventDirector::build() {
    retry_ = after(LATER, [this] { show_next(); });
    retry_.stop();
    Clock::task_finished.connect(this, [this](const Record& task) { roll(task); });
    if (Text event = DebugArgs::value("--event="); !event.empty()) {
        rng_ = Random(SHOWN_FOR_DEVELOPERS);
        open(event);
    }
}

// What waits is kept with the game: an event that comes only once must not be lost when the program ends.
void EventDirector::roll(const Record& task) {
    Record context = Sim::started() ? EventLogic::context_for_task(task) : Record();
    if (context.empty()) return;

    Record section = EventLogic::section();
    section.add("rolls", 1);
    rng_ = Random(hash_value(List::of(Sim::state().whole("seed"), section.whole("rolls"))));
    Text event = EventLogic::roll(context, rng_);
    if (event.empty()) event = CosmologyLogic::roll_event();
    if (event.empty()) return;

    EventLogic::pending().insert(rolled_++, event);
    show_next();
}

void EventDirector::show_next() {
    if (dialog_) return;
    if (Navigator::current()->modal_open()) return retry_.restart(LATER);

    Text event = EventLogic::pop_pending();
    rolled_ = std::max(0, rolled_ - 1);
    if (!event.empty()) open(event);
}

void EventDirector::open(const Text& event) {
    if (EventLogic::get_event(event).missing()) return;

    auto& dialog = add<EventDialog>(event, rng_);
    dialog_ = &dialog;
    dialog.closed.connect(this, [this] {
        dialog_ = nullptr;
        if (!EventLogic::pending().empty()) retry_.restart(NEXT);
    });
}
