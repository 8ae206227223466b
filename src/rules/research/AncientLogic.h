// Ancient knowledge, tech cores and biomodules: where they come from, which secrets they reveal, and the decoding
// of ancient objects. Owner of the section `ancient`.
#pragma once
#include "base/random.h"

namespace AncientLogic {

extern const List RARE;                                // the three resources counted here
extern const List TYPE_ORDER;                          // kinds of ancient objects

Record section();

// Gains, by source.
double gain(const Text& resource, double amount, const Text& source, bool log = true);       // adds; what was added
void note(const Text& resource, double amount, const Text& source, bool log = true);         // the caller has added it
Record grant_rewards(const Record& rewards, const Text& source, Random& rng);
double ak_total();
double tc_total();
bool bio_once(const Text& key, double amount, const Text& source);

// Secret techs, gifts of techs and discounts.
bool condition(const Text& code);
bool revealed(const Text& id);
Record tech_grant(const Text& id, const Text& source = "event");                             // {granted, ak}
void set_discount(const Text& id, const Text& kind, double mult);
double discount(const Text& id, const Text& kind);

// The one event that every captain meets.
Text forced_event();                       // on a trip
void mark_event_shown(const Text& id);

void ruin_done();
Record claim_mega(const Text& id, const Record& reward);

// Ancient objects and the chains that decode them.
List objects();
Record get_object(const Text& id);
Record spawn_object(const Text& key, int64_t distance);
Record chain_cost();
Text check_chain(const Text& id);
double chain_seconds();
Record start_chain(const Text& id);
Record chain_task(const Text& id);
Record roll_chain(const Record& object);

}
