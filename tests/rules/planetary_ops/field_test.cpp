#include "base/text.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/GroundRoute.h"
#include "tests/rules/planetary_ops/players.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

constexpr double FRAME = 1.0 / 64;

using namespace Landing;

Field field(Mission mission = Mission::Relay, const Dossier& dossier = {}, const Choices& choices = {.loadout = Kit::Standard}) {
    Field f;
    FieldSim::configure(f, dossier, mission, choices);
    return f;
}

void run(Field& f, double seconds) {
    for (double time = 0; time < seconds - FRAME / 2; time += FRAME) FieldSim::advance(f, FRAME);
}

// With no raid for as long as a test wants to look at something else.
Field quiet(Mission mission = Mission::Relay, const Dossier& dossier = {}) {
    Field f = field(mission, dossier);
    f.wave_timer = 1000;
    return f;
}

}


TEST(Sorties, AreSkirmishesThatWhoeverWorksForTheMissionWinsAndNobodyElse) {
    for (Mission mission : players::MISSIONS)
        for (int biome = 0; biome < 7; ++biome)
            for (int64_t seed = 1; seed <= samples(1, 40); ++seed) {
                const std::string terms = fmt("%s %d %d", word_of(mission), biome, seed).c_str();
                for (const players::Player& player : {players::BEGINNER, players::EXPERT}) {
                    const players::Story story = players::play({mission, biome, seed}, player);
                    EXPECT_EQ(story.outcome, "victory") << terms;
                    EXPECT_LT(story.field->elapsed, 90) << terms << ": it ends soon after the last decision";
                }
                EXPECT_NE(players::play({mission, biome, seed, 120}, players::IDLE).outcome, "victory") << terms;
                EXPECT_EQ(players::play({mission, biome, seed, 120}, players::CARELESS).outcome, "defeat") << terms;
            }
}


TEST(Field, IsSetUpFromItsDossier) {
    Field f = field(Mission::Relay, {.aftermath = Aftermath::Stocked}, {.partner = "machine", .loadout = Kit::Cargo});
    EXPECT_EQ(f.balance, 36);
    EXPECT_FLOAT_EQ(field(Mission::Relay, {.aftermath = Aftermath::Damaged}).haul_delay, 3);

    FieldSim::set_army(f, List::of("veil", "hover"), Record{{"drive", 2.0}, {"cycle", 0.5}, {"hull", "x"}});
    EXPECT_EQ(f.army_units, std::vector<Vehicle>{Vehicle::Veil});
    EXPECT_FLOAT_EQ(f.army_bonuses.drive, 1.09f);
    EXPECT_FLOAT_EQ(f.army_bonuses.cycle, 0.91f);
    EXPECT_FLOAT_EQ(f.army_bonuses.hull, 1);
}

TEST(Field, TimeStandsStillWhileThePlayerThinks) {
    Field f = field();
    FieldSim::advance(f, 0.5);
    EXPECT_FLOAT_EQ(f.elapsed, 0.1f) << "a frame that hung";
    f.catalogue_open = true;
    run(f, 1);
    f.catalogue_open = false;
    FieldOrders::toggle_pause(f);
    run(f, 1);
    EXPECT_FLOAT_EQ(f.elapsed, 0.1f);
}


TEST(Field, RaidsAreAnnouncedAndComeInTurn) {
    Field f = field();
    std::vector<Text> cues, voices;
    f.feedback.connect([&](const Text& cue) { cues.push_back(cue); });
    f.voice.connect([&](const Field::Voice& voice) { voices.push_back(voice.id); });
    run(f, 3.9);
    EXPECT_TRUE(cues.empty());
    run(f, 0.2);
    EXPECT_EQ(cues, std::vector<Text>{"warning"});
    EXPECT_EQ(voices, std::vector<Text>{"hostiles_inbound"});
    run(f, 3);
    ASSERT_EQ(f.hostiles.size(), 1u);
    EXPECT_EQ(f.hostiles[0].kind, Raider::Assault);
    EXPECT_EQ(f.raid_kind(), Raider::Supply);
    EXPECT_NEAR(f.wave_timer, 10.6f, 0.1f) << "they come faster as time goes on";

    f.elapsed = 900;
    f.wave_timer = 0;
    run(f, FRAME);
    EXPECT_EQ(f.hostiles.size(), 2u);
    EXPECT_FLOAT_EQ(f.wave_timer, 5.8f) << "but no faster than this";

    f = field(Mission::Relay, {.ranks = {0, 3}}, {.loadout = Kit::Survey});
    run(f, FRAME);
    EXPECT_TRUE(f.raid_announced);
}

// What a raider does where it arrives, with nobody near to stop it.
TEST(Field, RaidersHurtWhatTheyReach) {
    const struct { Raider kind; bool hauling, relay, shield; float hp; int losses, disruptions; } cases[] = {
        {Raider::Assault, false, false, false, 78, 0, 0}, {Raider::Assault, false, false, true, 100, 0, 0},
        {Raider::Supply, false, false, false, 78, 0, 0},  {Raider::Supply, true, false, true, 100, 1, 0},
        {Raider::Jammer, false, false, false, 78, 0, 0},  {Raider::Jammer, false, true, false, 100, 0, 1},
        {Raider::Jammer, false, true, true, 100, 0, 0},
    };
    for (const auto& c : cases) {
        Field f = quiet(Mission::Convoy, {.biome = c.shield ? 3 : 0});
        f.guard = f.guard_target = {1, 1};
        f.mining = f.laden = c.hauling;
        f.relay_done = c.relay;
        f.specialist_hired = c.shield;
        f.assistance_timer = c.shield ? 5.0f : 0;
        f.hostiles = {{c.relay ? Field::RELAY : c.hauling ? f.carrier : Field::BASE, 15, c.kind}};
        run(f, FRAME);
        EXPECT_TRUE(f.hostiles.empty());
        EXPECT_FLOAT_EQ(f.base_hp, c.hp) << word_of(c.kind).c_str() << c.hauling << c.relay << c.shield;
        EXPECT_EQ(f.supply_losses, c.losses);
        EXPECT_EQ(f.relay_disruptions, c.disruptions);
        EXPECT_EQ(f.laden, false);
    }

    Field f = quiet();
    f.loadout = Kit::Armour;
    f.army_bonuses.hull = 1.15f;
    f.hostiles = {{Field::BASE}};
    run(f, FRAME);
    EXPECT_NEAR(f.base_hp, 100 - 14.35f, 0.01f);
}

TEST(Field, GuardAndTurretShareTheirFireAndTheWorkshopsVehicleHasItsOwn) {
    Field f = quiet();
    f.turret_done = true;
    f.hostiles = {{{0.35f, 0.6f}}, {{0.4f, 0.6f}}};
    run(f, FRAME);
    EXPECT_EQ(f.hostiles[0].hp, 15);
    EXPECT_EQ(f.hostiles[1].hp, 9) << "the newest first";

    f.workshop_done = f.reserve_ready = true;
    f.reserve_role = Vehicle::Support;
    f.reserve = f.reserve_target = {0.5f, 0.7f};
    f.hostiles = {{{0.5f, 0.62f}, 5}, {{0.5f, 0.66f}, 12}, {{0.6f, 0.66f}, 5}};
    f.cooldown = 1;
    run(f, FRAME);
    EXPECT_EQ(f.intercepted, 2) << "the one who was hit and the one beside it";

    f = quiet(Mission::Siege);
    f.reserve_ready = true;
    f.reserve_role = Vehicle::Quorum;
    f.reserve = f.reserve_target = f.guard = f.guard_target = Field::GATE + Vec2{-0.1f, 0};
    run(f, FRAME);
    EXPECT_EQ(f.station_hp, Field::STATION_HP - 6 - 18);
}

TEST(Field, RaidersAreSlowerNearAVeil) {
    const Vec2 from = {0.9f, 0.5f};
    auto way = [&](Vehicle vehicle) {
        Field f = quiet();
        f.reserve_ready = true;
        f.reserve_role = vehicle;
        f.reserve = f.reserve_target = from;
        f.hostiles = {{from, 1000}};
        run(f, 1);
        return f.hostiles[0].pos.distance(from);
    };
    EXPECT_LT(way(Vehicle::Veil), 0.7f * way(Vehicle::Scout));
}

TEST(Field, ADuelOverSuppliesIsFoughtByTheEscortAlone) {
    Field f = field(Mission::Supply);
    f.turret_done = f.reserve_ready = true;
    f.reserve = f.reserve_target = SupplyLane::NODE;
    run(f, 17.5);
    EXPECT_EQ(f.raids_launched, 0);
    EXPECT_EQ(f.base_hp, 78) << "for two seconds the rival has had the relay to himself";

    SupplyLane& lane = *f.supply;
    lane.collector_alive = false;
    lane.maint_spent = true;
    lane.light_hp = 6;
    f.guard = f.guard_target = Field::RELAY;
    run(f, FRAME);
    EXPECT_FALSE(lane.light_alive) << "who stands in the way comes first";
    EXPECT_EQ(lane.node_hp, SupplyLane::NODE_HP);
    run(f, 0.7);
    EXPECT_EQ(lane.node_hp, SupplyLane::NODE_HP - 6);
    run(f, 3);
    EXPECT_EQ(f.base_hp, 78);
}

TEST(Field, AHeadquartersThatFallsInTheMomentOfVictoryHasFallen) {
    Field f = quiet(Mission::Convoy);
    int ends = 0;
    Outcome outcome = Outcome::Victory;
    f.finished.connect([&](const Report& report) { ++ends, outcome = report.outcome; });
    f.unloads = FieldSim::goal_of(Mission::Convoy).loads;
    f.base_hp = 1;
    f.hostiles = {{Field::BASE}};
    f.reserve_ready = true;
    f.reserve_role = Vehicle::Foundry;
    f.reserve = f.reserve_target = Field::BASE + Vec2{0.1f, 0.1f};
    run(f, 1);
    FieldSim::end(f, Outcome::Victory);
    EXPECT_EQ(outcome, Outcome::Defeat) << "and nobody mends it any more";
    EXPECT_EQ(ends, 1);
}


TEST(Field, DeuteriumBuysAlloyAndSomeOfItIsForTheVessa) {
    Field f = quiet(Mission::Siege);
    f.army_bonuses.harvest = 1.12f;
    FieldOrders::order(f, "mine");
    std::vector<int> loads;
    for (int before = 0; loads.size() < 4; run(f, FRAME))
        if (f.delivered > before) loads.push_back(f.delivered - before), before = f.delivered;
    EXPECT_EQ(loads, (std::vector<int>{13, 13, 14, 13})) << "what is left of a load counts for the next";
    EXPECT_EQ(f.balance, 12 + 53);

    f.reserved_d2 = 4;
    EXPECT_TRUE(FieldOrders::order(f, "reserve_d2"));
    while (f.unloads < 5) run(f, FRAME);
    EXPECT_EQ(f.reserved_d2, 6);
    EXPECT_EQ(f.balance, 12 + 53 + 12) << "14 came, and 2 were kept";
    EXPECT_FALSE(f.reserve_d2_mode);
    EXPECT_FALSE(FieldOrders::order(f, "reserve_d2"));
}

TEST(Field, BuildingTakesAlloyTheEngineerAndTwoDrones) {
    Field f = quiet(Mission::Relief);
    f.unloads = FieldSim::goal_of(Mission::Relief).loads;
    f.structures = FieldSim::goal_of(Mission::Relief).structures - 1;
    EXPECT_EQ(FieldOrders::build_state(f, Building::Relay), FieldOrders::State::Short);
    ASSERT_TRUE(FieldOrders::order(f, "turret"));
    EXPECT_EQ(f.balance, 0);
    EXPECT_EQ(FieldOrders::build_state(f, Building::Workshop), FieldOrders::State::Busy);
    EXPECT_EQ(f.construction_drones().size(), 2u);

    f.engineer = {1, 1};                               // on the far side
    run(f, 4);
    EXPECT_EQ(f.drone_state, Drones::Building);
    EXPECT_EQ(f.construction_site_prep, 0) << "nobody prepares the site";
    f.engineer = f.engineer_target;
    run(f, 1.6 + 5);
    EXPECT_EQ(f.construction_stage(), 10);
    run(f, 5.1);
    EXPECT_TRUE(f.turret_done);
    EXPECT_FALSE(f.ended) << "the drones are on their way home";
    run(f, 2);
    EXPECT_TRUE(f.ended);
}

TEST(Field, TheWorkshopMakesOneVehicleThatDrivesAroundBuildings) {
    Field f = quiet(Mission::Siege);
    f.army_units = {Vehicle::Scout};
    EXPECT_EQ(FieldOrders::train_state(f, Vehicle::Scout), FieldOrders::State::Unavailable) << "there is no workshop";
    f.workshop_done = f.turret_done = true;
    f.balance = 100;
    EXPECT_EQ(FieldOrders::train_state(f, Vehicle::Support), FieldOrders::State::Unavailable) << "nobody has studied it";
    ASSERT_TRUE(FieldOrders::order(f, "train_scout"));
    run(f, 5.1);
    EXPECT_TRUE(f.reserve_ready);
    EXPECT_FALSE(FieldOrders::order(f, "train_scout"));

    ASSERT_TRUE(FieldOrders::select(f, Unit::Reserve));
    FieldOrders::map_order(f, {.at = {0.5f, 0.5f}, .command_only = true});
    const std::vector<Rect> buildings = GroundRoute::footprints(f);
    for (int i = 0; i < 300; ++i) {
        run(f, FRAME);
        for (const Rect& building : buildings) ASSERT_FALSE(building.has(f.reserve)) << i;
    }
    EXPECT_EQ(f.reserve, (Vec2{0.5f, 0.5f}));
}

TEST(GroundRoute, StepsOutOfBuildingsAndStopsBeforeThem) {
    const std::vector<Rect> block = {{0.4f, 0.4f, 0.2f, 0.2f}};
    EXPECT_EQ(GroundRoute::plan({0.1f, 0.1f}, {0.9f, 0.1f}, block).size(), 1u);
    EXPECT_EQ(GroundRoute::plan({0.1f, 0.4f}, {0.9f, 0.4f}, block).size(), 2u) << "who would graze it goes around";
    EXPECT_NEAR(GroundRoute::plan({0.42f, 0.5f}, {0.1f, 0.5f}, block).front().x, 0.397f, 1e-5f);
    EXPECT_NEAR(GroundRoute::plan({0.5f, 0.9f}, {0.5f, 0.58f}, block).back().y, 0.603f, 1e-5f);
    const std::vector<Rect> ring = {{0.3f, 0.3f, 0.4f, 0.1f}, {0.3f, 0.6f, 0.4f, 0.1f}, {0.3f, 0.3f, 0.1f, 0.4f}, {0.6f, 0.3f, 0.1f, 0.4f}};
    EXPECT_TRUE(GroundRoute::plan({0.1f, 0.1f}, {0.5f, 0.5f}, ring).empty());
}

// Each kind of world has a specialist who does one thing that nobody else can.
TEST(Field, SpecialistsHelpInTheirOwnWay) {
    for (int biome = 0; biome < 7; ++biome) {
        Field f = quiet(Mission::Siege, {.biome = biome});
        ASSERT_TRUE(FieldOrders::order(f, "special")) << "hired";
        EXPECT_EQ(f.balance, 4);
        ASSERT_TRUE(FieldOrders::order(f, "special")) << "sent";
        while (f.ability_cooldown <= 0 && f.elapsed < 30) run(f, FRAME);
        const bool hauled = f.delivered == 10 && f.unloads == 1;
        const bool effects[] = {f.assistance_timer > 11, f.crossing, f.balance == 12, f.shielded(), hauled, f.beacon, f.rich_loads == 2};
        EXPECT_TRUE(effects[biome]) << biome;
        run(f, 18.1);
        EXPECT_EQ(FieldOrders::can_use_special(f), !f.crossing && !f.beacon) << biome;
    }
    EXPECT_EQ(FieldOrders::specialist_price(field(Mission::Relay, {.trophy_held = true})), 4);
}


TEST(Field, AJammedRelayHoldsButDoesNotSend) {
    Field f = quiet();
    f.relay_done = true;
    run(f, 2);
    f.relay_delay = 3;
    run(f, 3);
    EXPECT_NEAR(f.captured, 2, 0.1f);
    f.hostiles = {{Field::RELAY + Vec2{0.1f, 0}, 1000}};
    run(f, 1);
    EXPECT_NEAR(f.captured, 2, 0.1f) << "somebody stands beside it";
}

TEST(Field, TapsChooseUnitsAndCommandThem) {
    Field f = quiet();
    using Tap = FieldOrders::Tap;
    const Vec2 open = {0.6f, 0.9f};
    FieldOrders::map_order(f, Tap{.at = f.guard, .touch = true});
    EXPECT_EQ(f.selection, Unit::Guard);
    FieldOrders::map_order(f, Tap{.at = open});
    EXPECT_EQ(f.guard_target, f.guard) << "a left click only chooses";
    FieldOrders::map_order(f, Tap{.at = f.carrier, .command_only = true});
    EXPECT_EQ(f.guard_target, f.carrier) << "a right click only commands";
    FieldOrders::map_order(f, Tap{.at = open, .touch = true});
    EXPECT_EQ(f.guard_target, open);

    FieldOrders::select(f, Unit::Engineer);
    EXPECT_TRUE(FieldOrders::can_open_catalogue(f));
    EXPECT_EQ(FieldOrders::map_order(f, Tap{.at = Field::RELAY, .touch = true}).chosen, "relay");
    EXPECT_EQ(FieldOrders::map_order(f, Tap{.at = Field::WORKSHOP, .touch = true}).chosen, "workshop");
    f.workshop_done = true;
    EXPECT_EQ(FieldOrders::map_order(f, Tap{.at = Field::WORKSHOP, .touch = true}).kind, FieldOrders::Catalogue::Vehicles);

    FieldOrders::request_evacuation(f);
    EXPECT_FALSE(FieldOrders::order(f, "mine"));
    FieldOrders::toggle_pause(f);
    EXPECT_TRUE(FieldOrders::order(f, "mine")) << "going on takes the wish to leave back";
    FieldOrders::evacuate(f);
    EXPECT_FALSE(f.ended);
    FieldOrders::evacuate(f);
    EXPECT_TRUE(f.ended);
}

TEST(Field, TheCatalogueProposesWhatTheMissionNeeds) {
    Field f = field(Mission::Supply);
    EXPECT_EQ(FieldOrders::first_choice(f, false), "relay");
    f.relay_done = true;
    EXPECT_EQ(FieldOrders::first_choice(f, false), "turret");
    EXPECT_EQ(FieldOrders::first_choice(field(Mission::Convoy), false), "turret");
}

TEST(Field, ItTellsHowLongWorkTakes) {
    Field f = field(Mission::Relay, {.ranks = {0, 0, 3}});
    f.army_bonuses.assembly = 1.12f;
    EXPECT_EQ(FieldOrders::offers(f, false).back().seconds, 7);
    EXPECT_EQ(FieldOrders::offers(f, true).back().seconds, 5);
}


TEST(ExplorationGrid, RemembersWhatWasSeen) {
    Field f = quiet();
    const Vec2 far = {0.9f, 0.9f};
    EXPECT_TRUE(f.fog.explored(Field::DEPOSIT)) << "known from orbit";
    EXPECT_FALSE(f.fog.sees(Field::DEPOSIT));
    EXPECT_FALSE(f.fog.explored(far));
    f.guard = f.guard_target = far;
    run(f, 0.3);
    EXPECT_TRUE(f.fog.sees(far + Vec2{-0.2f, 0}));
    EXPECT_FALSE(f.fog.sees(far + Vec2{-0.23f, 0})) << "the edge of sight is no sight";
    f.guard = f.guard_target = Field::BASE;
    run(f, 0.3);
    EXPECT_FALSE(f.fog.sees(far));
    EXPECT_TRUE(f.fog.explored(far));
    EXPECT_TRUE(f.fog.explored({5, 5})) << "whatever lies outside is its edge";

    const Text saved = f.fog.saved();
    Field other = quiet();
    other.fog.restore(other, "AAAA");
    EXPECT_FALSE(other.fog.explored(far));
    other.fog.restore(other, saved);
    EXPECT_TRUE(other.fog.explored(far));
}
