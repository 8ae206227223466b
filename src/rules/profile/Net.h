// The connection to other players. The whole game can be played without it: while no data/backend.json is packaged,
// everything here is silent and answers "disabled" at once.
//
// Results are {ok, error, status, retry_after} and what the other side told. Errors: "disabled", "network", "server",
// "auth", "rate_limited", "missing", "http", "bad_response"; of the service also "unavailable" and codes of its own.
#pragma once
#include "base/signal.h"
#include "base/typed_record.h"

#include <functional>

namespace Net {

struct Reply : TypedRecord {
    using TypedRecord::TypedRecord;
    bool ok() const { return flag("ok"); }
    Text error() const { return text("error"); }
    double retry_after(double otherwise = 0) const { return real("retry_after", otherwise); }
    bool brings(Key rows) const { return ok() && get(rows).kind() == Kind::List; }
};
using Answer = std::function<void(const Reply&)>;

void start();                              // connects in the background when the player has opted in
void step();                               // each frame
bool online();                             // a session is up


// One backend with remote procedures: POST /rpc/NAME takes the parameters, POST /session {refresh_token} gives
// {access_token, refresh_token, expires_in}. A session lasts as long as the program and is written nowhere.
namespace client {

bool can_opt_in();                         // a backend is packaged
bool enabled();                            // and the player wants it
void set_opt_in(bool on);

// Repeats what a gateway has lost and renews an expired session once. What came back stands under `data`.
void rpc_call(const Text& name, const Record& parameters, Answer answer);

}


// For clans: the backend judges who may do it.
namespace sync {

void mute_player(const Text& user_id, int64_t minutes, const Text& reason, Answer answer);
void unmute_player(const Text& user_id, Answer answer);

}


// Who is there, what they write and how the leaderboards stand, asked for in turn while the player is at the game.
namespace mp {

constexpr int64_t TOP_LIMIT = 50;

void step();
bool active();                             // reachable, signed in and known there
void call_rpc(const Text& name, const Record& parameters, Answer answer);      // the reply's fields stand beside `ok`
void touch_social();                       // a view with friends or messages is open
void note_presence();                      // another call has just shown that the player is there
void reset();                              // another account

extern Signal<Text, Text> boards_changed;  // a board and its scope
void request_top(const Text& board, const Text& scope);        // does nothing while it is fresh
Record top_cache(const Text& board, const Text& scope);        // {entries, me, at}, or empty

}

}
