// Captains trade with the player, haggle, give and lend. What goes and what comes is always seen from the player.
#pragma once
#include "rules/bots/BotBrain.h"
#include "rules/bots/BotVoice.h"

// What a captain makes of a message about trade.
struct TradePlan {
    enum Kind { None, Offer, Concede, Limit, Refuse, NoStock, Cancel, Fix, Remind };

    Kind kind = None;
    std::vector<Text> intents;                         // to answer with, the best first
    std::vector<std::string_view> must;                // the answer names one of these
    Goods give, get;
    bool sells = true;                                 // the captain; else it buys
    Record action;                                     // to be confirmed by the player

    bool has_terms() const { return kind == Offer || kind == Concede; }
    void tell(SlotValues& values) const;               // the terms, as the captain would name them
};

namespace BotTrade {

// The rules: data/bots/trade.json.
double fee();                                          // share that each side loses on the way
double volume_share();                                 // of the player's storage, at once
int64_t deals_per_day();
Record gift_rules();                                   // {bot_cap_share, player_cap_share, bot_max, max, min, bot_every_days, ...}
Record letter_rules();                                 // {quiet_first_s, per_game_day}: how often captains write first
bool tradable(const Text& res);
double value(const Text& res);                         // of one unit; 0 for what nobody trades
int64_t volume_limit(const Text& res, Arch arch = Arch::Any);
int64_t deals_left();                                  // today, counted in UTC
int64_t net_of(int64_t gross);
double quality(const Goods& give, const Goods& get);   // the player's share of what would be fair
int64_t fair_amount(const Goods& give, const Text& get);
Text check(const Goods& give, const Goods& get, Arch arch, const Record& stock);     // "" or a code of `bots.err`
Text best_seller(const Record& stock, double worth, const Text& skip = {});           // what a captain can spare best
int64_t gift_amount(const Text& res, bool from_captain);

// Haggling, one negotiation with each captain.
Record state(const Text& captain);                     // {state, stall, q, give, get, role, t, fixed_id}
bool in_talks(const Text& captain);
void end_talks(const Text& captain);
TradePlan plan(const Record& captain, const Analysis& message, const Record& stock, int64_t seed);
Text fix_text(const Record& action, Language language, int64_t seed);
Text amount_text(const Goods& goods, Language language);

// What the player confirms by a button: {kind, id, state, t, bot, ...}. The kinds are trade, gift_out, gift_in and loan.
Record new_action(const char* kind, const Text& captain, int64_t seed, const Goods& goods = {});
bool is_open(Record action);                           // it goes cold after a quarter of an hour
Text settle(const Record& captain, Record action);     // pays and delivers, once; "" or the code of what stood in the way

// What trades have added to the captain's own stock, and taken from it.
Record stock_change(const Text& captain);

}
