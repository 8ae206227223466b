// The library of thinking characters: no program calls it yet. Those in the game live by rules/mind/MindCore.
//
// A character that thinks, in five calls. It is a record that you own; keep it, save it, copy it as you like.
//
//     Record tamm = CogAgent::create("tamm", {{"warmth", 0.9}});
//
//     CogMind::perceive(tamm, {{"kind", "gift"}, {"who", "player"}, {"val", 0.6}, {"t", now}});      // something happens
//     CogMind::step(tamm, now);                                                                      // time passes
//     CogMind::decide(tamm, "supper", {{"soup", {{"bond", 0.1}}}, {"sleep", {{"persist", 0.1}}}}, now).pick;
//     CogMind::feedback(tamm, "supper", "soup", 0.8, now);                                           // how it turned out
//     CogMind::observe(tamm);                                                                        // a look inside
//
// Kinds of events: achieve ask betray compliment discover fail flirt gain gift harm help_given help_got idle insult learn
// loss meet part repair safe surprise talk threat. `val` says how good it was, -1 to 1, `mag` how much, 0 to 1. Times are
// seconds of any clock that never runs back. The same calls always give the same character.
//
// Each of the other headers is one faculty and works by itself: CogSocial answers people, CogLanguage learns their words,
// CogHelp offers help, CogHive lets several characters share what they know.
#pragma once
#include "minds/CogProtect.h"
#include "minds/CogWorkspace.h"

namespace CogMind {

struct Perception {
    Record emotions, neuro;                            // what it stirred
    bool stored = false;                               // whether it will be remembered for more than seconds
    double importance = 0;
    CogProtect::Screening guard;
    Record trace;
};
Perception perceive(Record agent, const Record& event, Record hive = {});
void step(Record agent, double now, const Record& hive = {});
CogWorkspace::Decision decide(Record agent, const Text& ctx, const std::vector<CogWorkspace::Option>& options, double now,
                              const Record& hive = {});

struct Lesson { double err = 0, dopa = 0, rate = 0; };                 // better than expected, how it felt, how fast it learned
Lesson feedback_info(Record agent, const Text& ctx, const Text& action, double reward, double now);
inline void feedback(Record agent, const Text& ctx, const Text& action, double reward, double now) {
    feedback_info(agent, ctx, action, reward, now);
}

Record observe(Record agent);                          // {conscious, subconscious, unconscious}

}
