// The factions: who is present where, what they think of the player, and what can be done with them.
// Owner of the section `factions`.
#pragma once
#include "base/catalogue.h"
#include "base/terms.h"
#include "base/typed_record.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

#include <vector>

namespace FactionLogic {

inline constexpr double INFEST_MIN = 5;                // from here on the swarm is present
inline constexpr size_t LOG_CAP = 30;                  // raids remembered
inline constexpr std::array<int64_t, 3> TRUCE_HOURS = {6, 12, 24};
inline constexpr int64_t CREW_TIERS = 3, CREW_DEFENSE = 40;    // of hired crews, the defence for each tier
inline constexpr double CREW_SECONDS = 6 * 3600;       // that they stay
inline constexpr const char* SWARM = "biomorph";       // the id of the swarm; there is no other of its kind
inline constexpr const char* KIND_HUNT = "faction_hunt";
inline constexpr const char* KIND_CLEANSE = "faction_cleanse";
inline constexpr const char* KIND_QUEST = "faction_quest";
inline constexpr const char* KIND_STRIKE = "faction_strike";

extern double force_roll, force_power;                 // tests and developer switches; -1 when off

enum class Kind : uint8_t { None, Pirate, Biomorph, Cyborg };
enum class Manner : uint8_t { None, Clan, Swarm, Neutral, Friendly, Aggressive };  // how it takes what the player does
enum class Stance : uint8_t { Hostile, Neutral, Friendly, Truce };

// The catalogue data/factions.json.
Catalogue& catalogue();                                // tests replace it
struct Faction {
    Text id;
    Kind kind = Kind::None;
    Manner manner = Manner::None;
    Stance stance = Stance::Neutral;                   // toward a stranger
    double spawn = 0, weight = 0, raid = 0;            // how often it is met, how much it threatens, how strong its raids are
    bool negotiable = false;
    Text tactics, material;                            // which ships it sends, and what its bases are full of
    List enemies;

    bool empty() const { return id.empty(); }
    bool has_base() const { return raid > 0 && stance == Stance::Hostile; }
};
const std::vector<Faction>& factions();
const Faction& faction(const Text& id);
Text name_key(const Text& id);                         // for the log, which is read in any language
Text name_of(const Text& id);
Kind kind_of(const Text& id);
Record first_contact_cfg();
Record threat_cfg();
Text glyph_alphabet();

Record st();                                           // the section; made on first use, healed on every access
Record peek();                                         // the same as it is

// Every choice of factions, raids and pirates follows from the seed of the game: 0 <= x < 1.
double mix(int64_t a, int64_t b, int64_t c = 0);
double seeded(int64_t b, int64_t c = 0);
int64_t choice(int64_t count, int64_t b, int64_t c);   // an index, 0 when there is nothing to choose from

int64_t rep(const Text& id);
int64_t add_rep(const Text& id, int64_t delta);
void please_enemies(const Text& id, int64_t delta);    // those who fight the faction think better of the player
void tell(const Text& key, const Text& id, const Record& more = {});   // news that names the faction
double truce_left(const Text& id);
bool is_truce(const Text& id);
Stance stance_of(const Text& id, double at = 0);       // now, or at a later time: truces end

double infest(int64_t system);
struct Presence {
    Text faction;
    int64_t strength = 0;                              // 1 to 5
    Stance stance = Stance::Neutral;
    Kind kind = Kind::None;

    bool empty() const { return faction.empty(); }
    bool hostile() const { return stance == Stance::Hostile; }
};
std::vector<Presence> presence(int64_t system, double at = 0);
Presence present(int64_t system, const Text& id);
double threat(int64_t system, double at = 0);

double merc_defense(double at = 0);                    // now, or at a later time: they leave
double mercs_left();                                   // seconds until then
double fleet_power();
double colony_defense(Place colony);
void note_kill(const Text& id);
double loot_mult(const Text& id);
Record raid(Place colony, const Text& faction_id = {});
double roll();                                         // the next of the game
struct PastRaid : TypedRecord {                        // an entry of the log
    using TypedRecord::TypedRecord;

    Text faction() const { return text("faction"); }
    int64_t system() const { return whole("system"); }
    bool won() const { return flag("won"); }
    bool evacuated() const { return flag("evac"); }
    Record loot() const { return record("loot"); }
    Record stolen() const { return record("stolen"); }
};
List raid_log(size_t limit = 10);                      // newest first

// What the player can do. Each check answers "" or the code of the refusal; the action checks again.
Record bribe_cost(int64_t system, const Text& id, int64_t hours, const Text& pay);
Text check_bribe(int64_t system, const Text& id, int64_t hours = 6, const Text& pay = "metal");
bool start_bribe(int64_t system, const Text& id, int64_t hours = 6, const Text& pay = "metal");
Record mercs_cost(int64_t tier);
Text check_hire_mercs(const Text& id, int64_t tier = 1);
bool start_hire_mercs(const Text& id, int64_t tier = 1);
double hunt_need(int64_t system, const Text& id);
Record hunt_cost(int64_t system, const Text& id);
double hunt_seconds(int64_t system, const Text& id);
Text check_hunt(int64_t system, const Text& id);
Clock::Task start_hunt(int64_t system, const Text& id);
double cleanse_need(int64_t system);
Record cleanse_cost(int64_t system);
double cleanse_seconds(int64_t system);
Text check_cleanse(int64_t system);
Clock::Task start_cleanse(int64_t system);
struct Errand { Record need, gift; };
Errand quest_def(int64_t system);
Text check_quest(int64_t system);
Clock::Task start_quest(int64_t system);
struct Offer {
    Text good;
    int64_t amount = 0;
    double price = 0;                                  // before friends are favoured
};
std::vector<Offer> offers(int64_t day = -1);           // what the traders sell on a day
int64_t offer_price(const Offer& offer);
Text check_trade(int64_t system, int64_t idx);
bool start_trade(int64_t system, int64_t idx);
Text glyph_message(int64_t system, int64_t slot = -1);  // slot: one every six hours

Clock::Task active_task(const Text& kind, int64_t system = -1, const Text& fid = {});
Clock::Task start_task(const char* kind, const Record& payload, double seconds);

}

template <> inline constexpr std::array WORDS<FactionLogic::Kind>{"", "pirate", "biomorph", "cyborg"};
template <> inline constexpr std::array WORDS<FactionLogic::Manner>{"", "clan", "swarm", "neutral", "friendly", "aggressive"};
template <> inline constexpr std::array WORDS<FactionLogic::Stance>{"hostile", "neutral", "friendly", "truce"};
