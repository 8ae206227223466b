#include "screens/main/Switches.h"

#include "base/text.h"
#include "kit/resources/ReqLink.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "screens/main/MainScreen.h"

namespace {

// "metal:50" is a name and what belongs to it.
struct Pair {
    Text name, more;
};

Pair halves(const Text& value) {
    std::vector<Text> parts = text::split(value, ":");
    return {parts.empty() ? Text() : parts[0], parts.size() > 1 ? parts[1] : Text()};
}

void show_sample_notices(MainScreen& shell) {
    const std::pair<const char*, Record> samples[] = {
        {"log.fac.raid_lost", {{"faction", "skarn"}}}, {"log.story_chapter", {}}, {"log.research_done", {{"direction", "ship"}}},
        {"log.colony_founded", {}}, {"log.capture_failed", {}}, {"log.starinf.event", {}}};
    double delay = 0;
    for (const auto& [key, params] : samples) {
        shell.after(delay, [key = key, params = params] { Sim::log_event(key, params); });
        delay += 0.25;
    }
}

void open_card(MainScreen& shell, const Text& value) {
    auto [resource, need] = halves(value);
    double amount = 0;
    text::read_real(need, amount);
    ReqLink::open_resource(shell, resource, amount);
}

void meet(MainScreen& shell, const Text& argument) {
    if (Text event = DebugArgs::value("--npc-event="); text::starts(argument, "--npc-event=")) NpcEventLogic::force_pending(event, true);
    else FirstContactLogic::forced = FirstContactLogic::normalize(DebugArgs::value("--first-contact="));
    shell.later([&shell] { shell.check_encounters(); });
}

}


void Switches::apply(MainScreen& shell) {
    if (Text screen = DebugArgs::value("--screen="); !screen.empty()) screen == "lobby" ? shell.open_lobby() : shell.show_screen(screen);
    if (Text section = DebugArgs::value("--hub="); !section.empty()) shell.open_hub(section);
    for (Text argument : DebugArgs::args())
        if (text::starts(argument, "--npc-event=") || text::starts(argument, "--first-contact=")) meet(shell, argument);

    if (DebugArgs::has("--toast-demo")) shell.later([&shell] { show_sample_notices(shell); });
    if (Text resource = DebugArgs::value("--storage="); !resource.empty() || DebugArgs::has("--storage"))
        shell.later([&shell, resource] { shell.open_storage(resource); });
    if (Text link = DebugArgs::value("--req-nav="); !link.empty())
        shell.after_frames(6, [link] { ReqLink::go(halves(link).name, halves(link).more); });
    if (Text card = DebugArgs::value("--res-card="); !card.empty())
        shell.after_frames(2, [&shell, card] { open_card(shell, card); });
}
