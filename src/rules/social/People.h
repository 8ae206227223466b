// Captains and other players, and what they say, as rules and views hand it to each other.
#pragma once
#include "rules/bots/Speech.h"
#include "rules/core/Sim.h"

// A captain whom the game plays, as data/captains.json has them.
struct Captain {
    enum class Schedule : uint8_t { Sporadic, Always, Morning, Workday, Evening, Night, Weekend };
    static constexpr int64_t NEVER = 7;

    Text id, nick, server;                             // id: six digits, as players have
    Arch arch = Arch::Any;
    Language language = Language::Russian;
    Schedule schedule = Schedule::Sporadic;
    int64_t joins_clan = NEVER;                        // at which stage of the story clan
    std::array<Text, 2> about;                         // in each language
    bool is_bot = false;                               // and is marked as one

    bool empty() const { return id.empty(); }
};
template <> inline constexpr std::array WORDS<Captain::Schedule>{"sporadic", "always", "morning", "workday", "evening", "night",
                                                                 "weekend"};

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
    enum class State : uint8_t { Arrived, Pending, Failed };

    Text id, from, nick, text, avatar;                 // from: "me" or a number
    State state = State::Arrived;
    double t = 0;                                      // Unix seconds
    bool is_bot = false, in_clan = false;
    Record action;                                     // an offer under it, the stored one; see BotTrade
    Sim::LogEntry entry;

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

// What has come of a request.
struct FriendNews {
    enum class Kind : uint8_t { Accepted, Declined, Error };

    Text id;
    Kind kind;
    Text code;                                         // of `social.err`, for an error
};
template <> inline constexpr std::array WORDS<FriendNews::Kind>{"accepted", "declined", "error"};
