#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/SaveFile.h"
#include "rules/core/Sim.h"

#include <atomic>
#include <cmath>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

bool long_tests() {
    return std::getenv("LONG_TESTS");
}

int64_t mark() {
    return Sim::state().whole("mark");
}

bool save_as(int64_t number) {
    Sim::state().set("mark", number);
    return Sim::save();
}

}


TEST(Save, NothingBeforeAGameAndTheBackupIsTheGameBefore) {
    EXPECT_FALSE(Sim::has_save());
    Sim::new_game(5);
    EXPECT_TRUE(save_as(1));
    EXPECT_FALSE(user::exists("save.json.bak"));
    EXPECT_TRUE(save_as(2));
    EXPECT_EQ(SaveFile::read("save.json.bak").record("state").whole("mark"), 1);
    EXPECT_EQ(SaveFile::read("save.json").record("state").whole("mark"), 2);
    EXPECT_FALSE(user::exists("save.json.tmp"));
}


// Each of the three files whole, damaged or missing; the number of the game that is then played.
TEST(Save, TheNewestGameThatCanBeReadIsTaken) {
    struct Case {
        const char* main;
        const char* unfinished;
        const char* backup;
        int64_t loaded;   // 0: none
        const char* warning;
    };
    const char* cut_off = R"({"version":2,"state":{"mark":9)";
    const char* three = R"({"version":2,"state":{"mark":3}})";
    const char* two = R"({"version":2,"state":{"mark":2},"clock":{}})";
    const char* one = R"({"version":1,"state":{"mark":1}})";
    const Case cases[] = {
        {three, two, one, 3, nullptr},
        {cut_off, two, one, 2, "загружено сохранение save.json.tmp"},
        {nullptr, two, one, 2, "загружено сохранение save.json.tmp"},
        {"", cut_off, one, 1, "загружено сохранение save.json.bak"},
        {nullptr, nullptr, one, 1, "загружено сохранение save.json.bak"},
        {R"({"version":3,"state":{"mark":9}})", nullptr, one, 1, "загружено сохранение save.json.bak"},
        {R"({"version":0,"state":{"mark":9}})", nullptr, one, 1, "загружено сохранение save.json.bak"},
        {R"({"version":2,"state":{}})", nullptr, one, 1, "загружено сохранение save.json.bak"},
        {R"({"version":2,"state":{"mark":9},"clock":[]})", nullptr, one, 1, "загружено сохранение save.json.bak"},
        {"[1]", "null", "\0\0", 0, "save.json не читается"},
        {nullptr, nullptr, nullptr, 0, nullptr},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << "case " << &c - cases);
        for (const Text& file : user::list()) user::remove(file);
        logged::forget();
        if (c.main) user::write("save.json", c.main);
        if (c.unfinished) user::write("save.json.tmp", c.unfinished);
        if (c.backup) user::write("save.json.bak", c.backup);

        Sim::new_game(5);
        Sim::state().set("mark", 100);
        EXPECT_EQ(Sim::load(), c.loaded != 0);
        EXPECT_EQ(mark(), c.loaded ? c.loaded : 100);
        EXPECT_EQ(Sim::state().whole("version"), 2);
        if (c.warning) EXPECT_TRUE(logged::has(c.warning));
        else EXPECT_TRUE(logged::lines().empty());

        // Whatever was found, the next save is whole and nothing good is thrown away for it.
        EXPECT_TRUE(save_as(50));
        EXPECT_EQ(SaveFile::read("save.json").record("state").whole("mark"), 50);
    }
}


// Whatever can't be read is left alone until something is written, and then keeps a name of its own: after an update was
// taken back, it may be the good game of the newer version.
TEST(Save, UnreadableGamesKeepNamesOfTheirOwn) {
    user::write("save.json", R"({"version":7,"state":{"mark":1}})");
    user::write("save.json.bak", "broken");
    EXPECT_FALSE(Sim::load());
    EXPECT_EQ(SaveFile::found("save.json"), SaveFile::Found::Unreadable);
    EXPECT_EQ(user::list(), (std::vector<Text>{"save.json", "save.json.bak"}));

    Sim::new_game(5);
    EXPECT_TRUE(save_as(50));
    EXPECT_EQ(user::list(), (std::vector<Text>{"save.corrupt.2.json", "save.corrupt.json", "save.json"}));
    EXPECT_EQ(read_json(*user::read("save.corrupt.json")).record().whole("version"), 7);
    EXPECT_EQ(user::read("save.corrupt.2.json"), "broken");
    EXPECT_TRUE(SaveFile::set_aside("save.json").empty()) << "nobody can play them";
}


TEST(Save, AGameThatWasSetAsideCanBeTakenUpAgain) {
    user::write("save.corrupt.json", R"({"version":2,"state":{"mark":1},"clock":{"anchor_unix":1000}})");
    Sim::new_game(5);
    ASSERT_TRUE(save_as(1) && save_as(2));

    std::vector<SaveFile::Aside> games = SaveFile::set_aside("save.json");
    ASSERT_EQ(games.size(), 1u);
    EXPECT_EQ(games[0].saved_at, 1000);
    ASSERT_TRUE(Sim::take_up(games[0].file));
    EXPECT_EQ(mark(), 1);
    EXPECT_TRUE(SaveFile::set_aside("save.json").empty()) << "it is being played";
    ASSERT_TRUE(save_as(3));
    EXPECT_EQ(SaveFile::read("save.json").record("state").whole("mark"), 3);

    games = SaveFile::set_aside("save.json");
    ASSERT_EQ(games.size(), 1u) << "the other one in its place";
    EXPECT_EQ(SaveFile::read(games[0].file).record("state").whole("mark"), 2);
}


// One of a newer version, or half copied, as well.
TEST(Save, AGameThatComesWhileAnotherIsPlayedIsSetAside) {
    Sim::new_game(5);
    ASSERT_TRUE(save_as(1));
    int64_t number = 0;
    for (const char* game : {R"({"version":2,"state":{"mark":7}})", R"({"version":7,"state":{"mark":7}})", R"({"version":2,"sta)"}) {
        user::write("save.json", game);
        ASSERT_TRUE(save_as(2) && save_as(3));
        EXPECT_EQ(user::read(SaveFile::aside_path("save.json", ++number)), game);
    }
}


// The file is a link there, and the disk may be back at the next start.
TEST(Save, AGameOnADiskThatIsAwayIsNotForgotten) {
    Sim::new_game(5);
    ASSERT_TRUE(save_as(1) && save_as(2) && user::remove("save.json"));
    ASSERT_EQ(symlink("/away/save.json", (user::root() + "/save.json").c_str()), 0);
    ASSERT_TRUE(Sim::load());
    EXPECT_EQ(SaveFile::found("save.json"), SaveFile::Found::Older);
    ASSERT_TRUE(save_as(3));
    EXPECT_TRUE(user::exists("save.corrupt.json"));
}


// One of them would otherwise stop every later save.
TEST(Save, NumbersThatAreNoneBecomeZero) {
    Sim::new_game(5);
    Sim::state().set("odd", Record{{"a", std::nan("")}});
    EXPECT_TRUE(Sim::save());
    EXPECT_EQ(SaveFile::read("save.json").record("state").record("odd").get("a"), Value(0));
}


// What hasn't changed keeps its text from save to save.
TEST(Save, HoldsEveryChangeSinceTheLastOne) {
    wall::pretend(1.9e9);
    Sim::new_game(5);
    Record worlds = Sim::state().ensure_record("worlds"), moon{{"ore", 3}, {"ice", 1}}, world{{"moons", List::of(moon, 7)}};
    worlds.set("a", world);
    worlds.set("b", Record{{"name", "b"}});
    const std::function<void()> changes[] = {
        [] {},
        [&] { moon.set("ore", 3.0); },
        [&] { moon.erase("ore"), moon.set("ore", 3.0); },
        [&] { world.list("moons").append(Record()); },
        [&] { world.list("moons").last().record().set("ore", 1); },
        [&] { worlds.set("b", world); },
        [&] { moon.set("ice", 2); },
        [&] { worlds.set("a", worlds.copy()); },
        [&] { worlds.clear(); },
    };
    for (size_t i = 0; i < std::size(changes); ++i) {
        changes[i]();
        ASSERT_TRUE(Sim::save());
        const Record document{{"version", Sim::SAVE_VERSION}, {"state", Sim::state()}, {"clock", Clock::to_dict()}};
        EXPECT_EQ(*user::read("save.json"), write_json(document)) << "after change " << i;
    }
}


TEST(Save, AFullDiskCostsNothing) {
    Sim::new_game(5);
    Sim::state().set("long", std::string(100000, 'x'));
    ASSERT_TRUE(save_as(1) && save_as(2));

    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    for (rlim_t room : {0, 10, 50000}) {
        rlimit full = {room, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        EXPECT_FALSE(save_as(3)) << room;
        setrlimit(RLIMIT_FSIZE, &before);
        EXPECT_TRUE(logged::has("ошибка записи save.json.tmp"));
        EXPECT_EQ(user::list(), (std::vector<Text>{"save.json", "save.json.bak"}));
        EXPECT_EQ(SaveFile::read("save.json").record("state").whole("mark"), 2);
        EXPECT_EQ(SaveFile::read("save.json.bak").record("state").whole("mark"), 1);
    }
    EXPECT_TRUE(save_as(4));
}


// Another program plays and saves on and on, and is killed at any moment. The next start finds the last save that was
// confirmed, or the one that was being written.
TEST(Save, SurvivesBeingKilled) {
    void* shared = mmap(nullptr, sizeof(std::atomic<int64_t>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& confirmed = *new (shared) std::atomic<int64_t>(0);

    Sim::new_game(5);
    Sim::state().set("long", std::string(300000, 'x'));
    int64_t start_ms = wall::milliseconds();
    while (confirmed < 10) ASSERT_TRUE(save_as(++confirmed));
    int64_t three_saves = (wall::milliseconds() - start_ms) * 1000 / 10 * 3;

    Random moments(1);
    int in_between = 0;
    const int kills = long_tests() ? 300 : 15, at_most = 150;   // until one has hit a save
    for (int number = 0; number < kills || (in_between == 0 && number < at_most); ++number) {
        int64_t before = confirmed;
        pid_t player = fork();
        if (player == 0) {
            for (Sim::load();;)
                if (save_as(mark() + 1)) confirmed = mark();
        }
        while (confirmed == before) usleep(100);
        usleep(useconds_t(moments.whole(0, three_saves)));
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);

        ASSERT_TRUE(Sim::load());
        ASSERT_TRUE(mark() == confirmed || mark() == confirmed + 1) << mark() << " after " << confirmed;
        in_between += user::exists("save.json.tmp");
        confirmed = mark();
    }
    EXPECT_GT(in_between, 0) << "no kill has hit a save";
    munmap(shared, sizeof(std::atomic<int64_t>));
}
