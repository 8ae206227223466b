// Beginners play by the hundred, each in a game of his own, and after each visit the same few questions are asked: nobody may
// be stuck, robbed or misled for days. A failure names the game; the filter of the test plays it again.
#include "base/clock.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/late_game/playing.h"
#include "tests/rules/economy/player.h"
#include "tests/rules/missions/beginner.h"
#include "tests/rules/missions/guided_player.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

constexpr double PATIENCE = 1.5 * DAY, LONGEST_STEP = 8 * DAY;         // of who comes once a day

Place place_of(const Record& order) {
    return order.has("key") ? Place::of(order.text("key")) : Place{order.whole("system"), order.whole("index")};
}

Text refusal_at(const Destination& way) {
    if (way.card == "ship") return FleetLogic::check_build(way.id);
    if (way.card == "tech") return ResearchLogic::check_start(way.id);
    if (way.card == "orbit") return VessaOrbit::check_move(Place::of(way.id));
    if (way.card == "base") return CaptureLogic::check_capture(Place::of(way.id));
    return way.screen == "galaxy" ? GalaxyLogic::can_travel(system_index(way.id)) : Text();
}

// What must be there when the work on it has ended.
struct Promise {
    const char* kind;
    bool (*kept)(const Record& order);
};
constexpr Promise PROMISES[] = {
    {"colony_build", [](const Record& order) {
         const ColonyLogic::Standing now = ColonyLogic::building_at(Place::of(order.text("colony")), Cell::of(order.text("cell")));
         return now.module == order.text("module") && now.level >= order.whole("level", 1);
     }},
    {"vessa_build", [](const Record& order) { return !VessaLogic::module_at(Cell::of(order.text("cell"))).module.empty(); }},
    {"district", [](const Record& order) { return VessaLogic::district_level(order.text("district")) >= order.whole("level"); }},
    {"research", [](const Record& order) { return ResearchLogic::is_done(order.text("tech")); }},
    {"fleet_build", [](const Record& order) { return FleetLogic::count(order.text("ship")) > 0; }},
    {"planet_capture", [](const Record& order) { return ColonyLogic::colonies().has(place_of(order).key()); }},
    {"scan_system", [](const Record& order) { return SystemLogic::is_scanned(order.whole("system")); }},
    {"moon_survey", [](const Record& order) { return MoonLogic::is_surveyed(place_of(order)); }},
    {"travel", [](const Record& order) { return GalaxyLogic::been_to(order.whole("to")); }},
};


class Beginners : public testing::TestWithParam<std::tuple<Beginner::Temper, int64_t>>, public Owner {
protected:
    Beginners() {
        wall::pretend(1.9e9);
        Sim::new_game(seed());
        Clock::task_finished.connect(this, [this](const Clock::Task& task) { hold_to_promise(task); });
        Clock::tick.connect(this, [this] {
            if (const int64_t lost = Orders::reconcile(); lost > 0) complain(fmt("%d orders have no task", lost));
        });
    }
    ~Beginners() override { wall::back_to_real(); }

    static Beginner::Temper temper() { return std::get<0>(GetParam()); }
    static int64_t seed() { return std::get<1>(GetParam()); }

    void complain(const Text& what) {
        if (!trying_) wrong += fmt("\n  day %d: %s", Clock::day(), what).view();
    }

    void hold_to_promise(const Clock::Task& task) {
        for (const Promise& promise : PROMISES)
            if (task.kind() == promise.kind && !promise.kept(task.payload())) complain("nothing came of " + canonical(task));
    }

    void count_stocks() {
        for (auto [id, amount] : Sim::section("resources"))
            if (amount.real() < 0) complain(fmt("%s is %d", id, amount.whole()));
        for (FleetLogic::State state : {FleetLogic::OWNED, FleetLogic::DAMAGED, FleetLogic::AWAY, FleetLogic::DISABLED})
            for (auto [id, count] : FleetLogic::counts(state))
                if (count.whole() < 0 || count.whole() > FleetLogic::count(id))
                    complain(fmt("%d of %d %s are %s", count.whole(), FleetLogic::count(id), id, word_of(state)));
        for (Place at : ColonyLogic::keys())
            if (ColonyLogic::get_colony(at).pop() < 0) complain("people are owed to " + at.key());
    }

    // While he follows a step something must be begun or under way for it, and lead somewhere. Only the ladder of power takes days.
    void ask_for_progress(const Beginner& player) {
        const Destination way = MissionAim::now();
        if (MissionLogic::active_step().empty() || way.id == "power") return;
        if (player.stuck_for() <= PATIENCE && player.on_step() <= LONGEST_STEP) return;
        complain(fmt("%s: nothing to do for %d hours, on it for %d; its way leads to %s %s %s (%s)", MissionLogic::active_step().title_key,
                     int64_t(player.stuck_for() / HOUR), int64_t(player.on_step() / HOUR), way.screen, way.card, way.id, refusal_at(way)));
    }

    // Whoever does nothing for a week finds everybody at home.
    void wait_for_everybody() {
        const Moment now;
        trying_ = true;
        be_away(7 * DAY - 1);
        trying_ = false;
        const Record away = FleetLogic::counts(FleetLogic::AWAY);
        if (!away.empty()) complain("ships don't come home: " + canonical(away));
        if (ScoutLogic::busy_count() > 0) complain("scouts don't come home");
        now.come_back_after();
    }

    // Flights and the landing itself take their time.
    void want_a_colony() {
        if (!ColonyLogic::keys().empty()) return;
        const Moment now;
        trying_ = true;
        double waited = 0;
        while (waited <= HOUR && ColonyLogic::keys().empty() && CaptureLogic::section().empty()) {
            guided::settle();
            let_time_pass(MINUTE);
            if (!GalaxyLogic::is_traveling()) waited += MINUTE;
        }
        trying_ = false;
        const Text where = fmt("%d:%d", GalaxyLogic::current_index(), VessaOrbit::body_in(GalaxyLogic::current_index()));
        now.come_back_after();
        if (waited > HOUR) complain(fmt("no colony within an hour, at %s, with %s", where, canonical(Sim::section("resources"))));
    }

    std::string wrong;

private:
    bool trying_ = false;
};

}


TEST_P(Beginners, AreNeverStuckRobbedOrMisled) {
    const double days = double(samples(8, 25));
    Beginner player(temper(), seed());
    while (Clock::base_seconds() < days * DAY && wrong.empty()) {
        player.visit();
        count_stocks();
        ask_for_progress(player);
        want_a_colony();
    }
    wait_for_everybody();
    EXPECT_TRUE(wrong.empty()) << word_of(temper()).view() << " player, seed " << seed() << wrong;
}

#if defined(__SANITIZE_ADDRESS__)
constexpr int64_t MOST_GAMES = 10;                     // each takes ten times as long, and the rules are the same
#else
constexpr int64_t MOST_GAMES = 200;
#endif

// The number of a test is the seed of its game.
static auto games(Beginner::Temper temper) {
    return testing::Combine(testing::Values(temper), testing::Range<int64_t>(0, samples(4, MOST_GAMES)));
}
INSTANTIATE_TEST_SUITE_P(Obedient, Beginners, games(Beginner::Temper::Obedient));
INSTANTIATE_TEST_SUITE_P(Curious, Beginners, games(Beginner::Temper::Curious));
INSTANTIATE_TEST_SUITE_P(Careless, Beginners, games(Beginner::Temper::Careless));
