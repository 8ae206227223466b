// Captains write first: a welcome, an offer, a gift, a plea. Seldom enough that each is an event.
#include "base/random.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/BotWorld.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/mind/BotMind.h"
#include "rules/social/SocialLogic.h"

namespace {

constexpr double CHANCE = 0.012;                       // in a minute
constexpr double WELCOME_AFTER = 900;                  // seconds of a new game
constexpr int64_t WELCOME_DAYS = 3, LONGEST = 120;
constexpr double WORTH_TRADING = 80, WORTH_GIVING = 30;
constexpr const char* BEGGED = "he3";

Record budget() {
    Record dm = BotMemory::world().ensure_record("dm");
    const int64_t today = BotState::player_day();
    if (dm.whole("day") != today || dm.whole("game") != Sim::seed()) {     // each game counts its days anew
        dm.set("day", today);
        dm.set("game", Sim::seed());
        dm.set("n", 0);
    }
    return dm;
}

class Letter {
public:
    Letter(const Captain& captain, const char* kind, double t)
        : captain_(captain), id_(captain.id), kind_(kind), t_(t), language_(BotMemory::language(id_)),
          options_(BotChat::options_for(captain, fnv1a32_points(fmt("%s|dm|%s|%d", id_, kind, int64_t(t / 60))))) {
        options_.recent = BotMemory::recent(id_);
        options_.values = BotState::slots_for(captain, t, fmt("dm%d", options_.seed));
        options_.values.nick = BotChat::player_nick(language_);
        options_.reply = false;
        options_.max_length = LONGEST;
        BotMind::tune(captain, options_);
    }

    bool send() {
        if (SocialLogic::is_blocked(id_)) return false;
        const VoiceLine line = kind_ == "trade" ? offer() : kind_ == "gift" ? give() : kind_ == "ask" ? beg()
                             : BotVoice::say({"OUT_WELCOME", "OUT_HELP_OFFER"}, language_, options_);
        if (line.empty() || !SocialLogic::bot_inbound(id_, line.text, action_, t_)) return false;
        budget().add("n", 1);
        BotMemory::push_recent(id_, line.hash);
        BotMind::on_initiative(captain_);
        return true;
    }

private:
    // The player's answer goes on with the haggling.
    VoiceLine offer() {
        const Record stock = BotState::stock_of(captain_);
        Analysis wish;
        wish.intent = "T_BUY_RESOURCE";
        wish.extract.res = BotTrade::best_seller(stock, WORTH_TRADING);
        if (wish.extract.res.empty()) return {};
        const TradePlan plan = BotTrade::plan(captain_, wish, stock, options_.seed);
        if (plan.kind != TradePlan::Offer) return {};
        options_.values.tell(plan, plan.sells);
        options_.no_question = true;
        options_.sells = true;
        options_.required = {Slot::Amount, Slot::Res, Slot::Price};
        return BotVoice::say({"T_OFFER"}, language_, options_);
    }

    VoiceLine give() {
        const Record stock = BotState::stock_of(captain_);
        const Text res = BotTrade::best_seller(stock, WORTH_GIVING);
        const int64_t amount = BotTrade::gift_amount(res, true);
        if (amount < 1 || stock.whole(res) < 2 * amount) return {};
        action_ = BotTrade::new_action(BotTrade::DealKind::GiftIn, id_, options_.seed, {res, amount});
        options_.values.res = res;
        options_.values.amount = amount;
        options_.no_question = true;
        options_.required = {Slot::Amount, Slot::Res};
        return BotVoice::say({"T_GIFT"}, language_, options_);
    }

    VoiceLine beg() {
        options_.values.res = BEGGED;
        options_.required = {Slot::Res};
        const VoiceLine line = BotVoice::say({"OUT_COMPLAINT"}, language_, options_);
        if (!line.empty()) BotMemory::add_promise(id_, BotMemory::Promised::Gift, {BEGGED});
        return line;
    }

    const Captain& captain_;
    const Text& id_;
    std::string_view kind_;
    double t_;
    Language language_;
    VoiceOptions options_;
    Record action_;
};

// What this captain would write for.
const char* reason_of(Arch arch) {
    if (arch == Arch::Trader) return BotTrade::deals_left() > 0 ? "trade" : nullptr;
    if (arch == Arch::Whiner || arch == Arch::Newbie) return "ask";
    return (arch == Arch::Mentor || arch == Arch::Donor) && BotTrade::may_give() ? "gift" : nullptr;
}

bool welcome(const std::vector<Captain>& online, double t) {
    Record sent = budget().ensure_record("sent");
    if (BotState::player_day() > WELCOME_DAYS || sent.flag("welcome") || Clock::base_seconds() < WELCOME_AFTER) return false;
    for (const Captain& captain : online) {
        if (captain.arch != Arch::Mentor || !BotMind::initiative_ok(captain, "welcome")) continue;
        if (!Letter(captain, "welcome", t).send()) continue;
        sent.set("welcome", true);
        return true;
    }
    return false;
}

}


void BotWorld::tick_letters(double t) {
    const Record rules = BotTrade::letter_rules();
    if (!Sim::started() || Clock::base_seconds() < rules.real("quiet_first_s", 600)) return;
    Record budget = ::budget();
    const auto minute = int64_t(t / 60);
    if (budget.whole("n") >= rules.whole("per_game_day", 2) || budget.whole("minute") == minute) return;
    budget.set("minute", minute);                      // a minute brings one letter at most

    const std::vector<Captain> online = online_at(t);
    if (welcome(online, t)) return;
    auto roll = [&](const char* salt) { return fnv1a32_points(fmt("%d|%s|%d", minute, salt, Sim::seed())); };
    if (double(roll("dm") % 100000) / 100000 > CHANCE) return;
    std::vector<std::pair<const Captain&, const char*>> willing;
    for (const Captain& captain : online) {
        const char* reason = reason_of(captain.arch);
        if (reason && BotMind::initiative_ok(captain, reason)) willing.push_back({captain, reason});
    }
    if (willing.empty()) return;
    const auto& [captain, reason] = willing[roll("dmk") % willing.size()];
    Letter(captain, reason, t).send();
}
