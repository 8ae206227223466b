// Half a day of talk among captains, letters from some of them, and a clan with the others.
#include "base/clock.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/BotWorld.h"
#include "rules/chat/ChatLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/UnitedLogic.h"
#include "tests/late_game/late_game.h"

namespace {

void talk(double now) {
    constexpr int64_t SLOTS = 72;
    const auto last = int64_t(now / BotWorld::SLOT);
    for (int64_t slot = last - SLOTS; slot <= last; ++slot)
        for (const BotWorld::Post& post : BotWorld::slot_messages(slot))
            if (post.t <= now) ChatLogic::receive("global", {.id = post.id, .from = post.from, .text = post.text, .t = post.t});
    ChatLogic::mark_read("global");
}

void write(const Captain& captain, const char* letter, double t, const Record& action = {}) {
    SocialLogic::bot_inbound(captain.id, letter, action, t);
}

// A clan of the player's own, with everybody in it who would come.
void settle(const std::vector<Captain>& captains, double now) {
    UnitedLogic::create({.name = "Night Kettle", .tag = "TEA"}, [](const Text&) {});
    for (const Captain& captain : captains) {
        SocialLogic::ask_for_friendship(captain.id, now);
        SocialLogic::accept_request(captain.id);
        UnitedLogic::invite(captain.id);
    }
}

const late_game::Part company(late_game::Turn::Tasks, "company", [](Random&) {
    const double now = wall::now();
    talk(now);
    const std::vector<Captain> awake = BotWorld::online_at(now);
    if (awake.size() < 4) return;
    settle(BotState::server_captains(), now);
    SocialLogic::remove_friend(awake.at(3).id);
    const Record gift = BotTrade::new_action(BotTrade::DealKind::GiftIn, awake.at(1).id, 1, {"water", 40});
    write(awake.at(0), "welcome. the kettle’s on, ask anything", now - 9000);
    write(awake.at(1), "40 water, no reason needed", now - 300, gift);
    write(awake.at(2), "still here? good", now - 4000);
    SocialLogic::ask_for_friendship(awake.at(3).id, now - 60);
});

}
