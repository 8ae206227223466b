#include "base/clock.h"
#include "platform/tree/Stage.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotWorld.h"
#include "rules/core/Clock.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "screens/chat/ChatScreen.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr double EVENING = 1.9e9 + 55000;

void begin() {
    wall::pretend(EVENING);
    ProfileLogic::memory_only = true;
    late_game::build();
    BotWorld::tick_light();
}

// With the ten minutes' script that every tenth of them writes.
double captains_tick() {
    begin();
    constexpr int MINUTES = 20;
    return bench::milliseconds([] {
        for (int i = 0; i < MINUTES; ++i) {
            wall::advance(60);
            Clock::advance_to_now();
            BotWorld::tick_light();
        }
    }) / MINUTES;
}

// Each of these takes another way through understanding and answering.
double reply() {
    begin();
    constexpr const char* MESSAGES[] = {"привет, как дела?", "куплю 200 метала за воду", "what should i build first, im new here",
                                        "privet, u menya malo energii chto delat", "расскажи, кто такие древние и где их искать?"};
    const std::vector<Captain> online = BotWorld::online_at(wall::now());
    double slowest = 0;
    for (const char* message : MESSAGES)
        slowest = std::max(slowest, bench::milliseconds([&] {
            wall::advance(30);
            bench::keep(BotChat::reply(online.at(0), message, BotChat::Channel::Letters));
        }));
    return slowest;
}

// From the press on the bar to the first picture of the room.
double chat_open() {
    begin();
    return bench::milliseconds([] {
        Stage stage;
        stage.resize({1920, 1080});
        stage.root().add<ChatScreen>().cover();
        stage.frame(1.0 / 60);
    });
}

const bench::Measure chat_open_ms("chat_open_ms", "ms", chat_open);
const bench::Measure captains_tick_ms("captains_tick_ms", "ms", captains_tick);
const bench::Measure reply_ms("reply_ms", "ms", reply);

}
