// What is said in the channels of the chat. Owner of the section `chat`.
#pragma once
#include "rules/social/People.h"

#include <array>

namespace ChatLogic {

inline constexpr std::array MUTE_MINUTES{10, 60};

// Channels: global, galaxy, region, united, system. Nobody writes into the last, the watch log, or to a clan that there isn't.
bool can_write(const Text& channel);
Text download_page();                                  // where the game is to be had; "" as long as there is none

ChatMessages messages(const Text& channel);            // the newest last
void forget(const Text& channel);                      // all that was said there
bool is_silent(const Text& channel);                   // nobody has said anything yet
Text send(const Text& channel, const Text& message);   // the player; "" or a code of `ui.chat.err`
bool receive(const Text& channel, const ChatMessage& message); // of a captain; false when it is known already

extern Text open_channel;                              // which the player sees: nothing in it is new
int64_t unread(const Text& channel);
void mark_read(const Text& channel);

// Some may be asked to be quiet for a while. Their messages stay, but are not shown.
void mute(const Text& player, int64_t minutes, const Text& scope = "global");
bool unmute(const Text& player, const Text& scope = {});       // from every scope without one
double mute_left(const Text& player, const Text& scope);       // seconds of the game
bool is_heard(const Text& player, const Text& channel);        // neither asked to be quiet there nor silenced by the player

}
