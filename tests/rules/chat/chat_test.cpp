#include "base/text.h"
#include "rules/chat/ChatLogic.h"
#include "tests/rules/bots/captains.h"

namespace {

struct Chat : Captains {
    static Text shown() { return ChatLogic::messages("global").back().text; }
};

}


TEST_F(Chat, BadWordsAreStarsInEveryLanguage) {
    constexpr std::pair<const char*, const char*> ALL[] = {
        {"Fucking slow", "******* slow"}, {"what the shit", "what the ****"}, {"shitake soup", "shitake soup"},
        {"это ПИЗДЕЦ", "это ******"},
        {"не хуже других", "не хуже других"}, {"他妈的，又满了", "***，又满了"}, {"класс!", "класс!"}};
    for (const auto& [said, expected] : ALL) {
        pass(2);
        EXPECT_EQ(ChatLogic::send("global", said), "");
        EXPECT_EQ(shown(), expected);
    }
}

TEST_F(Chat, MessagesComeOnceAndCountUntilTheyAreSeen) {
    const Text from = captain(Arch::Chatty).id;
    const ChatMessage message{.id = "b1", .from = from, .text = "snow again"};
    EXPECT_TRUE(ChatLogic::receive("global", message));
    EXPECT_FALSE(ChatLogic::receive("global", message));
    EXPECT_FALSE(ChatLogic::receive("system", message));
    EXPECT_EQ(ChatLogic::unread("global"), 1);
    ChatLogic::mark_read("global");
    EXPECT_EQ(ChatLogic::unread("global"), 0);

    ChatLogic::mute(from, 10);
    EXPECT_TRUE(ChatLogic::messages("global").empty());
    pass(601);
    EXPECT_EQ(ChatLogic::messages("global").size(), 1u);

    EXPECT_EQ(ChatLogic::send("system", "hello log"), "unavailable");
    EXPECT_EQ(ChatLogic::send("united", "hello clan"), "unavailable") << "there is none";
}

TEST_F(Chat, WhomThePlayerSilencesIsQuietHereToo) {
    const Captain loud = captain(Arch::Chatty);
    ASSERT_EQ(SocialLogic::block(loud.id), "");
    ChatLogic::receive("global", {.id = "b1", .from = loud.id, .text = "snow again"});
    EXPECT_TRUE(ChatLogic::messages("global").empty());
    EXPECT_EQ(ChatLogic::unread("global"), 0);

    BotWorld::on_player_message(loud.nick + ", i want to die");
    pass(30);
    BotWorld::tick_light();
    const ChatMessages heard = ChatLogic::messages("global");
    EXPECT_TRUE(std::any_of(heard.begin(), heard.end(), [](const ChatMessage& one) { return text::starts(one.id, "p"); }))
        << "a cry is answered by somebody who is heard";
}
