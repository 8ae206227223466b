// A month of raids against captains of different care. Their income, stores and fleets grow as the content was balanced
// for; battles, thefts and rewards are the game's own. The table says what raids cost and bring.
#include "base/text.h"
#include "rules/core/Orders.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "tests/rules/space/home_game.h"
#include "tests/samples.h"

#include <cstdio>

namespace {

constexpr double MINUTE = 60, HOUR = 3600, DAY = 86400;
constexpr double VISITS[] = {8 * HOUR, 14 * HOUR, 21 * HOUR}, VISIT = 20 * MINUTE;
constexpr int64_t DAYS = 30;

struct Captain {
    const char* name;
    double fleet;                // of the ships that the mothership can command
    bool walls;                  // turrets, bunkers and domes in step with the income
    bool crews;                  // hired whenever a raid is sighted
    double saves;                // of the stores, when the visit ends
    double away_from, away_to;   // days without a visit
};

// Between the days for which the balance was made.
double by_day(std::initializer_list<std::pair<double, double>> points, double day) {
    auto before = points.begin();
    for (auto& point : points) {
        if (point.first > day)
            return before->second +
                   (point.second - before->second) * (day - before->first) / (point.first - before->first);
        before = &point;
    }
    return before->second;
}

double metal_per_minute(double day) {
    return by_day({{0, 5}, {1, 10}, {3, 16}, {7, 25}, {14, 38}, {30, 60}, {90, 150}}, day);
}
double storage(double day) {
    return by_day({{0, 2700}, {1, 4000}, {3, 6000}, {7, 10000}, {14, 16000}, {30, 30000}, {90, 75000}}, day);
}
double command_points(double day) { return by_day({{0, 10}, {1, 30}, {3, 40}, {12, 50}, {25, 60}, {60, 70}}, day); }
int64_t ship_tier(double day) { return day < 3 ? 1 : day < 11 ? 2 : day < 30 ? 3 : day < 60 ? 4 : 5; }


struct Balance {
    int64_t raids = 0, won = 0;
    double loot = 0, stolen = 0, ships = 0, crews = 0, income = 0, worst = 0;
    double net() const { return loot - stolen - ships - crews; }
    void add(const Balance& other) {
        raids += other.raids;
        won += other.won;
        loot += other.loot;
        stolen += other.stolen;
        ships += other.ships;
        crews += other.crews;
        income += other.income;
        worst = std::max(worst, other.worst);
    }
};


class MonthOfRaids : public HomeGame {
protected:
    ~MonthOfRaids() override {
        ThreatLogic::reset_hooks();
        StorageLogic::unregister_source("month");
    }

    static double day() { return Clock::base_seconds() / DAY; }

    void build_walls() {
        const double now = day();
        for (Place world : ColonyLogic::keys()) {
            Record cells = ColonyLogic::get_colony(world).record("cells");
            auto put = [&](const char* at, const char* building, int64_t level) {
                cells.set(at, Record{{"module", building}, {"level", level}, {"legacy_fp", true}});
            };
            put("0,0", "turret", now < 7 ? 1 : 2);
            put("1,0", "turret", now < 7 ? 1 : 2);
            if (now > 4) put("2,0", "bunker", now < 14 ? 1 : 2);
            if (now > 8) put("3,0", "shield_gen", now < 20 ? 1 : 2);
            if (now > 25) put("4,0", "fortress", 1);
        }
        Sim::state_changed("colonies");
    }

    // Brings the fleet to what this captain keeps. What is new because it was lost costs its price again.
    void man_the_fleet(const Captain& captain, Balance& balance) {
        const int64_t tier = ship_tier(day());
        for (const char* line : {"heavy", "agile", "lance"}) {
            const Text id = fmt("%s_%d", line, tier);
            const int64_t wanted = std::max<int64_t>(
                int64_t(command_points(day()) * 2 / 3 * captain.fleet / 3 / double(FleetLogic::ship(id).cp)), 1);
            for (int64_t old = 1; old < tier; ++old) {
                const Text older = fmt("%s_%d", line, old);
                if (FleetLogic::count(older) > 0) lost_[older] = 0;
                FleetLogic::remove_ships({{older, FleetLogic::count(older)}});
            }
            const int64_t missing = wanted - FleetLogic::count(id);
            if (missing <= 0) continue;
            const int64_t replaced = std::min(missing, lost_[id]);
            balance.ships += double(replaced) * FleetLogic::ship(id).cost.real("metal");
            FleetLogic::add_ships(id, missing);
        }
        remember_fleet();
    }

    void remember_fleet() {
        owned_.clear();
        lost_.clear();
        for (auto [id, n] : FleetLogic::counts()) owned_[id] = n.whole();
    }

    void count_losses() {
        for (auto& [id, n] : owned_) lost_[id] = std::max<int64_t>(n - FleetLogic::count(id), 0);
    }

    void visit(const Captain& captain, Balance& balance) {
        count_losses();
        if (captain.walls) build_walls();
        man_the_fleet(captain, balance);
        if (captain.crews && !PirateLogic::inbound().empty()) {
            const double metal = Sim::get_resource("metal");
            FactionLogic::start_hire_mercs("pirate_vael", 3);
            balance.crews += metal - Sim::get_resource("metal");
        }
        hold("metal", Sim::get_resource("metal") * captain.saves);
    }

    static void read_log(Balance& balance, double since) {
        for (Record raid : FactionLogic::raid_log(30)) {
            if (raid.real("t") <= since) return;
            ++balance.raids;
            balance.won += raid.flag("won");
            balance.loot += raid.record("loot").real("metal") + raid.record("trophy").real("metal");
            balance.stolen += raid.record("stolen").real("metal");
            balance.worst = std::max(balance.worst, raid.record("stolen").real("metal") / metal_per_minute(day()) / 60);
        }
    }

    // The game goes on, open or closed: stores fill, and whoever looks in finds out what has happened.
    void come_back_at(double wall_time, Balance& balance) {
        const double since = Clock::base_seconds();
        pass(wall_time - wall::now());
        for (double t = since; t < Clock::base_seconds(); t += HOUR) {
            const double income = metal_per_minute(t / DAY) * std::min(HOUR, Clock::base_seconds() - t) / 60;
            balance.income += income;
            Sim::add_resource("metal", income, true);
        }
        for (const char* fuel : {"energy", "volatiles", "he3", "plasma"}) hold(fuel, 20000);
        settle(balance, since);
    }

    // What mending every damaged ship will take.
    static double repairs() {
        double metal = 0;
        for (auto [id, n] : FleetLogic::counts(FleetLogic::DAMAGED))
            metal += n.real() * FleetLogic::repair_cost(id).real("metal");
        return metal;
    }

    static void settle(Balance& balance, double since) {
        for (int64_t tick = 0; tick < 3; ++tick) {
            Orders::reconcile();
            const double before = repairs();
            ThreatLogic::advance();
            balance.ships += std::max(repairs() - before, 0.0);
            FleetLogic::auto_repair();
            FleetLogic::advance();
        }
        read_log(balance, since);
    }

    Balance live(const Captain& captain, int64_t seed) {
        Sim::new_game(seed);
        ThreatLogic::force_sod = 0;
        StorageLogic::register_source("month", [] { return storage(day()); });
        colony({}, 3).key();
        Balance balance;
        const double began = wall::now();
        for (int64_t date = 0; date < DAYS; ++date)
            for (double hour : VISITS) {
                if (double(date) >= captain.away_from && double(date) < captain.away_to) continue;
                const double visit_at = began + double(date) * DAY + hour;
                come_back_at(visit_at, balance);
                visit(captain, balance);
                come_back_at(visit_at + VISIT, balance);
            }
        return balance;
    }

    Balance live_often(const Captain& captain, int64_t games) {
        Balance sum;
        for (int64_t game = 1; game <= games; ++game) sum.add(live(captain, game));
        return sum;
    }

private:
    std::map<Text, int64_t> owned_, lost_;
};

}


TEST_F(MonthOfRaids, PressesOnTheCarelessAndPaysTheCareful) {
    const Captain captains[] = {{"careful", 1, true, true, 0.2, 99, 99},
                                {"ordinary", 0.75, true, false, 0.3, 99, 99},
                                {"careless", 0.33, false, false, 0.5, 99, 99},
                                {"a week away", 0.75, true, false, 0.3, 10, 17},
                                {"gone for weeks", 0.75, true, false, 0.3, 3, 29}};
    // Shares of the month's income, in per cent.
    struct {
        double won, least_net, most_stolen;
    } bounds[] = {{96, 5, 0.3}, {92, 3, 0.5}, {60, -1.5, 3}, {92, 2, 0.5}, {0, -0.5, 0.5}};

    std::printf("%-15s raids  won%%  loot  stolen  ships  crews   net  worst theft, hours of income\n", "");
    for (size_t i = 0; i < std::size(captains); ++i) {
        const Balance sum = live_often(captains[i], samples(4, 40));
        auto share = [&](double metal) { return 100 * metal / sum.income; };
        const double won = 100 * double(sum.won) / double(std::max<int64_t>(sum.raids, 1));
        std::printf("%-15s %5lld %5.0f %5.1f %7.1f %6.1f %6.1f %5.1f %6.1f\n", captains[i].name, (long long)sum.raids,
                    won, share(sum.loot), share(sum.stolen), share(sum.ships), share(sum.crews), share(sum.net()),
                    sum.worst);
        EXPECT_GE(won, bounds[i].won) << captains[i].name;
        EXPECT_GE(share(sum.net()), bounds[i].least_net) << captains[i].name;
        EXPECT_LE(share(sum.stolen), bounds[i].most_stolen) << captains[i].name;
        EXPECT_LT(sum.worst, 2) << captains[i].name;   // never more than a visit brings
    }
}
