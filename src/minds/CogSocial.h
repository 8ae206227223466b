// The ties of a character to everybody it deals with: trust, affection, attraction, familiarity. Events move them, time
// loosens them, and they decide how it answers. Who has declined a flirt once is never pressed, nor presses.
#pragma once
#include "base/values.h"

namespace CogSocial {

Record rel(Record agent, const Text& other);           // made when there was none
bool has_flag(Record agent, const Text& other, const Text& flag);      // "no_flirt", "flirt_ok"
void note_refusal(Record agent, const Text& other);

void on_event(Record agent, const Record& event);
void decay(Record agent, double seconds);

// How it answers what somebody does: "talk", "compliment", "flirt", "insult", "gift", "help", "ask", "joke".
struct Response {
    Text intent;
    double warmth = 0;
    bool accept = false;
    Text line_key;                                     // "cog.social.thanks.2"
    Record trace;
    double comfort = 0;                                // with a flirt
};
Response respond(Record agent, const Text& other, const Text& act, double now);

Text can_flirt(Record agent, const Text& other, double now);           // "ok", or why not
struct Opening { bool ok = false; Text intent, line_key; Record trace; };
Opening initiate_flirt(Record agent, const Text& other, double now);

}
