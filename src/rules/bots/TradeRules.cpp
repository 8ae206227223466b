// What may be traded, how much at once, and for what.
#include "base/catalogue.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotTrade.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"

namespace {

Catalogue rules("data/bots/trade.json");

Record gift_rules() { return rules().record("gift"); }

}


double BotTrade::fee() { return rules().real("fee", 0.3); }
double BotTrade::volume_share() { return rules().real("volume_share", 0.1); }
int64_t BotTrade::deals_per_day() { return rules().whole("max_deals_per_day", 3); }
Record BotTrade::letter_rules() { return rules().record("dm_budget"); }

double BotTrade::action_seconds() { return rules().real("action_ttl_s", 900); }
int64_t BotTrade::least_amount() { return rules().whole("min_amount", 10); }

BotTrade::Temper BotTrade::temper_of(Arch arch) {
    const Record own = rules().record("arch").record(word_of(arch));
    return {own.real("open_q", Temper().opens), own.real("limit_q", Temper().limit)};
}

bool BotTrade::tradable(const Text& res) { return value(res) > 0 && !rules().list("excluded").has(res); }

Record BotTrade::values() { return rules().record("value"); }
double BotTrade::value(const Text& res) { return values().real(res); }

int64_t BotTrade::volume_limit(const Text& res, Arch arch) {
    const double share = std::min(volume_share(), rules().record("arch").record(word_of(arch)).real("volume_share", 1));
    return to_whole(std::floor(std::max(StorageLogic::cap(res), 0.0) * share));
}

int64_t BotTrade::deals_left() {
    const Record counted = BotMemory::section().record("trade");
    const int64_t today = counted.whole("day") == utc_day(wall::now()) ? counted.whole("n") : 0;
    return std::max<int64_t>(0, deals_per_day() - today);
}

int64_t BotTrade::net_of(int64_t gross) { return to_whole(std::floor(double(gross) * (1 - fee()) + 1e-9)); }

int64_t BotTrade::fair_amount(const Goods& give, const Text& get) {
    return value(get) > 0 ? to_whole(double(give.amount) * value(give.res) / value(get)) : 0;
}

double BotTrade::quality(const Terms& terms) {
    const double given = double(terms.give.amount) * value(terms.give.res);
    return given > 0 ? double(terms.get.amount) * value(terms.get.res) / given : 0;
}

Text BotTrade::check(const Terms& terms, Arch arch, const Record& stock) {
    const auto& [give, get] = terms;
    if (give.res.empty() || get.res.empty() || give.res == get.res || give.amount <= 0 || get.amount <= 0) return "bad";
    if (!tradable(give.res) || !tradable(get.res)) return "protected";
    if (deals_left() == 0) return "limit_day";
    if (give.amount > volume_limit(give.res, arch) || get.amount > volume_limit(get.res, arch)) return "volume";
    if (Sim::get_resource(give.res) < double(give.amount)) return "no_stock";
    if (StorageLogic::room(get.res) < double(net_of(get.amount))) return "full";
    return stock.whole(get.res) < get.amount ? "bot_stock" : "";
}

Text BotTrade::best_seller(const Record& stock, double worth, const Text& skip) {
    Text best;
    double most = 0;
    for (auto [res, amount] : stock) {
        const double here = amount.real() * value(res);
        if (res == skip || !tradable(res) || here < worth || here <= most) continue;
        most = here;
        best = res;
    }
    return best;
}

int64_t BotTrade::gift_amount(const Text& res, bool from_captain) {
    const Record gift = gift_rules();
    const double share = gift.real(from_captain ? "bot_cap_share" : "player_cap_share", 0.02);
    const int64_t amount = to_whole(std::floor(StorageLogic::cap(res) * share));
    return amount < gift.whole("min", 10) ? 0 : std::min(amount, gift.whole(from_captain ? "bot_max" : "max", 60));
}

bool BotTrade::is_generous(Arch arch) { return gift_rules().list("bot_archs").has(word_of(arch)); }

bool BotTrade::may_give() {
    const Record gift = gift_rules(), last = BotMemory::world();
    const bool in_this_game = last.whole("gift_game") == Sim::seed();      // each counts its days anew
    const bool lately = in_this_game && Clock::day() - last.whole("gift_day") < gift.whole("bot_every_days", 4);
    return Clock::day() <= gift.whole("newbie_days", 7) && !lately;
}
