// What captains make of the player: moods, trust and silences that follow from how they are treated. The mind behind them is
// that of MindCore. While the layer is off, everything here answers as if nobody had one, and writes nothing.
#pragma once
#include "rules/bots/BotBrain.h"
#include "rules/bots/BotVoice.h"

class Catalogue;

namespace BotMind {

Catalogue& catalogue();                    // data/bots/mind.json
bool enabled();                            // while false nobody remembers anything and nobody's mind is written to

// What happens to a captain.
bool on_message(const Record& captain, const Analysis& message, bool in_chat, double gap);  // true when it was rude. `gap`: seconds
                                                                                            // since the last one, -1 for the first
void on_action(const Record& captain, const Record& action, int64_t debts_before);
void on_refusal(const Record& captain);
void on_initiative(const Record& captain); // it has written first
void on_forget(const Record& captain);     // everything about the player
void on_world_return(double gap);          // nobody looked for so long
void follow();                             // lets time pass; what stands below only answers
int64_t open_debts(const Record& captain);

// What follows from it.
Text mood(const Record& captain);          // calm, warm, curious, tense, guarded, low; "" without a mind
double trust(const Record& captain);       // -1 to 1
double silent_left(const Record& captain); // seconds that it won't talk to the player
void tune(const Record& captain, VoiceOptions& options);
double delay_factor(const Record& captain);
bool should_reply(const Record& captain, const Analysis& message);      // in chat
bool initiative_ok(const Record& captain, const Text& kind);            // to write first
bool trade_willing(const Record& captain);
Record ambient_weights(const Record& captain);                          // topic -> factor

}
