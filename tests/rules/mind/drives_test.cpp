#include "base/numbers.h"
#include "base/text.h"
#include "rules/mind/MindAppraisal.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"
#include "tests/playing.h"

#include <cmath>

namespace {

using namespace drives;
using Drives = Playing;
constexpr const char* SOMEBODY = "somebody";           // whom no catalogue knows: middling, give or take 0.04

Record missing(Drive drive, double deficit) {
    return {{"sp", Record{{IDS[drive], 1.0}}}, {"drives", Record{{IDS[drive], 1 - deficit}}}};
}

Record at_setpoints(double below = 0) {
    Record levels{{"persist", 1.0}, {"integrity", 1.0}, {"coherence", 1.0}};
    for (const Drive drive : {Curiosity, Bond, Competence, Autonomy})
        levels.set(IDS[drive], MindDrives::rest_level({}, drive) + MindDrives::REST_GAP - below);
    return levels;
}

}


TEST_F(Drives, PressMoreTheMoreIsMissing) {
    struct { double deficit, bond, persist; } cases[] = {
        {0, 0, 0},           {0.1, 0.0368, 0.0414}, {0.15, 0.0664, 0.0863}, {0.2, 0.1024, 0.2957},
        {0.25, 0.1438, 0.5508}, {0.3, 0.1896, 0.7706}, {0.5, 0.4, 0.9},       {1, 0.8, 1},
    };
    for (auto [deficit, bond, persist] : cases) {
        EXPECT_NEAR(MindDrives::pressure(missing(Bond, deficit), Bond), bond, 6e-5) << deficit;
        EXPECT_NEAR(MindDrives::pressure(missing(Persist, deficit), Persist), persist, 6e-5) << deficit;
    }
}

TEST_F(Drives, SafetyGoesFirst) {
    struct { double persist, integrity, bond; Drive top; } cases[] = {
        {0, 0, 0, Persist}, {0.3, 0.3, 0.6, Persist}, {0.29, 0.31, 0.6, Integrity}, {0.1, 0.1, 0.5, Bond},
    };
    for (auto [persist, integrity, bond, top] : cases) {
        Record levels = at_setpoints();
        levels.set("persist", 1 - persist);
        levels.set("integrity", 1 - integrity);
        levels.set("bond", levels.real("bond") - bond);
        EXPECT_EQ(MindDrives::top({{"drives", levels}}), top);
    }
}

TEST_F(Drives, MakeTheMood) {
    struct { double below, tension, valence, arousal; } cases[] = {{0, 0, 0.35, 0.225}, {0.15, 0.0529, 0.281, 0.265}};
    for (auto [below, tension, valence, arousal] : cases) {
        Record agent = MindCore::get_a(SOMEBODY);
        agent.set("drives", at_setpoints(below));
        agent.set("coh", 1.0);
        MindDrives::update_affect(SOMEBODY);
        EXPECT_NEAR(MindDrives::total_pressure(agent), tension, 5e-5);
        EXPECT_NEAR(agent.record("affect").real("val"), valence, 1e-3);
        EXPECT_NEAR(agent.record("affect").real("aro"), arousal, 7e-3);
    }
}

TEST_F(Drives, SinkToTheirRest) {
    auto after = [](double seconds) {
        MindCore::get_a(SOMEBODY).set("drives", at_setpoints());
        MindDrives::decay(SOMEBODY, seconds);
        return MindCore::get_a(SOMEBODY).record("drives").real("bond");
    };
    EXPECT_NEAR(after(1000) - after(1e-9), 0.6206 - 0.625, 3e-4);
    EXPECT_EQ(after(100000), after(36000)) << "no decay is longer than ten hours";
}


TEST_F(Drives, WeighWhatHappens) {
    MindCore::get_a(SOMEBODY).set("drives", at_setpoints());
    struct { Drive drive; double amount, score, val; } cases[] = {
        {Bond, 0.1, 0.0075, 0.015},          // nobody misses it
        {Persist, -0.1, -0.05, -0.0997},
        {Autonomy, -0.1, -0.0375, -0.0749},
    };
    for (auto [drive, amount, score, val] : cases) {
        const MindAppraisal::Appraisal found = MindAppraisal::appraise(SOMEBODY, {{drive, amount}});
        EXPECT_NEAR(found.score, score, 1e-9) << IDS[drive];
        EXPECT_NEAR(found.val, val, 5e-5) << IDS[drive];
    }
    EXPECT_EQ(MindAppraisal::appraise(SOMEBODY, {{Bond, 1e9}}).val, 1);
}

TEST_F(Drives, HearWhatAnAnswerMeans) {
    struct { const char *choice, *drives; } cases[] = {
        {"{}", R"({"autonomy":0.01})"},
        {R"({"cost":{"resources":{"metal":50}}})", R"({"autonomy":-0.05,"persist":-0.06})"},
        {R"({"cost":{"resources":{"metal":500}},"effects":{"relation":2}})", R"({"bond":0.16})"},
        {R"({"effects":{"relation":10}})", R"({"bond":0.5})"},
        {R"({"effects":{"relation":-2,"resources":{"metal":50}}})",
         R"({"competence":0.1,"persist":0.05,"bond":-0.2,"autonomy":0.04,"coherence":-0.12})"},
        {R"({"effects":{"resources":{"science":10},"materials":{"ancient_knowledge":1}}})",
         R"({"competence":0.1,"persist":0.03,"curiosity":0.12})"},
        {R"({"effects":{"rep":{"a":4,"b":-2},"marauder":2,"follow_up":"x","buff":{"id":"haste"},"items":{"y":1}}})",
         R"({"bond":0.03,"integrity":-0.12,"persist":-0.08,"curiosity":0.05,"competence":0.07})"},
        {R"({"effects":{"marauder":-2}})", R"({"integrity":0.1,"persist":0.06})"},
    };
    for (auto [choice, drives] : cases) {
        const Record expected = read_json(drives);
        const Effects found = MindAppraisal::effects_of_choice(read_json(choice));
        EXPECT_EQ(found.size(), expected.size()) << choice;
        for (const auto& [drive, amount] : found) EXPECT_NEAR(amount, expected.real(IDS[drive]), 1e-9) << choice << IDS[drive];
    }
}
