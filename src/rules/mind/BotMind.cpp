#include "rules/mind/BotMind.h"

#include "base/clock.h"
#include "base/digest.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/Wording.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindMemory.h"
#include "rules/mind/MindPersona.h"
#include "rules/social/SocialLogic.h"

#include <map>

using namespace drives;

namespace {

constexpr const char* TRUST = "trust:player";
constexpr double LEAST_GAP = 5, LEFT_AFTER_APOLOGY = 60;
constexpr size_t DEBTS_REMEMBERED = 6;
constexpr int MOST_STEPS = 16;                         // of decay: what lies longer back has no effect any more

const Names RUDE = {"X_BULLY", "X_PROFANITY", "X_HATE", "TH_EXTORT", "TH_BLACKMAIL", "TH_ATTACK", "TH_RAID_YOU", "TH_SURRENDER_DEMAND",
                    "TH_REVENGE", "TH_VEILED", "CO_BOT_BAD"};
const Names POLITE = {"GRT_THANKS", "C_COMPLIMENT", "GRT_CONGRATS", "H_THANKS", "GRT_APOLOGY"};
const Names RUDE_WORDS = {"тупой", "тупая", "тупица", "дурак", "дура", "идиот", "дебил", "кретин", "урод", "лох", "бесишь", "заткнись",
                          "отвали", "отстань", "бесполезный", "бесполезная", "ненавижу", "придурок", "мразь", "stupid", "idiot", "dumb",
                          "moron", "useless", "loser", "stfu", "fool", "trash", "pathetic"};

// Wall-clock moments: until when the drives were followed, until when it is silent, what moved it last and when. `bp` are
// debts that have already disappointed it.
const Record FRESH = frozen({{"bt", 0.0}, {"sil", 0.0}, {"rk", ""}, {"rt", 0.0}, {"n", 0}, {"bp", List()}});

double config(const char* section, const char* name, double otherwise) {
    return BotMind::catalogue()().record(section).real(name, otherwise);
}

Text mid(const Captain& captain) { return MindPersona::CAPTAIN_PREFIX + captain.id; }

bool has_mind(const Captain& captain) { return BotMind::enabled() && MindCore::has_a(mid(captain)); }

// Crying for help, or asking what a captain is, never changes how it feels.
bool is_untouched(const Analysis& message) {
    return message.intent == "X_SELF_HARM" || message.intent == "Q_BOT_ICON" || message.family() == "BOT";
}

bool is_rude(const Analysis& message) {
    return RUDE.contains(message.intent)
        || std::any_of(message.tokens.begin(), message.tokens.end(), [](const std::string& word) { return RUDE_WORDS.contains(word); })
        || Wording::has_any_word(message.norm, {"shut up", "hate you", "screw you", "иди ты", "пошел ты"});
}


// A captain's own record of the mind.
class Mind {
public:
    explicit Mind(const Captain& captain) : captain_(captain.id), id_(mid(captain)) {
        const bool fresh = !MindCore::has_a(id_);
        agent_ = MindCore::get_a(id_);
        own_ = healed(agent_, "cap", FRESH);
        if (fresh) own_.set("bt", now_);
    }

    void follow() {                                    // what time has done to it
        double gap = now_ - own_.real("bt");
        if (gap < 0) own_.set("bt", now_);             // the clock was set back
        if (gap < LEAST_GAP) return;
        for (int i = 0; i < MOST_STEPS && gap > 0; ++i, gap -= MindDrives::MAX_DT)
            MindDrives::decay(id_, std::min(gap, MindDrives::MAX_DT));
        own_.set("bt", now_);
        look_at_debts();
    }

    const Record& agent() const { return agent_; }
    Record own() const { return own_; }
    double trust() const { return MindMemory::belief(id_, TRUST); }
    double silent_left() const { return std::max(0.0, own_.real("sil") - now_); }

    void shift_trust(const char* name, double otherwise, const char* cause) {
        const double delta = config("trust", name, otherwise);
        if (std::abs(delta) >= 1e-6) MindMemory::shift_belief(id_, TRUST, delta, cause);
    }

    void feel(const Effects& effects, const char* cause) { MindDrives::apply_effects(id_, effects, cause); }

    void remember(const char* kind, double value, double salience, const Text& tag = {}) {
        MindMemory::remember(id_, kind, "player", value, salience, tag);
        List episodes = agent_.mem();
        while (double(episodes.size()) > config("limits", "mem_cap", 6)) episodes.erase(0);
    }

    void react(const char* kind) {
        own_.set("rk", kind);
        own_.set("rt", now_);
    }
    Text reaction() const { return now_ - own_.real("rt") <= config("reaction", "window_s", 1800) ? own_.text("rk") : Text(); }

    Text mood() const {
        const double val = agent_.val(), trust = this->trust();
        const Text last = reaction();
        if (val < -0.3) return "low";
        if (last == "rude" || last == "promise_broken") return "tense";
        if (trust < -0.3) return "guarded";
        if (val > 0.32 && trust > 0.15) return "warm";
        if (!last.empty()) return trust >= 0 ? "warm" : "curious";
        return agent_.aro() > 0.5 && val > 0.15 ? "curious" : "calm";
    }

    double bond_need() const { return clamp(MindDrives::deficit(agent_, Bond) / MindDrives::REST_GAP, 0.0, 2.0); }

    void hear_rudeness(const Text& where) {
        feel({{Bond, -0.15}, {Autonomy, -0.05}, {Coherence, -0.02}}, "msg:rude");
        shift_trust("rude", -0.18, "rude");
        const double jitter = double(fnv1a32_points(fmt("%s|sil|%d", id_, int64_t(now_))) % 1000) / 1000;
        const double share = clamp(0.5 * MindPersona::of(id_).volatility + 0.5 * jitter, 0.0, 1.0);
        const double silence = lerp(config("silence", "min_s", 300), config("silence", "max_s", 1800), share);
        own_.set("sil", std::max(own_.real("sil"), now_ + silence));
        remember("rude", -0.8, 0.8, where);
        react("rude");
    }

    void hear_apology() {
        shift_trust("apology", 0.08, "polite");
        if (silent_left() > LEFT_AFTER_APOLOGY) own_.set("sil", now_ + LEFT_AFTER_APOLOGY);
    }

    void welcome_back() {
        const bool warm = trust() >= config("absence", "warm_trust", 0.1);
        feel({{Bond, warm ? 0.25 : 0.05}}, "return");
        if (!warm) return;
        remember("return", 0.6, 0.6);
        react("return");
    }

    void see_promise(bool kept) {
        if (kept) shift_trust("promise_kept", 0.12, "promise_kept");
        else shift_trust("promise_broken", -0.25, "promise_broken");
        feel({{Bond, kept ? 0.1 : -0.15}}, "promise");
        remember("promise", kept ? 0.7 : -0.8, 0.8, kept ? "kept" : "broken");
        react(kept ? "promise_kept" : "promise_broken");
    }

private:
    void look_at_debts() {
        if (!BotMemory::has_peer(captain_)) return;
        const double patience = config("promise", "debt_days", 3) * 86400;
        List known = own_.list("bp");
        for (const BotMemory::Promise& debt : BotMemory::open_promises(captain_, BotMemory::Promised::Debt)) {
            const Text key = fmt("debt:%d", int64_t(debt.time()));
            if (now_ - debt.time() <= patience || known.has(key)) continue;
            push(known, key, DEBTS_REMEMBERED);
            see_promise(false);
        }
    }

    double now_ = wall::now();
    Text captain_, id_;                                // as a person, and as a mind
    MindCore::Agent agent_;
    Record own_;
};

std::optional<Mind> mind_of(const Captain& captain) {
    if (!BotMind::enabled() || captain.empty()) return {};
    std::optional<Mind> mind(std::in_place, captain);
    mind->follow();
    return mind;
}

double worth(const Goods& goods) { return double(goods.amount) * BotTrade::value(goods.res); }

// Those of whom the player hears most have a mind from the start: of each temper the first in the clan's story, then others.
Digest<std::vector<Captain>> leaders(BotMind::catalogue(), [](const Record&) {
    std::vector<Captain> chosen, all = SocialLogic::captains();
    std::stable_sort(all.begin(), all.end(), [](const Captain& a, const Captain& b) {
        return std::tie(a.joins_clan, a.id) < std::tie(b.joins_clan, b.id);
    });
    std::map<Arch, int64_t> taken;
    const auto count = size_t(config("leaders", "count", 20));
    for (int64_t most : {int64_t(1), int64_t(config("leaders", "max_per_arch", 2))})
        for (const Captain& captain : all) {
            const bool known = std::any_of(chosen.begin(), chosen.end(), [&](const Captain& one) { return one.id == captain.id; });
            if (chosen.size() >= count || known || taken[captain.arch] >= most) continue;
            ++taken[captain.arch];
            chosen.push_back(captain);
        }
    return chosen;
});

std::vector<Captain> captains_with_minds() {
    std::vector<Captain> captains = SocialLogic::captains();
    std::erase_if(captains, [](const Captain& captain) { return !MindCore::has_a(mid(captain)); });
    return captains;
}

}


Catalogue& BotMind::catalogue() {
    static Catalogue file("data/bots/mind.json");
    return file;
}

bool BotMind::enabled() { return Sim::started() && !Sim::state().empty() && catalogue()().flag("enabled"); }


bool BotMind::on_message(const Captain& captain, const Analysis& message, bool in_chat, double gap) {
    auto mind = mind_of(captain);
    if (!mind) return false;
    mind->own().add("n", 1);
    if (is_untouched(message)) return false;
    if (is_rude(message)) {
        mind->hear_rudeness(in_chat ? "global" : "dm");
        return true;
    }
    const bool polite = message.friendly || POLITE.contains(message.intent);
    if (message.intent == "GRT_APOLOGY") mind->hear_apology();
    else if (polite) mind->shift_trust("polite", 0.05, "polite");
    else if (mind->trust() < config("trust", "familiarity_cap", 0.3)) mind->shift_trust("familiarity", 0.01, "talk");
    Effects effects = {{Bond, (in_chat ? 0.03 : 0.1) + (polite ? 0.05 : 0)}};
    if (message.question) effects.push_back({Curiosity, 0.03});
    mind->feel(effects, polite ? "msg:polite" : "msg:neutral");
    if (!in_chat && gap >= config("absence", "return_after_s", 259200)) mind->welcome_back();
    return false;
}

void BotMind::on_action(const Captain& captain, const Record& action, size_t debts_before) {
    auto mind = mind_of(captain);
    if (!mind) return;
    const BotTrade::Deal deal(action);
    if (deal.kind == BotTrade::DealKind::Trade) {
        const bool big = worth(deal.give) >= config("big", "deal_value", 300);
        mind->shift_trust(big ? "big_deal" : "deal", 0.08, "deal");
        mind->feel({{Competence, big ? 0.12 : 0.06}, {Bond, big ? 0.08 : 0.04}}, "deal");
        mind->remember("deal", big ? 0.7 : 0.4, big ? 0.7 : 0.4);
        if (big) mind->react("deal");
    } else if (deal.kind == BotTrade::DealKind::GiftOut) {
        const bool big = worth(deal.give) >= config("big", "gift_value", 60);
        mind->shift_trust(big ? "big_gift" : "gift", 0.12, "gift");
        mind->feel({{Bond, big ? 0.2 : 0.12}, {Persist, 0.03}}, "gift");
        mind->remember("gift", 0.8, big ? 0.8 : 0.5);
        mind->react("gift");
        if (debts_before > open_debts(captain)) mind->see_promise(true);
    } else {
        mind->shift_trust("got_gift", 0.02, "got_gift");
        mind->feel({{Bond, 0.05}}, "got_gift");
    }
}

void BotMind::on_refusal(const Captain& captain) {
    auto mind = mind_of(captain);
    if (!mind) return;
    mind->shift_trust("refusal", -0.03, "refusal");
    mind->feel({{Bond, -0.03}}, "refusal");
}

void BotMind::on_initiative(const Captain& captain) {
    if (auto mind = mind_of(captain)) mind->feel({{Bond, 0.08}}, "initiative");
}

void BotMind::on_forget(const Captain& captain) {
    if (has_mind(captain)) MindCore::st().record("a").erase(mid(captain));
}

void BotMind::on_world_return(double gap) {
    if (!enabled() || gap < config("absence", "return_after_s", 259200)) return;
    for (const Captain& captain : captains_with_minds()) {
        Mind mind(captain);
        mind.follow();
        if (mind.own().whole("n") > 0 && mind.trust() >= config("absence", "warm_trust", 0.1)) mind.welcome_back();
    }
}

void BotMind::tick_all() {
    if (!enabled()) return;
    for (const Captain& captain : leaders()) Mind(captain).follow();
    for (const Captain& captain : captains_with_minds()) Mind(captain).follow();
}

size_t BotMind::open_debts(const Captain& captain) {
    if (!enabled() || !BotMemory::has_peer(captain.id)) return 0;
    return BotMemory::open_promises(captain.id, BotMemory::Promised::Debt).size();
}


Text BotMind::mood(const Captain& captain) { return has_mind(captain) ? Mind(captain).mood() : Text(); }

double BotMind::trust(const Captain& captain) { return has_mind(captain) ? Mind(captain).trust() : 0; }

double BotMind::silent_left(const Captain& captain) { return has_mind(captain) ? Mind(captain).silent_left() : 0; }

void BotMind::tune(const Captain& captain, VoiceOptions& options) {
    if (!has_mind(captain)) return;
    const Mind mind(captain);
    options.mind = true;
    const Record weights = catalogue()().record("tone").record(mind.mood());
    const double boost = mind.reaction().empty() ? 1 : config("reaction", "boost", 1.6);
    for (size_t i = 0; i < WORDS<Tone>.size(); ++i) options.tones[i] = std::pow(weights.real(WORDS<Tone>[i], 1), boost);
}

double BotMind::delay_factor(const Captain& captain) {
    if (!has_mind(captain)) return 1;
    const Mind mind(captain);
    const double trust = mind.trust();
    double factor = catalogue()().record("delay").record("mood").real(mind.mood(), 1);
    factor *= 1 - config("delay", "trust_fast", 0.15) * clamp(trust, 0.0, 1.0)
                + config("delay", "distrust_slow", 0.3) * clamp(-trust, 0.0, 1.0);
    if (BotState::is_busy(captain, wall::now())) factor *= config("delay", "busy_mul", 1.3);
    return clamp(factor, config("delay", "min_mul", 0.75), config("delay", "max_mul", 1.8));
}

bool BotMind::should_reply(const Captain& captain, const Analysis& message) {
    if (!has_mind(captain) || is_untouched(message)) return true;
    const Mind mind(captain);
    if (mind.silent_left() > 0) return false;
    const double distrust = mind.trust() < -0.3 ? config("global_skip", "distrust", 0.3) : 0;
    const double skip = config("global_skip", mind.mood().c_str(), 0.1) + distrust;
    const Text roll = fmt("%s|gskip|%d|%s", captain.id, int64_t(wall::now() / 60), message.norm);
    return double(fnv1a32_points(roll) % 10000) / 10000 >= skip;
}

bool BotMind::initiative_ok(const Captain& captain, const Text& kind) {
    if (!enabled()) return true;
    double need = 0;
    if (has_mind(captain)) {
        const Mind mind(captain);
        if (mind.trust() < config("initiative", "min_trust", 0) || mind.silent_left() > 0) return false;
        need = mind.bond_need();
    } else {
        const Text id = mid(captain);
        need = clamp((MindDrives::setpoint(id, Bond) - MindDrives::defaults(id).real("bond")) / MindDrives::REST_GAP, 0.0, 2.0);
    }
    return need >= config("initiative", "min_need", 0.5) && (kind != "trade" || trade_willing(captain));
}

bool BotMind::trade_willing(const Captain& captain) {
    if (!has_mind(captain)) return true;
    const Mind mind(captain);
    return mind.trust() >= config("trade", "min_trust", -0.3) && mind.silent_left() == 0;
}

Record BotMind::ambient_weights(const Captain& captain) {
    if (!has_mind(captain)) return {};
    const Mind mind(captain);
    const Record ambient = catalogue()().record("ambient");
    Record weights = ambient.record("drive").record(IDS[MindDrives::top(mind.agent())]).copy();
    for (auto [topic, factor] : ambient.record("mood").record(mind.mood())) weights.set(topic, weights.real(topic, 1) * factor.real());
    return weights;
}
