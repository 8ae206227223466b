#include "base/text.h"
#include "rules/bots/BotChat.h"
#include "rules/chat/ChatLogic.h"
#include "rules/united/UnitedLogic.h"
#include "tests/rules/bots/captains.h"
#include "tests/rules/profile/Backend.h"

namespace {

const UnitedLogic::Charter TEAPOT{.name = " Чайник ", .tag = " tea "};
const Text UNANSWERED = "?";

// What an action came to; UNANSWERED while a backend thinks.
template <class Act> std::shared_ptr<Text> outcome(Act act) {
    auto error = std::make_shared<Text>(UNANSWERED);
    act([error](const Text& came) { *error = came; });
    return error;
}

auto create(const UnitedLogic::Charter& charter) { return outcome([&](const auto& done) { UnitedLogic::create(charter, done); }); }
auto join(const Text& code) { return outcome([&](const auto& done) { UnitedLogic::join(code, done); }); }
auto set_role(const Text& nick, const Text& role) { return outcome([&](const auto& done) { UnitedLogic::set_role(nick, role, done); }); }
auto leave() { return outcome([](const auto& done) { UnitedLogic::leave(done); }); }
auto mute(const Text& nick, int64_t minutes) { return outcome([&](const auto& done) { UnitedLogic::mute(nick, minutes, done); }); }

void begin_game() {
    Sim::new_game(7);
    ProfileLogic::set_nick("LateShip");
    for (const char* resource : {"metal", "energy"}) Sim::add_resource(resource, 1000);
}

struct Clan : Captains {
    Clan() { begin_game(); }

    static double seconds_until_awake(const Captain& captain) {
        return SocialLogic::is_online(captain) ? 0 : SocialLogic::next_online(captain, wall::now()) - wall::now();
    }

    // Captains whom no other clan will ever call.
    static std::vector<Captain> befriend(size_t count) {
        std::vector<Captain> friends;
        for (const Captain& captain : SocialLogic::captains()) {
            if (friends.size() == count || captain.joins_clan != Captain::NEVER) continue;
            SocialLogic::ask_for_friendship(captain.id, wall::now());
            SocialLogic::accept_request(captain.id);
            friends.push_back(captain);
        }
        return friends;
    }
};

struct ClanOnline : Backend {
    std::atomic<bool> refuses = false, lost = false;

    void SetUp() override {
        Backend::SetUp();
        begin_game();
        play = [this](const Asked& asked) -> Reply {
            if (lost) return {500};
            if (refuses) return {200, R"({"ok":false,"error":"no"})"};
            if (asked.path == "/rpc/united_create") return {200, R"({"ok":true,"id":482100})"};
            if (asked.path == "/rpc/united_join") return {200, joined};
            return {200, R"({"ok":true})"};
        };
        Net::start();
        pass(20, [] { return Net::online(); });
    }

    static Text answer(const std::shared_ptr<Text>& error) {
        pass(100, [&] { return *error != UNANSWERED; });
        return *error;
    }

    std::string joined = R"({"ok":true,"united":{"id":"77","name":"Night\n\u202EWatch","tag":"owl","emblem":"../../secret","accent":7,
        "members":["?",{"nick":"Ada","role":"leader","joined":"soon"},{"nick":"Ada"},{"nick":"LateShip","role":"officer"},
                   {"nick":"Bo","role":"emperor","user_id":"u-5"}]}})";
};

}


TEST_F(Clan, ACharterIsCheckedBeforeItIsPaid) {
    struct Case { UnitedLogic::Charter charter; const char* error; };
    const Case cases[] = {{{" ab ", "TEA"}, "name_len"}, {{"abcdefghijklmnopqrstuvwxy", "TEA"}, "name_len"},
                          {{"a\tbc", "TEA"}, "name_chars"},
                          {{"abc>", "TEA"}, "name_chars"}, {{"abc", "T3A"}, "tag"}, {{"abc", "ÄBC"}, "tag"}, {{"abc", "TEAPOT"}, "tag"},
                          {{"abc", "TEA", "skull"}, "emblem"}, {{"abc", "TEA", "united", "pink"}, "accent"},
                          {{"abc", "TEA", "united", "cyan", "tyranny"}, "gov"}, {{"Чайник 茶", " tea "}, ""}};
    for (const Case& c : cases) {
        EXPECT_EQ(UnitedLogic::check_create(c.charter), c.error) << c.charter.name.view() << " " << c.charter.tag.view();
        EXPECT_TRUE(*c.error == 0 || !text::starts(UnitedLogic::error_text(c.error), "ui."));
    }
    Sim::spend({{"metal", Sim::get_resource("metal")}});
    EXPECT_EQ(*create(TEAPOT), "funds");
    EXPECT_FALSE(UnitedLogic::has_united());
}

TEST_F(Clan, AWholeLifeWithCaptains) {
    const double metal = Sim::get_resource("metal");
    ASSERT_EQ(*create(TEAPOT), "");
    EXPECT_EQ(Sim::get_resource("metal"), metal - UnitedLogic::cost().real("metal"));
    EXPECT_EQ(UnitedLogic::current().text("name"), "Чайник");
    EXPECT_EQ(UnitedLogic::invite_code(), fmt("TEA#L%d", int64_t(EVENING) % 1000000));
    EXPECT_EQ(*create(TEAPOT), "have");

    // Friends take a seat, others don't.
    const std::vector<Captain> friends = befriend(2);
    const Captain chatty = friends.at(0), mentor = friends.at(1);
    const Text loud = chatty.nick, calm = mentor.nick;
    EXPECT_EQ(UnitedLogic::invite(SocialLogic::captains().back().id), "not_found");
    EXPECT_EQ(UnitedLogic::invite(chatty.id), "");
    EXPECT_EQ(UnitedLogic::invite(mentor.id), "");
    EXPECT_EQ(UnitedLogic::invite(mentor.id), "not_found") << "sits there already";

    // Whoever is on watch has an ear for the others.
    pass(seconds_until_awake(chatty));
    EXPECT_GT(BotWorld::on_player_message("hello, is the kettle on?", "united"), 0);
    pass(60);
    BotWorld::tick_light();
    ASSERT_GT(ChatLogic::messages("united").size(), 0u);
    EXPECT_NE(ChatLogic::messages("united").at(0).from, "me");
    Sim::state().record("chat").erase("said");

    // A quarrel: quiet for a while, then another role, then the door.
    ChatLogic::receive("united", {.id = "1", .from = chatty.id, .text = "and another thing"});
    EXPECT_EQ(ChatLogic::messages("united").size(), 1u);
    EXPECT_EQ(*mute(loud, 1441), "minutes");
    EXPECT_EQ(*mute("LateShip", 10), "self");
    EXPECT_EQ(*mute("Nobody", 10), "not_found");
    EXPECT_EQ(*mute(loud, 10), "");
    EXPECT_EQ(UnitedLogic::muted_left(loud), 600);
    EXPECT_TRUE(ChatLogic::messages("united").empty());
    EXPECT_EQ(*mute(loud, 0), "");
    EXPECT_EQ(ChatLogic::messages("united").size(), 1u);
    EXPECT_EQ(*set_role(calm, "leader"), "role");
    EXPECT_EQ(*set_role("LateShip", "member"), "role") << "somebody has to lead";
    EXPECT_EQ(*set_role(calm, "officer"), "");
    EXPECT_EQ(UnitedLogic::members().at(1).nick, calm);
    EXPECT_EQ(UnitedLogic::expel(loud), "");
    EXPECT_EQ(UnitedLogic::members().size(), 2u);

    // An officer may silence members, but neither give roles nor show the door.
    UnitedLogic::invite(chatty.id);
    for (Record member : UnitedLogic::current().list("members")) member.set("role", member.text("nick") == loud ? "member" : "officer");
    EXPECT_EQ(*mute(calm, 10), "rank");
    EXPECT_EQ(*mute(loud, 10), "");
    EXPECT_EQ(*set_role(loud, "leader"), "perm");
    EXPECT_EQ(UnitedLogic::expel(loud), "perm");

    EXPECT_EQ(*leave(), "");
    EXPECT_FALSE(UnitedLogic::has_united());
    EXPECT_EQ(*create(TEAPOT), "") << "and begins anew";
}

// Nobody takes a seat by saying so in a letter.
TEST_F(Clan, CaptainsKnowHowItWorks) {
    for (const auto& [asked, named] : {std::pair{"join my clan", "clan screen"}, {"want to come to my clan?", "clan screen"},
                                       {"вступай в мой клан", "экране"}, {"го ко мне в клан", "экране"},
                                       {"how do i kick someone from my clan?", "role"}, {"what is a clan for?", "the clan "},
                                       {"what is the clan pantry for?", "pantry"}}) {
        const Text answer = BotChat::reply(captain(Arch::Trader), asked, BotChat::Channel::Letters).text;
        EXPECT_TRUE(text::has(answer, named)) << asked << ": " << answer.view();
    }
}

TEST_F(Clan, ANewOneKnowsNothingOfTheTalkInTheLast) {
    const ChatMessage answer{.id = "1", .from = SocialLogic::captains().front().id, .text = "put it back on"};
    ASSERT_EQ(*create(TEAPOT), "");
    ASSERT_EQ(ChatLogic::send("united", "the kettle is cold"), "");
    ASSERT_TRUE(ChatLogic::receive("united", answer));
    ASSERT_EQ(*leave(), "");
    EXPECT_FALSE(ChatLogic::receive("united", answer)) << "it comes too late";
    ASSERT_EQ(*create(TEAPOT), "");
    EXPECT_TRUE(ChatLogic::messages("united").empty());
    EXPECT_EQ(ChatLogic::unread("united"), 0);
}

TEST_F(ClanOnline, AWholeLifeWhileEveryStepCanFail) {
    const double metal = Sim::get_resource("metal");
    for (std::atomic<bool>* trouble : {&refuses, &lost}) {
        *trouble = true;
        EXPECT_EQ(answer(create(TEAPOT)), "rpc");
        EXPECT_EQ(answer(join("OWL#77")), "rpc");
        *trouble = false;
    }
    EXPECT_EQ(Sim::get_resource("metal"), metal);
    EXPECT_EQ(*join("  "), "code");
    EXPECT_EQ(answer(create(TEAPOT)), "");
    EXPECT_EQ(UnitedLogic::invite_code(), "TEA#482100");
    EXPECT_EQ(answer(join("OWL#77")), "have");
    EXPECT_EQ(server->count("/rpc/united_leave"), 1) << "the other clan doesn't keep an empty seat";
    EXPECT_EQ(answer(leave()), "");

    // What the other side tells is believed as far as it makes sense.
    ASSERT_EQ(answer(join("OWL#77")), "");
    const Record clan = UnitedLogic::current();
    EXPECT_EQ(clan.text("name"), "NightWatch");
    EXPECT_EQ(clan.text("tag"), "OWL");
    EXPECT_EQ(clan.text("emblem"), "united");
    EXPECT_EQ(clan.list("members").size(), 3u);
    EXPECT_EQ(UnitedLogic::role_of("Bo"), "member");

    refuses = true;
    EXPECT_EQ(answer(mute("Bo", 10)), "mute_here");
    EXPECT_EQ(UnitedLogic::muted_left("Bo"), 600) << "for the player, Bo is quiet";
    for (Record member : UnitedLogic::current().list("members"))
        member.set("role", member.text("nick") == "LateShip" ? "leader" : "member");
    EXPECT_EQ(answer(set_role("Bo", "officer")), "rpc");
    EXPECT_EQ(UnitedLogic::role_of("Bo"), "member");
    refuses = false;
    EXPECT_EQ(answer(set_role("Bo", "officer")), "");
    EXPECT_EQ(UnitedLogic::expel("Bo"), "perm") << "nobody there could be told";

    lost = true;
    EXPECT_EQ(answer(leave()), "rpc");
    EXPECT_TRUE(UnitedLogic::has_united()) << "until the others know";
    lost = false;
    EXPECT_EQ(answer(leave()), "");
    EXPECT_FALSE(UnitedLogic::has_united());
}

TEST_F(ClanOnline, AnAnswerForAnotherGameIsDropped) {
    const auto error = create(TEAPOT);
    begin_game();
    pass(10);
    EXPECT_EQ(*error, UNANSWERED);
    EXPECT_FALSE(UnitedLogic::has_united());
}

// A clan founded in the quiet hours is unknown to the backend, and is asked nothing.
TEST_F(ClanOnline, ALocalClanStaysLocal) {
    Net::client::set_opt_in(false);
    ASSERT_EQ(*create(TEAPOT), "");
    Net::client::set_opt_in(true);
    Net::start();
    pass(20, [] { return Net::online(); });
    lost = true;
    const size_t asked = server->asked().size();
    EXPECT_EQ(*set_role("LateShip", "officer"), "role");
    EXPECT_EQ(*leave(), "");
    pass(5);
    EXPECT_EQ(server->asked().size(), asked);
}
