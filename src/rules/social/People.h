// Captains and other players, and what they say, as rules and views hand it to each other.
#pragma once
#include "base/values.h"

#include <vector>

struct Person {
    Text public_id, nick, server_name, title, about, avatar;
    bool online = false, is_bot = false, is_friend = false, blocked = false;
    bool in_clan = false;                              // the story clan
    double due = 0;                                    // when a captain will answer the player's request

    bool empty() const { return public_id.empty(); }
    bool operator==(const Person&) const = default;
};
using People = std::vector<Person>;

// What somebody has said in a channel or in a letter, or an entry of the watch log.
struct ChatMessage {
    Text id, from, nick, text, avatar;                 // from: "me" or a number
    Text state;                                        // of what hasn't arrived: "pending" or "failed"
    double t = 0;                                      // Unix seconds
    bool is_bot = false, in_clan = false;
    Record action;                                     // an offer under it, the stored one; see BotTrade
    Record entry;                                      // of the log

    bool mine() const { return from == "me"; }
};
using ChatMessages = std::vector<ChatMessage>;

// Letters with somebody.
struct Thread {
    Text public_id, last;
    bool last_mine = false, typing = false;
    double t = 0;
    int64_t unread = 0;

    bool operator==(const Thread&) const = default;
};
using Threads = std::vector<Thread>;

// What has come of a request: "accepted", "declined", or "error" with a code of `social.err`.
struct FriendNews { Text id, kind, code; };
