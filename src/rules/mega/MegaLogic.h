// The megastructures of the home galaxy: where they lie, who holds them, assaults, and rivals who want them too.
// Owner of the section `mega`. `bonus` is the one source of their bonuses and those of the Nexus for everybody.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"
#include "rules/core/Clock.h"

#include <vector>

namespace MegaLogic {

inline constexpr const char* DORMANT = "dormant";
inline constexpr const char* PLAYER = "player";
inline constexpr const char* ASSAULT_KIND = "mega_assault";

Catalogue& catalogue();                                // tests replace it
struct Rival {
    Text id;
    Colour colour = Colour::hex(0x9aa3b2);
};
const std::vector<Rival>& rivals();
List rival_ids();
int64_t core_requires();

struct Structure {
    Text id;
    int64_t system = -1, sides = 6;                    // sides: of its sign
    bool core = false;
    double min_frac = 0.3;                             // how far from home it lies at least, as a share of the galaxy's radius
    double strength = 100, assault_hours = 3, claim_hours = 48;    // claim: about when a rival takes it
    Record bonus = {}, claim_reward = {};

    bool empty() const { return id.empty(); }
};
const std::vector<Structure>& objects();               // placed by the seed, in the order of the catalogue
const Structure& get_object(const Text& id);           // empty when there is none
bool is_core(const Text& id);
const Structure& at_system(int64_t i);
const Structure& known_at(int64_t i);                  // empty also when nobody knows of it
double distance_ly(const Text& id);

Record section();
Record holder(const Text& id);                         // {owner, strength, since}
Text owner(const Text& id);
double holder_strength(const Text& id);
bool is_player(const Text& id);
int64_t held_count();
int64_t held_regular();
bool core_unlocked();
bool core_held();

Text name_key(const Text& id);
Text display_name(const Text& id);
Text rival_name(const Text& rival);
Text owner_label_key(const Text& own);
Colour owner_color(const Text& own);

bool is_known(const Text& id);
std::vector<Structure> known_objects();
void reveal(const Text& id);
void reveal_all();

double bonus(const Text& name);
Record bonuses();
List bonus_lines(const Text& id);

// Assaults: the outcome is fixed when they start. There is one at a time, on a structure or on a node of the Nexus.
double attack_power();
double fleet_defense();
double citadel_bonus();
Text check_assault(const Text& id);
double win_chance(const Text& id);
double assault_seconds(const Text& id);
Clock::Task active_assault();
Clock::Task assault_task_of(const Text& id);
Clock::Task start_assault(const Text& id, double roll_override = -1);
double losses_fraction(bool won, double chance);

// What came of an assault, or what a rival did.
struct Event {
    Text kind, rival;                                  // kind: "win", "lose", "claimed", "lost" or "repelled"
    int64_t chance = 0, losses = 0;                    // of an assault, in per cent
};
std::vector<Event> log_of(const Text& id, size_t limit = 4);   // the newest first

int64_t advance();                                     // settled hours
double counter_strength(const Text& id, int64_t hour_index);
bool shielded(const Text& id);

}
