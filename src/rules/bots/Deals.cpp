// What the player has confirmed is paid and delivered.
//
// The wallet lies in the saved game, the captains' side in the profile: two files, and the program may die between them. So
// the game also remembers which actions it has paid, and one that is found open though it was paid is only entered in the books.
#include "base/clock.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/profile/ProfileLogic.h"

namespace {

constexpr double ACTION_LASTS = 900;                   // seconds
constexpr size_t PAID_KEPT = 50;

List paid() { return Sim::state().ensure_record("captains").ensure_list("paid"); }
Text paper_of(const Record& action) { return action.text("bot") + "|" + action.text("id"); }

Goods goods_of(const Record& stored) { return {stored.text("res"), stored.whole("amt")}; }

// What changes hands. The fee is lost on the way to either side.
struct Deal {
    Text kind;
    Goods give, get;                                   // as the sides send them
    int64_t arrives = 0;                               // of `get`

    explicit Deal(const Record& action) : kind(action.text("kind")) {
        if (kind == "trade") {
            give = goods_of(action.record("give"));
            get = goods_of(action.record("get"));
            arrives = BotTrade::net_of(get.amount);
        } else if (kind == "gift_out") {
            give = goods_of(action);
        } else {
            get = goods_of(action);
            arrives = get.amount;
        }
    }

    Text check(const Record& captain) const {
        if (kind == "trade") return BotTrade::check(give, get, arch_named(captain.text("arch")), BotState::stock_of(captain));
        const Goods& goods = kind == "gift_out" ? give : get;
        if (!BotTrade::tradable(goods.res)) return "protected";
        if (goods.amount <= 0) return "bad";
        if (kind == "gift_out" && goods.amount > BotTrade::volume_limit(goods.res)) return "volume";
        return kind != "gift_out" && StorageLogic::room(goods.res) < double(goods.amount) ? "full" : "";
    }

    bool pay() const {
        if (give.amount > 0 && !Sim::spend({{give.res, give.amount}})) return false;
        if (arrives > 0) Sim::add_resource(get.res, double(arrives));
        return true;
    }

    void log(const Text& nick) const {
        Record about = {{"nick", nick}};
        if (give.amount > 0) {
            about.set("give_tr", StorageLogic::def(give.res).text("name_key", "res." + give.res));
            about.set("n_give", give.amount);
        }
        if (arrives > 0) {
            about.set("get_tr", StorageLogic::def(get.res).text("name_key", "res." + get.res));
            about.set("n_get", arrives);
        }
        Sim::log_event(kind == "trade" ? "bots.log.deal" : kind == "gift_out" ? "bots.log.gift_out" : "bots.log.gift_in", about);
    }
};

void change_stock(const Text& captain, const Goods& goods, int64_t sign) {
    if (goods.amount > 0) BotMemory::world().ensure_record("stock").ensure_record(captain).add(goods.res, sign * goods.amount);
}

void count_deal() {
    Record counted = BotMemory::section().ensure_record("trade");
    const int64_t today = utc_day(wall::now());
    counted.set("n", counted.whole("day") == today ? counted.whole("n") + 1 : 1);
    counted.set("day", today);
}

// A gift of at least what was lent pays it back.
void settle_debts(const Text& captain, const Goods& gift) {
    for (Record promise : BotMemory::open_promises(captain)) {
        const Goods debt = goods_of(promise.record("data"));
        if (promise.text("kind") != "debt" || debt.res != gift.res || debt.amount > gift.amount) continue;
        promise.set("done", true);
        BotMemory::add_rel(captain, 1);
    }
}

void enter_in_books(const Text& captain, const Deal& deal) {
    change_stock(captain, deal.get, -1);
    if (deal.kind == "trade") {
        change_stock(captain, {deal.give.res, BotTrade::net_of(deal.give.amount)}, 1);
        count_deal();
        BotMemory::record_deal(captain);
        BotTrade::end_talks(captain);
    } else if (deal.kind == "gift_out") {
        change_stock(captain, deal.give, 1);
        BotMemory::record_gift(captain, deal.give.amount);
        settle_debts(captain, deal.give);
    } else if (deal.kind == "loan") {
        BotMemory::add_promise(captain, "debt", {{"res", deal.get.res}, {"amt", deal.get.amount}});
    } else {
        BotMemory::world().set("gift_day", BotState::player_day());
    }
}

void finish(Record action) {
    enter_in_books(action.text("bot"), Deal(action));
    action.set("state", "done");
    ProfileLogic::save();
}

}


Record BotTrade::new_action(const char* kind, const Text& captain, int64_t seed, const Goods& goods) {
    const double now = wall::now();
    Record action = {{"kind", kind}, {"id", fmt("%s%d-%d", text::cut(kind, 0, 1) == "t" ? "t" : "g", int64_t(now), seed % 1000)},
                     {"state", "open"}, {"t", now}, {"bot", captain}, {"world", ProfileLogic::server_id()}};
    if (goods.amount > 0) {
        action.set("res", goods.res);
        action.set("amt", goods.amount);
    }
    return action;
}

bool BotTrade::is_open(Record action) {
    if (action.text("state") != "open") return false;
    if (paid().has(paper_of(action))) finish(action);
    const bool elsewhere = action.text("world") != ProfileLogic::server_id();      // each world has a wallet of its own
    if (action.text("state") == "open" && (elsewhere || wall::now() - action.real("t") > ACTION_LASTS)) action.set("state", "expired");
    return action.text("state") == "open";
}

Text BotTrade::settle(const Record& captain, Record action) {
    if (action.text("state") != "open") return "state";
    if (!is_open(action)) return action.text("state") == "done" ? "" : "expired";
    const Deal deal(action);
    if (const Text error = deal.check(captain); !error.empty()) return error;
    if (!deal.pay()) return "no_stock";
    deal.log(captain.text("nick"));
    paid().append(paper_of(action));
    while (paid().size() > PAID_KEPT) paid().erase(0);
    Sim::save();
    finish(action);
    return "";
}

Record BotTrade::stock_change(const Text& captain) { return BotMemory::world().record("stock").record(captain); }
