// Other players as friends, and who wants to be one, as the backend tells it; kept in memory only. What the player does shows
// at once and is taken back when the backend refuses. Views ask SocialLogic, which adds the captains.
#pragma once
#include "rules/profile/Net.h"
#include "rules/social/People.h"

namespace SocialNet {

using Done = std::function<void()>;

// The service of Net drives it all.
void poll(bool in_use, double now, Done done);         // in_use: a view with friends or messages is open
void flush_outbox(double now, Done done);
void apply_counters(int64_t unread);                   // as the backend counts them
void reset();                                          // another account

extern Signal<> changed;                               // a view may have something new to show


Text note_card(const Record& told);                    // the number of a player told of; "" when that can't be one
Person info(const Text& id);                           // empty for somebody never heard of

const List& friends();                                 // numbers
const List& blocked();
const Record& incoming();                              // number of the player -> that of the request
const Record& outgoing();                              // 0 while it is on its way
std::vector<FriendNews> take_notices();

void request_friend(const Text& id);
bool answer_request(const Text& id, bool accept);      // these are false when there is nothing to change
bool cancel_request(const Text& id);
bool remove_friend(const Text& id);
void block(const Text& id);
bool unblock(const Text& id);

void search(const Text& key);                          // a number or a part of a nick
List found(const Text& key);                           // numbers; empty while the backend thinks


// A call whose answer counts for this account only: for another one it reads as a failure that nobody is told of.
inline constexpr const char* STALE = "stale";
void ask(const Text& name, const Record& parameters, Net::Answer answered);
Record about(const Text& id);                          // {p_public_id}

}
