// Captains trade with the player, haggle, give and lend. What goes and what comes is always seen from the player.
#pragma once
#include "rules/bots/BotBrain.h"
#include "rules/bots/BotVoice.h"
#include "rules/social/People.h"

// What a captain makes of a message about trade.
struct TradePlan : Terms {
    enum Kind { None, Offer, Concede, Limit, Refuse, NoStock, Cancel, Fix, Remind };

    Kind kind = None;
    std::vector<Text> intents;                         // to answer with, the best first
    std::vector<std::string_view> must;                // the answer names one of these
    bool sells = true;                                 // the captain; else it buys
    Record action;                                     // to be confirmed by the player

    bool has_terms() const { return kind == Offer || kind == Concede; }
};

namespace BotTrade {

// The rules: data/bots/trade.json.
struct Temper {                                        // the player's share of a fair price, at first and at most
    double opens = 0.8, limit = 0.94;
};
Temper temper_of(Arch arch);
int64_t least_amount();
double action_seconds();                               // that an offer stands
double fee();                                          // share that each side loses on the way
double volume_share();                                 // of the player's storage, at once
int64_t deals_per_day();
Record letter_rules();                                 // {quiet_first_s, per_game_day}: how often captains write first
bool tradable(const Text& res);
Record values();                                       // resource -> worth of one unit
double value(const Text& res);                         // 0 for what nobody trades
int64_t volume_limit(const Text& res, Arch arch = Arch::Any);
int64_t deals_left();                                  // today, counted in UTC
int64_t net_of(int64_t gross);
double quality(const Terms& terms);                    // the player's share of what would be fair
int64_t fair_amount(const Goods& give, const Text& get);
Text check(const Terms& terms, Arch arch, const Record& stock);         // "" or a code of `bots.err`
Text best_seller(const Record& stock, double worth, const Text& skip = {});           // what a captain can spare best
int64_t gift_amount(const Text& res, bool from_captain);
bool is_generous(Arch arch);
bool may_give();                                       // captains help newcomers, but not every day

// Haggling, one negotiation with each captain.
bool in_talks(const Text& captain);
void end_talks(const Text& captain);
void postpone(const Text& captain, Record action, double from, double to);      // what was offered since `from` stands from `to` on
TradePlan plan(const Captain& captain, const Analysis& message, const Record& stock, int64_t seed);
Text fix_text(const Record& action, Language language, int64_t seed);
Text amount_text(const Goods& goods, Language language);

// What the player confirms by a button: {kind, id, state, t, bot, ...}, kept with the letter.
enum class DealKind : uint8_t { Trade, GiftOut, GiftIn, Loan };
enum class DealState : uint8_t { Open, Done, Declined, Expired };
Record new_action(DealKind kind, const Text& captain, int64_t seed, const Goods& goods = {});
void follow(Record action);                            // after a quarter of an hour it is cold
bool is_open(const Record& action);
Text settle(const Captain& captain, Record action);    // pays and delivers, once; "" or the code of what stood in the way
void end(Record action, DealState state);

// What changes hands by it. The fee is lost on the way to either side.
struct Deal : Terms {                                  // as the sides send it
    DealKind kind;
    DealState state;
    int64_t arrives = 0, fee = 0;                      // of `get`; in per cent

    explicit Deal(const Record& action);
};

// What trades have added to the captain's own stock, and taken from it.
Record stock_change(const Text& captain);

}

template <> inline constexpr std::array WORDS<BotTrade::DealKind>{"trade", "gift_out", "gift_in", "loan"};
template <> inline constexpr std::array WORDS<BotTrade::DealState>{"open", "done", "declined", "expired"};
