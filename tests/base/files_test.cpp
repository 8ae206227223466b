#include "base/catalogue.h"
#include "base/files.h"
#include "base/log.h"
#include "base/preferences.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

TEST(Files, UnsafePathsAreRefused) {
    for (const char* path : {"data/fuel.json", "a..b/c", "имя.json", "assets/planets/x/1.webp"}) EXPECT_TRUE(safe_path(path)) << path;
    for (const char* path : {"", "/etc/passwd", "..", "a/../b", "a/..", "a\\b", "C:x", "a\nb"}) EXPECT_FALSE(safe_path(path)) << path;
    EXPECT_FALSE(user::write("../outside", "x"));
    EXPECT_FALSE(packaged::exists("../README.md"));
}


TEST(Files, WritingSafelyKeepsTheOldFileUntilTheNewOneIsWhole) {
    EXPECT_TRUE(user::write_safely("saves/game.json", "one", "saves/game.bak"));
    EXPECT_FALSE(user::exists("saves/game.bak"));
    EXPECT_TRUE(user::write_safely("saves/game.json", "two", "saves/game.bak"));
    EXPECT_EQ(user::read("saves/game.json"), "two");
    EXPECT_EQ(user::size("saves/game.json"), 3);
    EXPECT_EQ(packaged::size("data/nothing.json"), -1);
    EXPECT_EQ(user::read("saves/game.bak"), "one");
    EXPECT_TRUE(user::write_safely("saves/game.json", "four", "saves/game.bak", user::Flush::Behind));
    EXPECT_TRUE(user::read("saves/game.json") == "four" && user::read("saves/game.bak") == "two") << "at once, whatever the disk does";

    ASSERT_EQ(symlink("saves/game.json", (user::root() + "/link.json").c_str()), 0);
    EXPECT_TRUE(user::write_safely("link.json", "three"));
    EXPECT_EQ(user::read("saves/game.json"), "three") << "where the link leads";

    user::make_folder("saves/taken.json/inside");   // what can't be replaced
    EXPECT_FALSE(user::write_safely("saves/taken.json", "three"));
    EXPECT_EQ(user::list("saves"), (std::vector<Text>{"game.bak", "game.json", "taken.json"}));
}


// More than there is memory, when its disk is damaged.
TEST(Files, AFileOfAnySizeDoesNotEndTheProgram) {
    user::write("game", "one");
    ASSERT_EQ(truncate((user::root() + "/game").c_str(), off_t(1) << 42), 0);
    EXPECT_FALSE(user::read("game"));
}


TEST(Files, MountedFoldersWin) {
    EXPECT_FALSE(packaged::exists("data/extra.json"));
    user::write("pack/data/extra.json", "1");
    user::write("pack/data/fuel.json", "2");
    user::write("pack/i18n/fleet.csv", "3");
    packaged::mount(user::root() + "/pack", "data");

    EXPECT_EQ(packaged::read("data/extra.json"), "1");   // although it was known to be absent
    EXPECT_EQ(packaged::read("data/fuel.json"), "2");
    EXPECT_NE(packaged::read("i18n/fleet.csv"), "3");
}


TEST(Files, OneProgramAtATimeWrites) {
    int begun[2], taken[2];
    ASSERT_TRUE(pipe(begun) == 0 && pipe(taken) == 0);
    char word = 0;
    pid_t other = fork();
    if (other == 0) {
        const bool first = user::claim() && user::write("game", "theirs") && write(begun[1], &word, 1) == 1;
        const bool told = read(taken[0], &word, 1) == 1;
        _exit(first && told && user::taken_over() && !user::write("game", "theirs again") ? 0 : 1);
    }

    ASSERT_EQ(read(begun[0], &word, 1), 1);
    EXPECT_FALSE(user::claim());
    EXPECT_TRUE(user::claim(true));
    EXPECT_FALSE(user::taken_over());
    EXPECT_TRUE(user::write("game", "ours"));
    ASSERT_EQ(write(taken[1], &word, 1), 1);

    int status = 1;
    waitpid(other, &status, 0);
    EXPECT_EQ(status, 0) << "the other one notices";
    EXPECT_EQ(user::read("game"), "ours");
}


TEST(Catalogues, AreTriedOnceUntilAllAreForgotten) {
    Catalogue catalogue("data/made_by_a_test.json");
    user::write("pack/data/made_by_a_test.json", "1");
    packaged::mount(user::root() + "/pack");
    EXPECT_TRUE(catalogue.get().missing());
    EXPECT_TRUE(catalogue.get().missing());
    EXPECT_EQ(logged::lines().size(), 1u);

    user::write("pack/data/made_by_a_test.json", R"({"a":1})");
    EXPECT_TRUE(catalogue.get().missing());
    reset_catalogues();
    EXPECT_EQ(catalogue.get().whole("a"), 1);

    int64_t version = catalogue.version();
    catalogue.replace({{"a", 2}});
    reset_caches();
    EXPECT_EQ(catalogue.get().whole("a"), 2);
    EXPECT_GT(catalogue.version(), version);
    reset_catalogues();
    EXPECT_EQ(catalogue.get().whole("a"), 1);
}


TEST(Preferences, KeepKindsAndWhatOthersWrote) {
    user::write("ui_prefs.cfg",
                "; mine\n[window]\r\nx=3\nbroken line\ny = 3.0\n[odd \"name\"]\nplain=some words\n[window]\nmode=\"full\"\n");
    preferences::reload();
    preferences::set("audio", "enabled", true);
    preferences::set("audio", "a = b", "line\nbreak");
    EXPECT_TRUE(preferences::save());
    preferences::reload();

    EXPECT_EQ(preferences::get("window", "x").kind(), Kind::Whole);
    EXPECT_EQ(preferences::get("window", "y").kind(), Kind::Real);
    EXPECT_EQ(preferences::get("window", "mode"), "full");
    EXPECT_EQ(preferences::get("odd \"name\"", "plain"), "some words");
    EXPECT_EQ(preferences::get("audio", "enabled").kind(), Kind::Flag);
    EXPECT_EQ(preferences::get("audio", "a = b"), "line\nbreak");
    EXPECT_EQ(preferences::get("audio", "volume", 0.7).real(), 0.7);
}


TEST(Preferences, AnUnreadableFileIsSetAside) {
    user::write("ui_prefs.cfg", std::string("\0\x01garbage", 9));
    preferences::reload();
    preferences::set("audio", "enabled", false);
    EXPECT_TRUE(preferences::save());
    EXPECT_EQ(user::list().size(), 2u);
}


TEST(Preferences, WhatAPowerCutTookStandsInTheBackup) {
    for (const char* key : {"sfx", "voice"}) {
        preferences::set("audio", key, 0.25);
        EXPECT_TRUE(preferences::save());
    }
    for (const char* left : {"", "[audio]\nsf"}) {
        user::write("ui_prefs.cfg", left);
        preferences::reload();
        EXPECT_EQ(preferences::get("audio", "sfx"), 0.25) << left;
        EXPECT_TRUE(preferences::save());
    }
}
