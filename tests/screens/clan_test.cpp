// The room of the clan as a player uses it, without a display.
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/widgets/TextField.h"
#include "rules/chat/ChatLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/UnitedLogic.h"
#include "screens/united/UnitedScreen.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

namespace {

struct ClanRoom : Watching {
    ClanRoom() : Watching({1920, 1080}) {
        for (const char* resource : {"metal", "energy"}) Sim::add_resource(resource, 1000);
    }

    void enter() {
        UnitedLogic::create({.name = "Der Nachtkessel", .tag = "TEA"}, [](const Text&) {});
        stage.root().add<UnitedScreen>().cover();
        robot.frames(5);
    }

    bool sees(const Text& text) {
        const std::vector<Text> seen = texts_in_sight(stage);
        return std::count(seen.begin(), seen.end(), text) > 0;
    }
};

}

// Many found a clan before they have given themselves a name.
TEST_F(ClanRoom, CallsThePlayerByTodaysName) {
    enter();
    ProfileLogic::set_nick("LateShip");
    robot.frames(5);
    EXPECT_TRUE(robot.find(bracketed("LateShip", tr("ui.united.you"))));
}

TEST_F(ClanRoom, KnowsWhenSomebodyMaySpeakAgain) {
    enter();
    UnitedLogic::current().list("members").append(Record{{"nick", "Ada"}, {"role", "member"}});
    ChatLogic::mute("Ada", 10, "united");
    robot.seconds(1);
    EXPECT_TRUE(sees(tr("ui.mod.muted_badge")));
    pass(601);
    robot.seconds(1.1);
    EXPECT_FALSE(sees(tr("ui.mod.muted_badge")));
}

TEST_F(ClanRoom, BreaksNoWordOfItsName) {
    stage.resize({390, 844});
    enter();
    EXPECT_TRUE(sees("Der Nachtkessel")) << "on a phone, beside a lonely founder";

    for (const char* nick : {"Ada", "Bo", "Cleo", "Dan"}) UnitedLogic::current().list("members").append(Record{{"nick", nick}});
    stage.resize({1100, 700});
    robot.frames(5);
    EXPECT_TRUE(sees("Der Nachtkessel")) << "in a small window, beside many";
}

TEST_F(ClanRoom, FoundedFilledAndLeftByHand) {
    Captain friend_;
    for (const Captain& captain : SocialLogic::captains())
        if (friend_.empty() && captain.joins_clan == Captain::NEVER) friend_ = captain;
    SocialLogic::ask_for_friendship(friend_.id, wall::now());
    SocialLogic::accept_request(friend_.id);

    auto& room = stage.root().add<UnitedScreen>().cover();
    robot.frames(5);
    EXPECT_FALSE(robot.find<Button>("Found")->enabled());
    ASSERT_TRUE(robot.press("Name"));
    robot.type("Night Kettle");
    ASSERT_TRUE(robot.press("Tag"));
    robot.type("te");
    robot.key(Keys::Left);
    robot.type("a");
    EXPECT_EQ(room.find<TextField>("Tag")->text(), "TAE") << "the caret stays where it was";
    ASSERT_TRUE(robot.press("aunts"));
    ASSERT_TRUE(robot.press("Found"));
    robot.seconds(0.5);
    EXPECT_EQ(UnitedLogic::current().text("government"), "aunts");

    ASSERT_TRUE(robot.press("Invite"));
    robot.seconds(0.5);
    EXPECT_EQ(UnitedLogic::members().size(), 2u);
    ASSERT_TRUE(robot.press("Role"));
    robot.seconds(0.5);
    auto* ring = robot.find<RadialMenu>();
    ASSERT_TRUE(ring);
    const Text diplomat = UnitedLogic::role("diplomat").name;
    for (size_t i = 0; i < ring->items().size(); ++i)
        if (ring->items()[i].label == diplomat) robot.press(ring->window_rect().position() + ring->item_pos(int(i)));
    robot.seconds(0.5);
    EXPECT_EQ(UnitedLogic::role_of(friend_.nick), "diplomat");
    ASSERT_TRUE(robot.press("ui.united.leave"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press(tr("ui.united.leave_yes")));
    robot.seconds(0.5);
    EXPECT_FALSE(UnitedLogic::has_united());
    EXPECT_EQ(room.find<TextField>("Name")->text(), "Night Kettle");
}

TEST_F(ClanRoom, AnswersAreHeardAlsoWhenTheWindowWasTurnedMeanwhile) {
    enter();
    ASSERT_TRUE(robot.press("ui.united.leave"));
    robot.seconds(0.5);
    stage.resize({820, 1180});
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press(tr("ui.united.leave_yes")));
    robot.seconds(0.5);
    EXPECT_FALSE(UnitedLogic::has_united());
}

// On phones every name is half written until something else is touched.
TEST_F(ClanRoom, TakesANameThatIsStillHalfWritten) {
    stage.resize({390, 844});
    auto& room = stage.root().add<UnitedScreen>().cover();
    robot.frames(5);
    for (auto [field, text] : {std::pair("Tag", "tea"), {"Name", "Night Kettle"}}) {
        room.find<TextField>(field)->grab_focus();
        Event growing;
        growing.kind = Event::Composing;
        growing.text = text;
        stage.send(growing);
        robot.frames(1);
    }
    EXPECT_TRUE(robot.find<Button>("Found")->enabled());
    stage.resize({1100, 700});
    robot.frames(5);
    EXPECT_EQ(room.find<TextField>("Name")->text(), "Night Kettle");
    EXPECT_EQ(room.find<TextField>("Tag")->text(), "TEA");
}

TEST_F(ClanRoom, FitsAPhoneThatWasTurnedBehindIt) {
    stage.resize({844, 390});
    auto& room = stage.root().add<Margin>().cover().add<UnitedScreen>();
    robot.frames(5);
    room.hide();
    stage.resize({390, 844});
    robot.frames(5);
    Sim::state_changed("united");
    robot.frames(5);
    room.show();
    robot.frames(5);
    EXPECT_TRUE(out_of_reach(stage).empty());
}
