// What the player and captains write to each other. A captain's answer is made at once, and joins the thread when it is due.
#include "base/catalogue.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/text.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotTrade.h"
#include "rules/core/healing.h"
#include "rules/profile/Net.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/LiveLetters.h"
#include "rules/social/SocialLogic.h"
#include "rules/social/SocialStore.h"

namespace {

constexpr size_t MAX_HISTORY = 200, MAX_REPORTS = 100;
constexpr size_t MAX_WAITING = 2;                      // answers of one captain
constexpr double LEAST_GAP = 1, BETWEEN_ANSWERS = 1.5; // seconds
constexpr double READING = 0.8, LONGEST_TYPING = 6;
constexpr int64_t WAKING = 150;                        // a captain who comes on watch takes up to so long for the first answer
constexpr size_t YOUNG_THREAD = 4;
constexpr int64_t ASKS_FRIENDSHIP = 40;                // in a hundred

const Record FRESH = frozen({{"threads", Record()}, {"queue", List()}, {"reports", List()}, {"me", Record()}});
const Record FRESH_THREAD = frozen({{"msgs", List()}, {"unread", 0}, {"t", 0.0}});

// A captain's answer that is still to come.
struct Waiting : TypedRecord {
    using TypedRecord::TypedRecord;
    Text from() const { return text("id"); }
    double due() const { return real("due"); }
};

double last_sent = 0;
const OnFreshStart hook([] { last_sent = 0; });

void put(const Text& id, const char* from, const Text& message, double t, const Record& action = {}) {
    Record thread = healed(SocialStore::letters().threads(), id, FRESH_THREAD);
    Record letter = {{"from", from}, {"text", message}, {"t", t}};
    if (!action.empty()) letter.set("action", action);
    push(thread.list("msgs"), letter, MAX_HISTORY);
    thread.set("t", t);
    if (letter.text("from") == "them" && id != SocialLogic::open_peer) thread.add("unread", 1);
}

List stored_letters(const Text& id) { return SocialStore::letters().threads().record(id).list("msgs"); }

// Two in five friendly captains would like to be friends, early on.
void maybe_ask_for_friendship(const Captain& captain, double at) {
    const size_t length = stored_letters(captain.id).size();
    const int64_t roll = fnv1a32(fmt("%s:%s:ask", captain.id, SocialLogic::my_id())) % 100;
    if (BotChat::is_friendly(captain.arch) && length <= YOUNG_THREAD && roll < ASKS_FRIENDSHIP)
        SocialLogic::ask_for_friendship(captain.id, at + 20);
}

void deliver_due() {
    List queue = SocialStore::letters().queue();
    const double now = wall::now();
    std::vector<Waiting> due;
    for (Waiting answer : queue)
        if (SocialStore::has_come(answer.due())) due.push_back(answer);
    if (due.empty()) return;
    std::stable_sort(due.begin(), due.end(), [](const Waiting& a, const Waiting& b) { return a.due() < b.due(); });
    for (const Waiting& answer : due) {
        queue.remove(answer);
        const Captain& captain = SocialLogic::bot(answer.from());
        if (captain.empty() || SocialLogic::is_blocked(captain.id)) continue;
        const double at = std::min(answer.due(), now);
        BotTrade::postpone(captain.id, answer.record("action"), answer.due(), now);    // the game may have been closed since
        put(captain.id, "them", answer.text("text"), at, answer.record("action"));
        maybe_ask_for_friendship(captain, at);
    }
    SocialLogic::save_now();
}

std::vector<Waiting> waiting_of(const Text& id) {
    std::vector<Waiting> waiting;
    for (Waiting answer : SocialStore::letters().queue())
        if (answer.from() == id) waiting.push_back(answer);
    return waiting;
}

// Thanks for a trade take no answer's place.
size_t answers_waiting(const Text& id) {
    const std::vector<Waiting> waiting = waiting_of(id);
    return size_t(std::count_if(waiting.begin(), waiting.end(), [](const Waiting& one) { return !one.flag("unasked"); }));
}

// Whom an apology has softened says sooner what was held back in anger.
void soften(const Text& id, double until) {
    for (Waiting answer : waiting_of(id))
        if (answer.flag("held") && answer.due() > until) {
            answer.set("due", until);
            answer.set("typing", until - LONGEST_TYPING);
        }
}

// A cry for help is answered at once, whatever else waits and whether or not the captain is on watch. There is also room for
// an apology, and for the question what a captain is.
void answer(const Captain& captain, const Text& message) {
    using BotChat::Matter;
    const Text& id = captain.id;
    const double now = wall::now();
    const Matter matter = BotChat::matter_of(message, id);
    if (matter != Matter::Cry && answers_waiting(id) >= (matter == Matter::Talk ? MAX_WAITING : 2 * MAX_WAITING)) return;

    const BotReply reply = BotChat::reply(captain, message, BotChat::Channel::Letters);
    const bool awake = SocialLogic::is_online(captain);
    if (matter == Matter::Apology && awake) soften(id, now + reply.hold);
    double due = now + reply.delay;
    if (matter != Matter::Cry) {
        due = std::max(due, now + reply.hold);
        if (matter != Matter::Identity)
            for (const Waiting& earlier : waiting_of(id)) due = std::max(due, earlier.due() + BETWEEN_ANSWERS);
        if (!awake) {
            const auto waking = double(fnv1a32(fmt("%s%d", id, int64_t(now))) % WAKING);
            due = std::max(due, SocialLogic::next_online(captain, now) + reply.delay + waking);
        }
    }
    const double typing = std::max(now + READING, due - std::min(0.7 * reply.delay, LONGEST_TYPING));
    Record item = {{"id", id}, {"text", reply.text}, {"due", due}, {"typing", typing}};
    if (reply.hold > 0) item.set("held", true);
    if (!reply.action.empty()) item.set("action", reply.action);
    BotTrade::postpone(id, reply.action, now, due);
    SocialStore::letters().queue().append(item);
}

Text cleaned(const Text& message) { return text::trim(text::clean(text::replace(text::replace(message, "\n", " "), "\t", " "))); }

Text report_key(const Text& id, const ChatMessage& message) {
    return fmt("%s:%d:%d", id, int64_t(message.t * 10), fnv1a32(message.text));
}

}


SocialStore::Letters SocialStore::letters() {
    Record section = ProfileLogic::section("dm");
    heal(section, FRESH);
    return section;
}

namespace SocialLogic {

Text open_peer;

void catch_up() {
    SocialStore::hear_answers();
    deliver_due();
}

Threads dm_threads() {
    Threads threads = LiveLetters::threads();
    for (auto [id, stored] : SocialStore::letters().threads()) {
        const Record thread = stored.record(), last = thread.list("msgs").last().record();
        if (last.empty() || bot(id).empty() || is_blocked(id)) continue;
        threads.push_back({.public_id = id, .last = last.text("text"), .last_mine = last.text("from") == "me", .typing = is_typing(id),
                           .t = thread.real("t"), .unread = thread.whole("unread")});
    }
    std::stable_sort(threads.begin(), threads.end(), [](const Thread& a, const Thread& b) { return a.t > b.t; });
    return threads;
}

ChatMessages dm_messages(const Text& id) {
    Net::mp::touch_social();
    const Person peer = person(id);
    ChatMessages messages = bot(id).empty() ? LiveLetters::messages(id) : ChatMessages();
    for (Record letter : stored_letters(id))
        messages.push_back({.from = letter.text("from") == "me" ? Text("me") : id, .text = letter.text("text"), .t = letter.real("t"),
                            .action = letter.record("action")});
    for (ChatMessage& message : messages) {
        message.nick = message.mine() ? my_nick() : peer.nick;
        if (!message.mine()) std::tie(message.avatar, message.is_bot, message.in_clan) = std::tie(peer.avatar, peer.is_bot, peer.in_clan);
    }
    return messages;
}

Text dm_send(const Text& id, const Text& message) {
    deliver_due();
    const Text letter = cleaned(message);
    const Captain& captain = bot(id);
    const double now = wall::now();
    if (letter.empty()) return "empty";
    if (int64_t(text::length(letter)) > MAX_LENGTH) return "too_long";
    if (person(id).empty()) return is_valid_id(id) ? "not_found" : "bad_id";
    if (is_blocked(id)) return "blocked";
    if (now >= last_sent && now - last_sent < LEAST_GAP) return "spam";    // a clock set back doesn't silence anybody
    last_sent = now;
    if (captain.empty()) {
        LiveLetters::send(id, letter);
        return "";
    }
    put(id, "me", letter, now);
    answer(captain, letter);
    save_now();
    return "";
}

bool dm_retry(const Text& id, const Text& message) { return LiveLetters::retry(id, message); }

void dm_mark_read(const Text& id) {
    LiveLetters::mark_read(id);
    Record thread = SocialStore::letters().threads().record(id);
    if (thread.whole("unread") == 0) return;
    thread.set("unread", 0);
    save_now();
}

int64_t unread_total() {
    int64_t total = LiveLetters::unread();
    for (auto [id, thread] : SocialStore::letters().threads())
        if (!is_blocked(id)) total += thread.record().whole("unread");
    return total;
}

bool is_typing(const Text& id) {
    const double now = wall::now();
    for (const Waiting& answer : waiting_of(id))
        if (answer.real("typing") <= now && now < answer.due()) return true;
    return false;
}

// What is still to come waits for the next watch of a captain who will be asleep by then.
bool bot_inbound(const Text& id, const Text& message, const Record& action, double at) {
    deliver_due();
    const Captain& captain = bot(id);
    if (captain.empty() || is_blocked(id) || text::trim(message).empty()) return false;
    if (at > wall::now() && !is_online(captain, at)) {
        const double due = next_online(captain, at);
        SocialStore::letters().queue().append(Record{{"id", id}, {"text", message}, {"due", due}, {"typing", due - LONGEST_TYPING},
                                                     {"action", action}, {"unasked", true}});
    } else {
        put(id, "them", message, at < 0 ? wall::now() : at, action);
    }
    save_now();
    return true;
}

void save_now() { ProfileLogic::save(); }


bool has_reported(const Text& id, const ChatMessage& message) {
    const Text key = report_key(id, message);
    for (Record report : SocialStore::letters().reports())
        if (report.text("key") == key) return true;
    return false;
}

Text report_message(const Text& id, const ChatMessage& message, const Text& reason) {
    if (message.text.empty()) return "empty";
    if (message.mine()) return "mine";
    if (!is_one_of(reason, REPORT_REASONS)) return "reason";
    if (has_reported(id, message)) return "dup";
    int64_t number = 0;                                // by which a backend knows the message; it hears of the report later
    text::read_whole(message.id, number);
    push(SocialStore::letters().reports(), Record{{"key", report_key(id, message)}, {"id", id}, {"text", message.text},
                                                  {"reason", reason}, {"t", wall::now()}, {"message", number}}, MAX_REPORTS);
    save_now();
    return "";
}

}
