// The shop: goods, what the player owns of them, their effects, and faster tasks.
// Owner of the sections `shop`, `inventory`, `unlocks` and `effects`.
#pragma once
#include "base/catalogue.h"

namespace ShopLogic {

constexpr const char* SHIELD_PLANET = "shield_planet";
constexpr const char* SHIELD_VESSA = "shield_vessa";
constexpr const char* HASTE = "haste";
constexpr const char* PLASMA_GEN = "plasma_gen";

Catalogue& catalogue();                     // data/shop.json
Record shop();
Record inventory();                        // item -> count
Record unlocks();                          // "skin:forge" -> true

// Goods.
Record item(const Text& id);
bool exists(const Text& id);
Text item_name(const Text& id);
Record effect_of(const Text& id);
List inventory_list();                     // {id, count}, in the order of the catalogue
int64_t owned(const Text& id);
int64_t unopened_packs();
void add_item(const Text& id, int64_t n = 1);
bool take_item(const Text& id, int64_t n = 1);         // false: there are not as many
Text describe(const Text& id);             // what it does
Text amounts(const Record& resources);     // "150 Metal, 100 Water"

// A target is {task}, {system, body} or {system}; most goods need none.
Text check_use(const Text& id, const Record& target = {});             // "" or the code of the refusal
bool use(const Text& id, const Record& target = {});
Record gains(const Text& id);              // {items, resources}: what using one brings
void receive(const Record& gains);
bool has_slot(const Text& id);             // it is a slot, and the player has it already

// Buying, for dark matter or for resources.
enum class Pay { DarkMatter, Resources };
Record price(const Text& id, Pay pay);     // empty when it is not sold for that
int64_t left_today(const Text& id);        // however it is paid for; -1 without a limit
double capped_spent();                     // dark matter that went on supplies today
double capped_most();                      // and how much may
Text check_buy(const Text& id, Pay pay);
Text buy(const Text& id, Pay pay);         // the first reason why not, "" when it was bought

double dark_matter();
void add_dark_matter(double amount);       // a negative amount takes it

// Effects.
double effect_remaining(const Text& effect);           // seconds
double income_amount(const Text& id);      // what a share of the income pays now
bool shield_active(const Text& colony_key = {});       // one shield covers every colony
bool vessa_shield_active();
int64_t colony_slots_bonus();
double speed_factor(const Text& kind);     // of the duration of tasks of this kind, at most 1
void advance();

// Speeding up what is under way.
Text group_of(const Text& kind);           // "" when such tasks cannot be sped up
Record find_task(int64_t id);
Text task_name(const Record& task);

// The daily find: the same for everybody, and better on every day in a row.
Text check_daily();                        // "", "claimed" or "no_game"
int64_t daily_streak();                    // the day in a row that today's find is
double daily_seconds_left();               // until the next one, at 00:00 UTC
Record claim_daily();                      // {items, resources} that were given; empty when refused

}
