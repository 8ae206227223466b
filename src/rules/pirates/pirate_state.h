// What the files of the pirates share.
#pragma once
#include "base/typed_record.h"
#include "rules/core/places.h"
#include "rules/pirates/PirateLogic.h"

namespace PirateLogic {

struct SavedRaid : TypedRecord {
    using TypedRecord::TypedRecord;

    Text faction() const { return text("fid"); }
    Place colony() const { return Place::of(text("colony")); }
    Text group() const { return text("group"); }       // that flies it, if there is one
    int64_t system() const { return whole("system", -1); }
    double arrives() const { return real("arrive_at"); }
    double alarm() const { return real("alarm_at"); }
    bool inbound() const { return text("status") == "inbound"; }
    Stance stance() const { return named(text("stance"), Stance::Fight); }
};
ThreatLogic::RaidPlan raid_plan(const SavedRaid& raid);    // ships and defenders as they stand now

struct Side {                                          // that waits in a stage of a lair
    Record stacks;
    double power = 0;
    Battle::Kind kind = Battle::Kind::Space;
};
Side stage_side(const Text& id, int64_t stage);

double num_at(const Text& section, const Text& key, int64_t i, double otherwise);  // of a list in the catalogue
double distance(int64_t a, int64_t b);                 // light years; endless outside the systems in play
int64_t systems_in_play();

void count(const Text& outcome);                       // one more in `stats`
void note(Record entry);                               // into the history

void kill_group(const Text& gid, double until);
void fly_home(Course course, const Text& gid);         // from the end of a raid
int64_t group_number(const Text& gid);                 // for seeded choices
double group_power(const Text& gid);

bool fleet_flies_to(const Text& lair);
void call_back_fleet(const Text& lair);                // if it is still on its way there
Record end_run(const Text& id, LairState lair, bool lapsed);   // a retreat: all that was earned is paid

}
