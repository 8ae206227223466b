#include "rules/planetary_ops/SupplyLane.h"

#include <gtest/gtest.h>

TEST(SupplyLane, MovesFromEventToEventWhateverTheFrames) {
    SupplyLane lane, smooth;
    lane.advance(7.36f);
    EXPECT_EQ(lane.trips, 0);
    lane.advance(0.02f);
    EXPECT_EQ(lane.stock, 2) << "12, less the price of the light vehicle";
    EXPECT_EQ(lane.gate_state(), SupplyLane::Gate::Build);

    lane = {};
    lane.advance(40);
    for (int i = 0; i < 400; ++i) smooth.advance(0.1f);
    for (const SupplyLane* one : {&lane, &smooth}) {
        EXPECT_EQ(one->trips, 5);
        EXPECT_EQ(one->stock, 34);
        EXPECT_NEAR(one->release_at, 15.3707f, 1e-3f);
        EXPECT_TRUE(one->contests_relay());
    }
    EXPECT_EQ(lane.phase, smooth.phase);
    EXPECT_LT(lane.pos.distance(smooth.pos), 1e-4f);
}

TEST(SupplyLane, ALoadedCollectorLosesItsLoadWhenItIsHit) {
    SupplyLane lane;
    lane.damage_collector(6);
    EXPECT_EQ(lane.intercepts, 0) << "it was empty";
    lane.advance(6.5f);
    ASSERT_EQ(lane.phase, SupplyLane::Phase::Unload);
    lane.damage_collector(6);
    EXPECT_EQ(lane.intercepts, 1);
    EXPECT_EQ(lane.phase, SupplyLane::Phase::Outbound);
    EXPECT_EQ(lane.stance, SupplyLane::Stance::Escort);

    lane.damage_collector(6);
    EXPECT_FALSE(lane.collector_alive);
    lane.advance(3.9f);
    EXPECT_EQ(lane.trips, 0);
    lane.advance(0.2f);
    EXPECT_EQ(lane.trips, 1) << "reserves, once";
    EXPECT_TRUE(lane.reserve_marker);
    lane.advance(60);
    EXPECT_EQ(lane.trips, 1);
    EXPECT_EQ(lane.phase, SupplyLane::Phase::Lost);
}

TEST(SupplyLane, TheNodeIsRepairedOnceAndNothingIsBuiltWithoutIt) {
    SupplyLane lane;
    lane.damage_node(6);
    EXPECT_EQ(lane.node_hp, SupplyLane::NODE_HP) << "mended at once";
    EXPECT_EQ(lane.spent, 4);
    lane.damage_node(6);
    EXPECT_EQ(lane.node_hp, SupplyLane::NODE_HP - 6);
    lane.damage_node(SupplyLane::NODE_HP);
    lane.advance(60);
    EXPECT_EQ(lane.stance, SupplyLane::Stance::Down);
    EXPECT_EQ(lane.gate_state(), SupplyLane::Gate::Closed);
}

TEST(SupplyLane, ADamagedRecordStandsAsAtTheStart) {
    SupplyLane lane, fresh;
    lane.advance(9);
    const Record saved = read_json(write_json(lane.snapshot())).record();
    EXPECT_EQ(saved.size(), 33u);
    fresh.restore(saved);
    EXPECT_EQ(fresh.snapshot(), lane.snapshot());

    fresh.restore({{"pos", List::of("x", 1)}, {"phase", "dancing"}, {"stock", "4"}, {"mine_left", 1e300}, {"trips", 7.0}});
    EXPECT_EQ(fresh.pos, SupplyLane::PAD);
    EXPECT_EQ(fresh.phase, SupplyLane::Phase::Outbound);
    EXPECT_EQ(fresh.stock, 4);
    EXPECT_EQ(fresh.trips, 7);
    fresh.advance(20);
    EXPECT_GT(fresh.trips, 7) << "it goes on";
}
