// Captains as people of the player's world: who they are, when they are on watch, who is a friend, and what is written
// between two. Owner of the profile's sections `friends` and `dm`.
#pragma once
#include "rules/social/People.h"

#include <array>

namespace SocialLogic {

// The captains of all worlds.
const std::vector<Captain>& captains();
const Captain& bot(const Text& id);                    // the captain with this public id; empty when nobody has it
bool is_valid_id(const Text& id);                      // six digits, the first not 0
Person person(const Text& id);                         // a captain or another player; empty for nobody known
Person info(const Captain& captain);
int64_t bm_stage();                                    // how far the story clan has come
bool in_clan(const Captain& captain);

// Lets time pass: answers that are due arrive. All questions below only answer.
void catch_up();

// Watches go by the player's own time of day.
double local_time(double t);
bool is_online(const Captain& captain, double at = -1);
double next_online(const Captain& captain, double after);

// The player.
Text my_id();
Text my_nick();
Text invite_text();                                    // to send to a friend


// Friends, and those whom the player doesn't want to hear.
constexpr size_t MAX_FRIENDS = 100, MAX_OUTGOING = 20;

People friends();                                      // those on watch first
People incoming();                                     // who wants to be one
People outgoing();                                     // whom the player has asked
People blocked();
People find(const Text& query);                        // by a part of the nick, or by the number
void ask_around(const Text& query);                    // whether other players are called so; `find` knows them then
bool is_friend(const Text& id);
bool is_blocked(const Text& id);
bool has_request(const Text& id);
Text add_friend(const Text& id);                       // the player asks; "" or a code of `social.err`
bool cancel_request(const Text& id);
Text accept_request(const Text& id);
bool decline_request(const Text& id);
bool ask_for_friendship(const Text& id, double at);    // the captain asks
bool remove_friend(const Text& id);
Text block(const Text& id);
bool unblock(const Text& id);
std::vector<FriendNews> take_notices();                // each is told once


// Letters. A captain's answer arrives when it is due.
constexpr int64_t MAX_LENGTH = 500;                    // letters of a message
inline constexpr std::array REPORT_REASONS{"spam", "abuse", "ads", "other"};

extern Text open_peer;                                 // whose letters lie open: they are never unread

Threads dm_threads();                                  // newest first
ChatMessages dm_messages(const Text& id);
Text dm_send(const Text& id, const Text& message);     // "" or a code of `social.err`
bool dm_retry(const Text& id, const Text& message);    // one that did not arrive
void dm_mark_read(const Text& id);
int64_t unread_total();
bool is_typing(const Text& id);
bool bot_inbound(const Text& id, const Text& message, const Record& action = {}, double at = -1);     // the captain writes first
void save_now();

Text report_message(const Text& id, const ChatMessage& message, const Text& reason);
bool has_reported(const Text& id, const ChatMessage& message);

}
