#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/story/StoryLogic.h"

#include <gtest/gtest.h>

namespace {

const Record ALWAYS = {{"type", "always"}};
const Record NEVER = {{"type", "flag"}, {"name", "never"}};

Record counted(const char* name, int64_t least) { return {{"type", "counter"}, {"name", name}, {"min", least}}; }

Record group(const char* type, const List& parts) { return {{"type", type}, {"of", parts}}; }

struct Story : testing::Test {
    void SetUp() override { Sim::new_game(7); }

    static void tell(const List& chapters, const Record& flag_scores = {}) {
        StoryLogic::catalogue().replace({{"chapters", chapters}, {"flag_scores", flag_scores}});
    }
    static Record chapter(const char* id, const Record& unlock, const Record& reward = {}, const List& options = {}) {
        return {{"id", id}, {"unlock", unlock}, {"reward", reward}, {"choice", Record{{"options", options}}}};
    }
};

}

TEST_F(Story, OpensAChapterWhenItsDeedIsDoneAndItsDayHasCome) {
    tell(List::of(chapter("c1", group("all", List::of(counted("swarm", 2), Record{{"type", "time"}, {"min", 3600}})))));
    StoryLogic::note("swarm", 2);
    EXPECT_EQ(StoryLogic::advance(), "") << "the day has not come";

    StoryLogic::note("swarm", -1);
    Clock::skip(3600);
    EXPECT_EQ(StoryLogic::advance(), "") << "the deed is not done";

    StoryLogic::note("swarm");
    EXPECT_EQ(StoryLogic::advance(), "c1");
    EXPECT_EQ(StoryLogic::advance(), "") << "there is no other";
}

TEST_F(Story, OpensOneChapterAtATimeInOrder) {
    tell(List::of(chapter("c1", ALWAYS), chapter("c2", ALWAYS), chapter("c3", NEVER), chapter("c4", ALWAYS)));
    EXPECT_EQ(StoryLogic::advance(), "c1");
    EXPECT_EQ(StoryLogic::reconcile(), 1);
    EXPECT_EQ(StoryLogic::current().id, "c2");
    EXPECT_EQ(StoryLogic::next_chapter().id, "c3");
}

TEST_F(Story, SpeaksOfAFortressThatTheMapKnows) {
    ASSERT_TRUE(NexusLogic::known_sites().empty());
    Record chapter = {{"id", "c1"}, {"unlock", ALWAYS}, {"reveals_fortress", true}};
    tell(List::of(chapter));
    StoryLogic::reconcile();
    StoryLogic::advance();
    ASSERT_EQ(NexusLogic::known_sites().size(), 1u) << "the nearest, and no more after it";

    const int64_t known = NexusLogic::known_sites()[0].system;
    EXPECT_TRUE(GalaxyLogic::knows(known));
    auto away = [systems = GalaxyGen::ensure()](int64_t system) { return GalaxyGen::distance_ly(systems.at(0), systems.at(system)); };
    for (const NexusLogic::Site& site : NexusLogic::sites()) EXPECT_TRUE(site.nexus() || away(site.system) >= away(known));
}

TEST_F(Story, PaysARewardOnceEvenWhenItIsNoticed) {
    tell(List::of(chapter("c1", ALWAYS, {{"resources", Record{{"metal", 5}}}, {"items", Record{{"pack_captain", 2.7}}}}),
                  chapter("c2", ALWAYS)));
    EXPECT_FALSE(StoryLogic::claim("c1")) << "it is not open yet";
    StoryLogic::reconcile();
    EXPECT_EQ(StoryLogic::unclaimed_count(), 1);

    Owner listener;
    Sim::resources_changed.connect(&listener, [] { StoryLogic::claim("c1"); });
    double before = Sim::get_resource("metal");
    EXPECT_TRUE(StoryLogic::claim("c1"));
    EXPECT_FALSE(StoryLogic::claim("c1"));
    EXPECT_EQ(Sim::get_resource("metal"), before + 5);
    EXPECT_EQ(ShopLogic::owned("pack_captain"), 2);
    EXPECT_EQ(StoryLogic::unclaimed_count(), 0);
}

TEST_F(Story, RemembersTheFirstAnswer) {
    List answers = List::of(Record{{"id", "stay"}}, Record{{"id", "leave"}});
    tell(List::of(chapter("c1", ALWAYS, {}, answers), chapter("c2", {{"type", "flag"}, {"name", "leave"}})));
    EXPECT_FALSE(StoryLogic::choose("c1", "leave")) << "nobody has asked yet";
    StoryLogic::advance();
    EXPECT_FALSE(StoryLogic::choose("c1", "dance"));
    EXPECT_TRUE(StoryLogic::choose("c1", "leave"));
    EXPECT_FALSE(StoryLogic::choose("c1", "stay"));
    EXPECT_EQ(StoryLogic::choice_of("c1"), "leave");
    EXPECT_EQ(StoryLogic::advance(), "c2") << "an answer opens what waits for it";
}

TEST_F(Story, EndsInOneWayForGood) {
    struct { double symbiosis, empire, ascension; const char* ending; } cases[] = {
        {1, 1, 1, "symbiosis"}, {1, 2, 2, "ascension"}, {1, 3, 2, "empire"}};
    for (auto [symbiosis, empire, ascension, ending] : cases) {
        Sim::new_game(7);
        Record deed = {{"symbiosis", symbiosis}, {"empire", empire}, {"ascension", ascension}};
        tell(List::of(chapter("c1", ALWAYS)), {{"deed", deed}, {"late", Record{{"symbiosis", 100}}}});
        EventLogic::flags().set("deed", true);
        EXPECT_EQ(StoryLogic::ending(), "");
        StoryLogic::advance();
        EventLogic::flags().set("late", true);
        EXPECT_EQ(StoryLogic::ending(), ending);
    }
}

TEST_F(Story, WeighsDeedsAsUsualUnlessItSaysOtherwise) {
    StoryLogic::catalogue().replace({{"ending_weights", Record{{"emp_marauder", 5}}}});
    Sim::state().set("natives", Record{{"0:1", Record{{"status", "alliance"}}}});
    EXPECT_EQ(StoryLogic::scores().real("symbiosis"), 3) << "two for the treaty, one for the friends";
}

TEST_F(Story, HasNoEndingWithoutChapters) {
    tell({});
    EXPECT_EQ(StoryLogic::advance(), "");
    EXPECT_EQ(StoryLogic::ending(), "") << "an unreadable file must not settle it";
}

TEST_F(Story, ShowsWhatIsStillMissing) {
    StoryLogic::note("done", 4);
    StoryLogic::note("half", 2);
    Record done = counted("done", 4), half = counted("half", 4), far = counted("far", 5);
    struct { Record condition; bool holds; double have, need; } cases[] = {
        {group("all", List::of(done, half, far)), false, 2, 4},
        {group("all", List::of(done, counted("half", 1))), true, 4, 4},
        {group("any", List::of(far, half)), false, 2, 4},
        {group("all", {}), false, 0, 1},
        {group("any", {}), false, 0, 1},
        {{{"type", "flag"}, {"name", ""}, {"min", 0}}, false, 0, 1},
        {{}, false, 0, 1},
    };
    for (auto& [condition, holds, have, need] : cases) {
        StoryLogic::Progress progress = StoryLogic::cond_progress(condition);
        EXPECT_EQ(StoryLogic::check(condition), holds) << condition;
        EXPECT_EQ(progress.have, have) << condition;
        EXPECT_EQ(progress.need, need) << condition;
    }
}

TEST_F(Story, KnowsConditionsThatLackSomething) {
    struct { Record condition; bool valid; } cases[] = {
        {{{"type", "research"}, {"dir", "life"}, {"min", 2}}, true},
        {{{"type", "research"}, {"dir", "cooking"}, {"min", 2}}, false},
        {{{"type", "natives"}, {"statuses", List()}, {"min", 1}}, true},
        {{{"type", "natives"}, {"statuses", "alliance"}, {"min", 1}}, false},
        {{{"type", "flag"}, {"name", ""}}, false},
        {{{"type", "colonies"}}, false},
        {{{"type", "weather"}, {"min", 1}}, false},
    };
    for (const auto& [condition, valid] : cases) EXPECT_EQ(StoryLogic::cond_valid(condition), valid) << condition;
}

// Every chapter can open, is told by somebody, and pays what exists.
TEST_F(Story, OfTheGameIsWhole) {
    translations::load();
    EXPECT_EQ(StoryLogic::total(), 24);
    for (const StoryLogic::Chapter& chapter : StoryLogic::chapters()) {
        const char* id = chapter.id.c_str();
        const Text hint = StoryLogic::hint(chapter.unlock), reward = chapter.reward.reward_text();
        EXPECT_TRUE(StoryLogic::cond_valid(chapter.unlock)) << id;
        EXPECT_EQ(hint.empty(), chapter.unlock == ALWAYS) << id;
        for (const char* raw : {"%", "story.", "dir.", "mat.", "mission."}) EXPECT_FALSE(text::has(hint, raw)) << hint.view();
        EXPECT_FALSE(StoryLogic::act_def(chapter.act).id.empty()) << id;
        EXPECT_FALSE(MissionLogic::crew(chapter.speaker).empty()) << id;
        for (const Text& key : {chapter.title_key, chapter.body_key}) EXPECT_TRUE(has_tr(key)) << id;
        EXPECT_FALSE(text::has(reward, "res.") || text::has(reward, "shop.")) << reward.view();
    }
}
