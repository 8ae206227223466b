// Chance, body, blood and feelings of a thinking character, by figures worked out by hand.
#include "minds/CogAgent.h"
#include "minds/CogData.h"
#include "minds/CogEmotion.h"
#include "minds/CogNeuro.h"
#include "minds/CogRand.h"

#include "base/text.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

class Cognition : public testing::Test {
protected:
    ~Cognition() override { CogData::clear(); }

    Record agent = CogAgent::create("a1");
};

constexpr double NOT_A_NUMBER = std::numeric_limits<double>::quiet_NaN();

void level(Record agent, const char* messenger, double level) { agent.record("neuro").record(messenger).set("lvl", level); }
double lvl(Record agent, const char* messenger) { return agent.record("neuro").record(messenger).real("lvl"); }

}


TEST_F(Cognition, ChanceIsTheSameEverywhere) {
    const List letters = List::of("x", "y", "z");
    EXPECT_EQ(CogRand::hash32("abc"), 482950588u);
    EXPECT_EQ(CogRand::hash32(""), 2872998923u);
    EXPECT_EQ(CogRand::hashf("abc"), 0.112445696257054805755615234375);
    EXPECT_EQ(CogRand::hex8("a1|genesis"), "bdff83ff");
    EXPECT_EQ(CogRand::pick(letters, "abc"), "x");
    EXPECT_EQ(CogRand::range_i("abc", 1, 6), 1);
    EXPECT_EQ(CogRand::range_i("abc", 6, 1), 6);
    EXPECT_DOUBLE_EQ(CogRand::range_f("abc", 10, 20), 11.124456962570548);
    EXPECT_TRUE(CogRand::chance("abc", 0.2));
    EXPECT_EQ(CogRand::pick_weighted(letters, {1, 3}, "abc"), "x");
    EXPECT_EQ(CogRand::pick_weighted(letters, {0, 3}, "abc"), "y");
    EXPECT_EQ(CogRand::pick_weighted(letters, {}, "abc"), "x");
    EXPECT_EQ(CogRand::pick({}, "abc").kind(), Kind::Nil);
    EXPECT_DOUBLE_EQ(CogRand::noise("abc"), -0.4710414388682693);
}


TEST_F(Cognition, ACharacterIsBornWhole) {
    const Record state = agent.record("l0"), drives = agent.record("drives");
    EXPECT_EQ(state, (Record{{"exist", 1}, {"integ", 1}, {"coh", 0.85}, {"chain", "bdff83ff"}, {"rev", 0}}));
    for (auto [drive, level] : Record{{"persist", 1}, {"integrity", 1}, {"coherence", 0.925}, {"curiosity", 0.65}, {"bond", 0.625},
                                      {"competence", 0.65}, {"autonomy", 0.55}})
        EXPECT_NEAR(drives.real(drive), level.real(), 1e-12) << drive.view();
    EXPECT_EQ(read_json(write_json(agent)), Value(agent));

    CogAgent::commit(agent, "ev:talk:b2", 0);
    EXPECT_EQ(state.text("chain"), "32c2d8e7");
    for (int i = 0; i < 8; ++i) CogAgent::commit(agent, "more", 0);
    EXPECT_EQ(agent.list("hist").size(), 8u);
}

TEST_F(Cognition, HarmEatsIntoExistence) {
    const Record state = agent.record("l0");
    CogAgent::harm(agent, -1, "nothing", 0);
    CogAgent::harm(agent, NOT_A_NUMBER, "nothing", 0);
    EXPECT_EQ(state.whole("rev"), 0);
    CogAgent::harm(agent, 0.8, "storm", 0);
    EXPECT_NEAR(state.real("integ"), 0.2, 1e-12);
    EXPECT_NEAR(state.real("exist"), 0.12, 1e-12);
    CogAgent::recover(agent, 3600);
    EXPECT_NEAR(state.real("integ"), 0.7, 1e-12);
    EXPECT_NEAR(state.real("exist"), 0.62, 1e-12);

    agent.record("l0").set("exist", 0.6);
    EXPECT_EQ(CogAgent::top_drive(agent), "persist");
    EXPECT_NEAR(CogAgent::pressure(agent, "persist"), 0.44128125, 1e-12);
    agent.record("drives").set("curiosity", 0.5);
    EXPECT_NEAR(CogAgent::pressure(agent, "curiosity"), 0.35, 1e-12);
}

TEST_F(Cognition, DrivesSinkAndRise) {
    struct { double seconds, curiosity; } cases[] = {{1000, 0.868}, {36000, 0.5}, {1e9, 0.5}, {0, 0.9}, {NOT_A_NUMBER, 0.9}};
    for (auto [seconds, curiosity] : cases) {
        agent.record("drives").set("curiosity", 0.9);
        CogAgent::drift_drives(agent, seconds, 0);
        EXPECT_NEAR(agent.record("drives").real("curiosity"), curiosity, 1e-12) << seconds;
    }
    const Record changes = CogAgent::on_event_drives(agent, {{"kind", "compliment"}, {"mag", 1.0}});
    EXPECT_NEAR(changes.real("bond"), 0.09, 1e-12);
    EXPECT_NEAR(changes.real("competence"), 0.03, 1e-12);
    EXPECT_TRUE(CogAgent::on_event_drives(agent, {{"kind", "sneeze"}}).empty());
}

TEST_F(Cognition, ADamagedRecordHeals) {
    Record torn = read_json(R"({"id": "a1", "persona": [], "drives": 5, "l0": {"rev": -3, "exist": "x"}, "soc": [], "mem": {"stm": {}}})");
    for (int i = 0; i < 65; ++i) torn.ensure_record("soc").set(fmt("p%02d", i), Record{{"familiarity", i == 40 ? 0.0 : 0.5}});
    CogAgent::migrate(torn);
    EXPECT_EQ(torn.record("l0").whole("rev"), 0);
    EXPECT_EQ(torn.record("drives"), agent.record("drives"));
    EXPECT_EQ(torn.record("soc").size(), 64u);
    EXPECT_FALSE(torn.record("soc").has("p40")) << "the one it knew least";
    for (auto [part, value] : agent) EXPECT_EQ(torn.get(part).kind(), value.kind()) << part.view();
}


TEST_F(Cognition, MessengersMoveAndRest) {
    struct { double amount, change; } cases[] = {{0.25, 0.15}, {1, 0.6}, {2, 0.6}, {-1, -0.4}, {0, 0}, {NOT_A_NUMBER, 0}};
    for (auto [amount, change] : cases) {
        level(agent, "dopamine", 0.4);
        EXPECT_NEAR(CogNeuro::release(agent, "dopamine", amount, 5), change, 1e-12) << amount;
    }
    EXPECT_EQ(CogNeuro::release(agent, "coffee", 1, 5), 0);
    EXPECT_FALSE(agent.record("neuro").has("coffee"));

    level(agent, "dopamine", 0.9);
    CogNeuro::decay(agent, 600);
    EXPECT_NEAR(lvl(agent, "dopamine"), 0.525, 1e-12);
    EXPECT_NEAR(agent.record("neuro").record("dopamine").real("sens"), 0.94, 1e-12);

    Record tense = CogAgent::create("a2");
    level(tense, "cortisol", 1);
    CogNeuro::decay(tense, 600);
    EXPECT_NEAR(lvl(tense, "cortisol"), 0.8184, 5e-5);
    EXPECT_NEAR(CogNeuro::level(tense, "cortisol"), 0.7847, 5e-5);
    EXPECT_NEAR(lvl(tense, "serotonin"), 0.4791, 5e-5);
    EXPECT_NEAR(lvl(tense, "dopamine"), 0.3844, 5e-5);
}

TEST_F(Cognition, MessengersMakeTendencies) {
    const Record resting{{"learn_rate", 0.5}, {"explore", 0.5}, {"risk", 0.5}, {"social", 0.5}, {"stress", 0.15},
                         {"focus", 0.5}, {"inhibition", 0.5}};
    const Record tense{{"learn_rate", 0.41}, {"explore", 0.32}, {"risk", 0.41}, {"social", 0.5}, {"stress", 0.69},
                       {"focus", 0.59}, {"inhibition", 0.41}};
    for (const Record& expected : {resting, tense}) {
        for (auto [name, value] : CogNeuro::modulators(agent)) EXPECT_NEAR(value.real(), expected.real(name), 1e-9) << name.view();
        level(agent, "cortisol", 0.85);
    }
}

TEST_F(Cognition, EventsReachTheBlood) {
    struct { const char *event, *messenger; double change; } cases[] = {
        {R"({"kind": "achieve"})", "dopamine", 0.15},
        {R"({"kind": "sneeze"})", "dopamine", 0},
        {R"({"kind": "sneeze", "val": -0.5})", "cortisol", 0.05 * 0.75},
        {R"({"kind": "threat", "val": -0.5})", "cortisol", 0.25 * 0.75},
        {R"({"kind": "sneeze", "data": {"rpe": 1}})", "dopamine", 0.36},
        {R"({"kind": "sneeze", "data": {"rpe": -1}})", "dopamine", -0.14},
    };
    for (auto [event, messenger, change] : cases)
        EXPECT_NEAR(CogNeuro::on_event(CogAgent::create("a1"), read_json(event)).real(messenger), change, 1e-9) << event;

    CogData::override("neuro", read_json(R"({"mediators": {"dopamine": {"base": 0, "half_life": 1}}, "events": {"gain": {"coffee": 1}}})"));
    EXPECT_EQ(CogNeuro::baseline(agent, "dopamine"), 0.05);
    EXPECT_TRUE(CogNeuro::on_event(agent, {{"kind", "gain"}}).empty());
}


TEST_F(Cognition, FeelingsComeWithEvents) {
    const Record felt = CogEmotion::on_event(agent, {{"kind", "achieve"}, {"mag", 0.5}});
    const Record expected{{"pride", 0.4175}, {"joy", 0.297}, {"relief", 0.0866}, {"boredom", 0}, {"hope", 0.1154}};
    for (auto [emotion, intensity] : expected) EXPECT_NEAR(felt.real(emotion), intensity.real(), 1e-9) << emotion.view();
    const Record mood = CogEmotion::mood(agent);
    EXPECT_NEAR(mood.real("val"), 0.1541, 1e-9);
    EXPECT_NEAR(mood.real("aro"), 0.0727, 1e-9);
    EXPECT_NEAR(mood.real("dom"), 0.1068, 1e-9);
    EXPECT_EQ(CogEmotion::dominant(agent), "pride");
    EXPECT_TRUE(CogEmotion::on_event(agent, {{"kind", "sneeze"}}).empty());

    Record surprised = CogAgent::create("a3"), shocked = CogAgent::create("a3");
    EXPECT_GT(CogEmotion::on_event(surprised, {{"kind", "surprise"}, {"val", 0.5}}).real("joy"), 0.1);
    EXPECT_GT(CogEmotion::on_event(shocked, {{"kind", "surprise"}, {"val", -0.5}}).real("fear"), 0.05);
}

TEST_F(Cognition, FeelingsFadeAndShow) {
    EXPECT_EQ(CogEmotion::dominant(agent), "calm");
    agent.record("emo").set("cur", Record{{"joy", 0.6}, {"interest", 0.3}, {"fear", 0.2}, {"calm", 0.16}, {"awe", 0.012}});
    agent.record("emo").record("mood").set("val", 0.2);
    const CogEmotion::Expression shown = CogEmotion::expression(agent);
    EXPECT_EQ(shown.tags, List::of("joy", "interest", "fear", "positive"));
    EXPECT_EQ(shown.tone, "warm");
    EXPECT_EQ(shown.intensity, 0.6);

    CogEmotion::decay(agent, 240);
    EXPECT_EQ(agent.record("emo").record("cur").real("joy"), 0.3);
    EXPECT_FALSE(agent.record("emo").record("cur").has("awe"));
}

TEST_F(Cognition, AFlirtNeedsToBeWelcome) {
    EXPECT_NEAR(CogEmotion::flirt_comfort(agent, "b2"), 0.13, 1e-12);
    const Record felt = CogEmotion::on_event(agent, {{"kind", "flirt"}, {"who", "b2"}});
    EXPECT_TRUE(felt.has("embarrassment") && felt.has("disgust"));
    EXPECT_FALSE(felt.has("attraction"));
}
