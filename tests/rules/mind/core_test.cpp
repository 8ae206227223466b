#include "base/text.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindMemory.h"
#include "rules/mind/MindPersona.h"
#include "rules/npc/NpcLogic.h"
#include "tests/playing.h"

#include <functional>

namespace {

using Agents = Playing;
constexpr const char* SOMEBODY = "somebody";

Record agent() { return MindCore::get_a(SOMEBODY); }

}


TEST_F(Agents, AreMadeWhenSomebodyAsks) {
    EXPECT_FALSE(MindCore::has_a(SOMEBODY));
    MindPersona::of(SOMEBODY);
    MindDrives::defaults(SOMEBODY);
    pass(60);
    EXPECT_FALSE(Sim::state().has("mind"));

    EXPECT_EQ(agent().whole("rev"), 0);
    EXPECT_TRUE(MindCore::has_a(SOMEBODY));
    EXPECT_TRUE(MindCore::continuity_ok(SOMEBODY));
}

TEST_F(Agents, ShowWhenTheirHistoryWasChanged) {
    for (int i = 0; i < 9; ++i) MindCore::commit(SOMEBODY, fmt("cause %d", i));
    EXPECT_EQ(MindCore::history(SOMEBODY).size(), 8u);
    EXPECT_TRUE(MindCore::continuity_ok(SOMEBODY));

    std::function<void(List)> changes[] = {
        [](List past) { past.at(3).record().set("cause", "another"); },
        [](List past) { past.at(0).record().set("rev", 1); },
        [](List past) { past.at(7).record().set("chain", "00000000"); },
        [](List past) { past.erase(4); },
        [](List) { agent().set("chain", "00000000"); },
    };
    const Record whole = agent().copy();
    for (auto& change : changes) {
        Sim::state().record("mind").record("a").set(SOMEBODY, whole.copy());
        change(agent().list("hist"));
        EXPECT_FALSE(MindCore::continuity_ok(SOMEBODY));
    }
}

TEST_F(Agents, AreHarmedAndRepaired) {
    struct { double change, integrity, existence; } cases[] = {{-0.5, 0.5, 1}, {-0.3, 0.2, 0.67}, {0.2, 0.4, 0.77}, {0, 0.4, 0.77}};
    for (auto [change, integrity, existence] : cases) {
        if (change < 0) MindCore::harm(SOMEBODY, -change, "storm");
        else MindCore::repair(SOMEBODY, change, "rest");
        EXPECT_NEAR(agent().real("integ"), integrity, 1e-12);
        EXPECT_NEAR(agent().real("exist"), existence, 1e-12);
    }
    EXPECT_EQ(agent().whole("rev"), 3);
}

TEST_F(Agents, GetOverContradictions) {
    agent().set("coh", 1.0);
    MindCore::note_contradiction(SOMEBODY, "a", "b");
    MindCore::note_contradiction(SOMEBODY, "a", "b");
    EXPECT_NEAR(agent().real("coh"), 0.92, 1e-12);
    for (const char* other : {"c", "d"}) MindCore::note_contradiction(SOMEBODY, "a", other);

    NpcLogic::section().record("met").set(SOMEBODY, 0.0);
    pass(1);                                 // from here on time counts
    for (int i = 0; i < 358; ++i) pass(5);
    EXPECT_EQ(agent().list("contra").size(), 3u);
    EXPECT_NEAR(agent().real("coh"), 0.85, 1e-12) << "as long as they are open";
    pass(10);
    EXPECT_EQ(agent().list("contra").size(), 0u);
    EXPECT_NEAR(agent().real("coh"), 0.94, 2e-3);
}

TEST_F(Agents, RecoverWithTheClock) {
    NpcLogic::section().record("met").set("tamm", 0.0);
    pass(60);
    EXPECT_FALSE(MindCore::has_a("tamm")) << "nobody has thought of anything yet";

    MindCore::get_a(SOMEBODY);
    pass(1);
    pass(4.9);
    EXPECT_FALSE(MindCore::has_a("tamm"));
    pass(0.1);
    EXPECT_TRUE(MindCore::has_a("tamm"));

    MindCore::harm("tamm", 1, "storm");
    pass(5);
    EXPECT_NEAR(MindCore::get_a("tamm").integ(), 5 / 3600.0, 1e-9);
    pass(2 * 86400);
    EXPECT_EQ(MindCore::get_a("tamm").integ(), 1) << "a long absence counts as an hour";
}

TEST_F(Agents, ComeWholeOutOfADamagedGame) {
    Record agents = MindCore::st().record("a");
    agents.set("number", 5);
    agents.set("torn", read_json(R"({"exist":"x","integ":7,"rev":-3,"chain":"","mem":5,"pers_ok":1})"));
    agents.set("whole", MindCore::get_a(SOMEBODY).copy());
    const Record whole = agents.record("whole").copy();
    MindCore::migrate();

    EXPECT_FALSE(agents.has("number"));
    EXPECT_EQ(agents.record("whole"), whole);
    const MindCore::Agent torn = MindCore::get_a("torn");
    EXPECT_EQ(torn.exist(), 1);
    EXPECT_EQ(torn.integ(), 1);
    EXPECT_EQ(torn.rev(), 0);
    MindMemory::remember("torn", "event", "player", 1, 1);
    EXPECT_EQ(MindMemory::recall("torn").size(), 1u);
}


TEST_F(Agents, AreLikeTheirKind) {
    struct { const char* id; double traits[6]; } cases[] = {
        {"somebody", {0.5, 0.5, 0.5, 0.5, 0.5, 0.5}},
        {"tamm", {0.4, 0.9, 0.6, 0.3, 0.5, 0.2}},                              // kind, human
        {"orro_eighth_watch", {0.45, 0.45, 0.6, 0.45, 0.45, 0.45}},            // wry, an old people's archivist
        {"cap_739411", {0.4, 0.8, 0.6, 0.35, 0.7, 0.2}},                       // a mentor among the captains
        {"cap_000000", {0.5, 0.5, 0.5, 0.5, 0.5, 0.5}},
    };
    for (auto& [id, expected] : cases) {
        const MindPersona::Traits who = MindPersona::of(id);
        const double found[] = {who.temper, who.warmth, who.openness, who.risk, who.order, who.volatility};
        for (int i = 0; i < 6; ++i) EXPECT_NEAR(found[i], expected[i], 0.0401) << id << " " << i;
    }
}
