#include "base/files.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/SettlementSites.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/planetary_ops/Worlds.h"
#include "tests/rules/planetary_ops/players.h"
#include "tests/rules/system/planets.h"
#include "tests/samples.h"

namespace {

using namespace Landing;

constexpr double FRAME = 1.0 / 60, TO_THE_END = 300;

class Landings : public PlanetGame {
protected:
    Landings() { settle(); }

    // Another world to land on.
    void settle() {
        world_ = planet("b_desert");
        SystemGen::ensure(0).record(SettlementSites::SITES).set(text::number(double(world_)), true);
    }
    Dossier dossier() const { return Worlds::describe({0, world_}); }
    Place key() const { return dossier().at; }

    // As the overlay does, until the sortie or the time ends; answers the campaign's report, settled when it has ended.
    Report play(Field& field, void (*look)(Field&), double seconds) {
        Report report;
        const Connection heard = field.finished.connect([&](const Report& ended) { report = Deployment::finish(dossier(), ended); });
        for (double time = 0; time < seconds && !field.ended; time += FRAME) {
            look(field);
            Deployment::advance(field, FRAME);
        }
        field.finished.disconnect(heard);
        return report;
    }
    static void crash_and_return() { ASSERT_TRUE(Sim::load()); }

    int64_t world_;
};

}


TEST_F(Landings, LeadFromTheDossierToTheReport) {
    Field field = Deployment::start(dossier(), {.partner = "augmented", .beneficiary = "vessa", .loadout = Kit::Cargo});
    EXPECT_EQ(field.mission, Mission::Relay);
    EXPECT_EQ(field.support, Service::Repair);
    EXPECT_EQ(field.balance, 20);
    const Report report = play(field, players::master, TO_THE_END);
    EXPECT_EQ(report.outcome, Outcome::Victory);
    EXPECT_EQ(report.partner, "augmented");
    EXPECT_TRUE(report.saved);
    EXPECT_TRUE(Sortie::read(key()).empty());
    EXPECT_EQ(Deployment::start(dossier(), {.supply_focus = true}).mission, Mission::Supply);
}

// Thinks of the Vessa first.
static void thrifty(Field& field) {
    if (!field.reserve_d2_mode) FieldOrders::order(field, "reserve_d2");
    players::master(field);
}

// Whenever the program dies, the sortie goes on where it was when the game was saved, and its deuterium comes once.
TEST_F(Landings, GoOnAfterACrash) {
    const int64_t landings = samples(10, 200);
    for (int64_t seed = 0; seed < landings; ++seed) {
        Random random(seed);
        settle();
        hold("he3", 0);
        Field field = Deployment::start(dossier(), {.partner = "augmented"});
        bool won = false;
        for (int crash = 0; crash < 4 && !won; ++crash) {
            won = play(field, thrifty, random.real(0, 15)).settled;
            Sim::save();
            const float saved = field.elapsed;
            won = won || play(field, thrifty, random.real(0, 15)).settled;
            crash_and_return();
            if (won) break;
            field = Deployment::start(dossier(), {});
            EXPECT_LE(field.elapsed, saved);
            EXPECT_GE(field.elapsed, saved - 6.1f) << seed;
            EXPECT_EQ(field.support, Service::Repair) << "with the choices of its beginning";
        }
        if (!won) play(field, thrifty, TO_THE_END);
        crash_and_return();
        EXPECT_TRUE(Sortie::read(key()).empty()) << "what has ended stays so";
        EXPECT_EQ(Sim::get_resource("he3"), 6) << seed;
        EXPECT_EQ(Worlds::section().whole("wins"), seed + 1);
    }
}

TEST_F(Landings, AreNotToBeContinuedWhereNobodyCanLandAnyMore) {
    Deployment::start(dossier(), {});
    const Place at = key();
    EXPECT_EQ(Sortie::latest().key, at.key());
    SystemGen::ensure(0).record(SettlementSites::SITES).erase(text::number(double(world_)));
    EXPECT_TRUE(Sortie::latest().key.empty());
    EXPECT_FALSE(Sortie::read(at).empty()) << "its world may be settled yet";
}

// One may have begun before it was the last of the campaign, when nobody had asked yet.
TEST_F(Landings, TakeTheAnswerToTheClosingQuestionWhenTheyGoOn) {
    Deployment::start(dossier(), {});
    EXPECT_EQ(Deployment::start(dossier(), {.charter = "rotation"}).choices.charter, "rotation");
}

TEST_F(Landings, AnUnpausedCheckpointIsNotWrittenToTheGamesFile) {
    Field field = Deployment::start(dossier(), {});
    const auto before = user::read(Sim::save_path);
    int told = 0;
    const Connection heard = Sim::state_changed.connect([&] { ++told; });
    play(field, players::idle, 13);
    Sim::state_changed.disconnect(heard);
    EXPECT_EQ(user::read(Sim::save_path), before);
    EXPECT_EQ(told, 0) << "nothing else has to be drawn anew for it";
    EXPECT_NEAR(Sortie::read(key()).real("elapsed"), 12, 0.2);

    Deployment::suspend(field);
    EXPECT_TRUE(field.paused);
    EXPECT_NE(user::read(Sim::save_path), before);
}


TEST_F(Landings, ACheckpointKeepsTheWholeField) {
    for (Mission mission : players::MISSIONS) {
        Field field;
        FieldSim::configure(field, dossier(), mission, {});
        for (int i = 0; i < 60 * 8; ++i) {
            players::master(field);
            FieldSim::advance(field, FRAME);
        }
        if (!field.supply) field.hostiles.push_back({{0.5f, 0.5f}, 9, Raider::Jammer});
        field.fog.look_around(field);
        Sortie::store(field);
        const Record saved = read_json(write_json(Sortie::read(key()))).record();
        Field back;
        FieldSim::configure(back, dossier(), mission, {});
        Sortie::restore(back, saved);
        Sortie::store(back);
        EXPECT_EQ(Sortie::read(key()), saved) << word_of(mission).c_str();
    }
}

// Whatever is damaged, the sortie can still be won.
TEST_F(Landings, DamagedCheckpointsBlockNothing) {
    const Record damages[] = {
        {{"job", "castle"}, {"drone_state", "building"}},
        {{"job", "relay"}, {"drone_state", "docked"}},
        {{"drone_state", "asleep"}},
        {{"drone_state", "outbound"}},
        {{"haul_delay", 1e300}, {"wave_timer", -1e300}, {"unloading", -1e12}, {"relay_delay", 1e12}, {"balance", -1e300}},
        {{"carrier", List::of(1e300, "x")}, {"engineer", List::of(-5, 5)}},
        {{"hostiles", List::of(1, "x", Record{{"hp", "15"}}, Record{{"hp", -3}, {"kind", 7}})}},
        {{"selection", "reserve"}, {"reserve_role", "hover"}, {"specialist_task", "sleep"}, {"exploration", 12}, {"army_units", 3}},
    };
    for (const Record& damage : damages) {
        Field field = Deployment::start(dossier(), {});
        Record sortie = Sortie::read(key());
        for (auto [name, value] : damage) sortie.set(name, value);
        field = Deployment::start(dossier(), {});
        EXPECT_EQ(play(field, players::master, TO_THE_END).outcome, Outcome::Victory) << damage;
    }
}

TEST_F(Landings, OldCheckpointsAreCompleted) {
    Field field;
    FieldSim::configure(field, dossier(), Mission::Relay, {});
    Record old = {{"version", 1}, {"job", "relay"}, {"job_progress", 1.4}, {"laden", true}, {"balance", 17.0}};
    List crowd;
    for (int i = 0; i < 200; ++i) crowd.append(Record{{"pos", List::of(0.5, 0.5)}, {"hp", 15}, {"kind", "supply"}});
    old.set("hostiles", crowd);
    Sortie::restore(field, old);
    EXPECT_EQ(field.balance, 17);
    EXPECT_EQ(field.drone_state, Drones::Building);
    EXPECT_FLOAT_EQ(field.job_progress, 6);
    EXPECT_EQ(field.shipment, 12);
    EXPECT_EQ(field.hostiles.size(), 128u);
}

// Sorties were long once: raids never ended, not even in a duel, and strongholds stood for minutes.
TEST_F(Landings, LongOnesFromEarlierGamesAreTakenUpAndWonLikeAnyOther) {
    const Record old = {{"elapsed", 520}, {"raids_launched", 90}, {"raid_announced", true}, {"wave_timer", 2},
                        {"station_hp", 2900}, {"captured", 5}, {"unloads", 1}};
    for (Mission mission : players::MISSIONS) {
        Deployment::start(dossier(), {.supply_focus = mission == Mission::Supply});
        Record sortie = Sortie::read(key());
        for (auto [name, value] : old) sortie.set(name, value);
        sortie.record("options").set("objective", word_of(mission));
        if (sortie.has("supply")) sortie.record("supply").set("node_hp", 3100);
        List raiders;
        for (int i = 0; i < 4; ++i) raiders.append(Record{{"pos", List::of(0.9, 0.3)}, {"hp", 15}});
        sortie.set("hostiles", raiders);
        Field field = Deployment::start(dossier(), {});
        EXPECT_EQ(play(field, players::master, 120).outcome, Outcome::Victory) << word_of(mission).c_str();
        settle();
    }
}
