#include "base/text.h"
#include "rules/bots/BotMemory.h"
#include "tests/rules/bots/captains.h"

namespace {

struct Social : Captains {
    static Captain on(const char* schedule) {
        return {.id = "739411", .schedule = named(schedule, Captain::Schedule::Sporadic)};
    }

    static int hours_on(const Captain& captain, double from, double hours) {
        int count = 0;
        for (double hour = 0.5; hour < hours; ++hour) count += SocialLogic::is_online(captain, from + hour * 3600);
        return count;
    }
};

constexpr double MONDAY = 1893456000 + 6 * 86400.0;    // midnight UTC, 2030-01-07

}


TEST_F(Social, WatchesFollowTheClockOnTheWall) {
    wall::pretend_zone(0);
    for (int day = 0; day < 21; ++day) {
        const double midnight = MONDAY + day * 86400.0;
        const bool weekend = day % 7 >= 5;
        EXPECT_EQ(hours_on(on("always"), midnight + 3 * 3600, 3), 0) << "the small hours";
        EXPECT_EQ(hours_on(on("morning"), midnight + 13 * 3600, 11), 0);
        EXPECT_EQ(hours_on(on("evening"), midnight + 3600, 16), 0);
        if (weekend) EXPECT_EQ(hours_on(on("workday"), midnight, 24), 0);
        else EXPECT_EQ(hours_on(on("weekend"), midnight, 20) + hours_on(on("weekend"), midnight + 22 * 3600, 2), 0);
    }
    EXPECT_GT(hours_on(on("always"), MONDAY, 7 * 24), 120);
    EXPECT_GT(hours_on(on("workday"), MONDAY, 7 * 24), 20);
    const double next = SocialLogic::next_online(on("workday"), MONDAY);
    EXPECT_TRUE(next > MONDAY && SocialLogic::is_online(on("workday"), next));

    wall::pretend_zone(-300);
    EXPECT_EQ(hours_on(on("always"), MONDAY + 8 * 3600, 3), 0) << "where the player lives";
}

TEST_F(Social, AnswersArriveWhenTheyAreDue) {
    const Text id = captain(Arch::Chatty).id;
    EXPECT_EQ(SocialLogic::dm_send(id, "  hello\nthere "), "");
    EXPECT_EQ(SocialLogic::dm_messages(id).size(), 1u);
    EXPECT_EQ(SocialLogic::dm_messages(id).at(0).text, "hello there");
    EXPECT_EQ(SocialLogic::dm_send(id, "and?"), "spam");
    bool typed = false;
    for (int i = 0; i < 40; ++i, pass(1)) typed = typed || SocialLogic::is_typing(id);
    EXPECT_TRUE(typed);
    EXPECT_EQ(SocialLogic::dm_messages(id).size(), 2u);
    EXPECT_EQ(SocialLogic::unread_total(), 1);
    SocialLogic::dm_mark_read(id);
    EXPECT_EQ(SocialLogic::unread_total(), 0);

    SocialLogic::open_peer = id;
    SocialLogic::bot_inbound(id, "one more thing");
    EXPECT_EQ(SocialLogic::unread_total(), 0) << "it lies open";
}

TEST_F(Social, TheSleepingAnswerOnTheirNextWatch) {
    wall::pretend(MONDAY + 4.9 * 86400);               // a weekend begins, and some sleep until it is over
    const auto sleep = [](const Captain& one) { return SocialLogic::next_online(one, wall::now()) - wall::now(); };
    const auto& all = SocialLogic::captains();
    const Captain longest = *std::max_element(all.begin(), all.end(), [&](auto& a, auto& b) { return sleep(a) < sleep(b); });
    EXPECT_GT(sleep(longest), 86400);
    for (const Captain& asleep : {longest, captain(Arch::Mentor, false)}) {
        EXPECT_EQ(SocialLogic::dm_send(asleep.id, "hello"), "");
        for (const double wait : {0.0, sleep(asleep) - 1}) {
            pass(wait);
            EXPECT_EQ(SocialLogic::dm_messages(asleep.id).size(), 1u) << "after " << wait;
        }
        pass(200);
        EXPECT_EQ(SocialLogic::dm_messages(asleep.id).size(), 2u);
    }
}

TEST_F(Social, ACryForHelpWaitsForNobody) {
    const Text id = captain(Arch::Mentor, false).id;
    for (const char* message : {"hello", "are you there", "please"}) {
        SocialLogic::dm_send(id, message);
        pass(1.5);
    }
    EXPECT_EQ(SocialLogic::dm_send(id, "forget me, i don't want to live"), "");
    pass(26);
    const ChatMessages letters = SocialLogic::dm_messages(id);
    ASSERT_EQ(letters.size(), 5u) << "three hellos may wait, this may not";
    EXPECT_EQ(letters.back().from, id);
    EXPECT_GT(BotMemory::peer(id).whole("msgs"), 1) << "and nothing was wiped";
}

TEST_F(Social, AnApologyIsHeardWhateverWaits) {
    const Text id = captain(Arch::Chatty).id;
    for (const char* message : {"you are a useless idiot", "hello?", "say something", "sorry, i was wrong"}) {
        EXPECT_EQ(SocialLogic::dm_send(id, message), "");
        pass(5);
    }
    EXPECT_EQ(SocialLogic::dm_messages(id).size(), 4u) << "offended";
    pass(100);
    EXPECT_EQ(SocialLogic::dm_messages(id).size(), 7u) << "and soon not any more";
}

TEST_F(Social, ThreeQuestionsGetThreeAnswers) {
    const Text id = captain(Arch::Chatty).id;
    constexpr std::pair<const char*, const char*> ALL[] = {
        {"where do i find titanium", "moon"}, {"where do i find helium", "cold world"}, {"where do i find gems", "carbon world"}};
    for (const auto& [question, answer] : ALL) {
        SocialLogic::dm_send(id, question);
        pass(40);
        const Text said = SocialLogic::dm_messages(id).back().text;
        EXPECT_TRUE(text::has(said, answer)) << said.c_str();
    }
}

TEST_F(Social, WhatCantBeSentSaysWhy) {
    const Text id = captain(Arch::Chatty).id;
    const std::string long_one(501, 'a');
    EXPECT_EQ(SocialLogic::dm_send(id, " \n "), "empty");
    EXPECT_EQ(SocialLogic::dm_send(id, long_one), "too_long");
    EXPECT_EQ(SocialLogic::dm_send("12", "hi"), "bad_id");
    EXPECT_EQ(SocialLogic::dm_send("999999", "hi"), "not_found");
    EXPECT_EQ(SocialLogic::dm_send(id, "hi"), "");
    pass(-3600);
    EXPECT_EQ(SocialLogic::dm_send(id, "hi"), "") << "a clock set back silences nobody";
    EXPECT_EQ(SocialLogic::block(id), "");
    pass(4000);
    EXPECT_EQ(SocialLogic::dm_send(id, "hi"), "blocked");
    EXPECT_FALSE(SocialLogic::bot_inbound(id, "psst"));
    EXPECT_TRUE(SocialLogic::dm_threads().empty());
    EXPECT_TRUE(SocialLogic::unblock(id));
    EXPECT_EQ(SocialLogic::dm_messages(id).size(), 2u) << "the answers that waited are gone";
}

TEST_F(Social, ReportsAreTakenOnce) {
    const Text id = captain(Arch::Chatty).id;
    SocialLogic::bot_inbound(id, "boo");
    const ChatMessage letter = SocialLogic::dm_messages(id).at(0);
    EXPECT_EQ(SocialLogic::report_message(id, letter, "boring"), "reason");
    EXPECT_EQ(SocialLogic::report_message(id, letter, "abuse"), "");
    EXPECT_EQ(SocialLogic::report_message(id, letter, "spam"), "dup");
    EXPECT_EQ(SocialLogic::report_message(id, {.from = "me", .text = "sorry"}, "spam"), "mine");
}

TEST_F(Social, CaptainsThinkBeforeTheySayYes) {
    struct Case { Arch arch; double least; };
    for (const Case& c : {Case{Arch::Newbie, 6}, Case{Arch::Paranoid, 240}, Case{Arch::Chatty, 8}}) {
        begin();
        ProfileLogic::profile().erase("sections");
        const Text id = captain(c.arch).id;
        EXPECT_EQ(SocialLogic::add_friend(fmt("%s %s", text::cut(id, 0, 3), text::cut(id, 3))), "");
        EXPECT_EQ(SocialLogic::add_friend(id), "pending");
        pass(c.least - 1);
        EXPECT_EQ(SocialLogic::outgoing().size(), 1u) << word_of(c.arch).view();
        pass(11);
        EXPECT_TRUE(SocialLogic::outgoing().empty()) << word_of(c.arch).view();
        const auto notices = SocialLogic::take_notices();
        ASSERT_EQ(notices.size(), 1u);
        EXPECT_EQ(SocialLogic::is_friend(id), notices.at(0).kind == FriendNews::Kind::Accepted);
        EXPECT_TRUE(SocialLogic::take_notices().empty()) << "told once";
    }
    int declined = 0;
    for (const Captain& one : SocialLogic::captains())
        if (!SocialLogic::is_friend(one.id) && SocialLogic::outgoing().size() < 20) SocialLogic::add_friend(one.id);
    EXPECT_EQ(SocialLogic::add_friend(SocialLogic::captains().back().id), "limit");
    pass(300);
    for (const FriendNews& one : SocialLogic::take_notices()) declined += one.kind == FriendNews::Kind::Declined;
    EXPECT_LT(declined, 6) << "most are friendly";
}

TEST_F(Social, AClockThatWasWrongOnceSilencesNobody) {
    const Text id = captain(Arch::Chatty).id;
    const double now = wall::now();
    wall::pretend(now + 400 * 86400.0);
    EXPECT_EQ(SocialLogic::dm_send(id, "hello there"), "");
    EXPECT_EQ(SocialLogic::add_friend(id), "");
    wall::pretend(now);
    SocialLogic::catch_up();
    EXPECT_EQ(SocialLogic::dm_messages(id).size(), 2u);
    EXPECT_LE(SocialLogic::dm_messages(id).at(1).t, now);
    EXPECT_TRUE(SocialLogic::outgoing().empty());
}

TEST_F(Social, WhoCantBeAskedAndWhoIsFound) {
    const Captain one = captain(Arch::Chatty);
    const Text id = one.id;
    EXPECT_EQ(SocialLogic::add_friend("#" + id), "bad_id");
    EXPECT_EQ(SocialLogic::add_friend(SocialLogic::my_id()), "self");
    EXPECT_EQ(SocialLogic::add_friend("999999"), "not_found");
    SocialLogic::ask_for_friendship(id, wall::now());
    EXPECT_EQ(SocialLogic::add_friend(id), "") << "both want it";
    EXPECT_EQ(SocialLogic::add_friend(id), "already");
    EXPECT_TRUE(SocialLogic::remove_friend(id));
    SocialLogic::block(id);
    EXPECT_EQ(SocialLogic::add_friend(id), "blocked");
    EXPECT_EQ(SocialLogic::blocked().size(), 1u);

    for (const Text& query : {"#" + id, fmt("%s-%s", text::cut(id, 0, 3), text::cut(id, 3)), text::upper(one.nick)})
        EXPECT_EQ(SocialLogic::find(query).at(0).public_id, id) << query.view();
    EXPECT_TRUE(SocialLogic::find(" # ").empty());
    EXPECT_EQ(SocialLogic::find("e").size(), 30u);
}

TEST_F(Social, FriendshipWaitsUntilThereIsRoom) {
    const Text id = captain(Arch::Chatty).id;
    EXPECT_TRUE(SocialLogic::ask_for_friendship(id, wall::now()));
    EXPECT_FALSE(SocialLogic::ask_for_friendship(id, wall::now()));
    List friends = ProfileLogic::section("friends").list("list");
    for (int i = 0; i < 100; ++i) friends.append(fmt("%d", 200000 + i));
    EXPECT_EQ(SocialLogic::accept_request(id), "limit");
    EXPECT_EQ(SocialLogic::incoming().size(), 1u);
    friends.erase(0);
    EXPECT_EQ(SocialLogic::accept_request(id), "");
    EXPECT_TRUE(SocialLogic::is_friend(id));
}
