// How a character decides. By habit when it can, at once when one thing stands out and little is at stake, and else by
// thinking: a few options come to its attention and are weighed against each other. It can always say why.
#pragma once
#include "base/values.h"

#include <vector>

namespace CogWorkspace {

struct Option {
    Text id;
    Record effects;                                    // drive -> change
    List tags;                                         // "risk", "social", whatever events are called
};

struct Decision {
    Text pick;                                         // "" when there was nothing to choose from
    bool conscious = false;
    double conf = 0;
    bool doubt = false;
    Record ask;                                        // {topic, key} of the question that a doubt leaves behind
    double stakes = 0;
    Record trace;                                      // {why, cands, att, ...}, also in the character's own trace
};
Decision deliberate(Record agent, const Text& ctx, const std::vector<Option>& options, double now, const Record& hive = {});

struct Candidate {
    Text id;
    size_t idx = 0;                                    // in the options given
    double strength = 0;
    Record src;                                        // what speaks for it: drive, emo, habit, mem, intuit, prime, hive
    double score = 0;                                  // once attended
    bool ignited = false;
};
std::vector<Candidate> candidates(Record agent, const Text& ctx, const std::vector<Option>& options, const Record& hive = {});
std::vector<Candidate> attend(Record agent, const std::vector<Candidate>& strongest_first);
size_t capacity(const Record& agent);                  // of its attention
double stakes(const std::vector<Option>& options);

struct Reflection {
    List contradictions;                               // {kind, id, net} between what it needs or is, and does
    double target = 0, coh = 0;
    Record trace;
};
Reflection reflect(Record agent, double now);          // over its last decisions

void prime(Record agent, const Text& key, double amount);              // lingers for minutes
void intuit_learn(Record agent, const Text& ctx, const Text& option, double outcome);   // for days
void sub_decay(Record agent, double seconds);

}
