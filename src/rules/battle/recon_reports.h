// The arithmetic of reports, which missions and forecasts share.
#pragma once
#include "base/catalogue.h"
#include "rules/battle/ReconLogic.h"

namespace ReconLogic {

struct Look {                                          // what scouts make of a target
    int64_t world = 0, sent = 0, alive = 0, tier = 0;
    double tech = 0, at = 0, ttl = 2400;
};

Catalogue& catalogue();                                // data/recon.json; tests replace it
double setting(const char* part, const char* name);    // of the catalogue, or what holds without it
int64_t fnv(const Text& s);

double accuracy_of(int64_t alive, int64_t tier, double tech, double counter);
double rel_err(double accuracy);
double loss_chance(double power, double counter, int64_t tier, double stealth);
int64_t roll_lost(const Text& key, int64_t n, double p);
double ttl_of(const Text& kind, int64_t tier);
Report build_report(const Text& tid, const Target& target, const Look& look);
Record scale_side(const Record& side, double k, double more = 0);          // more: of each kind
Battle::Guess rough_label(double ratio, const Text& tid, int64_t world);   // from the player's strength against theirs

bool store_report(const Text& tid, const Report& report);  // false when what is known is better
void reconcile();                                      // settles the missions that are over
void forget_forecasts();

}
