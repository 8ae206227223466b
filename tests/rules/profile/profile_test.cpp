#include "base/catalogue.h"
#include "base/files.h"
#include "base/log.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"

#include <gtest/gtest.h>

namespace {

// What the next start of the program finds.
void start_again() {
    reset_catalogues();
}

void keep_friend(const char* name) {
    ProfileLogic::section("friends").set("closest", name);
    ASSERT_TRUE(ProfileLogic::save());
}

Text closest_friend() {
    return ProfileLogic::section("friends").text("closest");
}

}


TEST(Profile, SectionsLiveOnThroughGamesAndStarts) {
    Record mine = ProfileLogic::section("friends");
    mine.set("closest", "Ysme");
    Sim::new_game(5);
    EXPECT_EQ(closest_friend(), "Ysme");
    EXPECT_TRUE(ProfileLogic::save());
    start_again();
    EXPECT_EQ(closest_friend(), "Ysme");

    ProfileLogic::memory_only = true;
    keep_friend("Nobody");
    start_again();
    EXPECT_EQ(closest_friend(), "Ysme");
}


TEST(Profile, ADamagedFileCostsNothingWhereThereIsABackup) {
    Sim::new_game(5);
    EXPECT_TRUE(Sim::save());
    keep_friend("Ysme");
    keep_friend("Orrin");

    for (const char* damage : {"", "{\"version\":1,\"state\":{\"nick\":", "null", "[]"}) {
        start_again();
        user::write("profile.json", damage);
        EXPECT_EQ(closest_friend(), "Ysme") << damage;
        EXPECT_EQ(user::read("profile.corrupt.json"), damage);
        EXPECT_TRUE(Sim::load());
        keep_friend("Ysme");
    }

    // Without one the player begins anew, the game goes on, and what was damaged stays for whoever can mend it.
    start_again();
    user::remove("profile.json.bak");
    user::write("profile.json", "broken");
    EXPECT_EQ(closest_friend(), "");
    keep_friend("Orrin");
    EXPECT_EQ(user::read("profile.corrupt.json"), "broken");
    EXPECT_TRUE(Sim::load());
}


TEST(Profile, NamesArePlainAndAnnounced) {
    int announced = 0;
    Owner listener;
    Sim::state_changed.connect(&listener, [&](const Text& section) { announced += section == "profile"; });

    struct Case { const char* nick; const char* refusal; };
    for (auto [nick, refusal] : {Case{"ab", "name_len"}, {"  ab  ", "name_len"}, {"abcdefghijklmnopqrstuvwxy", "name_len"},
                                 {"a<b>c", "name_chars"}, {"a\tbc", "name_chars"}, {"ab\u202Ec", "name_chars"}}) {
        EXPECT_EQ(ProfileLogic::check_nick(nick), refusal) << nick;
        EXPECT_FALSE(ProfileLogic::set_nick(nick)) << nick;
    }
    EXPECT_EQ(announced, 0);

    EXPECT_TRUE(ProfileLogic::set_nick(" Мара Вейл "));
    EXPECT_EQ(announced, 1);
    start_again();
    EXPECT_EQ(ProfileLogic::nick(), "Мара Вейл");
    EXPECT_FALSE(ProfileLogic::registered());   // nobody has given them a number
}


TEST(Profile, EachWorldHasAGameOfItsOwn) {
    EXPECT_EQ(ProfileLogic::server_id(), "andante");
    for (const char* path : {"save.json", "save_largo.json", "save_vivace.json"}) {
        Text world = ProfileLogic::servers().at(path[4] == '.' ? 0 : path[5] == 'l' ? 1 : 2).record().text("id");
        EXPECT_EQ(ProfileLogic::save_path(world), path);
    }
    EXPECT_EQ(ProfileLogic::save_path("../gone"), "save.json");

    ProfileLogic::profile().set("server", "largo");
    ProfileLogic::apply_server_slot();
    Sim::new_game(5);
    EXPECT_TRUE(Sim::save());
    EXPECT_TRUE(ProfileLogic::has_game("largo"));
    EXPECT_FALSE(ProfileLogic::has_game("andante"));
}
