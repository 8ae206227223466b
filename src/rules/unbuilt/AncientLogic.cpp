/*
 * Gives a fixed answer to each query and ignores its arguments, so totals, discounts and chains
 * read the same whatever was called before.
 */
#include "rules/research/AncientLogic.h"

namespace AncientLogic {

// The header must declare this for other files to share it, since a const at namespace scope is
// otherwise local to its own file.
const List RARE = List::of("ancient_knowledge", "tech_core", "biomodule");
const List TYPE_ORDER;

Record section() { return {}; }
double gain(const Text&, double, const Text&, bool) { return 0; }
void note(const Text&, double, const Text&, bool) {}
Record grant_rewards(const Record&, const Text&, Random&) { return {}; }
double ak_total() { return 0; }
double tc_total() { return 0; }
// Factors here rest at 1 and amounts at 0, so 50 times this stays 50 and 50 plus gain() stays 50.
double galaxy_mult(const Text&, int64_t) { return 1; }
bool bio_once(const Text&, double, const Text&) { return false; }
bool condition(const Text&) { return false; }
bool revealed(const Text&) { return true; }
Record tech_grant(const Text&, const Text&) { return {}; }
void set_discount(const Text&, const Text&, double) {}
// Stays 1 even after set_discount(), whose body is empty.
double discount(const Text&, const Text&) { return 1; }
int64_t artifact_day() { return 0; }
Text forced_event(const Record&) { return {}; }
void mark_event_shown(const Text&) {}
void ruin_done() {}
Record claim_mega(const Text&, const Record&) { return {}; }
List objects() { return {}; }
Record get_object(const Text&) { return {}; }
Record object_type(const Text&) { return {}; }
Record spawn_object(const Text&, int64_t) { return {}; }
Record chain_cost() { return {}; }
Text check_chain(const Text&) { return {}; }
double chain_seconds() { return 0; }
Record start_chain(const Text&) { return {}; }
Record chain_task(const Text&) { return {}; }
Record roll_chain(const Record&) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
double expected_ak(int64_t) { return 0; }

}
