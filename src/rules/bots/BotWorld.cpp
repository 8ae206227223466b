#include "rules/bots/BotWorld.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/Wording.h"
#include "rules/chat/ChatLogic.h"
#include "rules/core/Sim.h"
#include "rules/mind/BotMind.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/UnitedLogic.h"

namespace {

constexpr double MOST_MISSED = 1200, TOO_LATE = 240;   // seconds: older posts and answers are not told any more
constexpr size_t MOST_PENDING = 12;
constexpr int64_t HIGHEST_STAGE = 6;
constexpr size_t LEAST_NAME = 3;                       // letters by which a captain is called

// What kind of message it is: how likely anybody answers, and who would.
struct Appeal {
    double chance;
    std::vector<Arch> suited;                          // the best first
};
const Appeal SAFETY = {1, {Arch::Mentor, Arch::Romantic, Arch::Donor, Arch::Chatty}},
             BOT_CHECK = {0.9, {Arch::Chatty, Arch::Troll, Arch::Mentor, Arch::Strategist}},
             GREETING = {0.85, {Arch::Chatty, Arch::Romantic, Arch::Mentor, Arch::Newbie, Arch::Donor}},
             HELP = {0.8, {Arch::Mentor, Arch::Explorer, Arch::Strategist, Arch::Chatty, Arch::Newbie}},
             QUESTION = {0.7, {Arch::Mentor, Arch::Explorer, Arch::Strategist, Arch::Chatty, Arch::Trader}},
             TRADE = {0.6, {Arch::Trader, Arch::Boaster, Arch::Donor}},
             THREAT = {0.5, {Arch::Raider, Arch::Troll, Arch::Boaster, Arch::Paranoid}},
             CHATTER = {0.3, {Arch::Troll, Arch::Chatty, Arch::Newbie, Arch::Boaster, Arch::Whiner}},
             MURMUR = {0.12, CHATTER.suited};

const Appeal& appeal_of(const Analysis& message) {
    const Text family = message.family();
    if (message.intent == "X_SELF_HARM") return SAFETY;
    if (family == "BOT") return BOT_CHECK;
    if (family == "GRT" || !message.foreign.empty()) return GREETING;
    if (family == "T") return TRADE;
    if (family == "TH") return THREAT;
    if (family == "H" || family == "U") return HELP;
    if (family == "Q" || family == "S" || message.question) return QUESTION;
    return message.intent == "NONE" || message.intent == "UNCLEAR" ? MURMUR : CHATTER;
}

// Who answers a message of the player.
class Answerers {
public:
    // At home nobody talks to the wall.
    Answerers(const Text& message, double t, const std::vector<Captain>& online, bool at_home)
        : seed_(fmt("%d|%s", int64_t(t / 60), text::lower(message))), analysis_(BotBrain::analyze(message, {BotChat::ui_language()})),
          online_(online), at_home_(at_home) {}

    std::vector<Captain> all() const {
        constexpr double ALONE = 0.78, CALLED = 0.92;
        const Appeal& appeal = appeal_of(analysis_);
        const bool cry = &appeal == &SAFETY;
        if (const Captain* called = this->called()) {
            if (cry || (roll("|adr") < CALLED && BotMind::should_reply(*called, analysis_))) return {*called};
            return {};
        }
        if (!cry && !at_home_ && roll("|p") >= appeal.chance) return {};
        std::vector<std::pair<double, const Captain*>> ranked;
        for (const Captain& captain : online_) {
            const auto place = std::find(appeal.suited.begin(), appeal.suited.end(), captain.arch);
            const double suits = place == appeal.suited.end() ? 0 : 1 + 0.2 * double(appeal.suited.end() - place);
            if (cry || BotMind::should_reply(captain, analysis_))
                ranked.push_back({suits + roll("|s|" + captain.id), &captain});
        }
        std::stable_sort(ranked.begin(), ranked.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
        std::vector<Captain> chosen;
        const size_t count = cry || roll("|n") < ALONE ? 1 : 2;
        for (size_t i = 0; i < std::min(count, ranked.size()); ++i) chosen.push_back(*ranked[i].second);
        return chosen;
    }

    double roll(const Text& salt) const { return double(fnv1a32_points(seed_ + salt) % 100000) / 100000; }

private:
    const Captain* called() const {
        const std::string said = Wording::norm(analysis_.raw);
        for (const Captain& captain : online_) {
            const std::string nick = Wording::norm(captain.nick);
            if (text::length(nick) >= LEAST_NAME && Wording::has_words(said, nick)) return &captain;
        }
        return seller();
    }

    // "Deal" and "i'll take the plasma" are said to whoever has just offered it.
    const Captain* seller() const {
        const Captain* last = nullptr;
        double t = 0;
        if (at_home_ || !Names{"T_ACCEPT", "T_BUY_RESOURCE", "T_OFFER"}.contains(analysis_.intent)) return last;
        for (const Captain& captain : online_) {
            const BotWorld::Post post = BotWorld::standing_offer(captain.id);
            const Text& named = analysis_.extract.res;
            if (post.t <= t || (!named.empty() && named != post.offer.get.res)) continue;
            last = &captain;
            t = post.t;
        }
        return last;
    }

    Text seed_;
    Analysis analysis_;
    std::vector<Captain> online_;
    bool at_home_;
};

List pending() { return BotMemory::world().ensure_list("pending"); }

int64_t deliver_posts(double from, double to) {
    std::vector<BotWorld::Post> due;
    for (auto slot = int64_t(from / BotWorld::SLOT); slot <= int64_t(to / BotWorld::SLOT); ++slot)
        for (const BotWorld::Post& post : BotWorld::slot_messages(slot))
            if (post.t > from && post.t <= to) due.push_back(post);
    std::stable_sort(due.begin(), due.end(), [](const auto& a, const auto& b) { return a.t < b.t; });
    int64_t count = 0;
    for (const BotWorld::Post& post : due)
        count += ChatLogic::receive("global", {.id = post.id, .from = post.from, .text = post.text, .t = post.t});
    return count;
}

int64_t deliver_answers(double t) {
    int64_t count = 0;
    List left;
    for (Record answer : pending()) {
        const double due = answer.real("due");
        if (due > t) left.append(answer);
        else if (t - due <= TOO_LATE || answer.flag("cry"))
            count += ChatLogic::receive(answer.text("channel", "global"), {.id = answer.text("id"), .from = answer.text("from"),
                                                                 .text = answer.text("text"), .t = due});
    }
    BotMemory::world().set("pending", left);
    return count;
}

}


std::vector<Captain> BotWorld::online_at(double t) {
    std::vector<Captain> online = BotState::server_captains();
    std::erase_if(online, [t](const Captain& captain) { return !SocialLogic::is_online(captain, t); });
    return online;
}

People BotWorld::on_watch() {
    People awake;
    for (const Captain& captain : online_at(wall::now())) awake.push_back(SocialLogic::info(captain));
    return awake;
}

BotWorld::Post BotWorld::standing_offer(const Text& captain) {
    const double now = wall::now(), since = now - BotTrade::action_seconds();
    Post last;
    for (auto slot = int64_t(since / SLOT); slot <= int64_t(now / SLOT); ++slot)
        for (const Post& post : slot_messages(slot))
            if (post.kind == Post::Selling && post.from == captain && post.t > since && post.t <= now) last = post;
    return last;
}

void BotWorld::update_bm_stage() {
    if (!Sim::started()) return;
    int64_t reached = 0;
    for (List step : BotData::clan_days())
        if (step.at(0).whole() <= BotState::player_day()) reached = step.at(1).whole();
    Record story = Sim::state().ensure_record("black_mirror");
    story.set("stage", clamp<int64_t>(std::max(reached, story.whole("stage")), 0, HIGHEST_STAGE));     // it never goes back
}

int64_t BotWorld::tick_light() {
    if (!Sim::started()) return 0;
    update_bm_stage();
    Record world = BotMemory::world();
    const double now = wall::now(), last = world.real("last_t");
    if (last > 0) BotMind::on_world_return(now - last);
    BotMind::tick_all();
    SocialLogic::catch_up();

    const bool fresh = last <= 0 || now - last > MOST_MISSED || ChatLogic::is_silent("global");
    const int64_t delivered = deliver_posts(fresh ? now - MOST_MISSED : last, now) + deliver_answers(now);
    world.set("last_t", now);
    tick_letters(now);
    if (int64_t(last / SLOT) != int64_t(now / SLOT)) ProfileLogic::save();     // once in ten minutes is enough for small talk
    return delivered;
}

int64_t BotWorld::on_player_message(const Text& message, const Text& channel) {
    const double now = wall::now();
    const bool at_home = channel == "united";
    std::vector<Captain> awake = at_home ? UnitedLogic::listeners() : online_at(now);
    std::erase_if(awake, [&](const Captain& captain) { return !ChatLogic::is_heard(captain.id, channel); });
    const Answerers answerers(message, now, awake, at_home);
    double lag = 0;
    int64_t count = 0;
    for (const Captain& captain : answerers.all()) {
        const bool cry = BotChat::matter_of(message, captain.id) == BotChat::Matter::Cry;
        const BotReply reply = BotChat::reply(captain, message, BotChat::Channel::Chat);
        const double due = now + reply.delay + lag;
        push(pending(), Record{{"id", fmt("p%d-%s", int64_t(now), captain.id)}, {"from", captain.id}, {"channel", channel},
                               {"text", reply.text}, {"due", due}, {"typing", due - 0.7 * reply.delay}, {"cry", cry}}, MOST_PENDING);
        lag += 7 + 14 * answerers.roll("|lag");
        ++count;
    }
    if (count > 0) ProfileLogic::save();               // who left before the answer finds it there
    return count;
}

List BotWorld::typing(const Text& channel) {
    List ids;
    const double now = wall::now();
    for (Record answer : pending()) {
        const bool here = answer.text("channel", "global") == channel;
        if (here && answer.real("typing") <= now && now < answer.real("due")) ids.append(answer.text("from"));
    }
    return ids;
}
