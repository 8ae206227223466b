/*
 * Describes storage without a ceiling: room() is infinite, is_over() is false and multiplier() is
 * 1. Registered sources and incomes are not kept, so sources() and income_all() stay empty. The
 * resource catalogue is created by the first catalogue() call, and the other functions answer
 * without it.
 */
#include "rules/economy/StorageLogic.h"
#include <limits>

namespace StorageLogic {

Catalogue& catalogue() {
    static Catalogue file("data/resources.json");
    return file;
}

List all_defs() { return {}; }
Record def(const Text&) { return {}; }
Record tier_def(int64_t) { return {}; }
Colour tier_color(int64_t) { return {}; }
Colour color(const Text&) { return {}; }
// The id stands for itself here and in name_of(), so a label shows the raw id instead of nothing.
Text icon(const Text& id) { return id; }
Text name_of(const Text& id) { return id; }
Text desc_of(const Text&) { return {}; }
List header_ids(bool) { return {}; }
int64_t tier(const Text&) { return -1; }
List ids(int64_t) { return {}; }
void register_source(const Text&, Source) {}
void unregister_source(const Text&) {}
Record sources() { return {}; }
double multiplier() { return 1; }
double capacity() { return TRUNK; }
double cap(const Text&) { return -1; }
// Any finite amount is below infinity, so tests against the room pass. Clamp the value before
// turning it into an integer, because that conversion is undefined for infinity.
double room(const Text&) { return std::numeric_limits<double>::infinity(); }
double fill(const Text&) { return -1; }
bool is_over(const Text&) { return false; }
double protected_share() { return 0; }
double protected_amount(const Text&) { return 0; }
void register_income(const Text&, Income) {}
void unregister_income(const Text&) {}
Record income_all(bool) { return {}; }
double income_per_hour(const Text&) { return 0; }
// Negative rather than 0, since 0 would read as already full.
double minutes_to_full(const Text&, std::optional<double>) { return -1; }
void note_full(const Text&) {}
Record res_state() { return {}; }

}
