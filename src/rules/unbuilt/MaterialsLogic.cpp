/*
 * Acts as a store with no materials: lookups come back empty, amounts are 0, and add() and grant()
 * drop what they are given. The shared catalogue does get built on request, but no other function
 * here draws on it.
 */
#include "rules/materials/MaterialsLogic.h"

namespace MaterialsLogic {

Catalogue& catalogue() {
    static Catalogue file("data/materials.json");
    return file;
}

List all() { return {}; }
Record def(const Text&) { return {}; }
List of_group(const Text&) { return {}; }
bool is_craftable(const Text&) { return false; }
Record recipe(const Text&) { return {}; }
Colour color(const Text&) { return {}; }
bool is_unlocked(const Text&) { return false; }
Record store() { return {}; }
double amount(const Text&) { return 0; }
void add(const Text&, double, bool) {}
// True for any cost, yet spend() returns false and deducts nothing, so callers must go by the
// result of spend().
bool can_spend(const Record&) { return true; }
bool spend(const Record&) { return false; }
void grant(const Record&) {}
Record roll_for_tags(const List&, int64_t, double) { return {}; }
Record roll_random(int64_t, double) { return {}; }
Record crafts() { return {}; }
Record pending_task(const Text&) { return {}; }
double progress(const Text&) { return 0; }
Text check_craft(const Text&, int64_t) { return {}; }
double craft_seconds(const Text&) { return 0; }
Record start_craft(const Text&, int64_t) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}

}
