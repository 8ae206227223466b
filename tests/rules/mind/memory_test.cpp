#include "base/text.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindMemory.h"
#include "tests/playing.h"

#include <limits>

namespace {

using Memories = Playing;
constexpr const char* SOMEBODY = "somebody";
constexpr double HOUR = 3600;

void remember(const char* tag, double val, double sal, const char* who = "player") {
    MindMemory::remember(SOMEBODY, "event", who, val, sal, tag);
}

Text tags() {
    List tags;
    for (const MindMemory::Episode& episode : MindMemory::recall(SOMEBODY, {}, {}, 99)) tags.append(episode.tag);
    return text::join(tags, " ");
}

int64_t contradictions() { return int64_t(MindCore::get_a(SOMEBODY).list("contra").size()); }

}


TEST_F(Memories, FadeByHalfInSixHours) {
    Record episode{{"sal", 1.0}, {"t", 0.0}};
    struct { double at, weight; } cases[] = {{-5, 1}, {0, 1}, {21600, 0.5}, {43200, 0.25}};
    for (auto [at, weight] : cases) EXPECT_NEAR(MindMemory::weight(episode, at), weight, 1e-12) << at;
}

TEST_F(Memories, ComeBackStrongestFirst) {
    remember("faint", 1, 0.2);
    remember("first", 1, 0.5);
    remember("second", -1, 0.5);
    remember("stranger", 1, 0.9, "somebody_else");
    EXPECT_EQ(tags(), "stranger second first faint");
    EXPECT_EQ(MindMemory::recall(SOMEBODY, "player", "event", 1).at(0).tag, "second");
    EXPECT_TRUE(MindMemory::recall(SOMEBODY, "player", "event", 0).empty());
    EXPECT_TRUE(MindMemory::recall(SOMEBODY, "player", "gift").empty());
}

TEST_F(Memories, DamagedOnesComeLast) {
    remember("first", 1, 0.5);
    remember("second", 1, 0.4);
    MindCore::get_a(SOMEBODY).list("mem").at(0).record().set("sal", -1);
    EXPECT_EQ(tags(), "second first");
}

TEST_F(Memories, HaveRoomForTwentyFour) {
    for (int i = 0; i < 24; ++i) remember("kept", 1, 0.5);
    int64_t revision = MindCore::get_a(SOMEBODY).rev();
    remember("nothing", 1, 0);
    EXPECT_EQ(MindCore::get_a(SOMEBODY).mem().size(), 24u);
    EXPECT_EQ(MindCore::get_a(SOMEBODY).rev(), revision + 1);
    EXPECT_FALSE(text::has(tags(), "nothing"));

    remember("news", 1, 0.6);
    EXPECT_TRUE(text::starts(tags(), "news"));
    EXPECT_EQ(MindCore::get_a(SOMEBODY).mem().size(), 24u);
}

TEST_F(Memories, ShakeWhoBelievedTheOpposite) {
    struct { double before, delta, after, remembered; int64_t conflicts; } cases[] = {
        {0.4, -0.9, -0.5, 0, 1},
        {0.2, -0.9, -0.7, 0, 0},             // hardly a belief
        {0.2, -0.45, -0.25, 0.4, 1},         // but it remembers better
        {0.2, -0.45, -0.25, 0.3, 0},
        {0.2, -0.35, -0.15, 1, 0},
    };
    for (auto [before, delta, after, remembered, conflicts] : cases) {
        begin();
        if (remembered > 0) remember("kindness", remembered, 1);
        MindMemory::shift_belief(SOMEBODY, "trust:player", before, "before");
        MindMemory::shift_belief(SOMEBODY, "trust:player", delta, "shock");
        EXPECT_NEAR(MindMemory::belief(SOMEBODY, "trust:player"), after, 1e-12);
        EXPECT_EQ(contradictions(), conflicts) << before << " " << delta;
    }
}

TEST_F(Memories, BecomeOneWhenTheyAreOld) {
    remember("a", 0.8, 0.8);
    remember("b", 0.4, 0.5);
    remember("alone", 1, 1, "somebody_else");
    pass(13 * HOUR);
    remember("fresh", 0.1, 0.1);

    for (int run = 0; run < 2; ++run) {
        MindMemory::consolidate(SOMEBODY);
        EXPECT_EQ(tags(), "consolidated alone fresh");
        const MindMemory::Episode summary = MindMemory::recall(SOMEBODY).at(0);
        EXPECT_NEAR(summary.val, 0.42, 1e-12);
        EXPECT_NEAR(summary.sal, 0.64, 1e-12);
        EXPECT_NEAR(MindMemory::belief(SOMEBODY, "trust:player"), 0.147, 1e-12);
    }
}

// One of these would spread through every later sum, and out of the saved game as a 0.
TEST_F(Memories, TakeInNumbersOnly) {
    for (double odd : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}) {
        remember("odd", odd, odd);
        MindMemory::shift_belief(SOMEBODY, "trust:player", odd, "odd");
        MindDrives::satisfy(SOMEBODY, drives::Bond, odd, "odd");
        MindDrives::decay(SOMEBODY, odd);
        MindDrives::apply_effects(SOMEBODY, {{drives::Bond, odd}}, "odd");
        MindCore::harm(SOMEBODY, odd, "odd");
        MindCore::repair(SOMEBODY, odd, "odd");
        MindCore::adapt(SOMEBODY, "odd", odd, "odd");
        MindCore::tick(odd);
    }
    std::string saved = write_json(MindCore::get_a(SOMEBODY));   // says so and fails if there is an odd one
    EXPECT_EQ(read_json(saved), Value(MindCore::get_a(SOMEBODY)));
}
