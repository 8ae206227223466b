// The first two hours of a new game, played by whoever does what the mission asks for, and else looks where something can
// be begun or taken: there must always be something worth doing. What he does is printed minute by minute.
#include "base/clock.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/daily/DailyLogic.h"
#include "rules/events/EventLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/journal/JournalLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <cstdio>
#include <gtest/gtest.h>

namespace {

constexpr double LOOK = 10, MINUTE = 60;               // seconds; he does one thing a minute

class TwoHours : public testing::TestWithParam<int>, public Owner {
protected:
    TwoHours() {
        wall::pretend(1.9e9);
        Sim::new_game(GetParam());
        Clock::task_finished.connect(this, [this](const Clock::Task& task) { meet(task); });
    }

    void look_away() {
        wall::advance(LOOK);
        passed += LOOK;
        Clock::advance_to_now();
        Economy::tick();
        JournalLogic::reconcile();
        MissionLogic::evaluate();
    }

    static bool build(Place colony, const Text& id) {
        const ColonyLogic::Spot spot = ColonyLogic::auto_place(colony, id);
        return !ColonyLogic::start_build(colony, spot.at, id, spot.turned).empty();
    }

    // As the colony itself advises.
    static bool follow_colony() {
        bool begun = false;
        for (Place colony : ColonyLogic::keys()) {
            const ColonyLogic::Step step = ColonyLogic::next_step(colony);
            begun |= step.kind == step.Build ? build(colony, step.building)
                                                  : !ColonyLogic::start_upgrade(colony, step.at).empty();
        }
        return begun;
    }

    static bool fly(int64_t to) {
        if (to >= 0) return !GalaxyLogic::start_travel(to).empty();
        for (Record system : GalaxyGen::ensure())
            if (!GalaxyLogic::start_travel(system.whole("index")).empty()) return true;
        return false;
    }

    // He looks for a place once, when he is told that there is one.
    static bool grow_deck() {
        for (const Built& module : VessaLogic::modules_on_deck())
            if (!VessaLogic::start_upgrade(module.at).empty()) return true;
        const CellSize grid = VessaLogic::grid_size();
        for (const VessaLogic::Module& module : VessaLogic::modules())
            for (int64_t y = 0; y < grid.height; ++y)
                for (int64_t x = 0; x < grid.width; ++x)
                    if (!VessaLogic::start_build({x, y}, module.id).empty()) return true;
        return false;
    }

    static bool unpack() {
        for (const auto& [id, count] : ShopLogic::inventory_list())
            if (ShopLogic::effect_of(id).use == ShopLogic::Use::Pack && ShopLogic::use(id)) return true;
        return false;
    }

    static bool take_gift() { return !ShopLogic::claim_daily().empty(); }

    static bool collect() {
        bool any = DailyLogic::claim_bonus();
        for (const DailyLogic::Block& block : DailyLogic::progress().blocks)
            for (const DailyLogic::Task& task : block.tasks) any |= DailyLogic::claim(task.id);
        return any;
    }

    static bool read() {
        for (const JournalLogic::Category& category : JournalLogic::categories())
            for (const JournalLogic::Scope scope : {JournalLogic::Scope::Kinds, JournalLogic::Scope::Named})
                for (const JournalLogic::Find& find : JournalLogic::entries(category.id, scope))
                    if (find.unread) return JournalLogic::mark_read(find.id), true;
        return false;
    }

    static bool listen() {
        bool any = false;
        for (const StoryLogic::Chapter& chapter : StoryLogic::chapters()) any |= StoryLogic::claim(chapter.id);
        return any;
    }

    static bool hurry() {
        for (const auto& [id, count] : ShopLogic::inventory_list())
            for (Clock::Task task : Clock::tasks())
                if (ShopLogic::effect_of(id).use == ShopLogic::Use::Reduce && Clock::task_remaining(task) > 3 * MINUTE &&
                    ShopLogic::use(id, {.task = task.id()})) return true;
        return false;
    }

    // Trips and scans bring events, and the first answer that is open will do.
    void meet(const Clock::Task& task) {
        const EventLogic::Occasion context = EventLogic::context_for_task(task);
        const Text event = context.empty() ? Text() : EventLogic::roll(context, rng);
        for (const EventLogic::Choice& choice : EventLogic::get_event(event).choices)
            if (EventLogic::can_choose(choice) && EventLogic::resolve(event, choice.id, rng)) return;
    }

    static void answer() {
        if (NpcEventLogic::has_pending() && !NpcEventLogic::choose(0).ok) NpcEventLogic::walk_away();
    }

    static bool explore() {
        for (int64_t index = 0; index < ExpeditionLogic::target_count(); ++index)
            if (!ExpeditionLogic::send(index, ExpeditionLogic::auto_group()).empty()) return true;
        return false;
    }

    // A free place for research leads to the first branch that has something to begin.
    static bool study() {
        for (Text branch : ResearchLogic::branches())
            for (const ResearchLogic::Tech& tech : ResearchLogic::nodes_of(branch))
                if (!ResearchLogic::start(tech.id).empty()) return true;
        return false;
    }

    static bool claim_week() {
        return WeeklyEvents::claim_tier(0) || WeeklyEvents::claim(0) || WeeklyEvents::claim(1) || WeeklyEvents::claim(2);
    }

    // Presses what the mission's button opens.
    static bool follow_mission() {
        const Destination aim = MissionAim::of(MissionLogic::active_step().condition);
        const int64_t here = GalaxyLogic::current_index();
        const Place place = Place::of(aim.id);
        if (aim.card == "scan") return !SystemLogic::start_scan(here).empty();
        if (aim.card == "tech") return !ResearchLogic::start(aim.id).empty();
        if (aim.card == "ship") return !FleetLogic::start_build(aim.id).empty();
        if (aim.card == "site") return build(Place::of(text::split(aim.id, "/")[0]), text::split(aim.id, "/")[1]);
        if (aim.card == "orbit") return !VessaOrbit::start_move(place).empty();
        if (aim.card == "deep") return !SurveyLogic::start_deep(place).empty();
        if (aim.card == "section") return PowerLogic::set_doctrine(PowerLogic::Doctrine::Economy);
        if (aim.screen == "galaxy") return fly(system_index(aim.id));
        if (aim.screen == "fleet") return explore();
        return aim.screen == "colony" && ColonyLogic::keys().empty() && CaptureLogic::settle({here, VessaOrbit::body_in(here)});
    }

    // What he looks at, one after another.
    struct Deed {
        const char* name;
        bool (*works)();
    };
    static constexpr Deed DEEDS[] = {{"mission", follow_mission}, {"chest", unpack},        {"gift", take_gift}, {"today's task", collect},
                                     {"week's goal", claim_week}, {"chapter", listen},      {"colony", follow_colony}, {"research", study},
                                     {"expedition", explore},     {"speed up", hurry},      {"deck", grow_deck}, {"journal", read}};

    Random rng{7};
    double passed = 0;
};

}


TEST_P(TwoHours, NeverLeaveThePlayerWithoutAnythingWorthDoing) {
    double last = 0, longest = 0;
    for (int minute = 0; minute < 120; ++minute) {
        answer();
        const char* did = "";
        for (const Deed& deed : DEEDS)
            if (!*did && deed.works()) did = deed.name;
        if (*did) longest = std::max(longest, passed - std::exchange(last, passed));
        std::printf("%3d  %s: %s\n", minute, MissionLogic::active_step().title_key.c_str(), did);
        while (passed < (minute + 1) * MINUTE) look_away();
    }
    EXPECT_LE(std::max(longest, passed - last), 10 * MINUTE);
    EXPECT_GE(ColonyLogic::cc_level(ColonyLogic::keys().at(0)), 2);
}

INSTANTIATE_TEST_SUITE_P(Games, TwoHours, testing::Values(7, 12, 31, 44, 58, 63));
