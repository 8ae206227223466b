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
Text amount_label(const Text& res, int64_t amount) {
    const Text locale = translations::locale();
    const Text name = locale == "ru" ? BotData::res_name(res, Language::Russian, "gen")
                    : locale == "en" ? BotData::res_name(res, Language::English) : StorageLogic::name_of(res);
    return fmt("%d %s", amount, name);
}

}


Text BotActions::perform(const Text& id, const Record& action) {
    const Record captain = SocialLogic::bot(id);
    if (captain.empty()) return "bad";
    const int64_t debts = BotMind::open_debts(captain);
    const Text error = BotTrade::settle(captain, action);
    if (error.empty()) {
        BotMind::on_action(captain, action, debts);
        const BotReply reply = BotChat::after_action(captain, action);
        if (action.text("kind") != "gift_in") SocialLogic::bot_inbound(id, reply.text, {}, wall::now() + reply.delay);
    }
    SocialLogic::save_now();
    return error;
}

void BotActions::decline(const Text& id, const Record& stored) {
    Record action = stored;
    if (action.text("state") != "open") return;
    action.set("state", "declined");
    if (action.text("kind") == "trade") BotTrade::end_talks(id);
    BotMind::on_refusal(SocialLogic::bot(id));
    SocialLogic::save_now();
}

Text BotActions::button_text(const Record& action) {
    const Text kind = action.text("kind"), goods = amount_label(action.text("res"), action.whole("amt"));
    if (kind == "gift_in") return fmt(tr("bots.gift.get"), goods);
    if (kind == "loan") return fmt(tr("bots.gift.loan"), goods);
    if (kind == "gift_out") return fmt(tr("bots.gift.give"), goods);
    const Record give = action.record("give");
    return fmt(tr("bots.trade.accept"), amount_label(give.text("res"), give.whole("amt")),
               amount_label(action.record("get").text("res"), action.whole("net")), fmt(tr("bots.trade.fee"), action.whole("fee")));
}

Text BotActions::error_text(const Text& code) { return tr_or("bots.err." + code, tr("bots.err.bad")); }
