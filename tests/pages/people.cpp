// People met: nobody yet, a new player's first acquaintances, and half the sky after months.
#include "base/clock.h"
#include "kit/pictures/UiBackground.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "screens/hub/HubScreen.h"
#include "screens/events/EventDialog.h"
#include "screens/npc/NpcEventDialog.h"
#include "screens/npc/NpcRoster.h"
#include "tests/pages/pages.h"

namespace {

// The player answers as many encounters, two a day, in turn kindly and not.
void live(size_t answers) {
    wall::pretend(1.9e9);
    Sim::new_game(7);
    for (Record event : NpcEventLogic::events()) {
        if (answers-- == 0) break;
        for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, 9000);
        wall::advance(43200);
        Clock::advance_to_now();
        NpcEventLogic::force_pending(event.text("id"), true);
        for (int64_t i = 0; i < 4; ++i)
            if (NpcEventLogic::choose((int64_t(answers) + i) % 4).ok) break;
    }
}

void show(Node& root, const Text& chosen = {}) {
    root.add<UiBackground>().set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    auto& hub = root.add<Margin>(10, 72, 10, 78).cover().add<HubScreen>();
    hub.show_section("npc");
    hub.after_frames(5, [&hub, chosen] {
        if (auto* roster = hub.find<NpcRoster>(); roster && !chosen.empty()) roster->select(chosen);
    });
}

void nobody(Node& root) {
    Sim::new_game(7);
    show(root);
}

void first_days(Node& root) {
    live(5);
    NpcEventLogic::force_pending("kept_berth");
    show(root, "pekka_long_bath");
}

void months(Node& root) {
    live(88);
    show(root, "salm");
}

// Somebody comes again who has not forgotten the last time.
void again(Node& root) {
    live(30);
    NpcEventLogic::force_pending("second_notice");
    root.add<UiBackground>().set_screen("hub");
    root.add<NpcEventDialog>();
}

void event(Node& root) {
    live(30);
    static Random random(7);
    root.add<UiBackground>().set_screen("hub");
    root.add<EventDialog>(EventLogic::all_events().front().id, random);
}

Page pages[] = {{"people_none", nobody}, {"people_first", first_days, 2}, {"people_many", months, 2},
                {"people_again", again, 2}, {"people_event", event, 2}};

}
