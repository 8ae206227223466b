#include "rules/social/LiveLetters.h"

#include "base/clock.h"
#include "base/text.h"
#include "rules/profile/Net.h"
#include "rules/social/SocialLogic.h"
#include "rules/social/SocialNet.h"
#include "rules/social/SocialStore.h"

#include <algorithm>
#include <map>
#include <set>

namespace LiveLetters {

namespace {

constexpr size_t MAX_HISTORY = 200, LATEST = 30;
constexpr double PAUSES[] = {4, 15, 45};               // before a letter is tried again
constexpr double HISTORY_GAP = 3, HISTORY_AGAIN = 15;  // seconds; after a failure
constexpr double REPORTS_AGAIN = 60;
constexpr double CLOCKS_DIFFER = 3;                    // ours and the backend's
constexpr std::array WORTH_TRYING{"network", "server", "rate_limited", "unavailable", "auth", "http"};
constexpr std::array MAY_HAVE_ARRIVED{"network", "server", "http", "auth"};
constexpr std::array REPORT_SETTLED{"already_reported", "not_found", "bad_reason"};

using State = ChatMessage::State;

struct History {
    ChatMessages letters;
    std::set<Text> arrived;                            // numbers that letters sent from here have got
    double loaded_for = -1;                            // the time of the thread then
    double next = 0;                                   // not asked for again before
    bool loading = false;
};

struct Sending {
    Text peer, letter;
    size_t tries = 0;
    double next = 0;
    bool busy = false, unsure = false;                 // unsure: it may have arrived
};

struct Post {
    std::map<Text, Thread> threads;                    // by number, as are these
    std::map<Text, History> histories;
    std::vector<Sending> outbox;
    int64_t expected = 0;
    double reports_next = 0;
} post;

int64_t last_local = 0;                                // local ids stay unique as long as the program runs

Thread thread_of(const Text& id) {
    const auto known = post.threads.find(id);
    return known == post.threads.end() ? Thread{.public_id = id} : known->second;
}

Sending* find(const Text& letter) {
    for (Sending& sending : post.outbox)
        if (sending.letter == letter) return &sending;
    return nullptr;
}

void drop(const Text& letter) {
    std::erase_if(post.outbox, [&](const Sending& one) { return one.letter == letter; });
}

ChatMessage* letter_called(const Text& peer, const Text& id) {
    for (ChatMessage& letter : post.histories[peer].letters)
        if (letter.id == id) return &letter;
    return nullptr;
}

void fail(const Text& letter) {
    letter_called(find(letter)->peer, letter)->state = State::Failed;
    drop(letter);
    SocialNet::changed();
}

void arrive(const Text& letter, int64_t number, double t) {
    const Text peer = find(letter)->peer, id = fmt("%d", number);
    History& history = post.histories[peer];
    if (letter_called(peer, id))                       // the backend has told of it meanwhile
        std::erase_if(history.letters, [&](const ChatMessage& one) { return one.id == letter; });
    else {
        ChatMessage& sent = *letter_called(peer, letter);
        sent.id = id;
        sent.t = t;
        sent.state = State::Arrived;
    }
    history.arrived.insert(id);
    history.loaded_for = -1;
    drop(letter);
    SocialNet::changed();
}

void take_answer(const Text& letter, const Net::Reply& reply) {
    Sending* sending = find(letter);
    if (!sending) return;                              // another account by now
    sending->busy = false;
    if (!letter_called(sending->peer, letter)) return drop(letter);
    if (reply.ok()) return arrive(letter, reply.whole("id"), reply.real("t", wall::now()));

    const Text error = reply.error();
    if (!is_one_of(error, WORTH_TRYING) || sending->tries == std::size(PAUSES)) return fail(letter);
    sending->unsure = is_one_of(error, MAY_HAVE_ARRIVED);
    const double limited = std::max(1.0, reply.retry_after(1) + 0.3);
    sending->next = wall::now() + (error == "rate_limited" ? limited : PAUSES[sending->tries]);
    ++sending->tries;
}

void put_in_post(const Text& letter, const Done& done) {
    const Text peer = find(letter)->peer;
    Record parameters = SocialNet::about(peer);
    parameters.set("p_text", letter_called(peer, letter)->text);
    SocialNet::ask("vantor_dm_send", parameters, [=](const Net::Reply& reply) {
        take_answer(letter, reply);
        done();
    });
}

// The same words may have been sent twice: what another letter has become is not this one.
Record arrived_twin(const Text& peer, const ChatMessage& letter, const List& told) {
    for (Record one : told) {
        const bool same = one.flag("mine") && one.text("text") == letter.text;
        const bool taken = post.histories[peer].arrived.contains(fmt("%d", one.whole("id")));
        if (same && !taken && one.real("t") >= letter.t - CLOCKS_DIFFER) return one;
    }
    return {};
}

void attempt(const Text& letter, const Done& done) {
    Sending* sending = find(letter);
    if (!sending || sending->busy) return done();
    const Text peer = sending->peer;
    const bool known = letter_called(peer, letter);
    if (!known || !Net::mp::active()) {
        if (known) fail(letter);
        else drop(letter);
        return done();
    }
    sending->busy = true;
    if (!sending->unsure) return put_in_post(letter, done);

    Record parameters = SocialNet::about(peer);
    parameters.set("p_limit", LATEST);
    SocialNet::ask("vantor_dm_history", parameters, [=](const Net::Reply& reply) {
        const ChatMessage* waiting = letter_called(peer, letter);
        if (!waiting) drop(letter);
        if (!find(letter)) return done();
        const Record twin = arrived_twin(peer, *waiting, reply.list("messages"));
        if (twin.empty()) return put_in_post(letter, done);
        arrive(letter, twin.whole("id"), twin.real("t"));
        done();
    });
}

void attempt_all(const List& letters, int64_t next, const Done& done) {
    if (next == int64_t(letters.size())) return done();
    attempt(letters.at(next), [=] { attempt_all(letters, next + 1, done); });
}

// A report that the backend hasn't heard yet.
void send_report(double now, const Done& done) {
    for (Record report : SocialStore::letters().list("reports")) {
        if (report.whole("message") <= 0 || report.flag("sent") || now < post.reports_next) continue;
        post.reports_next = now + REPORTS_AGAIN;
        const Record parameters{{"p_message_id", report.get("message")}, {"p_reason", report.get("reason")}};
        return SocialNet::ask("vantor_report_dm", parameters, [=](const Net::Reply& reply) mutable {
            if (reply.ok() || is_one_of(reply.error(), REPORT_SETTLED)) {
                report.set("sent", true);
                post.reports_next = 0;
                SocialLogic::save_now();
            }
            done();
        });
    }
    done();
}

}


Threads threads() {
    Threads threads;
    for (const auto& [id, thread] : post.threads)
        if (const Person person = SocialNet::info(id); !person.empty() && !person.blocked) threads.push_back(thread);
    return threads;
}

ChatMessages messages(const Text& id) {
    load_history(id, [] {});
    return post.histories[id].letters;
}

int64_t unread() {
    int64_t total = post.expected;
    for (const auto& [id, thread] : post.threads)
        if (!SocialNet::blocked().has(id)) total += thread.unread;
    return total;
}

void mark_read(const Text& id) {
    if (thread_of(id).unread == 0) return;
    post.threads[id].unread = 0;
    SocialNet::ask("vantor_dm_mark_read", SocialNet::about(id), [](const Net::Reply&) {});
    SocialNet::changed();
}

void send(const Text& id, const Text& message) {
    const Text letter = fmt("p%d", ++last_local);
    const double now = wall::now();
    ChatMessages& letters = post.histories[id].letters;
    letters.push_back({.id = letter, .from = "me", .text = message, .state = State::Pending, .t = now});
    if (letters.size() > MAX_HISTORY) letters.erase(letters.begin());
    post.threads[id] = {.public_id = id, .last = message, .last_mine = true, .t = now, .unread = thread_of(id).unread};
    post.outbox.push_back({id, letter});
    SocialNet::changed();
    attempt(letter, [] {});
}

bool retry(const Text& id, const Text& message) {
    ChatMessage* letter = letter_called(id, message);
    if (!letter || letter->state != State::Failed) return false;
    letter->state = State::Pending;
    post.outbox.push_back({.peer = id, .letter = message, .unsure = true});
    SocialNet::changed();
    attempt(message, [] {});
    return true;
}


void load_threads(const Done& done) {
    SocialNet::ask("vantor_dm_threads", {}, [done](const Net::Reply& reply) {
        if (!reply.brings("threads")) return done();
        std::map<Text, Thread> threads;
        for (Record told : reply.list("threads"))
            if (const Text id = SocialNet::note_card(told.record("peer")); !id.empty())
                threads[id] = {.public_id = id, .last = text::clean(told.text("last"), SocialLogic::MAX_LENGTH),
                               .last_mine = told.flag("last_mine"), .t = told.real("t"),
                               .unread = std::max<int64_t>(0, told.whole("unread"))};
        // A conversation that has just begun shows before the backend knows of it.
        for (const auto& [id, history] : post.histories)
            if (!history.letters.empty() && history.letters.back().state != State::Arrived)
                threads.try_emplace(id, Thread{.public_id = id, .last = history.letters.back().text, .last_mine = true,
                                               .t = history.letters.back().t});
        post.threads = std::move(threads);
        post.expected = 0;
        mark_read(SocialLogic::open_peer);
        SocialNet::changed();
        done();
    });
}

void load_history(const Text& id, const Done& done) {
    if (id.empty() || !SocialLogic::bot(id).empty() || !Net::mp::active()) return done();
    History& known = post.histories[id];
    const double now = wall::now(), t = thread_of(id).t;
    if (known.loading || known.loaded_for == t || now < known.next) return done();

    known.loading = true;
    known.next = now + HISTORY_GAP;
    Record parameters = SocialNet::about(id);
    parameters.set("p_limit", MAX_HISTORY);
    SocialNet::ask("vantor_dm_history", parameters, [=](const Net::Reply& reply) {
        if (reply.error() == SocialNet::STALE) return done();
        History& history = post.histories[id];
        history.loading = false;
        if (!reply.brings("messages")) {
            history.next = wall::now() + HISTORY_AGAIN;
            return done();
        }
        ChatMessages letters;
        for (Record told : reply.list("messages"))
            letters.push_back({.id = fmt("%d", told.whole("id")), .from = told.flag("mine") ? Text("me") : id,
                               .text = text::clean(told.text("text"), SocialLogic::MAX_LENGTH), .t = told.real("t")});
        for (const ChatMessage& letter : history.letters)
            if (letter.state != State::Arrived) letters.push_back(letter);
        history.letters = std::move(letters);
        history.loaded_for = thread_of(id).t;
        SocialNet::changed();
        done();
    });
}

void flush(double now, const Done& done) {
    List due;
    for (const Sending& sending : post.outbox)
        if (!sending.busy && sending.tries > 0 && sending.next <= now) due.append(sending.letter);
    send_report(now, [=] { attempt_all(due, 0, done); });
}

void expect(int64_t unread) { post.expected = unread; }

void forget(const Text& id) {
    post.threads.erase(id);
    post.histories.erase(id);
}

void reset() { post = {}; }

}
