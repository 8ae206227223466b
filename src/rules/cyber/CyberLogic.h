// Waves of hostile machines that gather around the mothership, and the sorties against them.
// Owner of the section `cyber`, which exists only once the player has ships of war.
#pragma once
#include "base/catalogue.h"
#include "base/signal.h"
#include "base/typed_record.h"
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

// The fleet on its way to a contact, as it is saved; empty when nobody flies.
struct Sortie : TypedRecord {
    using TypedRecord::TypedRecord;

    int64_t task() const { return whole("task"); }
    Text contact() const { return text("contact"); }
    Record group() const { return record("group"); }
    double arrives() const { return real("arrives_at"); }
    double ends() const { return real("ends_at"); }    // after the battle
};

struct Machine {                                       // a type of the catalogue, or one of its kind at some level
    Text id, line;
    double weight = 0;                                 // how often it comes
    double hull = 0, atk = 0, def = 0, shield = 0;     // shield: as a share of the hull in the catalogue
    double share = 0;                                  // of a wave, always; 0: what the others leave
    int64_t min_level = 1, fewest = 1, most = 1;
};

// What has come so far, and what is here.
struct Info {
    bool on = false, started = false, live = false;
    int64_t level = 0, next_level = 1, cap = 0;
    double next_left = -1;                             // seconds; none while a wave is here
    int64_t cleared = 0, kills = 0, battles = 0, wave_n = 0;
    int64_t system = -1;                               // of the live wave
    std::vector<Contact> contacts;
    Sortie sortie;
};

extern Signal<Text, Text> wave_sighted;                // sound and voice that go with it, either may be empty

Catalogue& catalogue();                                // tests replace it
Record cfg();
double num(const Text& key, double otherwise = 0);
bool enabled();
void set_override(int64_t value);                      // 1 on, 0 off, -1 as the catalogue says
int64_t level_cap();
const std::vector<Machine>& types();                   // by their ids
double wave_power(int64_t level);
Record wave_reward(int64_t level);

Record peek();                                         // never makes the section
Record section();
Sortie sortie();
void migrate();
void hook();                                           // follow the clock more closely while it is watched
void advance();
int64_t start_level();
double wave_power_of(const Record& contact);
List compose(int64_t level, int64_t wave, int64_t system);
Info info();
std::vector<Contact> contacts();
Contact contact_info(const Text& id);

Text check_attack(const Text& id);
double intercept_seconds(const Contact& contact);
double travel_seconds(const Record& group, const Contact& contact);
Battle::Forecast forecast(const Text& id);             // of the ships on their way, while there are any
Text attack(const Text& id);                           // "" or the code of the refusal
bool has_report();                                     // of a battle, that nobody has read
Record take_pending_report();

// What the player has been told of the machines.
bool is_told();                                        // also while there is nothing to tell
void set_told();
bool take_new_wave();                                  // true once for each that comes after that

}
