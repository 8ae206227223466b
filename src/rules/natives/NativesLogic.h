// What lives on a planet, and how the player gets on with it: policies, ruins, income, uprisings.
// Owner of the sections `natives` and `reputation`. Who lives where is worked out from the seed, never stored.
#pragma once
#include "rules/core/places.h"

namespace NativesLogic {

constexpr const char* POLICY_KIND = "natives_policy";
constexpr const char* STUDY_KIND = "natives_study";

Record data();                                         // the catalogue
Record first_contact_cfg();

// The saved relation with each body, by body key.
Record section();
Record get_entry(const Text& key);
Text status(const Text& key);                          // "untouched" without an entry
Text pending_policy(const Text& key);
bool is_peaceful_status(const Text& status);
bool is_free(const Text& key);
bool has_friends();                                    // anywhere

Record reputation();
int64_t marauder();                                    // the bad name, never below 0
bool is_marauder();
void add_marauder(int64_t delta);

// What lives there.
Text kind(Place at);                                   // "none", "life", "civ" or "ruins"
bool is_candidate(const Record& body);
bool has_living_civ(Place at);
Record special_def(const Record& body);
Record special_of(Place at);
List archetypes();
Record archetype(Place at);
int64_t strength(Place at);                            // 1 to 5
double bio_bonus(Place at);
double fleet_power();

// Policies.
List policies();
Record policy_def(const Text& policy);
bool is_violent(const Text& policy);
Record policy_cost(const Text& policy);
double policy_seconds(Place at, const Text& policy);
double power_needed(Place at, const Text& policy = "annexation");
Record policy_gift(Place at, const Text& policy);
int64_t policy_reputation(Place at, const Text& policy);
double destroy_chance();
Text check_policy(Place at, const Text& policy);
Record start_policy(Place at, const Text& policy);     // the started task; empty when refused
Text check_break(Place at);
bool break_pact(Place at);

// Ruins.
Record study_cost();
double study_seconds(Place at);
Text check_study(Place at);
Record start_study(Place at);

Record active_task(const Text& key);
int64_t advance();                                     // how many minutes of income were paid, over all bodies

// What a relation brings.
Record income_per_min();                               // of all who share or pay
Record policy_income(Place at, const Text& policy);    // per minute
Text income_resource(Place at);
double yield_factor(const Text& key);
int64_t pop_cap_bonus(const Text& key);
double defense_bonus(const Text& key);
double ally_power();
double research_discount();

// Uprisings of the annexed.
double uprising_chance(const Text& key);
bool uprising_active(const Text& key);
double uprising_remaining(const Text& key);
Record suppress_cost();
Text check_suppress(const Text& key);
bool suppress(const Text& key);

Text cost_text(const Record& cost);                    // "300 metal, 5 water"
Text amount_text(double amount);

// Tests decide the dice: -1 rolls, 0 always fails, 1 always succeeds.
extern int64_t destroy_override, uprising_override;

}
