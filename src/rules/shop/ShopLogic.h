// The shop: goods, what the player owns of them, their effects, and faster tasks.
// Owner of the sections `shop`, `inventory`, `unlocks` and `effects`.
#pragma once
#include "base/catalogue.h"
#include "base/terms.h"
#include "rules/core/Clock.h"
#include "rules/core/Reward.h"
#include "rules/core/places.h"

#include <vector>

namespace ShopLogic {

constexpr const char* SHIELD_PLANET = "shield_planet";
constexpr const char* SHIELD_VESSA = "shield_vessa";
constexpr const char* HASTE = "haste";
constexpr const char* PLASMA_GEN = "plasma_gen";
constexpr const char* EXCHANGED = "@x";    // ends the id of goods that were paid for with resources, where that matters

Catalogue& catalogue();                     // data/shop.json
Record shop();
Record inventory();                        // item -> count

// Goods: those of the catalogue, and each coat that the wardrobe sells.
enum class Use : uint8_t { None, Reduce, Finish, Haste, Shield, Leap, Plasma, Tap, Resources, Income, Slot, Pack, Coat };
enum class Leap : uint8_t { None, Orbit, System, Recall };
enum class Pay : uint8_t { DarkMatter, Resources };
struct Effect {
    Use use = Use::None;
    Leap leap = Leap::None;
    Text group = {};                       // of the tasks that it shortens
    Text of = {};                          // the shield, slot, coat or resource that it is about
    double seconds = 0;                    // that it saves or lasts
    double amount = 0;                     // of haste the factor, of a tap what drips in a minute, of income the least
    double hours = 0;                      // of income
    Reward gives = {};                     // at once
};
struct Item {
    Text id, category, icon;
    Effect effect;
    std::array<Record, 2> prices;          // by way of paying; empty when it is not sold for that
    int64_t limit = -1;                    // so many a day; -1 without one
    bool once = false, capped = false;     // had for good; limited by what a day may cost

    bool empty() const { return id.empty(); }
};
struct Category { Text id, icon; };
const std::vector<Category>& categories();
using Goods = std::vector<Item>;
Goods goods();
Item item(const Text& id);
Effect effect_of(const Text& id);
bool exists(const Text& id);
Text item_name(const Text& id);

// The bag.
struct Stack { Text id; int64_t count = 0; };
std::vector<Stack> inventory_list();       // in the order of the catalogue
int64_t owned(const Text& id);
int64_t unopened_packs();
void add_item(const Text& id, int64_t n = 1);
bool take_item(const Text& id, int64_t n = 1);         // false: there are not as many
Text describe(const Text& id);             // what it does

struct Target { int64_t task = -1, system = -1, body = -1; };          // most goods need none
Text check_use(const Text& id, const Target& target = {});             // "" or the code of the refusal
bool use(const Text& id, const Target& target = {});

Reward gains(const Text& id);              // what using one brings
bool kept_for_good(const Text& id);        // it is a slot or a coat, and the player has it already

// Buying, for dark matter or for resources.
Record price(const Text& id, Pay pay);
int64_t left_today(const Text& id);        // however it is paid for; -1 without a limit
double capped_spent();                     // dark matter that went on supplies today
double capped_most();                      // and how much may
Text check_buy(const Text& id, Pay pay);
Text bought(const Text& id, Pay pay);      // the id under which it lies in the bag
Text buy(const Text& id, Pay pay);         // the first reason why not, "" when it was bought

double dark_matter();
void add_dark_matter(double amount);       // a negative amount takes it

// Effects.
double effect_remaining(const Text& effect);           // seconds
double until_next_end();                               // whole seconds in which none of them ends; infinite when none runs
bool shield_active(Place colony = {});                 // one shield covers every colony
bool vessa_shield_active();
int64_t colony_slots_bonus();
double speed_factor(const Text& kind);     // of the duration of tasks of this kind, at most 1
void advance();

// Speeding up what is under way.
Record task_groups();                      // "build" and others -> {kinds, prefixes} of their tasks
Text group_of(const Text& kind);           // "" when such tasks cannot be sped up
Clock::Task find_task(int64_t id);              // empty when it has ended
Text subject_of(const Clock::Task& task);       // "Sun field"; "" where the task names nothing
Text task_name(const Clock::Task& task);        // "Building #12: Sun field"

// The daily find: the same for everybody, and better on every day in a row.
Text check_daily();                        // "", "claimed" or "no_game"
double daily_seconds_left();               // until the next one
int64_t daily_streak();                    // the day in a row that today's find is
int64_t longest_streak();                  // finds grow until then
Reward claim_daily();                      // empty when refused

}

template <> inline constexpr std::array WORDS<ShopLogic::Use>{"", "reduce", "finish", "haste", "shield", "teleport", "plasma", "plasma_gen",
                                                              "resources", "income", "slot", "pack", "unlock"};
template <> inline constexpr std::array WORDS<ShopLogic::Leap>{"", "orbit", "system", "recall"};
