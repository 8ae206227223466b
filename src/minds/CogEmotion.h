// What a character feels: two dozen emotions that come with events and fade, and a slow mood that follows them.
#pragma once
#include "base/values.h"

namespace CogEmotion {

List ids();                                            // of all emotions

Record on_event(Record agent, const Record& event);    // emotion -> how strong it is now
void decay(Record agent, double seconds);

// Who caused it, was it expected, could it be helped, and does one do such things: each from 0 to 1, `val` from -1.
struct Appraisal { double val = 0, self = 0.5, other = 0.5, unexp = 0.3, ctrl = 0.5, norm = 0.5; };
Appraisal appraise(const Record& event);
double flirt_comfort(const Record& agent, const Text& who);

Text dominant(const Record& agent);                    // "calm" when nothing stirs
Record mood(const Record& agent);                      // {val, aro, dom}: pleasant, lively, in command; -1 to 1

struct Expression {
    Text tone;                                         // "warm", "tense", "flat", "cold", "playful"
    double intensity = 0;
    List tags;
    Text dominant;
};
Expression expression(const Record& agent);

}
