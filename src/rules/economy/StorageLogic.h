// What resources there are and how much of each may be kept. Owner of the section `res`.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"
#include <optional>
#include <vector>

namespace StorageLogic {

constexpr double TRUNK = 2000;                         // capacity before any source
constexpr double WARN_FILL = 0.9;

struct Resource {
    Text id, icon, name_key, desc_key;                 // what it is; with the rules of fuel another text tells that
    Text desc_key_fuel;
    int64_t tier = -1;
    Colour color = Colour::hex(0x9aa3b2);
    List sources, uses;                                // kinds, "colony" and "build"
    bool by_fuel_rules = false, needs_discovery = false;

    bool empty() const { return id.empty(); }
};

struct Tier {
    int64_t number = 0;
    Colour color = Resource().color;
    double cap_factor = -1;                            // of the capacity; below 0 it has no limit
};

Catalogue& catalogue();                                // data/resources.json
const std::vector<Resource>& all();
std::vector<Resource> all_defs();                      // without those whose time has not come
const Resource& def(const Text& id);                   // empty when unknown
Tier tier_def(int64_t tier);
Colour tier_color(int64_t tier);
Colour color(const Text& id);
Text icon(const Text& id);
Text name_key(const Text& id);
Text name_of(const Text& id);
Text desc_of(const Text& id);
List header_ids(bool narrow);
int64_t tier(const Text& id);                          // -1 when unknown
List ids(int64_t tier_filter = 0);

// Capacity: one for all, and a share of it for each tier.
using Source = std::function<double()>;
void register_source(const Text& id, Source source);
void unregister_source(const Text& id);
Record sources();
double multiplier();
double capacity();
double cap(const Text& id);                            // -1 without a limit
double room(const Text& id);
double fill(const Text& id);                           // -1 without a limit
double protected_share();
double protected_amount(const Text& id);               // what pirates cannot take

// Income, by the hour.
Record income_all();                                   // of colonies, ships, moons, stations and neighbours
double income_per_hour(const Text& id);
double minutes_to_full(const Text& id, std::optional<double> per_hour = {});                  // -1 for never

void note_full(const Text& id);                        // told once, until the store has had room again
void advance();                                        // looks which stores have room
Record res_state();

}
