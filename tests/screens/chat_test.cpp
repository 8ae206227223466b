// The chat as a player uses it, without a display.
#include "base/clock.h"
#include "base/translate.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/input/Robot.h"
#include "platform/widgets/Label.h"
#include "platform/widgets/TextField.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/BotWorld.h"
#include "rules/chat/ChatLogic.h"
#include "rules/core/Sim.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/UnitedLogic.h"
#include "screens/chat/BotActionRow.h"
#include "screens/chat/ChatScreen.h"
#include "tests/pages/text_walk.h"

#include <gtest/gtest.h>

namespace {

class ChatRoom : public testing::Test {
protected:
    ChatRoom() {
        wall::pretend(1.9e9 + 51000);
        wall::pretend_zone(180);
        Sim::new_game(7);
        friend_ = BotWorld::online_at(wall::now()).at(0);
    }

    void open(Vec2 window = {1920, 1080}) {
        stage.resize(window);
        chat = &stage.root().add<ChatScreen>().cover();
        robot.frames(5);
    }
    // Picks from the wheel that opens beside a button.
    void choose(const char* button, const Text& label) {
        ASSERT_TRUE(robot.press(button));
        pick(label);
    }
    void pick(const Text& label) {
        robot.seconds(0.5);
        auto* wheel = robot.find<RadialMenu>();
        ASSERT_TRUE(wheel);
        for (size_t i = 0; i < wheel->items().size(); ++i)
            if (wheel->items()[i].label == label) robot.press(wheel->window_rect().position() + wheel->item_pos(int(i)));
        robot.seconds(0.5);
    }
    void say(const char* text) {
        ASSERT_TRUE(robot.press("Input"));
        robot.type(text);
        ASSERT_TRUE(robot.press("Send"));
        robot.frames(5);
    }
    void pass(double seconds) {
        wall::advance(seconds);
        robot.seconds(4.5);                            // in which the captains go on, and the room looks what is new
    }
    std::vector<ChatLine*> lines() { return stage.all<ChatLine>(); }
    Text id() const { return friend_.id; }

    Stage stage;
    Robot robot{stage};
    ChatScreen* chat = nullptr;
    Captain friend_;
};

}


TEST_F(ChatRoom, WhatIsSaidStandsThereAndOldLinesStay) {
    open();
    ASSERT_GT(lines().size(), 5u) << "captains talk before anybody looks";
    const ChatLine* first = lines().front();
    const size_t before = lines().size();
    say(fmt("%s, hello", friend_.nick).c_str());
    EXPECT_EQ(lines().size(), before + 1);
    EXPECT_EQ(chat->find<TextField>("Input")->text(), "");
    pass(30);
    EXPECT_GT(lines().size(), before + 1) << "somebody answers";
    EXPECT_EQ(lines().front(), first);
    EXPECT_EQ(ChatLogic::unread("global"), 0);
}

TEST_F(ChatRoom, ADraftWaitsWhileThePlayerLooksElsewhere) {
    open();
    ASSERT_TRUE(robot.press("Input"));
    robot.type("half a thou");
    choose("Channels", tr("ui.chat.ch.system"));
    EXPECT_FALSE(chat->find<TextField>("Input")) << "nobody writes into the log";
    choose("Channels", tr("ui.chat.ch.global"));
    EXPECT_EQ(chat->find<TextField>("Input")->text(), "half a thou");
    chat->open_peer(id());
    robot.frames(5);
    EXPECT_EQ(chat->find<TextField>("Input")->text(), "");
    ASSERT_TRUE(robot.press("Back"));
    robot.frames(5);
    EXPECT_EQ(chat->find<TextField>("Input")->text(), "half a thou");
}

TEST_F(ChatRoom, WhoeverWritesWritesOnWhenThePhoneIsTurned) {
    open({390, 844});
    ASSERT_TRUE(robot.press("Input"));
    robot.type("half a thou");
    for (Vec2 size : {Vec2{1600, 740}, {1600, 130}, {390, 844}}) {
        stage.resize(size);
        robot.frames(5);
        const auto* field = chat->find<TextField>("Input");
        EXPECT_TRUE(stage.typing());
        EXPECT_EQ(field->text(), "half a thou");
        EXPECT_EQ(field->rect_on_screen(), field->window_rect()) << size.y;
    }
}

TEST_F(ChatRoom, AHalfWrittenWordStaysWhenThePhoneIsTurnedUpright) {
    open({1600, 740});
    ASSERT_TRUE(robot.press("Input"));
    robot.type("half a ");
    Event growing;
    growing.kind = Event::Composing;
    growing.text = "thou";
    stage.send(growing);
    stage.resize({390, 844});
    robot.frames(5);
    robot.type("ght");
    EXPECT_EQ(chat->find<TextField>("Input")->text(), "half a thought");
}

TEST_F(ChatRoom, WhoeverIsLookedForIsStillLookedForAfterATurnAndInAnotherLanguage) {
    open({390, 844});
    chat->open_channel("friends");
    robot.frames(5);
    ASSERT_TRUE(robot.press("Search"));
    robot.type(friend_.nick);
    Event growing;                                     // on phones every word does, until the next one
    growing.kind = Event::Composing;
    growing.text = "xyz";
    stage.send(growing);
    robot.frames(1);
    EXPECT_FALSE(robot.find("Add")) << "nobody is called so";
    growing.text = "";
    stage.send(growing);
    robot.frames(1);
    for (const char* language : {"de", "en"}) {
        translations::set_locale(language);
        stage.resize({stage.pixels().y, stage.pixels().x});
        robot.frames(5);
        EXPECT_EQ(chat->find<TextField>("Search")->text(), friend_.nick);
        EXPECT_TRUE(robot.find("Add"));
        EXPECT_TRUE(stage.typing());
    }
}

// On phones the press that follows settles the word, and with it the list is made anew.
TEST_F(ChatRoom, WhoeverWasFoundIsAskedWithOnePress) {
    open({390, 844});
    chat->open_channel("friends");
    robot.frames(5);
    ASSERT_TRUE(robot.press("Search"));
    Event word;
    word.text = friend_.nick;
    for (Event::Kind kind : {Event::Composing, Event::Typed}) {
        robot.frames(5);
        word.kind = kind;
        stage.send(word);
    }
    robot.touch(1, robot.find("Add")->window_rect().center());
    robot.lift(1);
    robot.frames(5);
    EXPECT_FALSE(robot.find("Add"));
}

// Input methods of a desktop leave it to the press to settle the word.
TEST_F(ChatRoom, WhoeverWasFoundByAHalfWrittenNameIsAskedWithOnePress) {
    open();
    chat->open_channel("friends");
    robot.frames(5);
    ASSERT_TRUE(robot.press("Search"));
    Event growing;
    growing.kind = Event::Composing;
    growing.text = friend_.nick;
    stage.send(growing);
    robot.frames(5);
    ASSERT_TRUE(robot.press("Add"));
    robot.frames(5);
    EXPECT_FALSE(robot.find("Add"));
}

TEST_F(ChatRoom, EmojiArePickedAtTheCaretAndDrawnInTheMessage) {
    open();
    ASSERT_TRUE(robot.press("Input"));
    robot.type("hi all :nothing:");
    auto* field = chat->find<TextField>("Input");
    field->caret(3);
    ASSERT_TRUE(robot.press("Emoji"));
    robot.frames(5);
    ASSERT_TRUE(robot.press(":smile:"));
    ASSERT_TRUE(robot.press(":love:"));
    robot.type(" ");
    EXPECT_EQ(field->text(), "hi :smile::love: all :nothing:") << "and whoever picks writes on";
    ASSERT_TRUE(robot.press("Send"));
    robot.frames(5);
    const std::vector<Text> seen = texts_in_sight(stage);
    EXPECT_EQ(std::count_if(seen.begin(), seen.end(), [](const Text& text) {
        return text::starts(text, "hi ") && text::ends(text, " all :nothing:") && text::length(text) == 19;    // each one character
    }), 1);
}

TEST_F(ChatRoom, EmojiAndTheKeyboardOfAPhoneTakeTurns) {
    open({390, 500});
    ASSERT_TRUE(robot.press("Input"));
    ASSERT_TRUE(robot.press("Emoji"));
    EXPECT_FALSE(stage.typing());
    for (Vec2 size : {Vec2{390, 844}, {320, 568}, {844, 390}}) {
        stage.resize(size);
        robot.frames(5);
        if (!robot.find(":smile:")) robot.press("Emoji");              // a turned phone has another page
        robot.frames(5);
        ASSERT_TRUE(robot.press(":smile:")) << size.x;
        EXPECT_FALSE(stage.typing()) << "the keyboard would come up over the next one";
    }
    EXPECT_EQ(chat->find<TextField>("Input")->text(), ":smile::smile::smile:");
    ASSERT_TRUE(robot.press("Input"));
    stage.resize({844, 180});
    robot.frames(5);
    EXPECT_FALSE(robot.find(":smile:"));
    EXPECT_TRUE(robot.find<Conversation>());
}

TEST_F(ChatRoom, TheChannelsStayOpenWhenTheKeyboardGoes) {
    open({390, 500});
    ASSERT_TRUE(robot.press("Input"));
    ASSERT_TRUE(robot.press("Channels"));
    stage.resize({390, 844});
    pick(tr("ui.chat.ch.system"));
    EXPECT_FALSE(chat->find<TextField>("Input"));

    ASSERT_TRUE(robot.press("Channels"));
    stage.resize({844, 390});
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find<RadialMenu>()) << "its tiles could lie outside";
}

TEST_F(ChatRoom, WhatCanBeDoneWithAMessageIsInReachInALowWindow) {
    open({740, 300});
    chat->anchors({0, 0, 1, 1}, 0, 250, 0, 0);         // below the bars
    robot.frames(5);
    ASSERT_TRUE(robot.press(*lines().back()));
    pick(tr("social.friends.write"));
    EXPECT_TRUE(robot.find("Back")) << "letters are open";
}

TEST_F(ChatRoom, ALowWindowHasTheWayOutBesideTheLine) {
    open({740, 150});
    chat->open_peer(id());
    robot.frames(5);
    ASSERT_TRUE(robot.press("Back"));
    robot.frames(5);
    choose("Channels", tr("ui.chat.ch.system"));
    EXPECT_TRUE(robot.find("Channels")) << "also where nobody writes";
}

TEST_F(ChatRoom, WhoWasMutedCanBeLetSpeakAgain) {
    ChatLogic::mute(id(), 60);
    open();
    chat->open_peer(id());
    robot.frames(5);
    choose("⋯", tr("ui.mod.unmute"));
    EXPECT_EQ(ChatLogic::mute_left(id(), "global"), 0);
}

TEST_F(ChatRoom, AnOfferIsTakenByItsButton) {
    const Record offer = BotTrade::new_action(BotTrade::DealKind::GiftIn, id(), 1, {"water", 25});
    SocialLogic::bot_inbound(id(), "25 water, no reason needed", offer);
    open();
    EXPECT_EQ(SocialLogic::unread_total(), 1);
    chat->open_peer(id());
    robot.frames(5);
    EXPECT_EQ(SocialLogic::unread_total(), 0);
    const double before = Sim::get_resource("water");
    ASSERT_TRUE(robot.press("Accept"));
    robot.frames(5);
    EXPECT_EQ(Sim::get_resource("water"), before + 25);
    EXPECT_TRUE(chat->find<BotActionRow>());
    EXPECT_FALSE(robot.press("Accept")) << "once";
}

TEST_F(ChatRoom, AnOfferThatGoesColdWhileItIsReadTakesNoAnswer) {
    SocialLogic::bot_inbound(id(), "25 water?", BotTrade::new_action(BotTrade::DealKind::GiftIn, id(), 1, {"water", 25}));
    open();
    chat->open_peer(id());
    robot.frames(5);
    wall::advance(BotTrade::action_seconds() + 1);
    robot.seconds(1.5);
    EXPECT_TRUE(chat->find<BotActionRow>());
    EXPECT_FALSE(robot.press("Accept"));
}

TEST_F(ChatRoom, WhatStandsInTheWayIsSaid) {
    SocialLogic::bot_inbound(id(), "spare a little water?", BotTrade::new_action(BotTrade::DealKind::GiftOut, id(), 1, {"water", 60}));
    Sim::spend({{"water", Sim::get_resource("water")}});
    open({390, 844});
    chat->open_peer(id());
    robot.frames(5);
    ASSERT_TRUE(robot.press("Accept"));
    robot.frames(5);
    const auto labels = stage.all<Label>();
    EXPECT_TRUE(std::any_of(labels.begin(), labels.end(), [](Label* label) { return label->text() == tr("bots.err.no_stock"); }));
    Sim::add_resource("water", 60);
    ASSERT_TRUE(robot.press("Accept")) << "and can be mended";
    EXPECT_EQ(Sim::get_resource("water"), 0);
}

TEST_F(ChatRoom, TheOpenListOfFriendsTellsWhoAsksAndHowLongOthersThink) {
    const auto& all = SocialLogic::captains();
    const Captain& slow = *std::find_if(all.begin(), all.end(), [](const Captain& one) { return one.arch == Arch::Paranoid; });
    ASSERT_EQ(SocialLogic::add_friend(slow.id), "");
    open();
    choose("Channels", tr("social.friends.title"));
    const Text wait = robot.find(slow.nick)->accessible_description();
    ASSERT_TRUE(SocialLogic::ask_for_friendship(id(), wall::now()));
    wall::advance(70);
    robot.seconds(2);
    EXPECT_TRUE(robot.find(tr("social.friends.accept")));
    EXPECT_NE(robot.find(slow.nick)->accessible_description(), wait);
}

TEST_F(ChatRoom, LongTalksAreReadBackwards) {
    for (int i = 0; i < 200; ++i)
        ChatLogic::receive("global", {.id = fmt("x%d", i), .from = id(), .text = fmt("crate %d", i), .t = wall::now() - 400 + i});
    open();
    auto* conversation = chat->find<Conversation>();
    const size_t before = lines().size();
    EXPECT_LT(before, 100u);
    EXPECT_GE(conversation->value().y, conversation->furthest().y - 1) << "the newest are seen";
    conversation->value_y(0);
    robot.frames(5);
    EXPECT_GT(lines().size(), before);
    EXPECT_GT(conversation->value().y, 1000) << "and the reader is where he was";

    const float read = 1000;
    conversation->value_y(read);
    robot.frames(5);
    for (Vec2 size : {Vec2{390, 844}, Vec2{1920, 1080}}) {
        stage.resize(size);
        robot.seconds(0.2);
    }
    const auto* turned = chat->find<Conversation>();
    EXPECT_NEAR(turned->value().y, read, turned->page().y / 2) << "also once a phone was turned";
}

TEST_F(ChatRoom, WhoeverReadsTheNewestStillDoesOnceThePhoneWasTurned) {
    for (Vec2 size : {Vec2{390, 844}, Vec2{844, 390}}) {
        open(size);
        stage.resize({size.y, size.x});
        robot.seconds(0.5);
        ChatLogic::receive("global", {.id = fmt("x%d", size.x), .from = id(), .text = "crate", .t = wall::now()});
        robot.seconds(2);
        const auto* conversation = chat->find<Conversation>();
        EXPECT_GE(conversation->value().y, conversation->furthest().y - 1) << size.x;
        chat->free();
    }
}

TEST_F(ChatRoom, OfTheClanTellsWhoOfItIsAwake) {
    for (const char* resource : {"metal", "energy"}) Sim::add_resource(resource, 1000);
    UnitedLogic::create({.name = "Night Kettle", .tag = "TEA"}, [](const Text&) {});
    UnitedLogic::current().list("members").append(Record{{"nick", friend_.nick}, {"role", "member"}});
    open();
    chat->open_channel("united");
    robot.frames(5);
    const std::vector<Text> seen = texts_in_sight(stage);
    for (const Text& expected : {Text("Night Kettle [TEA]"), capitals(fmt(tr("ui.chat.online"), 1))})
        EXPECT_EQ(std::count(seen.begin(), seen.end(), expected), 1) << expected.view();
}

TEST_F(ChatRoom, TheWayToAClanCanBePressedByAThumb) {
    open({390, 844});
    chat->open_channel("united");
    robot.frames(5);
    EXPECT_TRUE(too_small_for_phones(stage).empty());
}
