// The arithmetic of reports, which missions and forecasts share.
#pragma once
#include "base/catalogue.h"
#include "rules/battle/ReconLogic.h"

namespace ReconLogic {

constexpr double MOST_ACCURACY = 0.95;

struct Look {                                          // what scouts make of a target
    int64_t world = 0, sent = 0, alive = 0, tier = 0;
    double tech = 0, at = 0, ttl = 2400;
};

Catalogue& catalogue();                                // data/recon.json; tests replace it

double accuracy_of(int64_t alive, int64_t tier, double tech, double counter);
double rel_err(double accuracy);
double loss_chance(double power, double counter, int64_t tier, double stealth);
int64_t roll_lost(const Text& key, int64_t n, double p);
double ttl_of(const Text& kind, int64_t tier);
Report build_report(const Text& tid, const Target& target, const Look& look);
Record scale_side(const Record& side, double k);
Battle::Guess guess(double ratio, const Text& tid, int64_t world);     // from the player's strength against theirs

void reconcile();                                      // settles the missions that are over
void note_change();                                    // forecasts made so far are void
void forget_forecasts();

}
