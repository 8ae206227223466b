// What the player has confirmed is paid and delivered.
//
// The wallet lies in the saved game, the captains' side in the profile: two files, and the program may die between them. So
// the game also remembers which actions it has paid, and one that is found open though it was paid is only entered in the books.
#include "base/clock.h"
#include "base/rows.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/profile/ProfileLogic.h"

using BotTrade::Deal, BotTrade::DealKind, BotTrade::DealState;

namespace {

constexpr size_t PAID_KEPT = 50;

List paid() { return Sim::state().ensure_record("captains").ensure_list("paid"); }
Text paper_of(const Record& action) { return action.text("bot") + "|" + action.text("id"); }

// What stands in the way; "" when nothing does.
Text obstacle_to(const Deal& deal, const Captain& captain) {
    if (deal.kind == DealKind::Trade) return BotTrade::check(deal, captain.arch, BotState::stock_of(captain));
    const bool gives = deal.kind == DealKind::GiftOut;
    const Goods& goods = gives ? deal.give : deal.get;
    if (!BotTrade::tradable(goods.res)) return "protected";
    if (goods.amount <= 0) return "bad";
    if (deal.kind == DealKind::GiftIn && !BotTrade::may_give()) return "expired";      // of several on offer, one is a gift
    if (gives) return goods.amount > BotTrade::volume_limit(goods.res) ? "volume" : "";
    return StorageLogic::room(goods.res) < double(goods.amount) ? "full" : "";
}

bool pay(const Deal& deal) {
    if (deal.give.amount > 0 && !Sim::spend({{deal.give.res, deal.give.amount}})) return false;
    if (deal.arrives > 0) Sim::add_resource(deal.get.res, double(deal.arrives));
    return true;
}

void log(const Deal& deal, const Text& nick) {
    Record about = {{"nick", nick}};
    if (deal.give.amount > 0) {
        about.set("give_tr", StorageLogic::name_key(deal.give.res));
        about.set("n_give", deal.give.amount);
    }
    if (deal.get.amount > 0) {                         // of a single one nothing may arrive
        about.set("get_tr", StorageLogic::name_key(deal.get.res));
        about.set("n_get", deal.arrives);
    }
    Sim::log_event(deal.kind == DealKind::Trade ? "bots.log.deal" : deal.kind == DealKind::GiftOut ? "bots.log.gift_out"
                                                                                                  : "bots.log.gift_in", about);
}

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
    for (BotMemory::Promise promise : BotMemory::open_promises(captain, BotMemory::Promised::Debt)) {
        const Goods debt = promise.goods();
        if (debt.res != gift.res || debt.amount > gift.amount) continue;
        promise.keep();
        BotMemory::add_rel(captain, 1);
    }
}

void enter_in_books(const Text& captain, const Deal& deal) {
    change_stock(captain, deal.get, -1);
    if (deal.kind == DealKind::Trade) {
        change_stock(captain, {deal.give.res, BotTrade::net_of(deal.give.amount)}, 1);
        count_deal();
        BotMemory::record_deal(captain);
        BotTrade::end_talks(captain);
    } else if (deal.kind == DealKind::GiftOut) {
        change_stock(captain, deal.give, 1);
        BotMemory::record_gift(captain, deal.give.amount);
        settle_debts(captain, deal.give);
    } else if (deal.kind == DealKind::Loan) {
        BotMemory::add_promise(captain, BotMemory::Promised::Debt, deal.get);
    } else {
        BotMemory::world().set("gift_day", BotState::player_day());
        BotMemory::world().set("gift_game", Sim::seed());
    }
}

void finish(Record action) {
    enter_in_books(action.text("bot"), Deal(action));
    BotTrade::end(action, DealState::Done);
    ProfileLogic::save();
}

}


Deal::Deal(const Record& action)
    : kind(named(action.text("kind"), DealKind::GiftIn)), state(named(action.text("state"), DealState::Expired)), fee(action.whole("fee")) {
    if (kind == DealKind::Trade) {
        give = Goods::of(action.record("give"));
        get = Goods::of(action.record("get"));
    } else (kind == DealKind::GiftOut ? give : get) = Goods::of(action);
    arrives = kind == DealKind::Trade ? action.whole("net", net_of(get.amount)) : get.amount;
}

Record BotTrade::new_action(DealKind kind, const Text& captain, int64_t seed, const Goods& goods) {
    const double now = wall::now();
    Record action = {{"kind", word_of(kind)}, {"id", fmt("%s%d-%d", kind == DealKind::Trade ? "t" : "g", int64_t(now), seed % 1000)},
                     {"state", word_of(DealState::Open)}, {"t", now}, {"bot", captain}, {"world", ProfileLogic::server_id()}};
    if (goods.amount > 0) {
        action.set("res", goods.res);
        action.set("amt", goods.amount);
    }
    return action;
}

void BotTrade::follow(Record action) {
    if (!is_open(action)) return;
    const bool elsewhere = action.text("world") != ProfileLogic::server_id();      // each world has a wallet of its own
    if (paid().has(paper_of(action))) finish(action);
    else if (elsewhere || wall::now() - action.real("t") > action_seconds()) end(action, DealState::Expired);
}

bool BotTrade::is_open(const Record& action) { return Deal(action).state == DealState::Open; }

void BotTrade::end(Record action, DealState state) { action.set("state", word_of(state)); }

Text BotTrade::settle(const Captain& captain, Record action) {
    if (!is_open(action)) return "state";
    follow(action);
    const Deal deal(action);
    if (deal.state != DealState::Open) return deal.state == DealState::Done ? "" : "expired";
    if (const Text error = obstacle_to(deal, captain); !error.empty()) return error;
    if (!pay(deal)) return "no_stock";
    log(deal, captain.nick);
    push(paid(), paper_of(action), PAID_KEPT);
    Sim::save();
    finish(action);
    return "";
}

Record BotTrade::stock_change(const Text& captain) { return BotMemory::world().record("stock").record(captain); }
