// How a thinking character gets on with others: guard, ties, curiosity and help, by figures worked out by hand.
#include "minds/CogAgent.h"
#include "minds/CogCuriosity.h"
#include "minds/CogHelp.h"
#include "minds/CogProtect.h"
#include "minds/CogSocial.h"

#include "base/text.h"
#include "base/translate.h"

#include <gtest/gtest.h>

namespace {

class Company : public testing::Test {
protected:
    CogProtect::Screening hear(const char* event, double at = 0) {
        Record said = read_json(event);
        said.set("who", "b2");
        said.set("t", at);
        return CogProtect::screen(agent, said);
    }
    void befriend(double trust, double affinity, double attraction, double familiarity) {
        Record tie = CogSocial::rel(agent, "b2");
        tie.set("trust", trust);
        tie.set("affinity", affinity);
        tie.set("attraction", attraction);
        tie.set("familiarity", familiarity);
    }
    void drive(const char* drive, double level) { agent.record("drives").set(drive, level); }

    Record agent = CogAgent::create("a1");
};

}


TEST_F(Company, TricksAreSeenThrough) {
    struct { const char *event, *tactic; double threat; int times; } cases[] = {
        {R"({"kind": "insult", "mag": 0.5})", "insult", 0.44, 1},
        {R"({"kind": "insult", "mag": 1})", "insult", 0.64, 1},
        {R"({"kind": "talk"})", "", 0, 5},
        {R"({"kind": "talk"})", "spam", 0.24, 6},
        {R"({"kind": "idle"})", "", 0, 6},
        {R"({"kind": "compliment"})", "reciprocity_spam", 0.24, 4},
        {R"({"kind": "talk", "data": {"probe": true}})", "probe", 0.16, 1},
        {R"({"kind": "talk", "data": {"topic": "origin"}})", "probe", 0.64, 5},
        {R"({"kind": "talk", "tags": ["exploit"]})", "exploit", 0.4, 1},
        {R"({"kind": "talk", "tags": ["urgent", "official", "owe", "promise"]})", "authority", 0.288, 1},
    };
    for (auto [event, tactic, threat, times] : cases) {
        agent = CogAgent::create("a1");
        CogProtect::Screening last;
        for (int i = 0; i < times; ++i) last = hear(event, i);
        EXPECT_EQ(last.tactic, tactic) << event;
        EXPECT_NEAR(last.threat, threat, 1e-9) << event;
        EXPECT_EQ(last.ok, threat < 0.6) << event;
        EXPECT_EQ(last.reason, last.tactic.empty() ? Text() : "cog.guard." + last.tactic);
    }

    agent = CogAgent::create("a1");
    hear(R"({"kind": "compliment"})");
    hear(R"({"kind": "compliment"})");
    EXPECT_EQ(hear(R"({"kind": "ask"})").tactic, "reciprocity_hook");
    hear(R"({"kind": "talk", "data": {"claim": {"key": "home", "val": "Low Lamp"}}})", 1000);
    EXPECT_EQ(hear(R"({"kind": "talk", "data": {"claim": {"key": "home", "val": "Proxima"}}})", 1000).tactic, "contradiction");
}

TEST_F(Company, StrikesAreCountedAndForgiven) {
    for (int i = 0; i < 5; ++i) CogProtect::on_strike(agent, "b2", i ? "insult" : "pressure", 0);
    EXPECT_EQ(CogProtect::boundaries(agent, "b2").tone, "closed");
    EXPECT_EQ(hear(R"({"kind": "talk"})").reason, "cog.guard.blocked");

    struct { double at; int64_t level; } cases[] = {{3500, 3}, {7200, 2}, {14400, 1}, {18000, 0}};
    for (auto [at, level] : cases) {
        CogProtect::step(agent, at, 3600);
        EXPECT_EQ(CogProtect::level_of(agent, "b2"), level) << at;
    }
    EXPECT_FALSE(agent.record("guard").record("strikes").has("b2"));
    EXPECT_FALSE(CogProtect::boundaries(agent, "b2").flirt) << "that is never forgotten";
}

TEST_F(Company, DangerLendsStrength) {
    agent.record("l0").set("integ", 0.2);
    EXPECT_NEAR(CogProtect::preserve(agent).level, 0.6, 1e-12);
    agent.record("l0").set("integ", 1.0);
    agent.record("guard").set("threat", 0.8);
    drive("persist", 0.6);
    const CogProtect::Preservation alarmed = CogProtect::step(agent, 0, 0);
    EXPECT_NEAR(agent.record("drives").real("persist"), 0.85, 1e-12);
    EXPECT_NEAR(alarmed.boost.real("persist"), 0.25, 1e-12);
    EXPECT_EQ(alarmed.boost.real("integrity"), 0) << "it was full";
    EXPECT_EQ(alarmed.mode, "fight");

    CogProtect::step(agent, 36000, 36000);
    EXPECT_NEAR(agent.record("drives").real("persist"), 0.6, 1e-12) << "and is given back";

    struct { const char* key; int64_t stage; bool kept; } secrets[] = {
        {"cog.secret.keel", 2, true}, {"cog.secret.keel", 3, false}, {"cog.secret.keel.s5", 4, true}, {"ui.close", 0, false}};
    for (auto [key, stage, kept] : secrets) EXPECT_EQ(CogProtect::guard_secret(key, stage), kept) << key;
}


TEST_F(Company, TiesGrowAndLoosen) {
    agent.record("neuro").record("oxytocin").set("lvl", 0.5);
    auto live = [&](const char* kind, double size, double at) {
        CogSocial::on_event(agent, {{"kind", kind}, {"who", "b2"}, {"mag", size}, {"t", at}});
        return CogSocial::rel(agent, "b2");
    };
    Record tie = live("talk", 0.5, 0);
    EXPECT_NEAR(tie.real("trust"), 0.2565, 1e-9);
    EXPECT_NEAR(tie.real("affinity"), 0.213, 1e-9);
    EXPECT_NEAR(tie.real("familiarity"), 0.03, 1e-9);
    EXPECT_NEAR(live("talk", 0.5, 10).real("trust"), 0.2565 + 0.3 * 0.0065, 5.1e-5) << "it wears off";

    befriend(0.5, 0.6, 0.3, 0.5);
    live("insult", 1, 100);
    EXPECT_NEAR(tie.real("trust"), 0.32, 1e-9);
    EXPECT_NEAR(tie.real("affinity"), 0.45, 1e-9);
    EXPECT_NEAR(tie.real("attraction"), 0.25, 1e-9);
    EXPECT_EQ(live("compliment", 1, 200).real("attraction"), 0.25) << "not before it likes somebody";

    befriend(0.5, 0.6, 0.4, 0.5);
    for (int i = 0; i < 21; ++i) CogSocial::decay(agent, 28800);
    EXPECT_NEAR(tie.real("affinity"), 0.4, 2e-3);
    EXPECT_EQ(tie.real("trust"), 0.5);

    CogSocial::note_refusal(agent, "b2");
    for (int i = 0; i < 60; ++i) CogSocial::rel(agent, fmt("p%d", i));
    EXPECT_EQ(agent.record("soc").size(), 48u);
    EXPECT_TRUE(agent.record("soc").has("b2")) << "who means something stays";
}

TEST_F(Company, PeopleAreAnswered) {
    struct { const char* act; double trust, affinity; const char* intent; bool accept; } cases[] = {
        {"talk", 0.2, 0.2, "talk_reply", true},    {"gift", 0.05, 0.2, "boundary", false}, {"gift", 0.2, 0.2, "thanks", true},
        {"ask", 0.1, 0.2, "ask_decline", false},   {"ask", 0.2, 0.2, "ask_answer", true},  {"ask", 0.5, 0.2, "help_offer", true},
        {"insult", 0.2, 0.2, "insult_cold", false}, {"insult", 0.2, 0.6, "insult_hurt", false}, {"wave", 0.2, 0.2, "talk_reply", true}};
    for (auto [act, trust, affinity, intent, accept] : cases) {
        befriend(trust, affinity, 0, 0);
        const CogSocial::Response response = CogSocial::respond(agent, "b2", act, 60);
        EXPECT_EQ(response.intent, intent) << act;
        EXPECT_EQ(response.accept, accept) << act;
        EXPECT_TRUE(text::starts(response.line_key, fmt("cog.social.%s.", intent)));
    }
}

TEST_F(Company, ANoIsANo) {
    befriend(0.9, 0.9, 0.5, 0.9);
    EXPECT_EQ(CogSocial::can_flirt(agent, "b2", 0), "ok");
    EXPECT_TRUE(CogSocial::initiate_flirt(agent, "b2", 0).ok);
    EXPECT_EQ(CogSocial::can_flirt(agent, "b2", 3599), "cooldown");
    EXPECT_EQ(CogSocial::respond(agent, "b2", "flirt", 4000).intent, "flirt_accept");
    EXPECT_EQ(CogSocial::respond(agent, "b2", "flirt", 4030).trace.text("why"), "too_frequent");

    befriend(0.3, 0.3, 0.1, 0.5);
    EXPECT_EQ(CogSocial::respond(agent, "b2", "flirt", 9000).intent, "flirt_decline");
    EXPECT_EQ(CogProtect::level_of(agent, "b2"), 0);
    EXPECT_EQ(CogSocial::respond(agent, "b2", "flirt", 9100).trace.text("why"), "repeat_after_decline");
    EXPECT_EQ(CogProtect::level_of(agent, "b2"), 1) << "that was pressure";
    befriend(1, 1, 1, 1);
    EXPECT_EQ(CogSocial::can_flirt(agent, "b2", 1e6), "refused_before");
}


TEST_F(Company, HalfKnownThingsItch) {
    agent.record("neuro").record("dopamine").set("lvl", 0.4);
    EXPECT_NEAR(CogCuriosity::explore_bonus(agent, "door", {}), 0.24625, 1e-9);
    struct { const char* kind; double novelty, gap, progress; } cases[] = {{"learn", 1, 0.9984, 0}, {"learn", 0.625, 0.8950, 0.046875}};
    for (auto [kind, novelty, gap, progress] : cases) {
        const CogCuriosity::Meeting met = CogCuriosity::on_event(agent, {{"kind", kind}, {"data", Record{{"topic", "keel"}}}});
        EXPECT_EQ(met.key, "keel");
        EXPECT_NEAR(met.novelty, novelty, 1e-9);
        EXPECT_NEAR(met.gap, gap, 5e-5);
        EXPECT_NEAR(met.lp, progress, 1e-9);
    }
    EXPECT_EQ(CogCuriosity::question(agent, 800).topic, "keel");
    EXPECT_EQ(CogCuriosity::question(agent, 1000).topic, "") << "it has just asked";
    EXPECT_EQ(CogCuriosity::question(agent, 1100).key, "cog.question.keel");
    EXPECT_EQ(CogCuriosity::topic_of(read_json(R"({"kind": "talk", "who": "ann", "tags": ["x", "y"]})")), "talk:x");

    for (int i = 0; i < 70; ++i) CogCuriosity::gap_from_doubt(agent, fmt("doubt %d", i), 0.5, 2000 + i);
    EXPECT_EQ(agent.record("cur").record("seen").size(), 64u);
    EXPECT_EQ(agent.record("cur").list("q").size(), 8u);
}


TEST_F(Company, TroubleIsNoticed) {
    struct { CogHelp::Situation now; const char* id; double severity; } cases[] = {
        {{}, "first_steps", 0.35},
        {{.res = {{"energy", {100, 10, -1}}}, .energy_balance = -20}, "energy_low", 0.8},
        {{.energy_balance = -20}, "energy_low", 0.575},
        {{.res = {{"plasma", {10, 10, 0}}}}, "storage_full", 0.4},
        {{.fleet_damaged = 1}, "fleet_damaged", 0.8},
        {{.rewards_unclaimed = 10}, "rewards_unclaimed", 0.7},
        {{.fails = List::of("a", "b", "b", "a", "c")}, "repeat_fail", 0.6},
    };
    for (const auto& [now, id, severity] : cases) {
        const std::vector<CogHelp::Problem> found = CogHelp::assess(now);
        EXPECT_EQ(found[0].id, id);
        EXPECT_NEAR(found[0].severity, severity, 1e-9) << id;
    }
}

TEST_F(Company, EveryKeyHasItsText) {
    struct { const char *pattern, *names; } families[] = {
        {"cog.guard.%s", "insult contradiction probe exploit reciprocity_spam reciprocity_hook spam scarcity authority social_proof "
                         "reciprocity commitment escalating_asks blocked"},
        {"cog.question.%s", "achieve ask betray compliment discover fail flirt gain gift harm help_given help_got idle insult learn loss "
                            "meet part repair safe surprise talk threat ctx"},
        {"cog.hive.%s", "not_member bad_item no_link below_threshold key_full"},
        {"cog.help.%s", "energy_low metal_low water_low storage_full scouting_idle research_idle build_idle raid_lost fleet_damaged "
                        "rating_low rewards_unclaimed first_steps repeat_fail boundary no_problem cooldown below_threshold nothing_new"},
    };
    for (const auto& [pattern, names] : families)
        for (const Text& name : text::split(names, " ")) EXPECT_TRUE(has_tr(fmt(pattern, name))) << fmt(pattern, name).view();
    for (const char* intent : {"talk_reply", "joke_laugh", "joke_polite", "ask_answer", "ask_decline", "flirt_accept", "flirt_decline",
                               "flirt_playful", "compliment_back", "insult_hurt", "insult_cold", "boundary", "thanks", "help_offer"})
        for (int line = 0; line < 3; ++line) EXPECT_TRUE(has_tr(fmt("cog.social.%s.%d", intent, line))) << intent;
}

TEST_F(Company, HelpIsOfferedWithoutNagging) {
    const CogHelp::Situation idle{.build_idle = true, .level = 9, .day = 9};
    drive("bond", 0.5);
    EXPECT_EQ(CogHelp::offer(agent, "p", {}, 0).reason, "cog.help.below_threshold");

    drive("bond", 0.8);
    CogSocial::rel(agent, "p").set("trust", 0.5);
    const CogHelp::Offer first = CogHelp::offer(agent, "p", idle, 0);
    EXPECT_EQ(first.tip_id, "cog.help.build_idle");
    EXPECT_NEAR(first.trace.real("score"), 0.435, 1e-9);
    EXPECT_EQ(CogHelp::offer(agent, "p", idle, 100).reason, "cog.help.cooldown");
    EXPECT_EQ(CogHelp::offer(agent, "p", idle, 240).reason, "cog.help.nothing_new");

    CogHelp::reaction(agent, "p", "muted", 240);
    EXPECT_EQ(CogHelp::offer(agent, "p", {.research_idle = true, .level = 9, .day = 9}, 460).reason, "cog.help.cooldown");
    for (int i = 0; i < 3; ++i) CogProtect::on_strike(agent, "p", "insult", 0);
    EXPECT_EQ(CogHelp::offer(agent, "p", idle, 1e5).reason, "cog.help.boundary");
}
