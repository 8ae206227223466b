#include "rules/core/Perf.h"
#include "rules/profile/Net.h"
#include "rules/rating/BoardsLogic.h"
#include "rules/social/SocialNet.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/text.h"

#include <algorithm>
#include <map>

namespace Net::mp {

Signal<Text, Text> boards_changed;

namespace {

constexpr double TICK = 5, PROFILE = 30, SOCIAL_IN_USE = 20, SOCIAL = 60, SCORES = 60;
constexpr double IN_USE = 25;                          // after a social view was last seen
constexpr double PRESENCE = 120;                       // as long as nothing else has shown it
constexpr double BOARD_MIN = 60, BOARD_AGAIN = 15;
constexpr int MOST_FAILURES = 3;
constexpr double SILENCE = 60;                         // after so many in a row

using Done = std::function<void()>;

struct Job {
    double (*pause)();
    void (*run)(const Done& done);
};

using wall::seconds;

struct Top {
    Record held;
    double next = 0;                                   // not asked for again before
    bool fetching = false;
};

struct Service {
    bool available = false, known = false;             // it answers; it knows the player
    bool busy = false, away = false;
    int failures = 0;
    double next = 0, present = -PRESENCE, social = -IN_USE;
    double due[5] = {};                                // of each job
    Record sent;                                       // scores, as the backend has them
    double scores_due = 0;
    std::map<Text, Top> tops;
} service;

const OnFreshStart hook([] { service = {}; });

bool is_lost(const Reply& result) { return result.error() == "network" || result.error() == "server"; }

// Whoever can't be reached is left alone for a while.
void count_failures(const Reply& result) {
    service.failures = is_lost(result) ? service.failures + 1 : 0;
    if (service.failures < MOST_FAILURES) return;

    service.available = false;
    service.failures = 0;
    service.next = seconds() + SILENCE;
}

// The reply's own fields beside what the call came to; only the reply itself can say that it went well.
Reply opened(const Reply& result) {
    Reply reply = result.record("data").shallow_copy();
    const bool readable = result.get("data").kind() == Kind::Record;
    if (!result.ok() || !readable) {
        reply = Record{{"error", readable || !result.ok() ? result.error() : Text("bad_response")}};
        if (result.has("retry_after")) reply.set("retry_after", result.get("retry_after"));
    } else if (!reply.ok()) reply.set("error", reply.text("error", "unknown"));
    reply.set("ok", result.ok() && reply.ok());
    reply.set("status", result.get("status"));
    return reply;
}

void ask(const Text& name, const Record& parameters, const Answer& answer) {
    client::rpc_call(name, parameters, [answer](const Reply& result) {
        count_failures(result);
        answer(opened(result));
    });
}


// --- what is done in turn

void ask_for_profile(const Done& done) {
    ask("vantor_my_profile", {}, [done](const Reply& reply) {
        if (!is_lost(reply)) service.known = reply.ok();
        if (reply.whole("status") == 200) service.available = true;
        if (reply.ok()) SocialNet::apply_counters(reply.whole("unread"));
        done();
    });
}

bool social_in_use() { return seconds() - service.social < IN_USE; }

void report_presence(const Done& done) {
    if (seconds() - service.present < PRESENCE) return done();
    note_presence();
    ask("vantor_ping", {}, [done](const Record&) { done(); });
}

// Only what has changed. A score that was turned down is not sent again before it changes, either.
void report_scores(const Done& done) {
    Record changed;
    for (auto [board, score] : BoardsLogic::score_payload())
        if (!(service.sent.get(board) == score)) changed.set(board, score);
    if (changed.empty() || seconds() < service.scores_due) return done();

    ask("vantor_submit_scores", {{"p_scores", changed}}, [changed, done](const Reply& reply) {
        if (reply.ok())
            for (auto [board, score] : changed) service.sent.set(board, score);
        service.scores_due = seconds() + reply.retry_after();
        done();
    });
}

const Job JOBS[] = {{[] { return PROFILE; }, ask_for_profile},
                    {[] { return social_in_use() ? SOCIAL_IN_USE : SOCIAL; },
                     [](const Done& done) { SocialNet::poll(social_in_use(), wall::now(), done); }},
                    {[] { return 0.0; }, [](const Done& done) { SocialNet::flush_outbox(wall::now(), done); }},
                    {[] { return 0.0; }, report_presence},
                    {[] { return SCORES; }, report_scores}};

// One after the other, each when its time has come.
void run_jobs(size_t next) {
    for (; next < std::size(JOBS) && active(); ++next) {
        if (seconds() < service.due[next]) continue;
        service.due[next] = seconds() + JOBS[next].pause();
        return JOBS[next].run([next] { run_jobs(next + 1); });
    }
    service.busy = false;
}

}


// Coming back to the game makes everything due.
void step() {
    if (Perf::is_background()) service.away = true;
    if (service.away && !Perf::is_background()) {
        service.away = false;
        service.next = 0;
        std::fill(std::begin(service.due), std::end(service.due), 0.0);
    }
    if (service.away || service.busy || seconds() < service.next) return;

    service.busy = true;
    service.next = seconds() + TICK;
    if (active()) return run_jobs(0);
    ask_for_profile([] {
        service.busy = false;
        const bool refused = !active() && service.failures == 0;
        if (refused) service.next = std::max(service.next, seconds() + PROFILE);
    });
}

bool active() { return online() && service.available && service.known; }

void call_rpc(const Text& name, const Record& parameters, Answer answer) {
    const char* refusal = !client::enabled() ? "disabled" : !online() ? "auth" : !service.available ? "unavailable" : nullptr;
    if (refusal) return answer({{"ok", false}, {"status", 0}, {"error", refusal}});
    ask(name, parameters, answer);
}

void touch_social() { service.social = seconds(); }

void note_presence() { service.present = seconds(); }

void reset() {
    service.known = false;
    service.sent = {};
    service.tops.clear();
    SocialNet::reset();
}


void request_top(const Text& board, const Text& scope) {
    Top& known = service.tops[board + "|" + scope];
    if (!active() || Perf::is_background() || known.fetching || seconds() < known.next) return;

    known.fetching = true;
    known.next = seconds() + BOARD_MIN;
    ask("vantor_board_top", {{"p_board", board}, {"p_scope", scope}, {"p_limit", TOP_LIMIT}}, [board, scope](const Reply& reply) {
        Top& top = service.tops[board + "|" + scope];
        top.fetching = false;
        if (is_lost(reply)) top.next = seconds() + BOARD_AGAIN;
        if (!reply.brings("entries")) return;

        top.held = {{"entries", reply.list("entries")}, {"me", reply.record("me")}, {"at", wall::now()}};
        boards_changed(board, scope);
    });
}

Record top_cache(const Text& board, const Text& scope) {
    auto top = service.tops.find(board + "|" + scope);
    return top == service.tops.end() ? Record() : top->second.held;
}

}
