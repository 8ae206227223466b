// An evening in the chat.
#include "base/clock.h"
#include "base/translate.h"
#include "platform/widgets/TextField.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotWorld.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/chat/ChatScreen.h"
#include "screens/main/MainScreen.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

constexpr double EVENING = 1.9e9 + 51000;

void room(Node& root, void (*then)(ChatScreen&), bool late = true) {
    wall::pretend_zone(180);
    wall::pretend(EVENING);
    ProfileLogic::memory_only = true;
    ProfileLogic::profile().erase("sections");         // what captains remember of the page before
    ProfileLogic::set_nick("LateShip");
    AvatarLogic::set_avatar("f01");
    if (late) late_game::build();
    else Sim::new_game(late_game::SEED);
    TipLogic::set_collapsed(true);
    TipLogic::set_tour_done(true);
    CyberLogic::set_told();
    NpcEventLogic::reset();                            // no visitors
    FirstContactLogic::postpone({});
    DebugArgs::set(List::of("--no-start", "--screen=chat"));
    auto& shell = root.add<MainScreen>(nullptr);
    shell.after_frames(3, [&shell, then] {
        if (auto* chat = shell.find<ChatScreen>()) then(*chat);
    });
}

void say(ChatScreen& chat, const char* text) {
    chat.find<TextField>("Input")->text(text);
    chat.find<Button>("Send")->press();
}

bool russian() { return translations::locale() == "ru"; }

void talk(ChatScreen& chat) {
    say(chat, russian() ? "Снег и один огонёк далеко. Кто ещё не спит?" : "Snow, and one lamp a long way off. Is anybody still up?");
    wall::advance(25);
    BotWorld::tick_light();
}

// From the first word to the button.
void haggle(ChatScreen& chat) {
    for (const Captain& captain : BotWorld::online_at(wall::now())) {
        if (BotState::stock_of(captain).whole("water") < 300) continue;
        chat.open_peer(captain.id);
        break;
    }
    const char* const lines[2][4] = {{"hi! any water to spare?", "buy 200 water for metal", "a bit less?", "deal 👍😀"},
                                     {"привет! вода есть?", "куплю 200 воды за металл", "чуть дешевле?", "по рукам 👍😀"}};
    for (const char* line : lines[russian()]) {
        say(chat, line);
        wall::advance(40);
    }
}

void write_to_a_sleeper(ChatScreen& chat) {
    for (const Captain& captain : SocialLogic::captains()) {
        if (SocialLogic::is_online(captain)) continue;
        chat.open_peer(captain.id);
        return say(chat, russian() ? "привет!" : "hi!");
    }
}

void choose_channel(ChatScreen& chat) { chat.find<Button>("Channels")->press(); }

void pick_emoji(ChatScreen& chat) {
    wall::advance(60);                                 // the page before has just said something, too
    say(chat, russian() ? ":wave: Кто подарил нам чайник? :love::love: Он греет воду и нас :fire:"
                        : ":wave: Who gave us the kettle? :love::love: It warms the water and us :fire:");
    auto* emoji = chat.find<Button>("Emoji");
    emoji->grab_focus();                               // as by a finger
    emoji->press();
}

void choose_answer(ChatScreen& chat) {
    chat.after_frames(3, [&chat] {
        if (auto* line = chat.find<ChatLine>()) line->press();
    });
}

Page pages[] = {{"chat_channels", [](Node& root) { room(root, choose_channel); }, 1.8},
                {"chat_answer", [](Node& root) { room(root, choose_answer); }, 1.8},
                {"chat", [](Node& root) { room(root, talk); }, 1.8},
                {"chat_emoji", [](Node& root) { room(root, pick_emoji); }, 1.8},
                {"chat_new", [](Node& root) { room(root, [](ChatScreen&) {}, false); }, 1.8},
                {"chat_letters", [](Node& root) { room(root, haggle); }, 1.8},
                {"chat_asleep", [](Node& root) { room(root, write_to_a_sleeper); }, 1.8},
                {"chat_log", [](Node& root) { room(root, [](ChatScreen& chat) { chat.open_channel("system"); }); }, 1.8},
                {"chat_clan", [](Node& root) { room(root, [](ChatScreen& chat) { chat.open_channel("united"); }); }, 1.8},
                {"chat_friends", [](Node& root) { room(root, [](ChatScreen& chat) { chat.open_channel("friends"); }); }, 1.8}};

}
