#include "base/catalogue.h"
#include "base/text.h"
#include "rules/mind/BotMind.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "rules/npc/NpcPast.h"
#include "tests/playing.h"

namespace {

constexpr double DAY = 86400;
constexpr const char *STOWAWAY = "ros_rosalba", *HER_CALL = "stowaway";

class Manners : public Playing {
protected:
    static NpcEventLogic::Result answer(const Text& event, const Text& choice) {
        for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, 5000 - Sim::get_resource(id));
        NpcEventLogic::force_pending(event, true);
        List choices = NpcEventLogic::pending_event().list("choices");
        for (int64_t i = 0; i < int64_t(choices.size()); ++i)
            if (choices.at(i).record().text("id") == choice) return NpcEventLogic::choose(i);
        return {};
    }

    // The stowaway comes aboard once a week. What she is like after a month.
    struct Ending { Text standing, remark; bool offers_her_bunk; };
    static Ending live_through(const char* usual_answer) {
        begin();
        answer(HER_CALL, "brush");
        for (int day = 1; day < 30; ++day) {
            pass(DAY);
            if (day % 7 == 0 && usual_answer) answer(HER_CALL, usual_answer);
        }
        const NpcEventLogic::Event call = NpcEventLogic::get_event(HER_CALL);
        return {NpcLogic::relation_text(STOWAWAY), NpcPast::remark(STOWAWAY),
                NpcEventLogic::block_reason(call, call.choices().at(3)).empty()};
    }
};

}


TEST_F(Manners, MakeDifferentFriends) {
    const Ending kind = live_through("search"), greedy = live_through("watch"), absent = live_through(nullptr);
    EXPECT_EQ(kind.standing, "Devoted");
    EXPECT_EQ(greedy.standing, "Hostile");
    EXPECT_EQ(absent.standing, "Even");

    EXPECT_TRUE(kind.offers_her_bunk);
    EXPECT_FALSE(greedy.offers_her_bunk || absent.offers_her_bunk);
    EXPECT_TRUE(text::starts(kind.remark, "Behind the Water Tanks: "));
    EXPECT_TRUE(text::starts(greedy.remark, "Behind the Water Tanks: "));
    EXPECT_NE(greedy.remark, kind.remark);
    EXPECT_EQ(absent.remark, "");
}

TEST_F(Manners, AreHeldAgainstYouForWeeks) {
    answer("second_notice", "nothing");
    const Text remark = NpcPast::remark("pavel_dorn");
    EXPECT_FALSE(remark.empty());
    for (int answers = 0; answers < 70; ++answers) {
        pass(DAY / 4);
        answer("kettle_holiday", "quorum");
    }
    EXPECT_EQ(NpcPast::remark("pavel_dorn"), remark);
}

// Every answer that the encounters offer, with minds and without.
TEST_F(Manners, ChangeNothingWithoutAMind) {
    auto live = [](bool minds) {
        begin();
        BotMind::catalogue().replace({{"enabled", minds}});
        List results;
        for (Record event : NpcEventLogic::events())
            for (Record choice : event.list("choices")) {
                const NpcEventLogic::Result result = answer(event.text("id"), choice.text("id"));
                EXPECT_TRUE(minds || (result.mind_line.empty() && result.mind_val == 0));
                results.append(Record{{"reason", result.reason}, {"text", result.text}});
                NpcLogic::section().record("rel").clear();
                pass(600);
            }
        EXPECT_EQ(Sim::state().has("mind"), minds);
        Record state = Sim::state().copy();
        state.erase("mind");
        return write_json(List::of(results, state));
    };
    EXPECT_EQ(live(true), live(false));
}
