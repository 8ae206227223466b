#include "base/random.h"
#include "base/text.h"
#include "rules/mind/MindCore.h"
#include "later/MindDecision.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindMemory.h"
#include "rules/mind/MindThought.h"
#include "tests/playing.h"

namespace {

using namespace drives;
using Decisions = Playing;
constexpr const char* SOMEBODY = "somebody";

// Nothing stirs, so that only the given things decide.
void calm_down() {
    MindCore::get_a(SOMEBODY).set("coh", 1.0);
    MindCore::get_a(SOMEBODY).set("affect", Record{{"val", 0.0}, {"aro", 0.0}});
}

MindDecision::Option option(const char* id, const drives::Effects& effects = {}, const char* who = "") { return {id, effects, who}; }

}


TEST_F(Decisions, FollowTheScores) {
    calm_down();
    MindMemory::shift_belief(SOMEBODY, "trust:friend", 0.8, "years");
    calm_down();
    std::vector<MindDecision::Option> options{option("go"), option("stay", {}, "friend")};
    int64_t stayed = 0;
    for (int i = 0; i < 400; ++i) {
        const MindDecision::Decision made = MindDecision::decide(SOMEBODY, "evening", options);
        const double share = made.trace.record("why").real("prob");
        EXPECT_NEAR(share, made.pick == "stay" ? 0.661 : 0.339, 5e-4);
        stayed += made.pick == "stay";
    }
    EXPECT_NEAR(double(stayed), 264, 30);
    EXPECT_EQ(MindCore::get_a(SOMEBODY).list("trace").size(), 6u);
}

TEST_F(Decisions, SayWhy) {
    calm_down();
    MindMemory::shift_belief(SOMEBODY, "pref:tea", 1, "mornings");
    struct { std::vector<MindDecision::Option> options; const char *drive, *reason; } cases[] = {
        {{option("only", {{Bond, 0.4}})}, "bond", "mind.why.toss"},
        {{option("tea", {{Bond, 0.1}})}, "bond", "mind.why.memory"},
        {{option("a", {{Curiosity, 0.5}, {Bond, 0.1}}), option("b", {{Persist, -5}})}, "curiosity", "mind.why.drive"},
    };
    for (auto& [options, drive, reason] : cases) {
        const MindDecision::Explanation why =
            MindDecision::explain(MindDecision::decide(SOMEBODY, "morning", options).trace);
        EXPECT_EQ(why.top_drive, drive);
        EXPECT_EQ(why.reason_key, reason);
        EXPECT_EQ(why.factors.size(), 5u);
    }

    const int64_t revision = MindCore::get_a(SOMEBODY).rev();
    EXPECT_EQ(MindDecision::decide(SOMEBODY, "morning", {}).pick, "");
    EXPECT_EQ(MindCore::get_a(SOMEBODY).rev(), revision);
}

TEST_F(Decisions, ShowInTheMood) {
    struct { double valence, trust, curiosity, existence; const char* mood; } cases[] = {
        {-0.4, 1, 1, 1, "low"},   {0.2, 1, 1, 0.5, "tense"}, {0.2, -0.4, 1, 1, "guarded"}, {0.5, 0.3, 0, 1, "warm"},
        {0.5, 0.1, 0, 1, "curious"}, {0.5, 0.1, 1, 1, "warm"}, {0.2, 0.1, 1, 1, "calm"},
    };
    for (auto [valence, trust, curiosity, existence, mood] : cases) {
        begin();
        MindMemory::shift_belief(SOMEBODY, "trust:player", trust, "years");
        Record agent = MindCore::get_a(SOMEBODY);
        agent.set("exist", existence);
        agent.record("drives").set("curiosity", curiosity);
        agent.record("affect").set("val", valence);
        EXPECT_EQ(MindThought::mood_key(SOMEBODY), Text("mind.mood.") + mood) << valence << " " << trust;
    }
}

// The life of one character, down to the last digit. It changes only when the rules do.
TEST_F(Decisions, AreTheSameOnEveryBuild) {
    for (int day = 0; day < 30; ++day) {
        pass(3600 * (day % 5 + 1));
        MindDrives::apply_effects("tamm", {{day % 2 ? Bond : Persist, day % 3 ? 0.07 : -0.2}}, "day");
        MindMemory::remember("tamm", "event", "player", 0.1 * (day % 9 - 4), 0.7, day % 4 ? "tea" : "");
        MindMemory::shift_belief("tamm", "trust:player", 0.05 * (day % 5 - 1), "day");
        MindDecision::decide("tamm", "supper", {option("tea", {{Bond, 0.2}}, "player"), option("soup", {{Persist, 0.2}})});
        MindCore::tick(1800);
    }
    MindMemory::consolidate("tamm");
    EXPECT_EQ(hash_value(MindCore::get_a("tamm")), 3101524562);
}
