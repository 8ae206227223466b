// What a thinking character remembers, learns, shares and decides, by figures worked out by hand.
#include "minds/CogAgent.h"
#include "minds/CogHive.h"
#include "minds/CogLearning.h"
#include "minds/CogMemory.h"
#include "minds/CogMind.h"

#include "base/random.h"
#include "base/text.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

class Thinking : public testing::Test {
protected:
    Record agent = CogAgent::create("a1");
};

constexpr double NOT_A_NUMBER = std::numeric_limits<double>::quiet_NaN();

Record talk(double size = 0.5) { return {{"kind", "talk"}, {"who", "p1"}, {"mag", size}, {"val", 0.5}}; }

}


TEST_F(Thinking, WhatMattersIsRemembered) {
    Record plain{{"id", "a1"}, {"drives", Record{{"bond", 0.6}}}};
    const CogMemory::Place first = CogMemory::encode(plain, talk(), 0);
    EXPECT_NEAR(first.importance, 0.386, 1e-9);
    EXPECT_EQ(first.where, "stm");
    Record episode = plain.record("mem").list("stm").at(0);
    EXPECT_NEAR(episode.real("s"), 1594.8, 1e-9);
    EXPECT_EQ(episode.text("key"), "talk|p1|");

    EXPECT_TRUE(CogMemory::encode(plain, talk(), 1000).merged);
    EXPECT_EQ(episode.whole("rep"), 2);
    EXPECT_EQ(CogMemory::encode(plain, {{"kind", "cough"}, {"mag", 0.0}}, 1000).where, "wm");
    EXPECT_EQ(CogMemory::recall(plain, {{"kind", "cough"}}).size(), 1u);
    EXPECT_EQ(CogMemory::encode(plain, {{"kind", "betray"}, {"who", "p1"}, {"mag", 1.0}, {"val", -1.0}}, 1000).where, "ltm");

    EXPECT_EQ(CogMemory::consolidate(plain, 1300), 1);
    EXPECT_TRUE(plain.record("mem").list("stm").empty());
    EXPECT_EQ(CogMemory::recall(plain, {{"kind", "talk"}, {"now", 1300}}).at(0).record().text("store"), "ltm");
    EXPECT_TRUE(CogMemory::recall(plain, {{"kind", "cough"}, {"now", 1300}}, 0).empty());
}

TEST_F(Thinking, TheSameAgainMakesAnOpinion) {
    const Record gift{{"kind", "gift"}, {"who", "p1"}, {"val", 0.5}, {"tags", List::of("b", "c", "a")}};
    for (int i = 0; i < 3; ++i) CogMemory::encode(agent, gift, i * 60);
    EXPECT_EQ(agent.record("mem").list("stm").at(0).record().text("key"), "gift|p1|a,b");
    CogMemory::consolidate(agent, 200);
    const Record opinion = CogMemory::fact(agent, "avg:gift:p1");
    EXPECT_NEAR(opinion.real("conf"), 0.5, 1e-12);
    EXPECT_EQ(opinion.whole("n"), 3);
    EXPECT_NEAR(opinion.real("val"), 0.5, 1e-12);
}

TEST_F(Thinking, FactsAreDoubtedBeforeTheyAreReplaced) {
    CogMemory::learn_fact(agent, "captain", "late", 0.9, 0);
    struct { const char* value; double confidence; int64_t evidence; } cases[] = {{"late", 0.5, 1}, {"late", 0.1, 1}, {"early", 0.25, 1}};
    for (auto [value, confidence, evidence] : cases) {
        CogMemory::learn_fact(agent, "captain", "early", 0.5, 1);
        const Record fact = CogMemory::fact(agent, "captain");
        EXPECT_EQ(fact.text("val"), value);
        EXPECT_NEAR(fact.real("conf"), confidence, 1e-9);
        EXPECT_EQ(fact.whole("n"), evidence);
    }
    CogMemory::learn_fact(agent, "odd", NOT_A_NUMBER, 0.9, 0);
    CogMemory::learn_fact(agent, "odd", 1, NOT_A_NUMBER, 0);
    EXPECT_TRUE(CogMemory::fact(agent, "odd").empty());
}


TEST_F(Thinking, WhatPaysBecomesAHabit) {
    EXPECT_EQ(CogLearning::update(agent, "dock", "wave", 1), 1);
    EXPECT_NEAR(CogLearning::value(agent, "dock", "wave"), 0.1, 1e-12);
    EXPECT_NEAR(agent.record("learn").record("pe").real("dock|wave"), 0.6, 1e-12);
    EXPECT_EQ(CogLearning::confidence(agent, "dock", "wave"), 0.25);

    for (int i = 0; i < 30; ++i) CogLearning::update(agent, "dock:trade, night, rain", "wait", 0.6, 0.3);
    EXPECT_EQ(CogLearning::habit(agent, "dock:trade, night, rain"), "wait");
    EXPECT_EQ(CogLearning::habit(agent, "dock:trade, night"), "wait") << "three words of four";
    EXPECT_EQ(CogLearning::habit(agent, "dock:trade"), "");
    for (int i = 0; i < 6; ++i) CogLearning::update(agent, "dock:trade, night, rain", "wait", -1, 0.3);
    EXPECT_EQ(CogLearning::habit(agent, "dock:trade, night, rain"), "");

    for (int i = 0; i < 200; ++i) CogLearning::update(agent, fmt("place %d", i), "look", 0.5);
    EXPECT_EQ(agent.record("learn").record("q").size(), 160u);
}

TEST_F(Thinking, WhatWasNeverTriedIsGuessed) {
    Record learned = agent.record("learn");
    learned.record("q").set("a|go", 0.8);
    learned.record("n").set("a|go", 3);
    EXPECT_NEAR(CogLearning::expect(agent, "a,b", "go"), 0.4, 1e-12);
    EXPECT_EQ(CogLearning::expect(agent, "c", "go"), 0);
    EXPECT_EQ(CogLearning::best_action(agent, "a,b", List::of("stay", "go")), "go");
    EXPECT_NEAR(CogLearning::rate_from({}, 0.2), 0.2, 1e-12);
    EXPECT_EQ(CogLearning::dopamine_from_rpe(-0.6), -0.3);
}


TEST_F(Thinking, ManyHeadsAgreeHalfway) {
    Record hive = CogHive::create("bm"), other = CogAgent::create("b2");
    EXPECT_EQ(CogHive::share(hive, agent, {{"key", "k"}, {"val", 1}}, 0).reason, "cog.hive.not_member");
    for (Record one : {agent, other}) ASSERT_TRUE(CogHive::join(hive, one));
    EXPECT_EQ(CogHive::visible_link(hive, "a1"), 0);
    EXPECT_EQ(CogHive::link_of(hive, "a1"), 0.15);

    auto share = [&](const Record& who, double val, double importance = 1) {
        return CogHive::share(hive, who, {{"key", "k"}, {"val", val}, {"importance", importance}}, 0);
    };
    EXPECT_NEAR(share(agent, 1, 0.6).thr, 0.655, 1e-9);
    EXPECT_EQ(share(agent, NOT_A_NUMBER).reason, "cog.hive.bad_item");
    EXPECT_NEAR(share(agent, 1).consensus.conf, 1 / 3.0, 1e-9);
    const CogHive::Consensus both = share(other, 0).consensus;
    for (double v : {both.val, both.spread, both.agree, 2 * both.conf}) EXPECT_NEAR(v, 0.5, 1e-9);

    EXPECT_EQ(CogHive::pull(hive, agent), 1);
    EXPECT_NEAR(CogMemory::fact(agent, "k").real("val"), 0.5, 0.03);
    CogMemory::learn_fact(other, "k", "a word", 0.5, 0);
    EXPECT_EQ(CogHive::pull(hive, other), 0) << "what is no number is left alone";
    EXPECT_EQ(CogMemory::fact(other, "k").text("val"), "a word");

    CogHive::leave(hive, "a1");
    CogHive::leave(hive, "b2");
    EXPECT_TRUE(hive.record("know").empty());
}

TEST_F(Thinking, LessonsAndMoodsSpread) {
    Record hive = CogHive::create("bm"), other = CogAgent::create("b2");
    for (Record one : {agent, other}) CogHive::join(hive, one, 1);
    for (int i = 0; i < 20; ++i) CogLearning::update(agent, "dock", "wave", 1, 0.5);
    CogHive::pool_learning(hive, agent);
    EXPECT_NEAR(CogHive::opinion(hive, "dock", "wave"), 1 / 3.0, 1e-3);
    CogLearning::update(other, "dock", "wave", 0, 0.5);
    EXPECT_GT(CogHive::pool_learning(hive, other), 0);
    EXPECT_GT(CogLearning::value(other, "dock", "wave"), 0);

    agent.record("emo").record("mood").set("val", 1.0);
    CogHive::sync_mood(hive, List::of(agent, other));
    EXPECT_NEAR(agent.record("emo").record("mood").real("val"), 1 - 0.075 * 0.5, 1e-9);
    EXPECT_NEAR(other.record("emo").record("mood").real("val"), 0.05 * 0.5, 1e-9);
}


TEST_F(Thinking, OneClearOptionIsTakenAtOnce) {
    agent.record("neuro").record("cortisol").set("lvl", 0.5);
    const CogWorkspace::Decision only = CogWorkspace::deliberate(agent, "door", {{"knock"}}, 0);
    EXPECT_FALSE(only.conscious);
    EXPECT_NEAR(only.conf, 0.6339, 5e-5);
    EXPECT_EQ(only.trace.list("why"), List::of("fast"));

    const CogWorkspace::Decision equal = CogWorkspace::deliberate(agent, "door", {{"b"}, {"a"}}, 0);
    EXPECT_TRUE(equal.conscious);
    EXPECT_TRUE(CogMind::decide(agent, "door", {{"a"}}, 0).trace.has("mods"));
    EXPECT_TRUE(agent.list("trace").last().record().has("mods"));
    const CogWorkspace::Decision none = CogWorkspace::deliberate(agent, "door", {}, 0);
    EXPECT_EQ(none.pick, "");
    EXPECT_EQ(agent.record("ws").list("hist").size(), 3u);
}

TEST_F(Thinking, HabitsGoBeforeReasonsUntilMuchIsAtStake) {
    agent.record("learn").record("habit").set("door", "knock");
    std::vector<CogWorkspace::Option> options{{"knock"}, {"wait", {{"bond", 0.4}}}};
    EXPECT_EQ(CogWorkspace::deliberate(agent, "door", options, 0).trace.list("why").at(0), "habit");
    options[1].tags.append("harm");
    EXPECT_NEAR(CogWorkspace::stakes(options), 0.78, 1e-9);
    EXPECT_NE(CogWorkspace::deliberate(agent, "door", options, 0).trace.list("why").at(0), "habit");

    agent.record("neuro").record("cortisol").set("lvl", 0.85);
    EXPECT_EQ(CogWorkspace::capacity(agent), 2u);
}

TEST_F(Thinking, ItNoticesWhatItDoesAgainstItself) {
    EXPECT_EQ(CogWorkspace::reflect(agent, 0).trace.list("why"), List::of("too_little_history"));
    agent.record("drives").set("bond", 0.7);
    for (int i = 0; i < 3; ++i)
        agent.record("ws").ensure_list("hist").append(Record{{"conf", 0.9}, {"fx", Record{{"bond", -0.1}}}, {"tags", List()}});
    const CogWorkspace::Reflection thought = CogWorkspace::reflect(agent, 0);
    EXPECT_EQ(thought.contradictions, List::of(Record{{"kind", "drive"}, {"id", "bond"}, {"net", -0.3}}));
    EXPECT_NEAR(thought.target, 0.8, 1e-12);
    EXPECT_NEAR(thought.coh, 0.8375, 1e-12);
}


TEST_F(Thinking, TimePassesInBoundedSteps) {
    CogMind::step(agent, 30);
    EXPECT_EQ(agent.record("sched"), (Record{{"cons", 30}, {"reflect", 0}}));
    for (double reached : {36030, 72030, 100000}) {
        CogMind::step(agent, 100000);
        EXPECT_EQ(agent.real("t"), reached);
    }
    const Record before = agent.copy();
    CogMind::step(agent, 5);
    CogMind::step(agent, NOT_A_NUMBER);
    EXPECT_EQ(agent, before);
}

TEST_F(Thinking, ATrickIsFeltButNotBelieved) {
    Record hive = CogHive::create("bm");
    CogHive::join(hive, agent, 1);
    const CogMind::Perception seen = CogMind::perceive(
        agent, read_json(R"({"kind": "insult", "who": "b2", "mag": 1, "val": -0.5})"), hive);
    EXPECT_FALSE(seen.trace.flag("ok"));
    EXPECT_FALSE(seen.trace.flag("shared"));
    const Record thought = CogMemory::working(agent, 0).at(0);
    EXPECT_NEAR(thought.real("mag"), 0.3, 1e-12);
    EXPECT_NEAR(thought.real("val"), -0.15, 1e-12);
    EXPECT_TRUE(thought.list("tags").has("manipulation"));
    EXPECT_EQ(CogProtect::level_of(agent, "b2"), 1);

    CogMind::perceive(agent, {{"kind", "harm"}, {"who", "storm"}, {"mag", 0.5}});
    EXPECT_NEAR(agent.record("l0").real("integ"), 0.825, 1e-12);
    EXPECT_EQ(agent.record("l0").whole("rev"), 3);
}

TEST_F(Thinking, ALookInside) {
    const Record seen = CogMind::observe(agent), conscious = seen.record("conscious"), unconscious = seen.record("unconscious");
    EXPECT_EQ(conscious.text("dominant"), "calm");
    EXPECT_EQ(conscious.text("top_drive"), "autonomy");
    EXPECT_NEAR(unconscious.record("pressure").real("autonomy"), 0.246, 5e-4);
    EXPECT_NEAR(unconscious.record("pressure").real("bond"), 0.232, 5e-4);
    EXPECT_EQ(unconscious.record("l0").text("chain"), "bdff83ff");
}

// A season of one life, down to the last digit, through a save now and then. It changes only when the rules do.
TEST_F(Thinking, IsTheSameOnEveryBuildAndNeverGrowsFat) {
    const char* kinds[] = {"talk", "gift", "insult", "learn", "help_got", "loss", "surprise", "flirt", "threat", "achieve"};
    Record hive = CogHive::create("bm");
    CogHive::join(hive, agent, 0.9);
    double now = 0;
    for (int day = 0; day < 100; ++day) {
        for (int i = 0; i < 6; ++i) {
            now += 3600 + 600 * i;
            CogMind::step(agent, now, hive);
            CogMind::perceive(agent, {{"kind", kinds[(day * 7 + i * 3) % 10]}, {"who", fmt("p%d", (day * 5 + i) % 90)},
                                      {"val", 0.2 * (day % 9 - 4)}, {"mag", 0.1 * (day % 11)}, {"t", now}}, hive);
        }
        const Text pick = CogMind::decide(agent, fmt("evening:%d", day % 40),
                                          {{"tea", {{"bond", 0.1}}, List::of("talk")}, {"walk", {{"curiosity", 0.1}}, List::of("explore")},
                                           {"quarrel", {{"autonomy", 0.2}, {"bond", -0.2}}, List::of("fight", "risk")}}, now, hive).pick;
        CogMind::feedback(agent, fmt("evening:%d", day % 40), pick, 0.3 * (day % 6 - 2), now);
        if (day % 50 == 0) agent = read_json(write_json(agent));
    }
    EXPECT_LT(write_json(agent).size(), 120000u);
    EXPECT_EQ(hash_value(agent), 291923139);
}
