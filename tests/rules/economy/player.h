// Somebody who plays by the real rules: at each visit he does what the game offers him, and his diary tells how it went.
#pragma once
#include "base/signal.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"

#include <map>
#include <set>
#include <vector>

constexpr double MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR;
constexpr double SAFE = 0.7;             // the chance at which a player sends the fleet

struct Habits {
    const char* name;
    std::vector<double> visits;      // hours of the day
    double lasting, between_looks;   // minutes
    int64_t days_a_week;
    bool wants_everything;   // else one thing after another
    const char* course;      // economy, or arms for who can't be there when raiders come
};

// A building to put up, or one to raise.
struct Wish {
    Text id;
    Cell at = {};   // of the one to raise

    bool is_new() const { return !ColonyLogic::in_grid(at); }
};

using Counts = std::map<Text, int64_t>;

// What the time was like.
struct Diary {
    int64_t deals = 0;
    int64_t visits = 0, idle = 0;   // visits, and those at which nothing could be begun
    int64_t begun = 0, smelted = 0; // tasks, and those of smelters
    int64_t only_smelted = 0;       // visits at which nothing else could be begun
    double metal_spent = 0;
    Counts lacking;         // resource -> visits at which a next step wanted more of it
    Counts full, empty;     // resource -> visits that found its store so
    Counts left_over;       // resource -> visits that left most of a full store behind
    Counts offered, done;   // tasks of the day
    int64_t landings = 0;
    int64_t weekly_goals = 0, weekly_done = 0;   // of the weeks that are over
};


class Player {
public:
    explicit Player(const Habits& habits);

    void live_through(int64_t day);

    Diary diary;

private:
    enum class Outcome { Begun, Saving, Hopeless };

    void be_away_until(double time);
    void visit(double until);
    void look_in();

    Outcome wait_for(const Record& cost);
    void procure(const Record& cost);

    void earn();
    static void use_goods();
    void follow_week();
    void trade();
    static void stock_up();

    // Colonies, techs, the Vessa and what circles the worlds: player_builds.cpp.
    Outcome pursue(Place colony, const Wish& wish);
    std::vector<Wish> wishes_for(Place colony);
    void tend(Place colony);
    void tend_all();
    void research();
    Text next_tech();
    void station(const Text& sister);
    void improve_vessa();
    void build_stations();
    void build_in_space();

    // Travels, ships, fights and landings: player_flies.cpp.
    void expand();
    bool settle(int64_t system);
    void survey();
    void build_ships();
    static void send_ships();
    void land();

    int64_t novelty(const List& resources) const;

    const Habits& habits_;
    Owner ears_;
    std::set<Text> lacking_;   // at this visit
    std::set<Text> no_room_;   // for these modules, at this level of the Vessa
    Record income_;            // by the hour, at this look
    bool dark_ = false;        // so is what the game warns of
    double metal_ = 0, travelled_at_ = 0;
    int64_t day_id_ = 0, trips_ = 0;
    Text week_;                                        // of which he has seen so much:
    int64_t goals_ = 0, goals_done_ = 0;
};

Record asked();                             // what the mission wants
bool asks_for(const char* type);
std::set<int64_t> settled_systems();
void patrol();
void fight(double chance);                  // with whomever the fleet may beat, if it is as good as this
