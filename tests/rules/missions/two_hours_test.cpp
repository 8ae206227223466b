// The first two hours of a new game, played by whoever does what the mission asks for, and else looks where something can
// be begun or taken: there must always be something worth doing. What he does is printed minute by minute.
#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/journal/JournalLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/shop/ShopLogic.h"
#include "tests/rules/missions/guided_player.h"

#include <cstdio>
#include <gtest/gtest.h>

namespace {

constexpr double LOOK = 10, MINUTE = 60;               // seconds; he does one thing a minute

class TwoHours : public testing::TestWithParam<int>, public Owner {
protected:
    TwoHours() {
        wall::pretend(1.9e9);
        Sim::new_game(GetParam());
        Clock::task_finished.connect(this, guided::meet_chance);
    }

    void look_away() {
        wall::advance(LOOK);
        passed += LOOK;
        Clock::advance_to_now();
        Economy::tick();
        JournalLogic::reconcile();
        MissionLogic::evaluate();
    }

    static bool take_gift() { return !ShopLogic::claim_daily().empty(); }

    static bool read() {
        for (const JournalLogic::Category& category : JournalLogic::categories())
            for (const JournalLogic::Scope scope : {JournalLogic::Scope::Kinds, JournalLogic::Scope::Named})
                for (const JournalLogic::Find& find : JournalLogic::entries(category.id, scope))
                    if (find.unread) return JournalLogic::mark_read(find.id), true;
        return false;
    }

    static bool hurry() {
        for (const auto& [id, count] : ShopLogic::inventory_list())
            for (Clock::Task task : Clock::tasks())
                if (ShopLogic::effect_of(id).use == ShopLogic::Use::Reduce && Clock::task_remaining(task) > 3 * MINUTE &&
                    ShopLogic::use(id, {.task = task.id()})) return true;
        return false;
    }

    static bool follow_mission() { return guided::follow(MissionAim::now()); }
    static bool explore() { return guided::follow({"fleet", "part", "expedition"}); }
    static bool grow_deck() { return guided::follow({"ship", "part", "deck"}); }

    // What he looks at, one after another.
    struct Deed {
        const char* name;
        bool (*works)();
    };
    static constexpr Deed DEEDS[] = {{"mission", follow_mission},        {"chest", guided::unpack},   {"gift", take_gift},
                                     {"today's task", guided::collect},  {"week's goal", guided::claim_week},
                                     {"chapter", guided::listen},        {"colony", guided::grow_all}, {"research", guided::study},
                                     {"expedition", explore},            {"speed up", hurry},         {"deck", grow_deck},
                                     {"journal", read}};

    double passed = 0;
};

}


TEST_P(TwoHours, NeverLeaveThePlayerWithoutAnythingWorthDoing) {
    double last = 0, longest = 0;
    for (int minute = 0; minute < 120; ++minute) {
        guided::answer_visitors();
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
