// Ancient knowledge, tech cores and biomodules: where they come from, which secrets they reveal, and the decoding
// of ancient objects. Owner of the section `ancient`.
#pragma once
#include "base/random.h"
#include "base/terms.h"
#include "base/typed_record.h"
#include "rules/core/Clock.h"

namespace GalaxyGen { struct Galaxy; }

namespace AncientLogic {

extern const List RARE;                                // the three resources counted here
extern const List TYPE_ORDER;                          // kinds of ancient objects

Record section();

// Gains, by source.
double gain(const Text& resource, double amount, const Text& source, bool log = true);       // adds; what was added
void note(const Text& resource, double amount, const Text& source, bool log = true);         // the caller has added it
Record grant_rewards(const Record& rewards, const Text& source, Random& rng);
void note_stock();                                     // before something is spent: whoever brought it, it has been gained
double ak_total();
double tc_total();
double galaxy_mult(double GalaxyGen::Galaxy::* mult, int64_t system = -1);                  // -1: where the mothership is
bool bio_once(const Text& key, double amount, const Text& source);

// Secret techs, gifts of techs and discounts.
bool condition(const Text& code);                      // what brings a secret tech to light
bool revealed(const Text& id);
double tech_grant(const Text& id, const Text& source = "event");                             // or knowledge instead: how much
void set_discount(const Text& id, const Text& kind, double mult);
double discount(const Text& id, const Text& kind);

// The one event that every captain meets.
Text forced_event();                       // on a trip
void mark_event_shown(const Text& id);

void ruin_done();
Record claim_mega(const Text& id, const Record& reward);                                     // what was added

// Ancient objects and the chains that decode them.
enum class ObjectState : uint8_t { Found, Decoding, Done };

struct Object : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text type() const { return text("type"); }
    ObjectState state() const;
    int64_t system() const { return whole("system"); }
    Record reward() const { return record("reward"); } // once it is decoded
};

List objects();
Object get_object(const Text& id);
Object spawn_object(const Text& key, int64_t distance);
int64_t chain_cost();                                  // energy
Text check_chain(const Text& id);
double chain_seconds();
Clock::Task start_chain(const Text& id);
Clock::Task chain_task(const Text& id);
Record roll_chain(const Object& object);

}

template <> inline constexpr std::array WORDS<AncientLogic::ObjectState>{"found", "chain", "done"};
