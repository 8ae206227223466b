#include "base/log.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/rating/BoardsLogic.h"
#include "rules/social/SocialLogic.h"
#include "tests/rules/profile/Backend.h"

#include <algorithm>
#include <filesystem>


TEST(Offline, NothingIsSentOrStartedWithoutABackend) {
    EXPECT_FALSE(Net::client::can_opt_in());
    Net::client::set_opt_in(true);
    EXPECT_FALSE(Net::client::enabled());
    Net::start();
    Net::step();
    Record result;
    for (auto ask : {Net::client::rpc_call, Net::mp::call_rpc}) {
        ask("vantor_ping", {}, [&](const Record& came) { result = came; });
        EXPECT_EQ(result, (Record{{"ok", false}, {"status", 0}, {"error", "disabled"}}));
    }
    EXPECT_FALSE(Net::online() || Net::mp::active());
    EXPECT_TRUE(logged::lines().empty());
}


TEST(Offline, OnlySafeAddressesAreCalled) {
    for (const char* url : {"https://stars.example/rpc", "https://127.0.0.1/"}) EXPECT_TRUE(http::is_safe(url)) << url;
    for (const char* url : {"", "http://stars.example", "http://127.0.0.1:80", "ftp://x", "file:///etc/passwd", "HTTP://x"})
        EXPECT_FALSE(http::is_safe(url)) << url;
    http::trusts_this_machine = true;
    EXPECT_TRUE(http::is_safe("http://127.0.0.1:80/rpc"));
    EXPECT_FALSE(http::is_safe("http://127.0.0.1:80@stars.example/rpc"));
    http::trusts_this_machine = false;
}


TEST_F(Backend, WhatTheBackendSaysIsToldTruly) {
    struct Case { Reply reply; bool ok; const char* error; };
    const Case cases[] = {
        {{200, R"({"a":1})"}, true, ""},
        {{204, ""}, true, ""},
        {{200, R"({"a":1)"}, false, "bad_response"},
        {{200, "<html>Sign in to the hotel's network</html>"}, false, "bad_response"},
        {{403}, false, "auth"},
        {{404}, false, "missing"},
        {{418}, false, "http"},
        {{429, "{}", "Retry-After: 7\r\n"}, false, "rate_limited"},
        {{500}, false, "server"},
        {{503}, false, "server"},                      // after it was tried again
        {{200, "{}", "", 0, true}, false, "network"},
        {{302, "{}", "Location: http://stars.example/\r\n"}, false, "http"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.reply.status << " " << c.reply.body);
        play = [&](const Asked&) { return c.reply; };
        Record result = call("vantor_find_profiles", {{"p_query", "Ysme"}});
        EXPECT_EQ(result.flag("ok"), c.ok);
        EXPECT_STREQ(result.text("error").c_str(), c.error);
        EXPECT_EQ(result.whole("retry_after"), c.reply.status == 429 ? 7 : 0);
    }
    Asked first = server->asked()[1];
    EXPECT_EQ(first.path, "/rpc/vantor_find_profiles");
    EXPECT_EQ(first.body, R"({"p_query":"Ysme"})");
    EXPECT_EQ(first.header("apikey"), "public");
    EXPECT_EQ(first.header("Authorization"), "Bearer secret-1");
}


TEST_F(Backend, LostCallsAndExpiredSessionsAreTriedAgain) {
    int lost = 2;
    play = [&](const Asked&) { return lost-- > 0 ? Reply{502} : Reply(); };
    EXPECT_TRUE(call("vantor_ping").flag("ok"));

    // The session has run out: a new one is fetched with what is left of it, once, for all who wait.
    own_session = true;
    play = [&](const Asked& asked) {
        if (asked.path == "/session") return Reply{200, R"({"access_token":"secret-3","refresh_token":"secret-4","expires_in":3600})"};
        if (asked.header("Authorization") == "Bearer secret-3") return Reply();
        return Reply{401};
    };
    int answered = 0;
    for (int i = 0; i < 3; ++i) Net::client::rpc_call("vantor_ping", {}, [&](const Record& result) { answered += result.flag("ok"); });
    pass(1000, [&] { return answered == 3; });
    EXPECT_EQ(answered, 3);
    EXPECT_EQ(server->count("/session"), 2);
    std::vector<Asked> all = server->asked();
    auto renewal = std::find_if(all.begin() + 1, all.end(), [](const Asked& asked) { return asked.path == "/session"; });
    EXPECT_EQ(renewal->body, R"({"refresh_token":"secret-2"})");

    // Refused for good: one more try, then the answer.
    play = [](const Asked& asked) { return asked.path == "/session" ? Reply{200, SESSION} : Reply{401}; };
    EXPECT_EQ(call("vantor_ping").text("error"), "auth");
    play = [](const Asked&) { return Reply{403}; };
    wall::advance(4000);
    EXPECT_EQ(call("vantor_ping").text("error"), "auth");
    EXPECT_FALSE(Net::online());
}


TEST_F(Backend, ATokenAddsNoLinesToTheNextCalls) {
    own_session = true;
    play = [](const Asked& asked) {
        return asked.path == "/session" ? Reply{200, R"({"access_token":"a\r\nX-Admin: 1","expires_in":3600})"} : Reply();
    };
    EXPECT_EQ(call("vantor_ping").text("error"), "bad_response");
    EXPECT_EQ(server->count("/rpc/vantor_ping"), 0);
}


// The game goes on while others think, and a call that nobody answers ends.
TEST_F(Backend, NobodyWaitsForASlowBackend) {
    play = [](const Asked&) { return Reply{200, "{}", "", 300}; };
    int status = -1;
    http::post({.url = server->address() + "/slow", .seconds = 0.1}, [&](const http::Reply& reply) { status = reply.status; });
    http::deliver();
    EXPECT_EQ(status, -1);
    pass(1000, [&] { return status >= 0; });
    EXPECT_EQ(status, 0);
}


TEST_F(Backend, SecretsStayInMemory) {
    play = [](const Asked&) { return Reply{500}; };
    call("vantor_ping");
    ProfileLogic::save();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(user::root())) {
        const std::string content = user::read(entry.path().lexically_relative(user::root()).string()).value_or("");
        EXPECT_EQ(content.find("secret"), std::string::npos) << entry;
    }
    EXPECT_FALSE(logged::has("secret"));
}


TEST_F(Backend, TheServiceAsksInTurnAndRestsWhenNobodyAnswers) {
    std::atomic<bool> up = true;
    play = [&](const Asked& asked) {
        if (!up) return Reply{500};
        return asked.path == "/rpc/vantor_my_profile" ? Reply{200, PROFILE} : Reply{200, R"({"ok":true})"};
    };
    Perf::foreground();
    Net::start();
    pass(20, [] { return Net::mp::active(); });
    ASSERT_TRUE(Net::mp::active());
    pass(60);
    EXPECT_EQ(server->count("/rpc/vantor_ping"), 1);
    const int64_t asked = server->count("/rpc/vantor_my_profile");
    EXPECT_TRUE(asked == 3 || asked == 4) << asked;

    Perf::background();
    pass(120);
    EXPECT_EQ(server->count("/rpc/vantor_my_profile"), asked) << "another window has the player";
    Perf::foreground();
    pass(2);
    EXPECT_GT(server->count("/rpc/vantor_my_profile"), asked);

    up = false;
    pass(300, [] { return !Net::mp::active(); });
    const size_t before = server->asked().size();
    pass(50);
    EXPECT_EQ(server->asked().size(), before) << "left alone for a minute";
    Record refused;
    Net::mp::call_rpc("vantor_ping", {}, [&](const Record& result) { refused = result; });
    EXPECT_EQ(refused.text("error"), "unavailable");

    up = true;
    pass(100, [] { return Net::mp::active(); });
    EXPECT_TRUE(Net::mp::active());
}


TEST_F(Backend, LeaderboardsAreKeptForAWhile) {
    std::string board = R"({"ok":true,"entries":[{"nick":"Ysme","score":5}],"me":{"rank":null}})";
    play = [&](const Asked& asked) { return Reply{200, asked.path == "/rpc/vantor_board_top" ? board : PROFILE}; };
    Net::mp::request_top("total", "server");
    Perf::foreground();
    Net::start();
    pass(20, [] { return Net::mp::active(); });

    auto fetched = [&] { return server->count("/rpc/vantor_board_top"); };
    EXPECT_EQ(fetched(), 0);
    for (int i = 0; i < 3; ++i) Net::mp::request_top("total", "server");
    pass(10, [] { return !Net::mp::top_cache("total", "server").empty(); });
    Net::mp::request_top("total", "server");
    pass(5);
    EXPECT_EQ(fetched(), 1);
    EXPECT_EQ(Net::mp::top_cache("total", "server").list("entries").size(), 1u);
    EXPECT_TRUE(Net::mp::top_cache("total", "cross").empty());

    board = R"({"ok":true,"entries":"none"})";         // of the wrong shape: the old one stays
    pass(60);
    Net::mp::request_top("total", "server");
    pass(5);
    EXPECT_EQ(fetched(), 2);
    EXPECT_EQ(Net::mp::top_cache("total", "server").list("entries").size(), 1u);
    Net::mp::reset();
    EXPECT_TRUE(Net::mp::top_cache("total", "server").empty());
}

// Fifty of them have been sent, all ahead of the player; the first is a liar, the second is known as a captain already.
TEST_F(Backend, RealPlayersStandAmongTheCaptains) {
    Sim::new_game(7);
    const Text captain = SocialLogic::captains().at(0).id;
    List entries = List::of(Record{{"public_id", "1; drop"}, {"nick", "Eve\n\u202Eevil"}, {"title", "ui.back"},
                                   {"avatar", "../../secret"}, {"score", 1e9}},
                            Record{{"public_id", captain}, {"nick", "Kettle"}, {"score", 1e6}});
    while (entries.size() < 50) entries.append(Record{{"public_id", 900000 + int64_t(entries.size())}, {"nick", "Player"}, {"score", 1e6}});
    const std::string board = write_json(Record{{"ok", true}, {"entries", entries}, {"me", Record{{"rank", 120}}}});
    play = [&](const Asked& asked) { return Reply{200, asked.path == "/rpc/vantor_board_top" ? board : PROFILE}; };
    Perf::foreground();
    Net::start();
    pass(20, [] { return Net::mp::active(); });
    const int64_t alone = BoardsLogic::player_rank("power_total");
    pass(10, [] { return !Net::mp::top_cache("power_total", "server").empty(); });

    const std::vector<BoardsLogic::Row> rows = BoardsLogic::full("power_total", BoardsLogic::Scope::World);
    EXPECT_EQ(rows[0].nick, "Eveevil");
    EXPECT_EQ(BoardsLogic::title_text(rows[0].title), "");
    EXPECT_FALSE(BoardsLogic::face_of(rows[0]).empty());
    EXPECT_EQ(std::count_if(rows.begin(), rows.end(), [&](const auto& row) { return row.public_id == captain; }), 1);
    const int64_t captains_ahead = std::count_if(rows.begin(), rows.end(), [](const auto& row) { return row.is_bot; });
    EXPECT_LE(captains_ahead, alone - 1);
    EXPECT_EQ(BoardsLogic::player_rank("power_total"), captains_ahead + 120) << "as the backend counts those beyond the first fifty";
}
