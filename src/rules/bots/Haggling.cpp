// A negotiation: the captain names terms, comes towards the player step by step, and leaves when pushed too far.
#include "base/clock.h"
#include "base/numbers.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotTrade.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"

#include <set>

using BotTrade::goods_of, BotTrade::stored, BotTrade::value;
using Names = std::set<std::string_view>;

namespace {

constexpr double LAPSES = 1800;                        // seconds
constexpr int64_t MOST_REFUSALS = 3;
constexpr double STEP = 0.05, TOO_FAR = 0.03, AT_LIMIT = 0.005, CLOSE = 0.03;

// Amounts as people name them: 125, 310, 1050.
int64_t rounded(double amount) {
    const int64_t near = nearest_whole(amount);
    auto to = [&](int64_t step) { return nearest_whole(double(near) / double(step)) * step; };
    return near < 40 ? std::max<int64_t>(near, 1) : near < 200 ? to(5) : near < 1000 ? to(10) : to(50);
}

int64_t rounded_down(double amount) {
    const int64_t whole = std::max<int64_t>(1, to_whole(amount)), step = whole < 40 ? 1 : whole < 200 ? 5 : whole < 1000 ? 10 : 50;
    return whole / step * step;
}

int64_t price(const Goods& goods, const Text& in, double share) {
    return value(in) > 0 ? rounded(double(goods.amount) * value(goods.res) / value(in) * share) : 0;
}


class Talks {
public:
    Talks(const Record& captain, const Analysis& message, const Record& stock, int64_t seed)
        : id_(captain.text("public_id")), arch_(arch_named(captain.text("arch"))), temper_(BotTrade::temper_of(arch_)),
          intent_(message.intent), named_(message.extract), stock_(stock), seed_(seed), state_(BotTrade::state(id_)) {}

    TradePlan plan() {
        const Text now = state_.text("state");
        const bool haggling = now == "anchor" || now == "concede", fixed = now == "fixed";
        if (Names{"T_CANCEL_DEAL", "T_REFUSE", "SYS_NO"}.contains(intent_)) {
            if (!haggling && !fixed) return {};
            BotTrade::end_talks(id_);
            return answer(TradePlan::Cancel, {"T_CANCEL_DEAL"});
        }
        if (Names{"T_ACCEPT", "SYS_YES", "T_CONFIRM_DEAL"}.contains(intent_)) return haggling || fixed ? fix() : TradePlan();
        const Text role = wanted_role();
        if (!haggling) return role.empty() ? TradePlan() : open(role);

        // A number is a price, unless it counts the cargo: "how about 50?", "30 water", but "make it 200 metal".
        const bool pushes = intent_ == "T_COUNTER" || intent_ == "T_ULTIMATUM", of_cargo = named_.res == cargo();
        if (named_.amount && !named_.price && !of_cargo && (named_.res.empty() || named_.res == payment())) named_.price = named_.amount;
        if (named_.price && (named_.res.empty() || of_cargo || named_.res == payment())) return haggle();
        if (pushes && of_cargo && named_.amount) return open(state_.text("role"));
        if (pushes && BotTrade::tradable(named_.res)) {        // "how about water?"
            named_.res2 = named_.res;
            named_.res = cargo();
            named_.amount = goods_of(state_.record(state_.text("role") == "buy" ? "get" : "give")).amount;
            return open(state_.text("role"));
        }
        return pushes ? haggle() : role.empty() ? TradePlan() : open(role);
    }

private:
    static TradePlan answer(TradePlan::Kind kind, std::vector<Text> intents, std::vector<std::string_view> must = {}) {
        TradePlan plan;
        plan.kind = kind;
        plan.intents = std::move(intents);
        plan.must = std::move(must);
        return plan;
    }

    TradePlan with_terms(TradePlan::Kind kind, const char* intent) const {
        TradePlan plan = answer(kind, {intent});
        plan.give = goods_of(state_.record("give"));
        plan.get = goods_of(state_.record("get"));
        plan.sells = state_.text("role") == "buy";
        return plan;
    }

    // What the player does: buy, sell, or swap one thing for another.
    Text wanted_role() const {
        if (Names{"T_BUY_RESOURCE", "T_PRICE_ASK", "T_RATE_ASK", "T_BULK"}.contains(intent_)) return "buy";
        if (intent_ == "T_SELL_RESOURCE") return "sell";
        if (intent_ != "T_OFFER") return "";
        if (!named_.res2.empty()) return "swap";
        return named_.amount.value_or(0) > 0 && !named_.price ? "sell" : "buy";
    }

    Text cargo() const { return state_.record(state_.text("role") == "buy" ? "get" : "give").text("res"); }
    Text payment() const { return state_.record(state_.text("role") == "buy" ? "give" : "get").text("res"); }

    void store(const char* state, const Goods& give, const Goods& get, const Text& role) {
        state_.set("state", state);
        state_.set("role", role);
        state_.set("give", stored(give));
        state_.set("get", stored(get));
        state_.set("q", BotTrade::quality(give, get));
        state_.set("stall", 0);
        state_.set("t", wall::now());
        BotMemory::set_offer(id_, {{"give", stored(give)}, {"get", stored(get)}}, role);
    }


    // --- opening

    TradePlan open(const Text& role) {
        if (BotTrade::deals_left() == 0) return refuse_for("limit_day");
        if (!named_.res.empty() && !BotTrade::tradable(named_.res)) return answer(TradePlan::Refuse, {"T_REFUSE"});
        if (role == "swap" && !BotTrade::tradable(named_.res2)) return answer(TradePlan::Refuse, {"T_REFUSE"});
        if (named_.res.empty()) return {};
        if (role == "buy" && stock_.whole(named_.res) < BotTrade::least_amount()) return refuse_for("bot_stock");

        Goods give, get;
        if (role == "buy") buying(give, get);
        else selling(give, get);
        if (give.res.empty() || get.res.empty()) return answer(TradePlan::NoStock, {"T_REFUSE"});
        scale(give, get, role);

        // The price can be told before the player has room, or all that it takes.
        const Text error = BotTrade::check(give, get, arch_, stock_);
        if (!error.empty() && error != "full" && !(error == "no_stock" && role == "buy")) return refuse_for(error);
        store("anchor", give, get, role);
        return with_terms(TradePlan::Offer, "T_OFFER");
    }

    static TradePlan refuse_for(const Text& error) {
        if (error == "no_stock") return answer(TradePlan::Limit, {"T_SHORT"});
        if (error == "bot_stock") return answer(TradePlan::NoStock, {"T_NO_STOCK"});
        if (error == "limit_day") return answer(TradePlan::Limit, {"T_FEE_LIMIT"}, {"лимит", "limit"});
        if (error == "volume") return answer(TradePlan::Limit, {"T_FEE_LIMIT"}, {"объём", "volume"});
        return answer(TradePlan::Refuse, {"T_REFUSE"});
    }

    int64_t amount_or(double held) const {
        const int64_t usual = std::max(to_whole(held) / 5, BotTrade::least_amount());
        return named_.amount.value_or(std::min(usual, BotTrade::volume_limit(named_.res, arch_)));
    }

    void buying(Goods& give, Goods& get) const {
        get = {named_.res, amount_or(stock_.real(named_.res))};
        const double worth = double(named_.amount.value_or(100)) * value(get.res);
        give.res = BotTrade::tradable(named_.res2) ? named_.res2 : best_payer(get.res, 0.6 * worth);
        get.amount = rounded(double(get.amount));
        give.amount = price(get, give.res, 1 / std::max(temper_.opens, 0.05));
    }

    void selling(Goods& give, Goods& get) const {
        give = {named_.res, amount_or(Sim::get_resource(named_.res))};
        get.res = BotTrade::tradable(named_.res2) ? named_.res2
                                                  : BotTrade::best_seller(stock_, 0.5 * double(give.amount) * value(give.res), give.res);
        give.amount = rounded(double(give.amount));
        get.amount = price(give, get.res, temper_.opens);
    }

    // What the player has most of, by how full the storage is.
    static Text best_payer(const Text& skip, double worth) {
        Text best;
        double fullest = -1;
        for (auto [res, each] : BotTrade::values()) {
            const double cap = StorageLogic::cap(res), held = Sim::get_resource(res);
            if (res == skip || !BotTrade::tradable(res) || cap <= 0 || held * each.real() < 1.1 * worth || held / cap <= fullest) continue;
            fullest = held / cap;
            best = res;
        }
        return !best.empty() ? best : skip == "metal" ? Text("water") : Text("metal");
    }

    void scale(Goods& give, Goods& get, const Text& role) const {
        double share = 1;
        auto hold_to = [&share](int64_t amount, int64_t most) {
            if (most > 0 && amount > most) share = std::min(share, double(most) / double(amount));
        };
        hold_to(give.amount, BotTrade::volume_limit(give.res, arch_));
        hold_to(get.amount, BotTrade::volume_limit(get.res, arch_));
        if (role != "buy") hold_to(give.amount, to_whole(Sim::get_resource(give.res)));
        hold_to(get.amount, stock_.whole(get.res));
        if (share == 1) return;
        for (Goods* side : {&give, &get}) side->amount = rounded_down(double(side->amount) * share);
    }


    // --- and on

    TradePlan haggle() {
        Goods give = goods_of(state_.record("give")), get = goods_of(state_.record("get"));
        const bool buys = state_.text("role") == "buy";
        const double now = state_.real("q", temper_.opens);
        std::optional<double> wish;                        // the quality that the player asks for
        if (named_.price.value_or(0) > 0)
            wish = buys ? BotTrade::quality({give.res, *named_.price}, get) : BotTrade::quality(give, {get.res, *named_.price});
        state_.set("t", wall::now());
        if (now >= temper_.limit - AT_LIMIT) return refuse(TradePlan::Limit);
        if (wish && *wish > temper_.limit + TOO_FAR) return refuse(TradePlan::Refuse);

        const double target = std::min(wish.value_or(temper_.limit), temper_.limit);
        double next = std::min(target, now + std::max(STEP, 0.5 * (target - now)));
        if (next > target - CLOSE) next = target;
        const int64_t asked = give.amount, offered = get.amount;
        if (buys) give.amount = price(get, give.res, 1 / std::max(next, 0.05));
        else get.amount = price(give, get.res, next);
        if (give.amount == asked && get.amount == offered) return refuse(TradePlan::Limit);    // of a few units none can be split
        store("concede", give, get, state_.text("role"));
        return with_terms(TradePlan::Concede, "T_CONCEDE");
    }

    TradePlan refuse(TradePlan::Kind kind) {
        state_.add("stall", 1);
        if (state_.whole("stall") < MOST_REFUSALS) return answer(kind, {"T_REFUSE"});
        BotTrade::end_talks(id_);
        BotMemory::record_grudge(id_);
        return answer(TradePlan::Cancel, {"T_CANCEL_DEAL"});
    }

    TradePlan fix() {
        const bool fresh = wall::now() - state_.real("t") < BotTrade::action_seconds();
        if (state_.text("state") == "fixed" && fresh) return answer(TradePlan::Remind, {});
        const Goods give = goods_of(state_.record("give")), get = goods_of(state_.record("get"));
        if (const Text error = BotTrade::check(give, get, arch_, stock_); !error.empty() && error != "full") return refuse_for(error);

        TradePlan plan = with_terms(TradePlan::Fix, "T_CONFIRM_DEAL");
        plan.action = BotTrade::new_action(BotTrade::DealKind::Trade, id_, seed_);
        plan.action.set("give", stored(give));
        plan.action.set("get", stored(get));
        plan.action.set("net", BotTrade::net_of(get.amount));
        plan.action.set("fee", nearest_whole(BotTrade::fee() * 100));
        state_.set("state", "fixed");
        state_.set("t", wall::now());
        return plan;
    }

    Text id_;
    Arch arch_;
    BotTrade::Temper temper_;
    Text intent_;
    Extract named_;
    Record stock_;
    int64_t seed_;
    Record state_;
};

}


void TradePlan::tell(SlotValues& values) const {
    const Goods& cargo = sells ? get : give;
    values.res = cargo.res;
    values.amount = cargo.amount;
    values.price = sells ? give : get;
}


Record BotTrade::state(const Text& captain) {
    Record state = BotMemory::peer(captain).record("trade");
    if (!state.empty() && wall::now() - state.real("t") > LAPSES) state.clear();
    return state;
}

bool BotTrade::in_talks(const Text& captain) { return !state(captain).empty(); }

void BotTrade::end_talks(const Text& captain) { state(captain).clear(); }

TradePlan BotTrade::plan(const Record& captain, const Analysis& message, const Record& stock, int64_t seed) {
    return Talks(captain, message, stock, seed).plan();
}

Text BotTrade::amount_text(const Goods& goods, Language language) {
    return fmt("%d %s", goods.amount, BotData::res_name(goods.res, language, "gen"));
}

Text BotTrade::fix_text(const Record& action, Language language, int64_t seed) {
    const Goods give = goods_of(action.record("give")), get = goods_of(action.record("get"));
    return ::fill(fixed_line("terms", language, seed),
                  {{"give", amount_text(give, language)}, {"get", amount_text(get, language)},
                   {"net", amount_text({get.res, action.whole("net")}, language)}, {"fee", action.whole("fee")}});
}
