// What a captain has and does, told from the id and the clock alone: level, stock, places, and work that begins and ends all
// day. Nothing of it is saved but what trades have changed.
#pragma once
#include "rules/bots/BotVoice.h"

namespace BotState {

int64_t player_day();                                  // whole days of the running game
List server_captains();                                // those of the player's world
Arch arch_of(const Record& captain);

int64_t bm_stage();                                    // how far the story clan has come, 0 to 6
int64_t stage_for(const Record& captain);              // 0 outside the clan

int64_t level(const Record& captain);                  // 1 to 45
Record stock_of(const Record& captain, double t = -1); // resource -> amount; changes by the hour
SlotValues slots_for(const Record& captain, double t, const Text& salt);       // what a phrase may name now

// Work. A captain does one thing at a time.
struct Event {
    double t = 0;
    bool ends = false, succeeds = false;
    Text act;                                          // "EXPEDITION"
    int64_t cycle = 0;
};
std::vector<Event> activity_events(const Record& captain, double from, double to);   // by time
bool is_busy(const Record& captain, double t);
const char* end_event(const Text& act, bool succeeds);       // intents with "|" between them; "" for most

}
