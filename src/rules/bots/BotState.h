// What a captain has and does, told from the id and the clock alone: level, stock, places, and work that begins and ends all
// day. Nothing of it is saved but what trades have changed.
#pragma once
#include "rules/bots/BotVoice.h"
#include "rules/core/Clock.h"
#include "rules/social/People.h"

namespace BotState {

std::vector<Captain> server_captains();                // those of the player's world
int64_t stage_for(const Captain& captain);             // how far the story clan has come, 1 to 6; 0 for who isn't in it

inline int64_t player_day() { return Clock::day(); }
int64_t level(const Captain& captain);                 // 1 to 45
Record stock_of(const Captain& captain, double t = -1);        // resource -> amount; changes by the hour
SlotValues slots_for(const Captain& captain, double t, const Text& salt);      // what a phrase may name now

// Work. A captain does one thing at a time.
struct Event {
    double t = 0;
    bool ends = false, succeeds = false;
    Text act;                                          // "EXPEDITION"
    const std::vector<Text>* told = nullptr;           // as one of these intents at its end; empty for most
    int64_t cycle = 0;
};
std::vector<Event> activity_events(const Captain& captain, double from, double to);   // by time
bool is_busy(const Captain& captain, double t);

}
