// The record of every character in the game that remembers and feels. Owner of the section `mind`. (`minds` is another
// library, which no program calls yet.)
//
// Asking about a character makes its record; only `has_a` and a persona leave the saved game as it is. Whatever
// changes in a record is committed with its cause, and the hashes of these commits form a chain, so that damage shows.
#pragma once
#include "base/typed_record.h"
#include "rules/mind/drives.h"

namespace MindCore {

struct Agent : TypedRecord {
    using TypedRecord::TypedRecord;
    double exist() const { return real("exist", 1); }
    double integ() const { return real("integ", 1); }
    double coh() const { return real("coh", 1); }
    double val() const { return record("affect").real("val"); }        // how it feels, from -1 to 1
    double aro() const { return record("affect").real("aro"); }        // and how strongly
    List mem() const { return list("mem"); }                           // see MindMemory
    List contra() const { return list("contra"); }                     // what it believes against itself
    Text chain() const { return text("chain"); }                       // of hashes
    int64_t rev() const { return whole("rev"); }
};

Record st();
bool has_a(const Text& id);
Agent get_a(const Text& id);               // the living record, made or healed first

void commit(const Text& id, const Text& cause);
List history(const Text& id);              // the last commits: {rev, cause, chain, t}
bool continuity_ok(const Text& id);


// Harm wears down integrity first, and then existence.
void harm(const Text& id, double amount, const Text& cause);
void repair(const Text& id, double amount, const Text& cause);

void adapt(const Text& id, const Text& param, double delta, const Text& cause);

void env_contact(const Text& id, const Text& source = {});
double isolation(const Text& id);          // seconds since the last contact

void note_contradiction(const Text& id, const Text& a, const Text& b);
int64_t resolve_contradictions(const Text& id);   // how many there were


// Somebody at a glance.
struct Observation {
    double exist = 1, integ = 1, coh = 1;
    double val = 0, aro = 0;               // as in the record
    drives::Drive top_drive = drives::Persist;
    double pressure = 0;                   // of that drive
    double uncertainty = 0;
    size_t contra_n = 0, mem_n = 0;
    int64_t rev = 0;
};
Observation observe(const Text& id);


// Time heals: every few seconds of the game clock, for those whom the player has met.
void tick(double seconds);
void migrate();

}
