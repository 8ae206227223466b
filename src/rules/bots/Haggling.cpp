// A negotiation: the captain names terms, comes towards the player step by step, and leaves when pushed too far.
#include "base/clock.h"
#include "base/numbers.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/BotWorld.h"
#include "rules/bots/Wording.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"

using BotTrade::value;

namespace {

constexpr double LAPSES = 1800;                        // seconds
constexpr int64_t MOST_REFUSALS = 3;
constexpr double STEP = 0.05, TOO_FAR = 0.03, AT_LIMIT = 0.005, CLOSE = 0.03;

enum class Role : uint8_t { None, Buy, Sell, Swap };   // of the player
constexpr std::array ROLES{"", "buy", "sell", "swap"};

// {state, role, give, get, q, stall, t}; empty when nothing is talked about. State: "anchor", "concede", "fixed".
Record talks_with(const Text& captain) {
    Record talks = BotMemory::peer(captain).record("trade");
    if (!talks.empty() && wall::now() - talks.real("t") > LAPSES) talks.clear();
    return talks;
}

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

bool arrives(int64_t amount) { return BotTrade::net_of(amount) > 0; }      // of a single one the fee leaves nothing

// "230 is too much" names what was offered, and doesn't agree to it.
bool complains(std::string_view normed) {
    return Wording::has_any_word(normed, {
        "too", "much", "lot", "less", "lower", "cheaper", "expensive", "pricey", "robbery", "more", "enough", "only", "no", "why",
        "дорого", "дороговато", "много", "многовато", "мало", "маловато", "меньше", "больше", "дешевле", "грабеж", "нет", "почему"});
}


class Talks {
public:
    Talks(const Captain& captain, const Analysis& message, const Record& stock, int64_t seed)
        : id_(captain.id), arch_(captain.arch), temper_(BotTrade::temper_of(arch_)), intent_(message.intent), named_(message.extract),
          about_amount_(message.about_amount), complains_(message.denies || complains(message.norm)), stock_(stock), seed_(seed),
          state_(talks_with(id_)), role_(named(ROLES, state_.text("role"), Role::None)),
          terms_{Goods::of(state_.record("give")), Goods::of(state_.record("get"))} {}

    TradePlan plan() {
        const bool fixed = is_fixed(), haggling = !state_.empty() && !fixed;
        if (Names{"T_CANCEL_DEAL", "T_REFUSE", "SYS_NO"}.contains(intent_)) {
            if (!haggling && !fixed) return {};
            BotTrade::end_talks(id_);
            return answer(TradePlan::Cancel, {"T_CANCEL_DEAL"});
        }
        if (Names{"T_ACCEPT", "SYS_YES", "T_CONFIRM_DEAL"}.contains(intent_)) return haggling || fixed ? fix() : TradePlan();
        const Role role = wanted_role();
        const bool wants_payment = intent_ == "T_BUY_RESOURCE" && about_amount_ && buys() && named_.res == payment().res;
        if (!haggling || wants_payment) return open(role);

        if (named_.res == payment().res && named_.res2 == cargo().res) {       // "230 metal for 10 plasma"
            std::swap(named_.res, named_.res2);
            std::swap(named_.amount, named_.price);
        }
        // A number is a price, unless it counts the cargo: "how about 50?", "30 water", but "make it 200 metal".
        const bool pushes = intent_ == "T_COUNTER" || intent_ == "T_ULTIMATUM", of_cargo = named_.res == cargo().res;
        const bool of_payment = named_.res.empty() || (named_.res == payment().res && (buys() || role == Role::None));
        const bool other_payment = !named_.res2.empty() && named_.res2 != payment().res;       // "10 plasma for 300 water"
        if (other_payment && (of_cargo || of_payment)) return open(of_cargo ? role_ : role);
        if (named_.amount && !named_.price && !of_cargo && of_payment) named_.price = named_.amount;
        const bool same_cargo = !of_cargo || named_.amount.value_or(cargo().amount) == cargo().amount;
        const bool takes_it = intent_ == "T_BUY_RESOURCE" && buys() && of_cargo && !named_.price;
        if ((takes_it || named_.price == payment().amount) && same_cargo && (of_cargo || of_payment)) {    // he repeats what was offered
            if (!complains_) return fix();
            named_.price = {};
            return haggle();
        }
        if (named_.price && (of_cargo || of_payment)) return haggle();
        if (pushes && of_cargo && named_.amount) return open(role_);
        if (pushes && BotTrade::tradable(named_.res)) {        // "how about water?"
            named_.res2 = std::exchange(named_.res, cargo().res);
            named_.amount = cargo().amount;
            return open(role_);
        }
        return pushes ? haggle() : open(role);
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
        plan.give = terms_.give;
        plan.get = terms_.get;
        plan.sells = buys();
        return plan;
    }

    Role wanted_role() const {
        if (Names{"T_BUY_RESOURCE", "T_PRICE_ASK", "T_RATE_ASK", "T_BULK"}.contains(intent_)) return Role::Buy;
        if (intent_ == "T_SELL_RESOURCE") return Role::Sell;
        if (intent_ != "T_OFFER") return Role::None;
        if (!named_.res2.empty()) return Role::Swap;
        return named_.amount.value_or(0) > 0 && !named_.price ? Role::Sell : Role::Buy;
    }

    bool is_fixed() const { return state_.text("state") == "fixed"; }
    bool buys() const { return role_ == Role::Buy; }
    const Goods& cargo() const { return buys() ? terms_.get : terms_.give; }
    const Goods& payment() const { return buys() ? terms_.give : terms_.get; }

    void store(const char* state) {
        const Text role = ROLES[size_t(role_)];
        state_.set("state", state);
        state_.set("role", role);
        state_.set("give", terms_.give.stored());
        state_.set("get", terms_.get.stored());
        state_.set("q", BotTrade::quality(terms_));
        state_.set("stall", 0);
        state_.set("t", wall::now());
        BotMemory::set_offer(id_, terms_, role);
    }


    // --- opening

    TradePlan open(Role role) {
        if (role == Role::None) return {};
        if (BotTrade::deals_left() == 0) return refuse_for("limit_day");
        if (!named_.res.empty() && !BotTrade::tradable(named_.res)) return answer(TradePlan::Refuse, {"T_REFUSE"});
        if (role == Role::Swap && !BotTrade::tradable(named_.res2)) return answer(TradePlan::Refuse, {"T_REFUSE"});
        if (named_.res.empty()) return {};
        const Terms offer = BotWorld::standing_offer(id_).offer;
        const bool taken = takes(offer, role);
        const Text& wanted = taken ? offer.get.res : role == Role::Buy ? named_.res : named_.res2;
        if (role != Role::Sell && stock_.whole(wanted) < BotTrade::least_amount()) return out_of(wanted);

        role_ = taken ? Role::Buy : role;
        terms_ = taken ? offer : buys() ? buying() : selling();
        if (terms_.give.res.empty() || terms_.get.res.empty()) return answer(TradePlan::NoStock, {"T_REFUSE"});
        scale();

        // The price can be told before the player has room, or all that it takes.
        const Text error = BotTrade::check(terms_, arch_, stock_);
        if (!error.empty() && error != "full" && !(error == "no_stock" && buys())) return refuse_for(error);
        if (!arrives(terms_.give.amount) || !arrives(terms_.get.amount)) return answer(TradePlan::Refuse, {"T_REFUSE"});
        store("anchor");
        return with_terms(TradePlan::Offer, "T_OFFER");
    }

    // "80 plasma for 1800 metal" sells plasma, unless the captain has just said so himself.
    bool takes(const Terms& offer, Role role) const {
        const auto& [give, get] = offer;
        const Goods first = {named_.res, named_.amount.value_or(0)}, then = {named_.res2, named_.price.value_or(0)};
        if (role == Role::Swap) return (first == get && then == give) || (first == give && then == get);
        return role == Role::Buy && first.res == get.res && (!named_.amount || first == get) && (then.res.empty() || then.res == give.res);
    }

    static TradePlan out_of(const Text& res) {
        TradePlan plan = answer(TradePlan::NoStock, {"T_NO_STOCK"});
        plan.get.res = res;
        return plan;
    }

    TradePlan refuse_for(const Text& error) const {
        if (error == "no_stock") return answer(TradePlan::Limit, {"T_SHORT"});
        if (error == "bot_stock") return out_of(terms_.get.res);
        if (error == "limit_day") return answer(TradePlan::Limit, {"T_FEE_LIMIT"}, {"лимит", "limit"});
        if (error == "volume") return answer(TradePlan::Limit, {"T_FEE_LIMIT"}, {"объём", "volume"});
        return answer(TradePlan::Refuse, {"T_REFUSE"});
    }

    int64_t amount_or(double held) const {
        const int64_t usual = std::max(to_whole(held) / 5, BotTrade::least_amount());
        return named_.amount.value_or(std::min(usual, BotTrade::volume_limit(named_.res, arch_)));
    }

    Terms buying() const {
        const Goods get = {named_.res, rounded(double(amount_or(stock_.real(named_.res))))};
        const double worth = double(named_.amount.value_or(100)) * value(get.res);
        const Text pays = BotTrade::tradable(named_.res2) ? named_.res2 : best_payer(get, 0.6 * worth);
        return {{pays, price_of(get, pays)}, get};
    }

    Terms selling() const {
        const int64_t amount = amount_or(Sim::get_resource(named_.res));
        const Goods give = {named_.res, rounded(double(amount))};
        Record means;
        for (auto [res, held] : stock_)
            if (arrives(price(give, res, temper_.opens))) means.set(res, held);
        const Text pays = BotTrade::tradable(named_.res2) ? named_.res2
                        : BotTrade::best_seller(means, 0.5 * double(amount) * value(give.res), give.res);
        return {give, {pays, price(give, pays, temper_.opens)}};
    }

    int64_t price_of(const Goods& get, const Text& in) const { return price(get, in, 1 / std::max(temper_.opens, 0.05)); }

    // What the player has most of, by how full the storage is.
    Text best_payer(const Goods& get, double worth) const {
        Text best;
        double fullest = -1;
        for (auto [res, each] : BotTrade::values()) {
            const double cap = StorageLogic::cap(res), held = Sim::get_resource(res);
            if (res == get.res || !BotTrade::tradable(res) || cap <= 0 || !arrives(price_of(get, res))) continue;
            if (held * each.real() < 1.1 * worth || held / cap <= fullest) continue;
            fullest = held / cap;
            best = res;
        }
        return !best.empty() ? best : get.res == "metal" ? Text("water") : Text("metal");
    }

    void scale() {
        auto& [give, get] = terms_;
        double share = 1;
        auto hold_to = [&share](int64_t amount, int64_t most) {
            if (most > 0 && amount > most) share = std::min(share, double(most) / double(amount));
        };
        hold_to(give.amount, BotTrade::volume_limit(give.res, arch_));
        hold_to(get.amount, BotTrade::volume_limit(get.res, arch_));
        if (!buys()) hold_to(give.amount, to_whole(Sim::get_resource(give.res)));
        hold_to(get.amount, stock_.whole(get.res));
        if (share == 1) return;
        for (Goods* side : {&give, &get}) side->amount = rounded_down(double(side->amount) * share);
        get.amount = std::min(get.amount, price(give, get.res, temper_.limit));        // what was rounded off isn't paid
    }


    // --- and on

    TradePlan haggle() {
        auto& [give, get] = terms_;
        const double now = state_.real("q", temper_.opens);
        std::optional<double> wish;                        // the quality that the player asks for
        if (named_.price.value_or(0) > 0)
            wish = BotTrade::quality(buys() ? Terms{{give.res, *named_.price}, get} : Terms{give, {get.res, *named_.price}});
        state_.set("t", wall::now());
        if (now >= temper_.limit - AT_LIMIT) return refuse(TradePlan::Limit);
        if (wish && *wish > temper_.limit + TOO_FAR) return refuse(TradePlan::Refuse);

        const double target = std::min(wish.value_or(temper_.limit), temper_.limit);
        double next = std::min(target, now + std::max(STEP, 0.5 * (target - now)));
        if (next > target - CLOSE) next = target;
        const int64_t asked = give.amount, offered = get.amount;
        if (buys()) give.amount = price(get, give.res, 1 / std::max(next, 0.05));
        else get.amount = std::min(price(give, get.res, next), std::max(offered, most_paid()));
        const bool same = give.amount == asked && get.amount == offered;       // no unit to split, or no more to pay with
        if (same || !arrives(give.amount) || !arrives(get.amount)) return refuse(TradePlan::Limit);
        store("concede");
        return with_terms(TradePlan::Concede, "T_CONCEDE");
    }

    int64_t most_paid() const {
        const Text& res = terms_.get.res;
        return rounded_down(double(std::min(stock_.whole(res), BotTrade::volume_limit(res, arch_))));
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
        if (is_fixed() && fresh) return answer(TradePlan::Remind, {});
        if (const Text error = BotTrade::check(terms_, arch_, stock_); !error.empty() && error != "full") return refuse_for(error);

        TradePlan plan = with_terms(TradePlan::Fix, "T_CONFIRM_DEAL");
        plan.action = BotTrade::new_action(BotTrade::DealKind::Trade, id_, seed_);
        plan.action.set("give", terms_.give.stored());
        plan.action.set("get", terms_.get.stored());
        plan.action.set("net", BotTrade::net_of(terms_.get.amount));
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
    bool about_amount_, complains_;
    Record stock_;
    int64_t seed_;
    Record state_;
    Role role_;
    Terms terms_;
};

}


bool BotTrade::in_talks(const Text& captain) { return !talks_with(captain).empty(); }

void BotTrade::end_talks(const Text& captain) { talks_with(captain).clear(); }

void BotTrade::postpone(const Text& captain, Record action, double from, double to) {
    for (Record offer : {action, BotMemory::peer(captain).record("trade")})
        if (offer.real("t") >= from) offer.set("t", to);
}

TradePlan BotTrade::plan(const Captain& captain, const Analysis& message, const Record& stock, int64_t seed) {
    return Talks(captain, message, stock, seed).plan();
}

Text BotTrade::amount_text(const Goods& goods, Language language) {
    return fmt("%d %s", goods.amount, BotData::res_name(goods.res, language, "gen"));
}

Text BotTrade::fix_text(const Record& action, Language language, int64_t seed) {
    const Deal deal(action);
    return ::fill(fixed_line("terms", language, seed),
                  {{"give", amount_text(deal.give, language)}, {"get", amount_text(deal.get, language)},
                   {"net", amount_text({deal.get.res, deal.arrives}, language)}, {"fee", deal.fee}});
}
