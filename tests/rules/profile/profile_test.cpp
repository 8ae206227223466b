#include "base/catalogue.h"
#include "base/files.h"
#include "base/log.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "tests/samples.h"

#include <atomic>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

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

TEST(Profile, OneThatWasSetAsideComesBackToWhoHasNoName) {
    ASSERT_TRUE(ProfileLogic::set_nick("Ysme") && user::rename("profile.json", "profile.corrupt.json"));
    start_again();
    keep_friend("Bram");
    EXPECT_EQ(ProfileLogic::nick(), "Ysme");
    start_again();
    EXPECT_EQ(ProfileLogic::nick(), "Ysme");
    EXPECT_EQ(closest_friend(), "Bram");
}


namespace {

bool lies_somewhere(const char* content) {
    const std::vector<Text> files = user::list();
    return std::any_of(files.begin(), files.end(), [&](const Text& file) { return user::read(file) == content; });
}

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
        EXPECT_TRUE(Sim::load());
        keep_friend("Ysme");
        EXPECT_TRUE(lies_somewhere(damage)) << damage;
    }

    // Without one the player begins anew, the game goes on, and what was damaged stays for whoever can mend it.
    start_again();
    user::remove("profile.json.bak");
    user::write("profile.json", "broken");
    EXPECT_EQ(closest_friend(), "");
    keep_friend("Orrin");
    EXPECT_TRUE(lies_somewhere("broken"));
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
}


TEST(Profile, EachWorldHasAGameOfItsOwn) {
    struct Case { const char* world; const char* path; };
    for (auto [world, path] : {Case{"andante", "save.json"}, {"largo", "save_largo.json"}, {"vivace", "save_vivace.json"},
                               {"../x", "save.json"}})
        EXPECT_EQ(ProfileLogic::save_path(world), path);

    Sim::new_game(5);
    EXPECT_TRUE(Sim::save());
    Sim::state().set("mark", 1);
    EXPECT_EQ(ProfileLogic::change_server("largo"), "");
    EXPECT_EQ(Sim::state().whole("mark"), 0);
    EXPECT_FALSE(ProfileLogic::has_game("largo")) << "nobody has played it yet";
    EXPECT_TRUE(Sim::save());

    start_again();
    EXPECT_EQ(ProfileLogic::server_id(), "largo");
    ProfileLogic::apply_server_slot();
    EXPECT_EQ(ProfileLogic::change_server("andante"), "");
    EXPECT_EQ(Sim::state().whole("mark"), 1);
}


TEST(Profile, WhoeverCannotSaveStays) {
    EXPECT_EQ(ProfileLogic::change_server("nowhere"), "closed");
    Sim::new_game(5);
    EXPECT_TRUE(Sim::save());
    int64_t seed = Sim::seed();
    for (const char* in_the_way : {"save.json.tmp", "profile.json.tmp"}) {
        user::make_folder(in_the_way);
        EXPECT_EQ(ProfileLogic::change_server("largo"), "unsaved") << in_the_way;
        EXPECT_EQ(ProfileLogic::server_id(), "andante");
        EXPECT_EQ(Sim::seed(), seed);
        user::remove(in_the_way);
    }
}


// Another program goes to and fro between two worlds, plays a little in each, and is killed at any moment.
TEST(Profile, SurvivesBeingKilledBetweenWorlds) {
    struct Confirmed { std::atomic<int64_t> visits[2], steps; };
    void* shared = mmap(nullptr, sizeof(Confirmed), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& confirmed = *new (shared) Confirmed{};
    constexpr const char* WORLDS[] = {"andante", "largo"};
    auto here = [&] { return ProfileLogic::server_id() == WORLDS[1] ? 1 : 0; };
    auto visits = [] { return Sim::state().whole("visits"); };
    auto steps = [] { return ProfileLogic::section("journey").whole("steps"); };

    Sim::new_game(5);
    ASSERT_TRUE(Sim::save());
    Random moments(1);
    for (int64_t kills = samples(12, 200); kills > 0; --kills) {
        const int64_t before = confirmed.steps;
        pid_t player = fork();
        while (player == 0) {
            const int from = here();
            Sim::state().set("visits", visits() + 1);
            ProfileLogic::section("journey").set("steps", steps() + 1);
            Sim::save();
            if (!ProfileLogic::change_server(WORLDS[1 - from]).empty()) continue;
            confirmed.visits[from] = confirmed.visits[from] + 1;
            confirmed.steps = steps();
        }
        while (confirmed.steps < before + 2) usleep(100);
        usleep(useconds_t(moments.whole(0, 20000)));
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);

        start_again();
        EXPECT_GE(steps(), confirmed.steps);
        confirmed.steps = steps();
        for (int world : {1 - here(), here()}) {       // the last one is played on
            Sim::save_path = ProfileLogic::save_path(WORLDS[world]);
            ASSERT_TRUE(Sim::load()) << WORLDS[world];
            EXPECT_GE(visits(), confirmed.visits[world]) << WORLDS[world];
            confirmed.visits[world] = visits();
        }
    }
    munmap(shared, sizeof(Confirmed));
}


TEST(Avatars, CaptainsOfAWorldHaveFacesOfTheirOwn) {
    EXPECT_EQ(AvatarLogic::ids().size(), 50u);
    EXPECT_EQ(AvatarLogic::ids("m").size(), 25u);
    Record faces;
    for (Record captain : read_json(*packaged::read("data/captains.json")).record().list("captains"))
        faces.ensure_record(captain.text("server")).set(AvatarLogic::rival_avatar(captain.text("public_id")), true);
    EXPECT_EQ(faces.size(), 3u);
    for (auto [world, worn] : faces) EXPECT_EQ(worn.record().size(), 50u) << world.c_str();

    EXPECT_TRUE(AvatarLogic::ids().has(AvatarLogic::rival_avatar("somebody else")));
    EXPECT_FALSE(AvatarLogic::set_avatar("f26"));
    EXPECT_TRUE(AvatarLogic::set_avatar("f25"));
    start_again();
    EXPECT_EQ(AvatarLogic::current(), "f25");
}
