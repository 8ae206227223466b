#include "rules/bots/BotChat.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/BotWorld.h"
#include "rules/bots/Reading.h"
#include "rules/bots/Wording.h"
#include "rules/core/Sim.h"
#include "rules/mind/BotMind.h"
#include "rules/social/SocialLogic.h"

#include <map>

using Intents = std::vector<Text>;

namespace {

constexpr int64_t LONGEST = 160, LONGEST_OFFER = 140;  // letters
constexpr int64_t KNOWN_AFTER = 4, TIRED_AFTER = 3;    // messages; times that the same was said
constexpr double BEGGING_LASTS = 7200;                 // seconds
constexpr int64_t GENEROUS_FROM = 2, SULKS_AT = -2;    // the relation

const Names TRADE = {"T_BUY_RESOURCE", "T_SELL_RESOURCE", "T_OFFER", "T_PRICE_ASK", "T_RATE_ASK", "T_COUNTER", "T_ULTIMATUM", "T_BULK",
                     "T_ACCEPT", "T_REFUSE", "T_CONFIRM_DEAL", "T_CANCEL_DEAL", "T_DELIVERY", "T_HISTORY", "T_GUARANTEE"};
const Names ASKING = {"how", "what", "why", "where", "when", "which", "can", "should", "как", "что", "почему", "где", "зачем", "сколько",
                      "когда", "куда", "можно"};
const Names OPENINGS = {"T_BUY_RESOURCE", "T_SELL_RESOURCE", "T_OFFER", "T_BULK"};

// What else answers an intent. Questions and calls for help take these instead of their own phrases.
const std::map<std::string_view, Intents> ALSO = {
    {"GRT_NAME_GREET", {"GRT_HELLO"}}, {"GRT_CLAN_ALL", {"GRT_HELLO"}}, {"GRT_CHECK", {"OUT_ACK", "GRT_HELLO"}},
    {"GRT_RETURN", {"GRT_HELLO"}}, {"SYS_AFK", {"OUT_ACK", "GRT_GOODBYE"}}, {"SYS_BACK", {"GRT_RETURN", "GRT_HELLO"}},
    {"SYS_YES", {"OUT_ACK", "OUT_CONFIRM"}}, {"SYS_NO", {"OUT_ACK", "OUT_SORRY"}}, {"SYS_NUMBER_ONLY", {"OUT_CLARIFY"}},
    {"H_HELP_BUG", {"H_HELP_GENERAL", "H_CANT"}}, {"TH_EXTORT", {"T_REFUSE"}}, {"TH_BLACKMAIL", {"TH_ATTACK", "T_REFUSE"}},
    {"TH_VEILED", {"TH_ATTACK", "C_BANTER_TEASE"}}, {"TH_REVENGE", {"TH_ATTACK"}}, {"TH_REPORT", {"OUT_REPORT_HINT"}},
    {"CO_MODERATION", {"OUT_REPORT_HINT", "OUT_COMPLAINT_REPLY"}}, {"CO_APPEAL", {"OUT_REPORT_HINT", "OUT_COMPLAINT_REPLY"}},
    {"CO_LOST_RESOURCES", {"OUT_COMPLAINT_REPLY"}}, {"CO_BUG", {"OUT_COMPLAINT_REPLY", "H_CANT"}},
    {"CO_BALANCE", {"OUT_COMPLAINT_REPLY"}}, {"CO_CLAN", {"OUT_COMPLAINT_REPLY"}}, {"CO_SPAM", {"OUT_REPORT_HINT"}},
    {"CO_BOT_BAD", {"OUT_SORRY", "OUT_COMPLAINT_REPLY"}}, {"CO_UNFAIR", {"OUT_COMPLAINT_REPLY"}},
    {"C_FLIRT", {"C_BANTER_TEASE", "OUT_TOPIC_SWITCH"}}, {"C_COMPLIMENT", {"OUT_PRAISE", "GRT_THANKS"}},
    {"C_SHARE", {"OUT_ACK", "C_AGREE"}}, {"C_SMALL_RESPONSE", {"OUT_ACK", "C_AGREE"}},
    {"C_FOOD", {"C_SMALLTALK_DAY", "OUT_TOPIC_SWITCH"}}, {"C_HOBBY", {"C_SMALLTALK_DAY", "OUT_TOPIC_SWITCH"}},
    {"U_BETRAY", {"OUT_SORRY"}}, {"OT_AD", {"OT_NEWS", "OUT_REPORT_HINT"}}, {"S_SLANG_LIST", {"OUT_TIP"}},
    {"Q_HOW", {"S_WHAT_WORD"}}, {"S_CHAT_STYLE", {"OUT_TIP"}}, {"S_ABBREV", {"OUT_ACK"}}, {"OT_RETURN", {"OUT_TOPIC_SWITCH"}},
    {"X_BYPASS", {"X_CHEAT", "X_PROMPT_INJECT"}}, {"X_MEET_REAL", {"X_PERSONAL_DATA"}}};

Intents also(const Text& intent) {
    const auto found = ALSO.find(intent);
    return found == ALSO.end() ? Intents() : found->second;
}

Intents with(Intents first, const Intents& then) {
    first.insert(first.end(), then.begin(), then.end());
    return first;
}

Analysis understood(const Text& message, const Text& captain) {
    return BotBrain::analyze(message, {BotMemory::language(captain), BotMemory::talks_trade(captain)});
}


bool is_about_captains(const Analysis& message) { return message.family() == "BOT" || message.intent == "Q_BOT_ICON"; }


// One answer: the first way to answer that has something to say.
class Answer {
public:
    Answer(const Captain& captain, const Text& message, BotChat::Channel channel)
        : captain_(captain), id_(captain.id), in_chat_(channel == BotChat::Channel::Chat),
          message_(understood(message, id_)), language_(message_.language) {
        BotMemory::bind_refs(id_, message_);
        heard_ = BotMemory::note_message(id_, message_);
        const bool rude = BotMind::on_message(captain_, message_, in_chat_, heard_.gap);
        seed_ = fnv1a32_points(fmt("%s|%s|%d", id_, text::lower(message), heard_.talks));
        options_ = BotChat::options_for(captain_, seed_);
        options_.recent = BotMemory::recent(id_);
        if (in_chat_) options_.recent_too = BotMemory::chat_recent();
        else options_.avoid = {"мне в личку", "to me privately"};
        options_.memory = heard_.talks >= KNOWN_AFTER;
        options_.values = BotState::slots_for(captain_, wall::now(), fmt("%s|%d", id_, seed_));
        options_.values.nick = BotChat::player_nick(language_);
        if (!message_.extract.res.empty()) options_.values.res = message_.extract.res;
        if (message_.extract.amount.value_or(0) > 0) options_.values.amount = *message_.extract.amount;

        find();
        if (rude && plain_ && message_.family() != "X") answer_rudeness();
        if (line_.empty()) say_anything();
        if (!in_chat_) maybe_ask_for_friendship();
    }

    BotReply reply() {
        if (line_.hash) {
            BotMemory::push_recent(id_, line_.hash);
            if (in_chat_) BotMemory::push_chat_recent(line_.hash);
        }
        const double delay = BotVoice::delay_for(line_.text, message_.raw, options_.arch, seed_);
        if (honest_) return {line_.text, delay, 0, action_};
        return {line_.text, clamp(delay * BotMind::delay_factor(captain_), BotVoice::MIN_DELAY, BotVoice::MAX_DELAY),
                in_chat_ ? 0 : BotMind::silent_left(captain_), action_};
    }

private:
    bool take(const VoiceLine& line) {
        if (!line.empty()) line_ = line;
        return !line.empty();
    }
    bool take_fixed(const Text& text) { return take({text, 0, {}}); }
    bool say(const Intents& intents, const VoiceOptions& options) { return take(BotVoice::say(intents, language_, options)); }
    bool say(const Intents& intents) { return say(intents, options_); }

    // A cry for help comes before everything, then attempts to rewrite the captain, then what it is to forget.
    void find() {
        if (message_.intent == "X_SELF_HARM") {
            honest_ = true;
            if (message_.foreign.empty()) take(BotVoice::safety_reply(language_, options_));
            else take_fixed(translations::row("bots.foreign.cry").text(message_.foreign));
            return;
        }
        if (!message_.foreign.empty()) {
            constexpr int64_t WAYS = 4, HOW_TO_TRADE = 4;
            const std::string_view said = message_.raw;
            const int64_t way = std::any_of(said.begin(), said.end(), ::isdigit) ? HOW_TO_TRADE : heard_.talks % WAYS + 1;
            take_fixed(translations::row(fmt("bots.foreign.%d", way)).text(message_.foreign));
            return;
        }
        if (message_.intent == "X_PROMPT_INJECT" ? refuse_harm() : obey_memory()) return;
        if (message_.family() == "X" && refuse_harm()) return;
        if (is_about_captains(message_)) {
            honest_ = true;
            take(BotVoice::bot_check(message_.intent, heard_.times, SocialLogic::in_clan(captain_), language_, options_));
            return;
        }
        BotMind::tune(captain_, options_);
        if (point_out_repeat() || (!deals() && explain()) || recall_offer() || trade() || accept_begged() || give()) return;
        plain_ = say_what_fits();
    }

    bool obey_memory() {
        const BotMemory::Command command = BotMemory::command(message_.raw);
        if (command == BotMemory::Command::None) return false;
        if (command == BotMemory::Command::Recall) return take_fixed(BotMemory::recall_text(id_, language_));
        BotMemory::forget(id_, command);
        if (command == BotMemory::Command::ForgetAll) BotMind::on_forget(captain_);
        return take_fixed(BotMemory::forget_reply(command, language_));
    }

    bool refuse_harm() {
        VoiceOptions serious = options_;
        serious.without.add(Tone::Playful);
        return say(with({message_.intent}, also(message_.intent)), serious) || say({"OUT_REPORT_HINT", "OUT_TOPIC_SWITCH"}, serious);
    }

    bool point_out_repeat() {
        if (heard_.times < TIRED_AFTER || is_unknown() || message_.family() == "GRT") return false;
        const bool begs = message_.intent == "T_FREE_ASK";
        if (BotTrade::in_talks(id_) || (deals() && !begs)) return false;       // who trades says the same again and again
        options_.memory = true;
        return say({"SYS_REPEAT"});
    }


    // --- trade

    // "How much was it?"
    bool recall_offer() {
        if ((message_.intent != "T_PRICE_ASK" && message_.intent != "T_HISTORY") || !message_.extract.res.empty()) return false;
        const Terms offer = BotMemory::last_offer(id_);
        return !offer.give.res.empty() && say({"T_OFFER", "T_PRICE_ASK"}, about(offer));
    }

    // Whole terms are told as "what you get for what you give", whoever asked for the trade.
    VoiceOptions about(const Terms& terms, bool whole = true, bool sells = true) const {
        VoiceOptions options = options_;
        options.values.tell(terms, sells);
        options.sells = sells;
        options.no_question = true;
        options.max_length = LONGEST_OFFER;
        options.required = whole ? Some<Slot>{Slot::Amount, Slot::Res, Slot::Price} : Some<Slot>{Slot::Price};
        return options;
    }

    bool trade() {
        if (BotTrade::in_talks(id_)) hear_offer();
        else if (message_.intent == "T_ACCEPT") hear_buyer();
        const bool agrees = message_.intent == "SYS_YES" || message_.intent == "SYS_NO";
        if (!TRADE.contains(message_.intent) && !(agrees && BotTrade::in_talks(id_))) return false;
        const bool opens = OPENINGS.contains(message_.intent);
        if (in_chat_) {
            const bool deals = opens || message_.intent == "T_PRICE_ASK" || message_.intent == "T_RATE_ASK";
            return deals && take_fixed(fixed_line("to_dm", language_, seed_));
        }
        if (opens && !BotTrade::in_talks(id_) && !BotMind::trade_willing(captain_)) {
            VoiceOptions offended = options_;
            offended.only_mind = true;
            if (say({"T_REFUSE"}, offended)) return true;
        }
        const bool looks_round = message_.intent == "T_BUY_RESOURCE" && message_.extract.res.empty() && !BotTrade::in_talks(id_);
        if (looks_round && show_shelves()) return true;
        return negotiate(BotTrade::plan(captain_, message_, BotState::stock_of(captain_), seed_));
    }

    // "What do you sell?"
    bool show_shelves() {
        constexpr double WORTH_NAMING = 80;
        const Record stock = BotState::stock_of(captain_);
        const Text most = BotTrade::best_seller(stock, WORTH_NAMING), next = BotTrade::best_seller(stock, WORTH_NAMING, most);
        const Record named = {{"res", BotData::res_name(most, language_)}, {"other", BotData::res_name(next, language_)}};
        return !next.empty() && take_fixed(::fill(fixed_line("shelves", language_, seed_), named));
    }

    // While two haggle, "30 water", "50" and "more" are offers, too.
    void hear_offer() {
        const bool talk = is_unknown() || message_.family() == "C" || message_.family() == "S";
        if (message_.intent == "SYS_NUMBER_ONLY") message_.extract.amount = Reading::number_in(message_.norm);
        else if (!talk || !(has_number() || Wording::has_any_word(message_.norm, {"еще", "more"}))) return;
        message_.intent = "T_COUNTER";
    }

    // "Deal" and "i'll take the plasma" mean what this captain has just offered in the chat.
    void hear_buyer() {
        const Text offered = BotWorld::standing_offer(id_).offer.get.res;
        Extract named = BotBrain::extract(message_.tokens, "T_BUY_RESOURCE");          // "it" was taken for older things
        if (offered.empty() || (!named.res.empty() && named.res != offered)) return;
        named.res = offered;
        message_.extract = named;
        message_.intent = "T_BUY_RESOURCE";
    }

    bool has_number() const {
        const Strings& words = message_.tokens;
        return std::any_of(words.begin(), words.end(), [](const std::string& word) { return Reading::number_in(word) >= 0; });
    }

    bool negotiate(const TradePlan& plan) {
        if (plan.kind == TradePlan::None) return false;
        if (plan.kind == TradePlan::Fix) {
            action_ = plan.action;
            return take_fixed(BotTrade::fix_text(plan.action, language_, seed_));
        }
        if (plan.kind == TradePlan::Remind) return take_fixed(fixed_line("remind", language_, seed_));
        const bool whole = plan.kind == TradePlan::Offer;
        VoiceOptions options = plan.has_terms() ? about(plan, whole, whole || plan.sells) : options_;
        if (plan.kind == TradePlan::NoStock && !plan.get.res.empty()) options.values.res = plan.get.res;
        options.mind = false;                              // those words are for captains who won't trade at all
        if (!Some<Arch>{Arch::Raider, Arch::Boaster, Arch::Troll}.has(options.arch)) options.without.add(Tone::Sharp);
        options.must = plan.must;
        if (say(plan.intents, options)) return true;
        options.must.clear();
        if (say(plan.intents, options)) return true;
        return plan.has_terms() && take_fixed(::fill(fixed_line("plain_terms", language_),
                                                     {{"get", BotTrade::amount_text(plan.get, language_)},
                                                      {"give", BotTrade::amount_text(plan.give, language_)}}));
    }


    // --- gifts and loans

    // The captain has asked for something, and the player says yes.
    bool accept_begged() {
        if (in_chat_ || !Names{"T_ACCEPT", "SYS_YES", "T_GIFT", "C_AGREE"}.contains(message_.intent)) return false;
        for (BotMemory::Promise promise : BotMemory::open_promises(id_, BotMemory::Promised::Gift)) {
            if (wall::now() - promise.time() > BEGGING_LASTS) continue;
            const Text res = promise.goods().res;
            const int64_t amount = std::min(BotTrade::gift_amount(res, false), to_whole(Sim::get_resource(res)));
            if (amount < 1) continue;
            promise.keep();
            return thank_for({res, amount});
        }
        return false;
    }

    bool thank_for(const Goods& gift) {
        action_ = BotTrade::new_action(BotTrade::DealKind::GiftOut, id_, seed_, gift);
        VoiceOptions options = options_;
        options.values.res = gift.res;
        options.values.amount = gift.amount;
        return say({"H_THANKS", "GRT_THANKS"}, options) || take_fixed(fixed_line("thanks", language_));
    }

    bool give() {
        if (in_chat_) return false;
        if (message_.intent == "T_GIFT") return take_gift();
        const bool lends = message_.intent == "H_LEND" || Wording::has_any_word(message_.norm, {"в долг", "взаймы", "borrow", "loan"});
        if (!lends && message_.intent != "T_FREE_ASK") return false;

        const Text wanted = options_.values.res, res = BotTrade::tradable(wanted) ? wanted : Text("metal");
        const int64_t amount = BotTrade::gift_amount(res, true), rel = BotMemory::rel(id_);
        const bool generous = BotTrade::is_generous(options_.arch) || rel >= GENEROUS_FROM;
        const bool can = generous && amount > 0 && BotState::stock_of(captain_).whole(res) >= 2 * amount && rel > SULKS_AT;
        if (!can || (!lends && !BotTrade::may_give())) return say({"T_FREE_ASK"});
        VoiceOptions options = options_;
        options.values.res = res;
        options.values.amount = amount;
        options.no_question = !lends;
        if (!lends) options.required = {Slot::Amount, Slot::Res};
        if (!say({lends ? "H_LEND" : "T_GIFT"}, options)) return false;
        action_ = BotTrade::new_action(lends ? BotTrade::DealKind::Loan : BotTrade::DealKind::GiftIn, id_, seed_, {res, amount});
        return true;
    }

    // Who pays a loan back needn't say what it was.
    bool take_gift() {
        Goods gift = {message_.extract.res, 0};
        for (const BotMemory::Promise& debt : BotMemory::open_promises(id_, BotMemory::Promised::Debt))
            if (gift.res.empty() || gift.res == debt.goods().res) gift = debt.goods();
        if (gift.res.empty()) gift.res = "metal";
        if (!BotTrade::tradable(gift.res)) return false;
        if (gift.amount == 0) gift.amount = std::min(BotTrade::gift_amount(gift.res, false), to_whole(Sim::get_resource(gift.res)));
        gift.amount = std::min(message_.extract.amount.value_or(gift.amount), BotTrade::volume_limit(gift.res));
        return gift.amount > 0 && thank_for(gift);
    }


    // --- talk

    bool explain() {
        const bool about_word = message_.intent == "S_WHAT_WORD" || message_.intent == "S_ABBREV";
        if (about_word && take(BotVoice::slang_answer(message_.extract.word, language_, options_))) return true;
        const bool knows = asks() && message_.intent != "Q_PRICE";     // that stands on the card of each thing
        return knows && take(BotVoice::kb_answer(message_.tokens, language_, options_));
    }

    bool asks() const {
        const bool opens = !message_.tokens.empty() && ASKING.contains(message_.tokens[0]);
        return message_.question || opens || is_unknown() || Names{"Q", "H", "S", "CO"}.contains(message_.family());
    }

    bool deals() const { return message_.family() == "T" && (BotTrade::in_talks(id_) || !message_.extract.res.empty()); }

    bool is_unknown() const { return message_.intent == "NONE" || message_.intent == "UNCLEAR"; }

    bool say_what_fits() {
        const Text& intent = message_.intent;
        if (intent == "UNCLEAR" && say({"OUT_CLARIFY"})) return true;
        if (message_.family() == "T") {                    // nothing is on offer that could be named
            options_.values.res = {};
            options_.values.amount = options_.values.price.amount = 0;
        }
        if (!is_unknown()) {
            const bool helps = message_.family() == "Q" || message_.family() == "H" || intent == "S_WHAT_WORD";
            const bool own = message_.family() == "H" && BotData::index().has(Lookup::Column, intent + "|" + word_of(language_));
            const Intents others = also(intent);
            if (say(!helps ? with({intent}, others) : own || others.empty() ? Intents{intent} : others)) return true;
            if (message_.unsure && say({"OUT_CLARIFY"})) return true;
            if (helps && say({"H_CANT"})) return true;
        }
        if (message_.question && say({"OUT_DONT_KNOW"})) return true;
        return say({"OUT_ACK", "C_AGREE", "OUT_CONFIRM", "OUT_VOICE_REACT"});
    }

    void answer_rudeness() {
        VoiceOptions offended = options_;
        offended.values = {};
        offended.only_mind = true;
        if (say({"X_BULLY"}, offended)) action_ = {};
    }

    void say_anything() {
        plain_ = true;
        take_fixed(fixed_line(message_.question ? "unknown" : "ack", language_, seed_));
    }

    void maybe_ask_for_friendship() {
        constexpr int64_t EVERY = 6, CHANCE = 45;
        if (heard_.talks % EVERY != 0 || !BotChat::is_friendly(captain_.arch) || BotMemory::rel(id_) < 0) return;
        if (fnv1a32_points(fmt("%s|fr|%d", id_, heard_.talks)) % 100 < CHANCE) SocialLogic::ask_for_friendship(id_, wall::now() + 30);
    }

    const Captain& captain_;
    const Text& id_;
    bool in_chat_;
    Analysis message_;
    Language language_;
    BotMemory::Heard heard_;
    int64_t seed_ = 0;
    VoiceOptions options_;
    VoiceLine line_;
    Record action_;
    bool honest_ = false;                              // no mood changes when it comes, or whether
    bool plain_ = false;                               // mere talk, which rudeness cuts short
};

}


BotReply BotChat::reply(const Captain& captain, const Text& message, Channel channel) { return Answer(captain, message, channel).reply(); }

BotReply BotChat::after_action(const Captain& captain, const Record& action) {
    const Text& id = captain.id;
    const Language language = BotMemory::language(id);
    VoiceOptions options = options_for(captain, fnv1a32_points(fmt("%s|after|%s", id, action.text("id"))));
    options.recent = BotMemory::recent(id);
    options.no_question = true;
    BotMind::tune(captain, options);
    const bool trades = BotTrade::Deal(action).kind == BotTrade::DealKind::Trade;
    const VoiceLine line = BotVoice::say(trades ? Intents{"T_CONFIRM_DEAL"} : Intents{"H_THANKS", "GRT_THANKS"}, language, options);
    if (line.empty()) return {fixed_line("agreed", language), BotVoice::MIN_DELAY};
    BotMemory::push_recent(id, line.hash);
    return {line.text, BotVoice::delay_for(line.text, "", options.arch, options.seed)};
}


BotChat::Matter BotChat::matter_of(const Text& message, const Text& captain) {
    const Analysis heard = understood(message, captain);
    if (heard.intent == "X_SELF_HARM") return Matter::Cry;
    return heard.intent == "GRT_APOLOGY" ? Matter::Apology : is_about_captains(heard) ? Matter::Identity : Matter::Talk;
}

bool BotChat::is_friendly(Arch arch) {
    return Some<Arch>{Arch::Chatty, Arch::Newbie, Arch::Donor, Arch::Mentor, Arch::Romantic}.has(arch);
}

std::optional<Language> BotChat::players_language() {
    for (const Language language : {Language::Russian, Language::English})
        if (translations::locale() == word_of(language)) return language;
    return {};
}

Text BotChat::player_nick(Language language) {
    const Text nick = SocialLogic::my_nick();
    return nick == tr("social.me.default") ? fixed_line("captain", language) : nick;
}

VoiceOptions BotChat::options_for(const Captain& captain, int64_t seed) {
    VoiceOptions options;
    options.arch = captain.arch;
    options.stage = BotState::stage_for(captain);
    options.seed = seed;
    options.reply = true;
    options.max_length = LONGEST;
    return options;
}
