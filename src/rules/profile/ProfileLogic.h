// Who the player is, apart from any one game: nick, portrait, world, and what other areas keep with them.
// Owner of `profile.json`, which is written and recovered like a saved game.
#pragma once
#include "base/values.h"

#include <vector>

namespace ProfileLogic {

extern bool memory_only;                   // nothing is written, for pictures and tests

// `nick`, `avatar`, `server`, `public_id` and `sections`. Whoever changes one of the first four saves, and announces
// Sim::state_changed("profile").
Record profile();
Record section(const Text& name);          // living: what is written into it stays, and `save` keeps it
bool save();                               // a failure leaves the older file as it was

constexpr int64_t SHORTEST_NICK = 3, LONGEST_NICK = 24;
Text nick();                               // "" before one is chosen
Text check_name(const Text& name, int64_t least, int64_t most);   // of a clan, too: "" or "name_len", "name_chars"
inline Text check_nick(const Text& nick) { return check_name(nick, SHORTEST_NICK, LONGEST_NICK); }
bool set_nick(const Text& nick);
Text public_id();                          // six digits; "" before a service has given one


// Three worlds of one player, each with a saved game of its own.
struct Server {
    Text id, name;
    bool open = false;
};
const std::vector<Server>& servers();
Text server_id();                          // the chosen one if open, else the first that is
Text server_name(const Text& server);
Text save_path(const Text& server);        // the first world keeps the game that was there before there were others
bool has_game(const Text& server);
void apply_server_slot();                  // points Sim at the saved game of the chosen world

// Saves the running game, then takes up the one that waits in the other world, or begins one there.
// "" or why the player stays: "closed", "unsaved".
Text change_server(const Text& server);

}
