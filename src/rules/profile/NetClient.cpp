#include "rules/profile/Net.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/http.h"

#include <algorithm>

namespace Net {

namespace {

constexpr const char* BACKEND = "data/backend.json";   // {address, key}
constexpr const char* CHOICE = "net.json";             // {enabled}
constexpr double RENEW_BEFORE = 30;                    // seconds in which a session is about to expire
constexpr double PAUSES[] = {0.5, 2};                  // before a call is repeated that a gateway has lost
constexpr int LOST[] = {502, 503, 504};

struct Session {
    std::string access, refresh;
    double expires_at = 0;
};

struct Later {
    double at;
    std::function<void()> run;
};

using Opened = std::function<void(const Text& error)>;

struct State {
    std::string address, key;
    bool wanted = false;
    Session session;
    std::vector<Opened> waiting;                       // for the session that is being opened
    std::vector<Later> later;
};

State read_state() {
    const Record backend = read_json(packaged::read(BACKEND).value_or("")).record();
    const std::string address(backend.text("address"));
    return {.address = http::is_safe(address) ? address : "", .key = std::string(backend.text("key")),
            .wanted = read_json(user::read(CHOICE).value_or("")).record().flag("enabled")};
}

State& state() {
    static State one = read_state();
    return one;
}

const OnFreshStart hook([] { state() = read_state(); });

using wall::seconds;

Text error_of(int status) {
    if (status == 0) return "network";
    if (status == 401 || status == 403) return "auth";
    if (status == 404) return "missing";
    if (status == 429) return "rate_limited";
    return status >= 500 ? "server" : "http";
}

Reply result_of(const http::Reply& reply) {
    const Value data = read_json(reply.body);
    const bool accepted = reply.status >= 200 && reply.status < 300;
    const bool readable = data.kind() != Kind::Nil || reply.body.empty() || reply.body == "null";
    Reply result{{"ok", accepted && readable}, {"status", reply.status}, {"data", data}};
    if (!result.ok()) result.set("error", accepted ? Text("bad_response") : error_of(reply.status));
    if (reply.retry_after > 0) result.set("retry_after", reply.retry_after);
    return result;
}

void post(const std::string& path, const Record& parameters, std::function<void(const http::Reply&)> answered) {
    http::Call call{.url = state().address + path, .headers = {"apikey: " + state().key}, .body = write_json(parameters)};
    if (online()) call.headers.push_back("Authorization: Bearer " + state().session.access);
    http::post(std::move(call), std::move(answered));
}

// It becomes a line in the head of every call.
bool is_token(const std::string& text) {
    return !text.empty() && std::all_of(text.begin(), text.end(), [](char letter) { return letter > ' ' && letter < 127; });
}

// One that is refused is given up, and the next call begins a new one.
void take_session(const http::Reply& reply, bool renewed) {
    const Record given = result_of(reply).record("data");
    const std::string access(given.text("access_token"));
    if (reply.status == 200 && is_token(access))
        state().session = {access, std::string(given.text("refresh_token")), seconds() + given.real("expires_in")};
    else if (error_of(reply.status) == "auth") state().session = {};
    if (online() && !renewed) mp::reset();
}

// All that is asked meanwhile waits for the same session.
void with_session(Opened then) {
    if (online() && state().session.expires_at - seconds() > RENEW_BEFORE) return then({});

    state().waiting.push_back(std::move(then));
    if (state().waiting.size() > 1) return;

    const std::string refresh = state().session.refresh;
    state().session.access.clear();
    post("/session", refresh.empty() ? Record() : Record{{"refresh_token", refresh}}, [refresh](const http::Reply& reply) {
        take_session(reply, !refresh.empty());
        const Text error = online() ? Text() : reply.status == 200 ? Text("bad_response") : error_of(reply.status);
        for (auto& waiting : std::exchange(state().waiting, {})) waiting(error);
    });
}

struct Attempt {
    Text name;
    Record parameters;
    Answer answer;
    size_t lost = 0;                                   // on the way, by a gateway
    bool renewed = false;
    std::string access;                                // what it was sent with
};

void attempt(Attempt call);

void take_reply(Attempt call, const http::Reply& reply) {
    if (reply.status == 401 && !std::exchange(call.renewed, true)) {
        if (call.access == state().session.access) state().session.expires_at = 0;     // else another call has renewed it
        return attempt(std::move(call));
    }
    const bool is_lost = std::find(std::begin(LOST), std::end(LOST), reply.status) != std::end(LOST);
    if (!is_lost || call.lost == std::size(PAUSES)) return call.answer(result_of(reply));

    const double at = seconds() + PAUSES[call.lost++];
    state().later.push_back({at, [call] { attempt(call); }});
}

void attempt(Attempt call) {
    with_session([call = std::move(call)](const Text& error) mutable {
        if (!error.empty()) return call.answer({{"ok", false}, {"status", 0}, {"error", error}});
        call.access = state().session.access;
        post("/rpc/" + std::string(call.name), call.parameters, [call](const http::Reply& reply) { take_reply(call, reply); });
    });
}

void run_later() {
    std::vector<Later> due;
    for (size_t i = 0; i < state().later.size();) {
        if (state().later[i].at > seconds()) {
            ++i;
            continue;
        }
        due.push_back(std::move(state().later[i]));
        state().later.erase(state().later.begin() + int64_t(i));
    }
    for (Later& one : due) one.run();
}

}


bool online() { return !state().session.access.empty(); }

void start() {
    if (client::enabled()) with_session([](const Text&) {});
}

void step() {
    if (!client::enabled()) return;
    http::deliver();
    run_later();
    mp::step();
}


bool client::can_opt_in() { return !state().address.empty() && !state().key.empty(); }

bool client::enabled() { return state().wanted && can_opt_in(); }

void client::set_opt_in(bool on) {
    user::write_safely(CHOICE, write_json(Record{{"enabled", on}}));
    state().wanted = on;
    state().session = {};
}

void client::rpc_call(const Text& name, const Record& parameters, Answer answer) {
    if (!enabled()) return answer({{"ok", false}, {"status", 0}, {"error", "disabled"}});
    attempt({name, parameters, std::move(answer)});
}


void sync::mute_player(const Text& user_id, int64_t minutes, const Text& reason, Answer answer) {
    client::rpc_call("mute_player", {{"p_player", user_id}, {"p_minutes", minutes}, {"p_reason", reason}}, std::move(answer));
}

void sync::unmute_player(const Text& user_id, Answer answer) {
    client::rpc_call("unmute_player", {{"p_player", user_id}}, std::move(answer));
}

}
