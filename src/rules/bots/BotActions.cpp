#include "rules/bots/BotActions.h"

#include "base/clock.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotTrade.h"
#include "rules/economy/StorageLogic.h"
#include "rules/mind/BotMind.h"
#include "rules/social/SocialLogic.h"

namespace {

// As it stands in the middle of a sentence.
Text amount_label(const Goods& goods) {
    const std::optional<Language> language = BotChat::players_language();
    return language ? BotTrade::amount_text(goods, *language) : fmt("%d %s", goods.amount, StorageLogic::name_of(goods.res));
}

}


Text BotActions::perform(const Text& id, const Record& action) {
    const Captain& captain = SocialLogic::bot(id);
    if (captain.empty()) return "bad";
    const size_t debts = BotMind::open_debts(captain);
    const Text error = BotTrade::settle(captain, action);
    if (error.empty()) {
        BotMind::on_action(captain, action, debts);
        const BotReply reply = BotChat::after_action(captain, action);
        const bool thanks = BotTrade::Deal(action).kind != BotTrade::DealKind::GiftIn;
        if (thanks) SocialLogic::bot_inbound(id, reply.text, {}, wall::now() + reply.delay);
    }
    SocialLogic::save_now();
    return error;
}

void BotActions::decline(const Text& id, const Record& stored) {
    Record action = stored;
    if (!BotTrade::is_open(action)) return;
    BotTrade::end(action, BotTrade::DealState::Declined);
    if (BotTrade::Deal(action).kind == BotTrade::DealKind::Trade) BotTrade::end_talks(id);
    BotMind::on_refusal(SocialLogic::bot(id));
    SocialLogic::save_now();
}

Text BotActions::button_text(const Record& action) {
    const BotTrade::Deal deal(action);
    const Text gives = amount_label(deal.give), gets = amount_label({deal.get.res, deal.arrives});
    switch (deal.kind) {
    case BotTrade::DealKind::GiftIn: return fmt(tr("bots.gift.get"), gets);
    case BotTrade::DealKind::Loan: return fmt(tr("bots.gift.loan"), gets);
    case BotTrade::DealKind::GiftOut: return fmt(tr("bots.gift.give"), gives);
    default: return fmt(tr("bots.trade.accept"), gives, gets, fmt(tr("bots.trade.fee"), deal.fee));
    }
}

Text BotActions::error_text(const Text& code) { return tr_or("bots.err." + code, tr("bots.err.bad")); }
