// A character notices that a player is in trouble and offers one tip at a time. It learns from how that is taken, and whom
// it annoys it leaves alone.
#pragma once
#include "base/values.h"

#include <map>
#include <vector>

namespace CogHelp {

struct Stock { double cap = 0, have = 0, rate = 0; };

// How the player stands.
struct Situation {
    std::map<Text, Stock> res;
    double energy_balance = 0;
    bool scouting_idle = false, research_idle = false, build_idle = false;
    int64_t raids_lost = 0;
    double fleet_damaged = 0;                          // the share; 0.4 when nobody knows it
    bool week_rank_low = false;
    int64_t rewards_unclaimed = 0;
    int64_t level = 0, day = 0;
    List fails;                                        // ids of failures, one for each time

    int64_t witnesses = 0;
    bool directed = true;                              // the player speaks to the character
};

struct Problem { Text id; double severity = 0; Text ref; };            // `ref`: what keeps failing
std::vector<Problem> assess(const Situation& situation);               // the worst first

struct Offer {
    bool help = false;
    Text tip_id, tone, problem;                        // "urgent_caring", "light", "warm", "brisk", "calm"
    Text reason;                                       // why not; the key of a text, "cog.help.cooldown"
    Record trace;
};
Offer offer(Record agent, const Text& player, const Situation& situation, double now, const Record& hive = {});

// "accepted", "helpful", "thanked", "ignored", "dismissed", "muted"
void reaction(Record agent, const Text& player, const Text& kind, double now);

}
