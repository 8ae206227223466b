// Metals, stones, gases, alloys and rarities: what they are, where they drop, and the workshop that makes some of
// them. Owner of the section `material_crafts`; the stock lies in the wallet.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"

namespace MaterialsLogic {

Catalogue& catalogue();                                // data/materials.json
List all();
Record def(const Text& id);
List of_group(const Text& group);
bool is_craftable(const Text& id);
Record recipe(const Text& id);
Colour color(const Text& id);
bool is_unlocked(const Text& id);

Record store();                                        // the wallet
double amount(const Text& id);
void add(const Text& id, double amount, bool capped = false);
bool can_spend(const Record& cost);
bool spend(const Record& cost);
void grant(const Record& loot);

// Loot, the same for the same seed.
Record roll_for_tags(const List& tags, int64_t seed, double units);

// The workshop.
Record crafts();
Record pending_task(const Text& id);
double progress(const Text& id);
Text check_craft(const Text& id, int64_t n = 1);
double craft_seconds(const Text& id);                  // of one unit
Record start_craft(const Text& id, int64_t n = 1);

}
