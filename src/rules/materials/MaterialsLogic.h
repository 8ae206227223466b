// Metals, stones, gases, alloys and rarities: what they are, where they drop, and the workshop that makes some of
// them. Owner of the section `material_crafts`; the stock lies in the wallet.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"
#include "rules/core/Clock.h"

#include <vector>

namespace MaterialsLogic {

struct Material {
    Text id, group;
    Colour color = Colour::hex(0x9aa3b2);
    int64_t tier = 1, research_level = 0;              // of resources, that opens it
    List source_tags;                                  // where it drops
    bool random = true;                                // asteroids may hold it
    Record recipe;                                     // of what the workshop makes
    double craft_seconds = 0;

    bool empty() const { return id.empty(); }
    bool is_craftable() const { return !recipe.empty(); }
};

Catalogue& catalogue();                                // data/materials.json
const std::vector<Material>& all();
const Material& def(const Text& id);                   // empty when unknown
std::vector<Material> of_group(const Text& group);
Colour color(const Text& id);
bool is_unlocked(const Text& id);

double amount(const Text& id);
void add(const Text& id, double amount, bool capped = false);
bool can_spend(const Record& cost);
bool spend(const Record& cost);
void grant(const Record& loot);

// The workshop.
Record crafts();
Clock::Task pending_task(const Text& id);
double progress(const Text& id);
Text check_craft(const Text& id, int64_t n = 1);
double craft_seconds(const Text& id);                  // of one unit
Clock::Task start_craft(const Text& id, int64_t n = 1);

}
