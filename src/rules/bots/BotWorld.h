// The captains who live beside the player: what they say in the chat by themselves, to each other and to the player, and when
// one of them writes first. The clock and the seed of the game decide it all, so that every device shows the same evening.
#pragma once
#include "rules/social/People.h"

namespace BotWorld {

int64_t tick_light();                      // once a minute, and every few seconds while the chat is open; messages delivered
int64_t on_player_message(const Text& message, const Text& channel = "global");        // or "united"; how many will answer
List typing(const Text& channel);          // ids of captains who are about to answer there

std::vector<Captain> online_at(double t);  // those of the player's world
People on_watch();                         // the same, now
void update_bm_stage();                    // the story of the clan goes on with the days of the game; owner of `black_mirror`

// The script of ten minutes.
constexpr double SLOT = 600;

struct Post {
    enum Kind { Hello, Good, Bad, Chat, Complaint, Selling, OfClan, Recruiting, Reply };

    Text id, from, text;
    double t = 0;
    Kind kind = Chat;
    Terms offer = {};                                  // of a Selling one
};
const std::vector<Post>& slot_messages(int64_t slot);
Post standing_offer(const Text& captain);              // its last one in the chat, as long as it holds

void tick_letters(double t);               // may let one captain write to the player

}
