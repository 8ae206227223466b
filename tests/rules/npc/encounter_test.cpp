#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Data.h"
#include "rules/core/Economy.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "rules/research/ResearchLogic.h"
#include "tests/playing.h"
#include "tests/samples.h"

#include <map>
#include <set>

namespace {

constexpr double DAY = 86400;

class Encounters : public Playing {
protected:
    static void pass(double seconds) {
        for (; seconds > 0; seconds -= DAY) Playing::pass(std::min(seconds, DAY));
    }
    static void empty_wallet() {
        for (auto [id, amount] : Sim::state().record("resources")) hold(id, 0);
    }
    static void research(const Record& levels) {
        for (auto [direction, level] : levels) ResearchLogic::data().record("levels").set(direction, level);
    }
    static void respect(const Record& factions) {
        for (auto [id, least] : factions) FactionLogic::add_rep(id, least.whole() - FactionLogic::rep(id));
    }
    static void settle(int64_t colonies) {
        for (int64_t i = 0; i < colonies; ++i)
            Sim::state().record("colonies").set(fmt("90:%d", i), Record{{"system", 90}, {"body_index", i}});
    }
    static void fame(int64_t marauder) { NativesLogic::reputation().set("marauder", marauder); }

    // Whatever the encounter waits for happens.
    static void fulfil(const Record& event) {
        Record trigger = event.record("trigger"), before = trigger.record("prev");
        pass(trigger.real("min_time"));
        research(trigger.record("research"));
        respect(trigger.record("rep_min"));
        settle(trigger.whole("min_colonies"));
        fame(trigger.whole("marauder_min"));
        for (auto [id, amount] : trigger.record("materials")) hold(id, amount.real());
        if (trigger.has("star_class")) fly_to(trigger.text("star_class"));
        if (trigger.flag("natives_peaceful"))
            NativesLogic::section().set("90:1", Record{{"v", 2}, {"status", "alliance"}});
        if (!before.missing()) NpcEventLogic::st().record("choices").set(before.text("event"), before.text("choice"));
        if (trigger.flag("follow_up_only")) NpcEventLogic::st().list("follow").append(event.text("id"));
    }
    static void fly_to(const Text& star_class) {
        for (Record system : GalaxyGen::ensure())
            if (Data::get_entry(system.text("star_id")).text("class") == star_class)
                return Sim::state().record("galaxy").set("current_system", system.whole("index"));
    }
    static void afford(const Record& event, const Record& choice) {
        Record needs = choice.record("requires");
        research(needs.record("research"));
        respect(needs.record("rep_min"));
        settle(needs.whole("min_colonies"));
        NpcLogic::add_relation(event.text("npc"), needs.whole("min_relation"));
        if (needs.has("marauder_min")) fame(needs.whole("marauder_min"));
        if (needs.has("marauder_max")) fame(std::min(NativesLogic::marauder(), needs.whole("marauder_max")));
        for (auto [id, amount] : Sim::state().record("resources")) hold(id, 50000);
        for (const MaterialsLogic::Material& material : MaterialsLogic::all()) hold(material.id, 50000);
    }
};

}


TEST_F(Encounters, EachCanComeAndEachAnswerDoesWhatItSays) {
    for (Record event : NpcEventLogic::events())
        for (int64_t i = 0; i < int64_t(event.list("choices").size()); ++i) {
            Record choice = event.list("choices").at(i), effects = choice.record("effects"), expected;
            SCOPED_TRACE(fmt("%s, %s", event.text("id"), choice.text("id")).view());
            begin(7);
            fulfil(event);
            ASSERT_TRUE(NpcEventLogic::is_eligible(event));
            ASSERT_TRUE(NpcEventLogic::force_pending(event.text("id")));
            EXPECT_TRUE(NpcLogic::is_met(event.text("npc")));

            afford(event, choice);
            for (const char* part : {"resources", "materials"}) {
                for (auto [id, amount] : choice.record("cost").record(part)) expected.add(id, -amount.real());
                for (auto [id, amount] : effects.record(part)) expected.add(id, amount.real());
            }
            int64_t relation = NpcLogic::relation(event.text("npc")), marauder = NativesLogic::marauder();
            NpcEventLogic::Result result = NpcEventLogic::choose(i);
            ASSERT_TRUE(result.ok) << result.reason.view();

            for (auto [id, change] : expected)
                EXPECT_NEAR(Sim::get_resource(id), 50000 + change.real(), 1e-6) << id.view();
            EXPECT_EQ(NpcLogic::relation(event.text("npc")),
                      std::clamp<int64_t>(relation + effects.whole("relation"), -10, 10));
            EXPECT_EQ(NativesLogic::marauder(), std::max<int64_t>(marauder + effects.whole("marauder"), 0));
            EXPECT_EQ(NpcEventLogic::st().list("follow").has(effects.get("follow_up")), effects.has("follow_up"));
            Record buff = effects.record("buff");
            double until = buff.missing() ? 0 : Clock::base_seconds() + buff.real("seconds");
            EXPECT_NEAR(Sim::state().record("effects").real(buff.text("id")), until, 1e-6);
            EXPECT_FALSE(NpcEventLogic::has_pending());
            EXPECT_GE(NpcEventLogic::next_at(), Clock::base_seconds() + 1200);
        }
}

TEST_F(Encounters, AlwaysLeaveAWayOut) {
    for (Record event : NpcEventLogic::events()) {
        begin(7);
        empty_wallet();
        fulfil(event);
        for (auto [id, amount] : event.record("trigger").record("materials")) hold(id, 0);
        EXPECT_FALSE(NpcEventLogic::all_blocked(event)) << event.text("id").view();
    }
}

TEST_F(Encounters, HaveAllTheirTexts) {
    for (Record event : NpcEventLogic::events()) {
        std::vector<Text> keys{event.text("title_key"), event.text("text_key"),
                               "npc.kind." + event.text("kind", "encounter")};
        for (Record choice : event.list("choices")) {
            keys.push_back(choice.text("label_key"));
            keys.push_back(choice.text("result_key"));
            EXPECT_FALSE(text::has(NpcEventLogic::hint_text(choice), "_")) << NpcEventLogic::hint_text(choice).view();
        }
        for (const Text& key : keys) EXPECT_TRUE(has_tr(key)) << key.view();
        EXPECT_FALSE(NpcLogic::get_npc(event.text("npc")).empty()) << event.text("npc").view();
        EXPECT_FALSE(text::has(NpcEventLogic::body_text(event), "{n}"));
    }
}

// Four months of a player who comes by three times a day and answers at random.
TEST_F(Encounters, KeepComing) {
    std::set<Text> met;
    for (int64_t seed = 1; seed <= samples(3, 100); ++seed) {
        begin(seed);
        Random player(seed);
        int64_t answers = 0, unanswered = 0;
        for (int64_t visit = 0; visit < 360; ++visit) {
            pass(DAY / 3);
            NpcEventLogic::advance();
            if (visit % 30 == 0) afford(Record(), Record());
            if (visit % 60 == 0) settle(visit / 60 + 1);
            for (Text direction : Sim::DIRECTIONS) research({{direction, visit / 70}});
            if (!NpcEventLogic::has_pending()) {
                ++unanswered;
                continue;
            }
            Record event = NpcEventLogic::pending_event();
            met.insert(event.text("id"));
            int64_t count = int64_t(event.list("choices").size()), first = player.whole(0, count - 1);
            bool done = false;
            for (int64_t i = 0; i < count && !done; ++i) done = NpcEventLogic::choose((first + i) % count).ok;
            ASSERT_TRUE(done) << event.text("id").view();
            ++answers;
        }
        EXPECT_GT(answers, 200) << "seed " << seed << ", nobody came " << unanswered << " times";
    }
    EXPECT_GT(met.size(), 50u);
}


TEST_F(Encounters, TheFirstComesAfterAFewMinutes) {
    EXPECT_FALSE(NpcEventLogic::advance());
    double first = NpcEventLogic::next_at();
    EXPECT_TRUE(first >= 180 && first <= 360) << first;
    pass(first - 1);
    EXPECT_FALSE(NpcEventLogic::advance());
    pass(2);
    EXPECT_TRUE(NpcEventLogic::advance());
    EXPECT_EQ(NpcEventLogic::pending(), "kept_berth");
    EXPECT_FALSE(NpcEventLogic::force_pending("kettle_holiday")) << "one at a time";

    ASSERT_TRUE(Sim::save());
    ASSERT_TRUE(Sim::load());
    EXPECT_EQ(NpcEventLogic::pending(), "kept_berth") << "it waits for the answer";
}

// A saved game that has lost its clock begins at 0 again.
TEST_F(Encounters, GoOnAfterTheClockWasLost) {
    NpcEventLogic::set_next_at(1e6);
    EXPECT_FALSE(NpcEventLogic::advance());
    pass(400);
    EXPECT_TRUE(NpcEventLogic::advance());
}

TEST_F(Encounters, OneWhoVanishedFromTheCatalogueIsNotWaitedFor) {
    NpcEventLogic::st().set("pending", "nobody");
    EXPECT_FALSE(NpcEventLogic::advance());
    EXPECT_FALSE(NpcEventLogic::has_pending());
    EXPECT_EQ(NpcEventLogic::next_at(), Clock::base_seconds() + 300);
}

TEST_F(Encounters, WalkingAwayIsForThoseWithoutAnAnswer) {
    EXPECT_EQ(NpcEventLogic::walk_away().reason, "no_pending");
    NpcEventLogic::force_pending("kept_berth");
    EXPECT_EQ(NpcEventLogic::walk_away().reason, "not_blocked");
    EXPECT_EQ(NpcEventLogic::choose(9).reason, "bad_index");
    empty_wallet();
    EXPECT_EQ(NpcEventLogic::choose(0).reason, fmt(tr("npc.ui.need.res"), tr("res.metal")));
    EXPECT_TRUE(NpcEventLogic::has_pending()) << "a refusal changes nothing";
}

TEST_F(Encounters, SequelsGoFirstAndKnowNoPause) {
    Record event = NpcEventLogic::get_event("kept_berth");
    NpcEventLogic::st().record("seen").set("kept_berth", 0.0);
    EXPECT_FALSE(NpcEventLogic::is_eligible(event));
    NpcEventLogic::st().list("follow").append("kept_berth");
    EXPECT_TRUE(NpcEventLogic::is_eligible(event));
    for (int64_t seed = 0; seed < 20; ++seed)
        EXPECT_EQ(NpcEventLogic::pick(NpcEventLogic::events(), Random(seed)), "kept_berth");
}

// For players who come by several times a day, and so meet everybody as soon as they can come.
TEST_F(Encounters, SequelsTakeTheDaysThatTheyTellOf) {
    constexpr struct { const char *first, *sequel; double days; } TOLD[] = {
        {"lend_a_name", "name_returned", 3}, {"any_orders", "orders_obeyed", 2}, {"closed_sector", "barge_letters", 30}};
    auto opens = [](const char* event) { return NpcEventLogic::get_event(event).trigger().real("min_time"); };
    for (auto [first, sequel, days] : TOLD) EXPECT_GE(opens(sequel), opens(first) + days * DAY) << sequel;
}

TEST_F(Encounters, RememberTheLastSixtyAnswers) {
    for (int i = 0; i < 61; ++i) {
        NpcEventLogic::force_pending("kettle_holiday");
        ASSERT_TRUE(NpcEventLogic::choose(2).ok);
    }
    EXPECT_EQ(NpcEventLogic::st().list("log").size(), 60u);
}
