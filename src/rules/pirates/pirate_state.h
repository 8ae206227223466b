// What the files of the pirates share.
#pragma once
#include "base/values.h"

namespace PirateLogic {

double num_at(const Text& section, const Text& key, int64_t i, double otherwise);   // of a list in the catalogue
double distance(int64_t a, int64_t b);                 // light years; endless outside the systems in play
int64_t systems_in_play();

void count(const Text& outcome);                       // one more in `stats`
void note(Record entry);                               // into the history
void grant(const Record& bag);
void add_up(Record bag, const Record& more);

void kill_group(const Text& gid, double until);
void fly_home(Record cursor, const Text& gid, double t);   // from the end of a raid
int64_t group_number(const Text& gid);                 // for seeded choices

Record end_run(const Text& id, Record lair, bool lapsed);   // a retreat: all that was earned is paid

}
