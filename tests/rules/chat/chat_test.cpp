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
