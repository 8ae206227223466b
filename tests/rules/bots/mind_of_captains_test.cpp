#include "rules/bots/BotChat.h"
#include "rules/bots/BotMemory.h"
#include "rules/mind/BotMind.h"
#include "rules/mind/MindCore.h"
#include "tests/rules/bots/captains.h"

#include "base/catalogue.h"

namespace {

struct MindOfCaptains : Captains {
    static void say(const Captain& captain, const char* message) {
        pass(20);
        BotChat::reply(captain, message, BotChat::Channel::Letters);
    }
};

}


TEST_F(MindOfCaptains, RudenessSilencesAndAnApologyHelps) {
    const Captain captain = Captains::captain(Arch::Chatty);
    say(captain, "hello there");
    EXPECT_EQ(BotMind::silent_left(captain), 0);
    say(captain, "you are a useless idiot");
    const double silent = BotMind::silent_left(captain);
    EXPECT_GE(silent, 300);
    EXPECT_LE(silent, 1800);
    EXPECT_EQ(BotMind::mood(captain), "tense");
    EXPECT_FALSE(BotMind::trade_willing(captain) || BotMind::initiative_ok(captain, "gift"));
    EXPECT_GT(BotChat::reply(captain, "hey", BotChat::Channel::Letters).hold, 0);
    EXPECT_EQ(BotChat::reply(captain, "i want to die", BotChat::Channel::Letters).hold, 0);
    say(captain, "sorry, i was wrong");
    EXPECT_LE(BotMind::silent_left(captain), 60);
}

TEST_F(MindOfCaptains, KindnessIsRemembered) {
    const Captain captain = Captains::captain(Arch::Mentor);
    for (int i = 0; i < 6; ++i) say(captain, "thank you, that was a great help");
    EXPECT_GT(BotMind::trust(captain), 0.2);
    pass(4 * 86400);
    say(captain, "hello again");
    EXPECT_EQ(BotMind::mood(captain), "warm");
}

TEST_F(MindOfCaptains, ADebtForgottenDisappoints) {
    const Captain captain = Captains::captain(Arch::Mentor);
    say(captain, "hello");
    BotMemory::add_promise(captain.id, BotMemory::Promised::Debt, {"water", 30});
    const double before = BotMind::trust(captain);
    pass(6 * 86400);
    BotMind::tick_all();
    const double after = BotMind::trust(captain);
    EXPECT_LT(after, before - 0.15);
    pass(86400);
    BotMind::tick_all();
    EXPECT_NEAR(BotMind::trust(captain), after, 1e-9) << "once";
}

TEST_F(MindOfCaptains, WithoutMindsNothingIsFeltOrWritten) {
    BotMind::catalogue().replace({{"enabled", false}});
    const Captain captain = Captains::captain(Arch::Chatty);
    say(captain, "you are a useless idiot");
    BotWorld::tick_light();
    EXPECT_FALSE(Sim::state().has("mind"));
    EXPECT_EQ(BotMind::mood(captain), "");
    EXPECT_EQ(BotMind::delay_factor(captain), 1);
    EXPECT_TRUE(BotMind::trade_willing(captain) && BotMind::initiative_ok(captain, "gift"));
}
