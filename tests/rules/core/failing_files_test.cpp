// Every file call of a start and of the saves after it fails in turn, once or from then on. Whatever fails, the newest
// confirmed game lies in some file afterwards.
#include "base/catalogue.h"
#include "base/files.h"
#include "base/log.h"
#include "rules/core/SaveFile.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "tests/samples.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <set>
#include <sys/stat.h>
#include <unistd.h>

namespace {

struct Calls {
    int64_t made = 0, failing = 0;                     // failing: the number of the first that does; 0: none
    bool from_then_on = false;
    int error = EIO;
};

Calls calls;
thread_local bool counting = false;

bool fails() {
    if (!counting) return false;
    ++calls.made;
    const bool now = calls.failing > 0 && (calls.from_then_on ? calls.made >= calls.failing : calls.made == calls.failing);
    if (now) errno = calls.error;
    return now;
}

template <class Call> Call* real(Call*, const char* name) {
    return reinterpret_cast<Call*>(dlsym(RTLD_NEXT, name));
}

}

// These stand before those of the system, for the standard library as well.
#define CALL(name, failure, parameters, arguments, ...)                    \
    extern "C" auto name parameters __VA_ARGS__->decltype(name arguments) { \
        static auto* const call = real(&name, #name);                      \
        return fails() ? failure : call arguments;                         \
    }

CALL(stat, -1, (const char* path, struct stat* about), (path, about), noexcept)
CALL(rename, -1, (const char* from, const char* to), (from, to), noexcept)
CALL(link, -1, (const char* from, const char* to), (from, to), noexcept)
CALL(remove, -1, (const char* path), (path), noexcept)
CALL(mkdir, -1, (const char* path, mode_t mode), (path, mode), noexcept)
CALL(fsync, -1, (int file), (file))
CALL(fopen, nullptr, (const char* path, const char* mode), (path, mode))
CALL(fread, 0, (void* to, size_t size, size_t count, FILE* file), (to, size, count, file))
CALL(fwrite, 0, (const void* from, size_t size, size_t count, FILE* file), (from, size, count, file))


namespace {

// How many calls the work made.
template <class Work> int64_t counted(const Calls& plan, Work work) {
    calls = plan;
    counting = true;
    work();
    counting = false;
    return calls.made;
}

bool save_as(int64_t mark) {
    Sim::state().set("mark", mark);
    return Sim::save();
}

std::set<int64_t> games_in_files() {
    std::set<int64_t> marks;
    for (const Text& file : user::list()) marks.insert(SaveFile::read(file).record("state").whole("mark"));
    return marks;
}

// The game and the one before it; the game may be damaged. Gives the newest good one.
int64_t prepare(bool damaged) {
    for (const Text& file : user::list()) user::remove(file);
    user::write("save.json", damaged ? R"({"version":2,"state":{"mark":2)" : R"({"version":2,"state":{"mark":2}})");
    user::write("save.json.bak", R"({"version":2,"state":{"mark":1}})");
    return damaged ? 1 : 2;
}

struct Session {
    int64_t loaded = 0, confirmed = 0;
};

// As the shell does it: what can't be loaded gives way to a new game, and the player enters.
Session start_and_play() {
    reset_catalogues();                                // a program that has just begun knows nothing of the last one
    Session session;
    if (Sim::load()) session.loaded = Sim::state().whole("mark");
    else Sim::new_game(5);
    for (int64_t mark : {11, 12, 13})
        if (save_as(mark)) session.confirmed = mark;
    return session;
}

}


TEST(FailingFiles, CostNoConfirmedGame) {
    for (bool damaged : {false, true}) {
        for (bool from_then_on : {false, true}) {
            int64_t made = 1;
            for (int64_t failing = 1; failing <= made; failing += from_then_on ? samples(4, 1) : 1) {
                SCOPED_TRACE(testing::Message()
                             << "call " << failing << (from_then_on ? " and later" : "") << (damaged ? ", damaged" : ""));
                const int64_t newest = prepare(damaged);
                Session session;
                made = counted({0, failing, from_then_on}, [&] { session = start_and_play(); });

                const std::set<int64_t> games = games_in_files();
                const bool went_on_from_it = session.confirmed && session.loaded == newest;
                EXPECT_TRUE(went_on_from_it || games.count(newest)) << "loaded " << session.loaded << ", saved " << session.confirmed;
                EXPECT_TRUE(!session.confirmed || games.count(session.confirmed));
                logged::forget();
            }
            EXPECT_GT(made, 20) << "the calls don't come by here";
        }
    }
}

// A power cut takes what isn't flushed yet. So the game that was there before an autosave stays in some file: itself, not a copy.
TEST(FailingFiles, TheGameOnTheDiskStaysUntilTheNextOneIsThere) {
    auto number = [](const Text& file) {
        struct stat about = {};
        stat((user::root() + "/" + file.c_str()).c_str(), &about);
        return about.st_ino;
    };
    Sim::new_game(5);
    ASSERT_TRUE(save_as(1));
    const int64_t made = counted({}, [] { Sim::autosave(); });
    EXPECT_GT(made, 5) << "the calls don't come by here";
    for (int64_t failing = 1; failing <= made; ++failing) {
        ASSERT_TRUE(save_as(1));
        const ino_t flushed = number("save.json");
        counted({0, failing}, [] { Sim::autosave(); });
        const std::vector<Text> files = user::list();
        EXPECT_TRUE(std::any_of(files.begin(), files.end(), [&](const Text& file) { return number(file) == flushed; }))
            << "call " << failing;
    }
    logged::forget();
}

TEST(FailingFiles, ADiskThatWakesUpLateStillHasTheProfile) {
    ASSERT_TRUE(ProfileLogic::set_nick("Ysme"));
    reset_catalogues();
    Sim::entered = false;
    counted({0, 1, true}, [] {
        EXPECT_EQ(ProfileLogic::nick(), "");
        EXPECT_FALSE(ProfileLogic::save());
    });
    EXPECT_TRUE(ProfileLogic::save());
    EXPECT_EQ(ProfileLogic::nick(), "Ysme");
    Sim::entered = true;
    logged::forget();
}
