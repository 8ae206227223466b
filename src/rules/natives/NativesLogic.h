// What lives on a planet, and how the player gets on with it: policies, ruins, income, uprisings.
// Owner of the sections `natives` and `reputation`. Who lives where is worked out from the seed, never stored.
#pragma once
#include "base/terms.h"
#include "base/typed_record.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"
#include "rules/economy/EnergyLogic.h"

#include <algorithm>
#include <optional>
#include <vector>

struct Body;

namespace NativesLogic {

constexpr const char* POLICY_KIND = "natives_policy";
constexpr const char* STUDY_KIND = "natives_study";

enum class Life : uint8_t { None, Wild, People, Ruins };
enum class Policy : uint8_t { Collaboration, Protectorate, Alliance, Assimilation, Annexation, Xenocide };
enum class Relation : uint8_t {
    Untouched, Pending, Studying, Studied, Destroyed,                          // pending: a policy is under way
    Collaboration, Protectorate, Alliance, Assimilated, Annexed, Emptied       // what each policy leads to, in their order
};

constexpr Relation result_of(Policy policy) { return Relation(size_t(Relation::Collaboration) + size_t(policy)); }
constexpr Policy policy_behind(Relation now) { return Policy(size_t(now) - size_t(Relation::Collaboration)); }
constexpr bool is_peaceful(Relation now) { return now >= Relation::Collaboration && now <= Relation::Assimilated; }
constexpr bool has_terms(Relation now) { return now == Relation::Pending || is_peaceful(now) || now == Relation::Annexed; }

Record data();                                         // the catalogue
Record first_contact_cfg();

// The saved relation with each body, by body key.
Record section();
Record get_entry(Place at);
Relation status(Place at);
Relation lasting_status(Place at);                     // as it was before a policy that is still under way
std::optional<Policy> pending_policy(Place at);  // the one under way
bool is_free(Place at);                                // of all who lived there
std::vector<Relation> relations();                     // with all whom the player has met

Record reputation();
int64_t marauder();                                    // the bad name, never below 0
bool is_marauder();
void add_marauder(int64_t delta);

// What lives there.
struct Archetype {
    Text id, name_key, focus, temperament;             // focus: the direction of research that they know best
    int64_t strength = 1;                              // to 5

    bool empty() const { return id.empty(); }
};
Life kind(Place at);
bool has_living_civ(Place at);
Record special_of(Place at);
Archetype archetype(Place at);                         // empty where nobody lives
double bio_bonus(Place at);
double fleet_power();

// Policies.
struct PolicyRule : TypedRecord {
    using TypedRecord::TypedRecord;

    Text emoji() const { return text("emoji"); }
    Text accent() const { return text("accent", "cyan"); }
    double yield() const { return real("yield", 1); }  // what colonies there extract, as a factor
    int64_t reputation() const { return whole("reputation"); }
    int64_t pop_cap_bonus() const { return whole("pop_cap_bonus"); }
    double ally_power() const { return real("ally_power_per_strength", 10); }
    Record uprising() const { return record("uprising"); }
    double uprising_period() const { return std::max(uprising().real("period_seconds", 21600), 60.0); }   // after which they may rise
};
std::vector<Policy> policies();                        // in the order of the catalogue
PolicyRule policy_def(Policy policy);
bool is_violent(Policy policy);                        // needs a fleet, and is never forgotten
Record policy_cost(Policy policy);
double policy_seconds(Place at, Policy policy);
double power_needed(Place at, Policy policy = Policy::Annexation);
Record policy_gift(Place at, Policy policy);
int64_t policy_reputation(Place at, Policy policy);
double destroy_chance();
Text check_policy(Place at, Policy policy);
Clock::Task start_policy(Place at, Policy policy);          // the started task; empty when refused
int64_t break_reputation();                            // what the end of an alliance does to the player's name
Text check_break(Place at);
bool break_pact(Place at);

// Ruins.
struct Finds { double science = 0, knowledge = 0, discount = 0; };             // discount: of research, for good
Finds finds(Place at);
double discount_by_ruin();
Record study_cost();
double study_seconds(Place at);
Text check_study(Place at);
Clock::Task start_study(Place at);

Clock::Task active_task(Place at);
int64_t advance();                                     // how many minutes of income were paid, over all bodies

// What a relation brings.
Record income_per_min();                               // of all who share or pay
EnergyLogic::Figures energy_provider();                // its energy, which advance() moves
Record policy_income(Place at, Policy policy);         // per minute
Text income_resource(Place at);
double yield_factor(Place at);
int64_t pop_cap_bonus(Place at);
double defense_bonus(Place at);
double ally_power();
double research_discount();

// Uprisings of the annexed.
double uprising_chance(Place at);
bool uprising_active(Place at);
double uprising_remaining(Place at);
Record suppress_cost();
Text check_suppress(Place at);
bool suppress(Place at);

Text amount_text(double amount);

// Tests decide the dice: -1 rolls, 0 always fails, 1 always succeeds.
extern int64_t destroy_override, uprising_override;

}

template <> inline constexpr std::array WORDS<NativesLogic::Life>{"none", "life", "civ", "ruins"};
template <> inline constexpr std::array WORDS<NativesLogic::Policy>{"collaboration", "protectorate", "alliance",
                                                                    "assimilation",  "annexation",   "xenocide"};
template <> inline constexpr std::array WORDS<NativesLogic::Relation>{
    "untouched", "policy_pending", "studying", "studied", "destroyed",
    "collaboration", "protectorate", "alliance", "assimilated", "annexed", "emptied"};
