// Friends and letters among players, with a backend that remembers and may fail.
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/social/SocialLogic.h"
#include "tests/rules/profile/Backend.h"

#include <map>

namespace {

using State = ChatMessage::State;

struct Players : Backend {
    static constexpr const char *ADA = "900001", *BO = "900002";

    std::mutex meeting;
    std::map<std::string, Reply> replies;              // by call; others succeed with nothing to tell

    void SetUp() override {
        Backend::SetUp();
        Sim::new_game(7);
        play = [this](const Asked& asked) {
            std::lock_guard lock(meeting);
            const auto known = replies.find(asked.path.substr(5));
            return known == replies.end() ? Reply{200, R"({"ok":true})"} : known->second;
        };
        say("vantor_list_friends", R"({"ok":true,"friends":[{"public_id":900001,"nick":"Ada\u202E","avatar":"../x","online":true},)"
                                   R"({"public_id":7},"?"]})");
        say("vantor_find_profiles", R"({"ok":true,"results":[{"public_id":900002,"nick":"Bo"}]})");
        Perf::foreground();
        Net::start();
        pass(60, [] { return SocialLogic::is_friend(ADA); });
        Perf::background();
        pass(5);
    }

    void say(const std::string& call, const std::string& body, int status = 200) {
        std::lock_guard lock(meeting);
        replies[call] = {status, body};
    }
    void turn() {                                      // the service looks for news
        Perf::foreground();
        pass(8);
        Perf::background();
    }
    void find_bo() {
        SocialLogic::ask_around("bo");
        pass(5);
        ASSERT_FALSE(SocialLogic::person(BO).empty());
    }
    int64_t sent() { return server->count("/rpc/vantor_dm_send"); }
    static ChatMessage last() { return SocialLogic::dm_messages(ADA).back(); }
};

constexpr const char* REFUSED = R"({"ok":false,"error":"limit"})";

}


TEST_F(Players, WhatARefusalUndoes) {
    EXPECT_EQ(SocialLogic::person(ADA).nick, "Ada");
    EXPECT_EQ(SocialLogic::friends().size(), 1u);
    find_bo();
    say("vantor_send_friend_request", REFUSED);
    EXPECT_EQ(SocialLogic::add_friend(BO), "");
    EXPECT_EQ(SocialLogic::outgoing().size(), 1u) << "shown at once";
    pass(5);
    EXPECT_TRUE(SocialLogic::outgoing().empty());
    EXPECT_EQ(SocialLogic::take_notices().at(0).code, "limit");

    say("vantor_send_friend_request", R"({"ok":true,"state":"friends"})");
    SocialLogic::add_friend(BO);
    pass(5);
    EXPECT_TRUE(SocialLogic::is_friend(BO)) << "Bo had asked, too";

    say("vantor_block_user", REFUSED);
    EXPECT_EQ(SocialLogic::block(BO), "");
    EXPECT_TRUE(SocialLogic::is_blocked(BO));
    pass(5);
    EXPECT_FALSE(SocialLogic::is_blocked(BO));
}

TEST_F(Players, ARequestThatIsGoneWasAnswered) {
    find_bo();
    say("vantor_list_requests", R"({"ok":true,"incoming":[],"outgoing":[{"id":5,"to":{"public_id":900002,"nick":"Bo"},"t":1}]})");
    SocialLogic::add_friend(BO);
    pass(5);
    say("vantor_list_requests", R"({"ok":true,"incoming":[],"outgoing":[]})");
    say("vantor_list_friends", R"({"ok":true,"friends":[{"public_id":900002,"nick":"Bo"}]})");
    SocialLogic::take_notices();                       // somebody looks
    turn();
    EXPECT_EQ(SocialLogic::take_notices().at(0).kind, FriendNews::Kind::Accepted);
}

TEST_F(Players, LettersArriveOnceAlsoWhenTheLineBreaks) {
    say("vantor_dm_send", "{}", 500);
    EXPECT_EQ(SocialLogic::dm_send(ADA, "ok"), "");
    pass(5);
    EXPECT_EQ(last().state, State::Pending);

    // It had arrived after all: it isn't sent again. The second "ok" is another letter.
    const Text told = fmt(R"({"ok":true,"messages":[{"id":41,"mine":true,"text":"ok","t":%d}]})", int64_t(wall::now()));
    say("vantor_dm_history", told.c_str());
    const int64_t before = sent();
    turn();
    EXPECT_EQ(last().state, State::Arrived);
    EXPECT_EQ(sent(), before);
    EXPECT_EQ(SocialLogic::dm_messages(ADA).size(), 1u);
    pass(2);
    EXPECT_EQ(SocialLogic::dm_send(ADA, "ok"), "");
    pass(5);
    say("vantor_dm_send", R"({"ok":true,"id":42})");
    turn();
    EXPECT_GT(sent(), before + 1);
    EXPECT_EQ(last().state, State::Arrived);
    EXPECT_EQ(last().id, "42");

    say("vantor_dm_send", R"({"ok":false,"error":"blocked"})");
    pass(2);
    SocialLogic::dm_send(ADA, "still there?");
    pass(5);
    EXPECT_EQ(last().state, State::Failed);
    say("vantor_dm_send", R"({"ok":true,"id":43})");
    EXPECT_TRUE(SocialLogic::dm_retry(ADA, last().id));
    pass(5);
    EXPECT_EQ(last().state, State::Arrived);
}

TEST_F(Players, AnotherAccountHearsNothingOfTheOldOne) {
    SocialLogic::ask_around("bo");
    SocialLogic::dm_send(ADA, "hello");
    Net::mp::reset();
    pass(10);
    EXPECT_TRUE(SocialLogic::person(BO).empty());
    EXPECT_TRUE(SocialLogic::person(ADA).empty());
    EXPECT_TRUE(SocialLogic::dm_threads().empty() && SocialLogic::take_notices().empty());
}
