// Waves of hostile machines that gather around the mothership, and the sorties against them.
// Owner of the section `cyber`, which exists only once the player has ships of war.
#pragma once
#include "base/catalogue.h"
#include "base/signal.h"
#include "rules/battle/BattleTerms.h"

#include <vector>

namespace CyberLogic {

inline constexpr const char* SECTION = "cyber";
inline constexpr const char* KIND = "cyber_strike";

// One group of machines, as it is now.
struct Contact {
    Text id, type, line, name;                         // name: of an elite
    bool elite = false;
    int64_t count = 0, level = 0, body = -1;           // body: which they circle, or the star
    double angle = 0, power = 0;
    Record reward = {};                                // what can still be won
    List weak_to = {}, strong_vs = {};                 // lines of ships

    bool empty() const { return id.empty(); }
};

// What has come so far, and what is here.
struct Info {
    bool on = false, started = false, live = false;
    int64_t level = 0, next_level = 1, cap = 0;
    double next_left = -1;                             // seconds; none while a wave is here
    int64_t cleared = 0, kills = 0, battles = 0, wave_n = 0;
    int64_t system = -1;                               // of the live wave
    std::vector<Contact> contacts;
    bool sortie = false;                               // ships are on their way, or fight
    double arrives_at = 0, ends_at = 0;
};

extern Signal<Text, Text> wave_sighted;                // sound and voice that go with it, either may be empty

Catalogue& catalogue();                                // tests replace it
Record cfg();
double num(const Text& key, double otherwise);
bool enabled();
void set_override(int64_t value);                      // 1 on, 0 off, -1 as the catalogue says
int64_t level_cap();
Record types();
List type_ids();
double wave_power(int64_t level);
Record wave_reward(int64_t level);

Record peek();                                         // never makes the section
Record section();
void migrate();
void hook();                                           // follow the clock more closely while it is watched
void advance();
int64_t start_level();
double fleet_strength();
double wave_power_of(const Record& contact);
List compose(int64_t level, int64_t wave, int64_t system);
Info info();
std::vector<Contact> contacts();
Contact contact_info(const Text& id);

Text stack_key(const Record& contact);
Text check_attack(const Text& id);
Record strike_group();
double intercept_seconds(const Contact& contact);
double travel_seconds(const Record& group, const Contact& contact);
Battle::Forecast forecast(const Text& id);
Text attack(const Text& id);                           // "" or the code of the refusal
Record take_pending_report();

}
