// Nine messengers in the blood of a character. Events push them, time takes them back to where they rest by nature, who
// has much of one for long feels it less, and together they make seven tendencies that all other modules read.
#pragma once
#include "base/values.h"

#include <array>

namespace CogNeuro {

inline constexpr std::array IDS{"dopamine", "serotonin", "oxytocin", "cortisol", "noradrenaline",
                                "endorphin", "acetylcholine", "gaba", "glutamate"};
inline constexpr std::array MOD_IDS{"learn_rate", "explore", "risk", "social", "stress", "focus", "inhibition"};

Record ensure(Record agent);                           // its part of the record, repaired
Record fresh(const Record& agent = {});
double baseline(const Record& agent, const Text& id);

double level(Record agent, const Text& id);            // as it is felt
double raw(Record agent, const Text& id);
double felt(const Record& agent, const Text& id);      // the same without repairs; 0.5 where nothing is known
Record levels(Record agent);
Record modulators(Record agent);

double release(Record agent, const Text& id, double amount, double now);     // the change
Record on_event(Record agent, const Record& event);    // messenger -> change
double rpe(Record agent, double error, double now);    // better or worse than expected; the change of dopamine
void decay(Record agent, double seconds);

}
