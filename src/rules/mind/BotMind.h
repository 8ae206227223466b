// What captains make of the player: moods, trust and silences that follow from how they are treated. The mind behind them is
// that of MindCore. While the layer is off, everything here answers as if nobody had one, and writes nothing.
#pragma once
#include "rules/bots/BotBrain.h"
#include "rules/bots/BotVoice.h"
#include "rules/social/People.h"

class Catalogue;

namespace BotMind {

Catalogue& catalogue();                     // data/bots/mind.json
bool enabled();                             // while false nobody remembers anything and nobody's mind is written to

// What happens to a captain. `on_message` tells whether the message was rude; `gap`: seconds since the last one, or -1.
bool on_message(const Captain& captain, const Analysis& message, bool in_chat, double gap);
void on_action(const Captain& captain, const Record& action, size_t debts_before);
void on_refusal(const Captain& captain);
void on_initiative(const Captain& captain); // it has written first
void on_forget(const Captain& captain);     // everything about the player
void on_world_return(double gap);           // nobody looked for so long
void tick_all();                            // lets time pass; what stands below only answers
size_t open_debts(const Captain& captain);

// What follows from it.
Text mood(const Captain& captain);          // calm, warm, curious, tense, guarded, low; "" without a mind
double trust(const Captain& captain);       // -1 to 1
double silent_left(const Captain& captain); // seconds that it won't talk to the player
void tune(const Captain& captain, VoiceOptions& options);
double delay_factor(const Captain& captain);
bool should_reply(const Captain& captain, const Analysis& message);      // in chat
bool initiative_ok(const Captain& captain, const Text& kind);            // to write first
bool trade_willing(const Captain& captain);
Record ambient_weights(const Captain& captain);                          // topic -> factor

}
