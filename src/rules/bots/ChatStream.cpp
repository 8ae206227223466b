// Ten minutes of the common chat: who comes and goes, what captains tell of their work, small talk, and what others say to it.
#include "base/catalogue.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotWorld.h"
#include "rules/bots/Wording.h"
#include "rules/core/Sim.h"
#include "rules/mind/BotMind.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"

#include <map>

using BotWorld::Post;
using Intents = std::vector<Text>;

namespace {

// Posts an hour, and how readily a captain tells of its work, by temper.
constexpr double POSTS[WORDS<Arch>.size()] = {3, 0.9, 9, 4.4, 3.4, 3.8, 4.8, 5, 2.2, 5.5, 3.8, 3.2, 1.4, 2.8, 2.8};
constexpr double TELLS[WORDS<Arch>.size()] = {0.4, 0.18, 0.9, 0.5, 0.55, 0.6, 0.85, 0.5, 0.35, 0.8, 0.5, 0.5, 0.2, 0.6, 0.5};
constexpr double MOST_POSTS = 0.85;                    // in ten minutes
constexpr int MOST_GREETINGS = 2;
constexpr int64_t LONGEST_GREETING = 90, LONGEST_NEWS = 100, LONGEST_TALK = 110, LONGEST_REPLY = 80;   // letters

struct Topic {
    const char* id;
    double weight;
    Intents intents;
    Post::Kind kind = Post::Chat;
};
const Topic TOPICS[] = {
    {"day", 2, {"OUT_AMBIENT_DAY"}}, {"res", 2, {"OUT_AMBIENT_RES"}}, {"space", 2, {"OUT_AMBIENT_SPACE"}},
    {"timer", 0.9, {"OUT_AMBIENT_TIMER"}}, {"idle", 1.6, {"OUT_VOICE_IDLE"}}, {"wait", 0.8, {"OUT_VOICE_WAIT"}},
    {"irony", 1, {"OUT_SELF_IRONY"}}, {"tip", 0.5, {"OUT_TIP"}}, {"complaint", 0.5, {"OUT_COMPLAINT"}, Post::Complaint},
    {"balance", 0.9, {"OUT_EV_BALANCE", "OUT_EV_STORAGE_FULL", "OUT_EV_STORAGE_EMPTY"}}, {"wts", 0.35, {"T_OFFER"}, Post::Selling},
    {"bm", 0, {"OUT_BM"}, Post::OfClan}, {"recruit", 0, {"U_JOIN_CLAN"}, Post::Recruiting},
    {"storm", 0.25, {"OUT_EV_STORM", "OUT_EV_UPDATE", "OUT_EV_TIMER_LONG"}}};

struct Liking { Arch arch; const char* topic; double factor; };
constexpr Liking LIKINGS[] = {
    {Arch::Mentor, "tip", 6}, {Arch::Romantic, "tip", 3}, {Arch::Romantic, "space", 2}, {Arch::Whiner, "complaint", 8},
    {Arch::Whiner, "balance", 2}, {Arch::Trader, "wts", 9}, {Arch::Trader, "res", 1.5}, {Arch::Boaster, "irony", 0.3},
    {Arch::Boaster, "idle", 2}, {Arch::Troll, "irony", 2}, {Arch::Explorer, "space", 2}, {Arch::Strategist, "tip", 3},
    {Arch::Strategist, "timer", 1.5}};

// How likely somebody replies, and with what. An intent that stands twice is twice as likely.
struct Echo { double chance; Intents intents; };
const Echo ECHOES[] = {
    {0.3, {"GRT_HELLO"}},
    {0.3, {"OUT_EV_CONGRATS_OTHER", "OUT_EV_CONGRATS_OTHER", "OUT_EV_ENVY", "C_COMPLIMENT"}},
    {0.3, {"OUT_COMPLAINT_REPLY", "C_MOOD", "OUT_VOICE_REACT"}},
    {0.17, {"C_AGREE", "C_LAUGH", "C_DISAGREE_SOFT", "C_OPINION", "OUT_VOICE_REACT"}},
    {0.3, {"OUT_COMPLAINT_REPLY"}}, {0.22, {"T_PRICE_ASK"}}, {0.22, {"C_AGREE", "OUT_BM"}},
    {0.22, {"U_ALLY_DECLINE", "OUT_CLARIFY", "C_AGREE"}}};

const Names GOOD_NEWS = {
    "OUT_EV_BUILD_DONE", "OUT_EV_TECH_DONE", "OUT_EV_SHIP_BUILT", "OUT_EV_EXPEDITION_BIG", "OUT_EV_EXPEDITION_RUINS",
    "OUT_EV_COLONY_NEW", "OUT_EV_RAID_REPELLED", "OUT_EV_RARE_FIND", "OUT_EV_MEGA"};
const Names BAD_NEWS = {"OUT_EV_RAID_LOST", "OUT_EV_EXPEDITION_LOST", "OUT_EV_STORAGE_EMPTY", "OUT_EV_EXPEDITION_EMPTY"};

Post::Kind news_of(const Text& intent) {
    return GOOD_NEWS.contains(intent) ? Post::Good : BAD_NEWS.contains(intent) ? Post::Bad : Post::Chat;
}

int64_t roll(const Text& text) { return fnv1a32_points(text); }
double chance(const Text& text) { return double(roll(text) % 100000) / 100000; }

struct Moment {
    int64_t hour, weekday;

    explicit Moment(double t) {
        const double local = SocialLogic::local_time(t);
        hour = int64_t(posmod(local, 86400.0) / 3600);
        weekday = posmod(int64_t(std::floor(local / 86400)) + 4, 7);
    }

    double liveliness() const { return hour < 6 ? 0.35 : hour < 9 ? 0.7 : hour < 18 ? 1 : hour < 23 ? 1.3 : 0.8; }

    const char* part_of_day() const {
        if ((weekday == 0 || weekday == 6) && hour >= 10 && hour <= 13) return "WEEKEND";
        if (hour >= 5 && hour <= 10) return "MORNING";
        if (hour == 12 || hour == 13) return "LUNCH";
        if (hour >= 17 && hour <= 22) return "EVENING";
        return hour == 23 || hour <= 3 ? "NIGHT" : "RETURN";
    }
};

// Each in its own language, but English for players who may not read Russian.
Language language_of(const Captain& captain) {
    return BotChat::players_language() ? captain.language : Language::English;
}


class Script {
public:
    explicit Script(int64_t slot) : slot_(slot), start_(double(slot) * BotWorld::SLOT), end_(start_ + BotWorld::SLOT), now_(start_) {
        online_ = BotWorld::online_at(start_ + BotWorld::SLOT / 2);
        const double crowd = clamp(std::pow(14.0 / std::max<double>(double(online_.size()), 4), 1.1), 0.4, 1.35) * 0.9;
        quiet_ = std::min(crowd, 1.0);
        wave_ = wave() * Moment(start_ + BotWorld::SLOT / 2).liveliness() * crowd;
        for (const Captain& captain : online_) speak(captain);
        sort();
        const std::vector<Post> said = posts_;
        for (const Post& post : said) echo(post);
        sort();
    }

    std::vector<Post> posts() && { return std::move(posts_); }

private:
    // Busy times come and go.
    double wave() const {
        const Text seed = fmt("%d|%s", Sim::seed(), ProfileLogic::server_id());
        auto at = [&](int64_t slot) { return 0.3 + 1.7 * std::pow(chance(fmt("%s|w|%d", seed, slot)), 1.6); };
        return 0.5 * at(slot_) + 0.25 * (at(slot_ - 1) + at(slot_ + 1));
    }

    void sort() {
        std::stable_sort(posts_.begin(), posts_.end(), [](const Post& a, const Post& b) { return a.t < b.t; });
    }

    double chance_of(const Captain& captain, const char* what) const {
        return chance(fmt("%s|%d|%s", captain.id, slot_, what));
    }

    VoiceOptions options(const Captain& captain, const Text& salt, int64_t longest) const {
        const Text whole = fmt("%s|%d|%s", captain.id, slot_, salt);
        VoiceOptions options;
        options.arch = captain.arch;
        options.seed = roll(whole);
        options.values = BotState::slots_for(captain, start_, whole);
        options.recent = BotMemory::chat_recent();
        options.hour = now_.hour;
        options.weekday = now_.weekday;
        options.stage = BotState::stage_for(captain);
        options.max_length = longest;
        if (!Some<Arch>{Arch::Raider, Arch::Boaster, Arch::Troll, Arch::Whiner}.has(options.arch)) options.without = {Tone::Sharp};
        BotMind::tune(captain, options);
        return options;
    }

    bool post(const Captain& captain, double t, Post::Kind kind, const VoiceLine& line) {
        if (line.empty()) return false;
        BotMemory::push_chat_recent(line.hash);
        posts_.push_back({fmt("b%d-%s-%d", slot_, captain.id, int(posts_.size())), captain.id, line.text, t, kind});
        return true;
    }

    void speak(const Captain& captain) {
        const bool told = tell_of_work(captain), met = greet(captain);
        if (!told && !met) talk(captain);
    }


    // --- news of work

    bool tell_of_work(const Captain& captain) {
        const double readiness = TELLS[size_t(captain.arch)] * quiet_ * (0.8 + 0.4 * std::min(wave_, 1.5) / 1.5);
        for (const BotState::Event& event : BotState::activity_events(captain, start_, end_)) {
            if (chance(fmt("%s|%d|%d|ann", captain.id, slot_, event.cycle)) >= readiness) continue;
            if (event.ends ? tell_end(captain, event) : tell_start(captain, event)) return true;
        }
        return false;
    }

    bool tell_start(const Captain& captain, const BotState::Event& event) {
        const VoiceOptions options = this->options(captain, fmt("act%dstart", event.cycle), LONGEST_NEWS);
        VoiceLine line = BotVoice::say({fmt("OUT_ACT_%s_PRE", event.act), fmt("OUT_ACT_%s_DO", event.act)}, language_of(captain), options);
        if (line.empty()) line = BotVoice::say({"OUT_ACT_GENERIC_PRE"}, language_of(captain), options);
        return post(captain, event.t, Post::Chat, line);
    }

    bool tell_end(const Captain& captain, const BotState::Event& event) {
        constexpr int64_t AS_EVENT = 55;                   // in a hundred
        const std::vector<Text>& intents = *event.told;
        const char* end = event.succeeds ? "OK" : "FAIL";
        Text intent = fmt("OUT_ACT_%s_%s", event.act, end);
        Post::Kind kind = event.succeeds ? Post::Good : Post::Bad;
        if (!intents.empty() && roll(fmt("%s|%d|ev", captain.id, event.cycle)) % 100 < AS_EVENT) {
            intent = intents[size_t(roll(fmt("%s|%d|evp", captain.id, event.cycle))) % intents.size()];
            kind = news_of(intent);
        }
        const VoiceOptions options = this->options(captain, fmt("act%dend", event.cycle), LONGEST_NEWS);
        VoiceLine line = BotVoice::say({intent}, language_of(captain), options);
        if (line.empty()) line = BotVoice::say({fmt("OUT_ACT_GENERIC_%s", end)}, language_of(captain), options);
        return post(captain, event.t, kind, line);
    }


    // --- coming and going

    bool greet(const Captain& captain) {
        constexpr double GREETS = 0.3, LEAVES = 0.35;
        const Language language = language_of(captain);
        const double half = BotWorld::SLOT / 2;
        if (!SocialLogic::is_online(captain, start_ - half) && greetings_ < MOST_GREETINGS && chance_of(captain, "in") < GREETS) {
            ++greetings_;
            const VoiceOptions options = this->options(captain, "in", LONGEST_GREETING);
            VoiceLine line = BotVoice::say({fmt("OUT_ACT_SESSION_%s_IN", now_.part_of_day())}, language, options);
            if (line.empty()) line = BotVoice::say({"OUT_HELLO"}, language, options);
            return post(captain, start_ + 20 + 540 * chance_of(captain, "int"), Post::Hello, line);
        }
        if (SocialLogic::is_online(captain, end_ + half) || chance_of(captain, "out") >= LEAVES) return false;
        const VoiceLine line = BotVoice::say({fmt("OUT_ACT_SESSION_%s_OUT", Moment(end_).part_of_day()), "OUT_BYE"}, language,
                                             options(captain, "out", LONGEST_GREETING));
        return post(captain, end_ - 40 - 200 * chance_of(captain, "outt"), Post::Chat, line);
    }


    // --- small talk

    void talk(const Captain& captain) {
        double often = POSTS[size_t(captain.arch)] * BotWorld::SLOT / 3600 * wave_;
        if (language_of(captain) != BotChat::ui_language()) often /= 2;
        if (chance_of(captain, "post") >= std::min(often, MOST_POSTS)) return;

        constexpr int ATTEMPTS = 3;
        std::vector<double> weights = weights_for(captain);
        for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
            const double chance = chance_of(captain, fmt("a|amb%d", attempt).c_str());
            const size_t which = size_t(&BotVoice::drawn(weights, chance, [](double weight) { return weight; }) - weights.data());
            const Topic& topic = TOPICS[which];
            VoiceOptions options = this->options(captain, fmt("%s%d", topic.id, attempt), LONGEST_TALK);
            if (topic.kind == Post::OfClan) options.stage_from = std::max<int64_t>(1, SocialLogic::bm_stage() - 2);
            if (topic.kind == Post::Selling) options.sells = true;
            const VoiceLine line = BotVoice::say(topic.intents, language_of(captain), options);
            const Post::Kind kind = line.intent == "OUT_EV_STORAGE_EMPTY" ? Post::Bad : topic.kind;
            if (post(captain, start_ + 15 + 570 * chance_of(captain, "at"), kind, line)) {
                posts_.back().offer = {options.values.price, {options.values.res, options.values.amount}};
                return;
            }
            weights[which] = 0;
        }
    }

    static std::vector<double> weights_for(const Captain& captain) {
        constexpr int64_t RECRUITS_FROM = 2;
        const Arch arch = captain.arch;
        const Record mood = BotMind::ambient_weights(captain);
        std::vector<double> weights;
        for (const Topic& topic : TOPICS) {
            double weight = topic.weight;
            for (const Liking& liking : LIKINGS)
                if (liking.arch == arch && std::string_view(liking.topic) == topic.id) weight = std::max(weight, 0.05) * liking.factor;
            if (topic.kind == Post::OfClan) weight = SocialLogic::in_clan(captain) ? 1.2 : 0;
            else if (topic.kind == Post::Recruiting)
                weight = SocialLogic::in_clan(captain) && SocialLogic::bm_stage() >= RECRUITS_FROM ? 0.6 : 0;
            else weight *= mood.real(topic.id, 1);
            weights.push_back(weight);
        }
        return weights;
    }


    // --- what others say to it

    void echo(const Post& post) {
        const Echo& echo = ECHOES[post.kind];
        if (chance(post.id + "|rep") >= echo.chance) return;
        const Language language = Wording::is_cyrillic(post.text) ? Language::Russian : Language::English;
        std::vector<const Captain*> others;
        for (const Captain& captain : online_)
            if (captain.id != post.from && language_of(captain) == language) others.push_back(&captain);
        const double t = post.t + 5 + 25 * chance(post.id + "|rt");
        if (others.empty() || t >= end_) return;

        const Captain& captain = *others[size_t(roll(post.id + "|rb")) % others.size()];
        VoiceOptions options = this->options(captain, "r" + post.id, LONGEST_REPLY);
        options.reply = true;
        options.values.nick = SocialLogic::bot(post.from).nick;
        VoiceLine line = BotVoice::say({echo.intents[size_t(roll(post.id + "|ri")) % echo.intents.size()]}, language, options);
        if (line.empty()) line = BotVoice::say({"C_AGREE", "OUT_VOICE_REACT"}, language, options);
        this->post(captain, t, Post::Reply, line);
    }

    int64_t slot_;
    double start_, end_;
    Moment now_;
    std::vector<Captain> online_;
    double quiet_ = 1, wave_ = 1;
    int greetings_ = 0;
    std::vector<Post> posts_;
};

}


// Written once: what a captain says depends on what was said before.
const std::vector<Post>& BotWorld::slot_messages(int64_t slot) {
    static std::map<std::pair<int64_t, std::optional<Language>>, std::vector<Post>> written;
    static const OnReset hook([] { written.clear(); });
    const auto key = std::make_pair(slot, BotChat::players_language());
    if (const auto known = written.find(key); known != written.end()) return known->second;
    constexpr size_t KEPT = 12;
    while (written.size() >= KEPT) written.erase(written.begin());
    return written[key] = Script(slot).posts();
}
