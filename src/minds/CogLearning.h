// Which action pays in which situation, learned from what came of it. What has always paid becomes a habit, until it no
// longer does. Situations that share words, "dock:trade" and "dock:night", teach each other.
#pragma once
#include "base/values.h"

namespace CogLearning {

Record ensure(Record agent);                           // its part of the record, repaired

List tags_of(const Text& ctx);
double similarity(const List& a, const List& b);

double update(Record agent, const Text& ctx, const Text& action, double reward, double rate = 0.1, const Text& next_ctx = {},
              double gamma = 0.9);                     // how much better it was than expected
double value(const Record& agent, const Text& ctx, const Text& action);
int64_t trials(const Record& agent, const Text& ctx, const Text& action);
double confidence(const Record& agent, const Text& ctx, const Text& action);
double expect(const Record& agent, const Text& ctx, const Text& action);       // also for what it has never tried

Text habit(const Record& agent, const Text& ctx);      // "" when there is none
Text best_action(const Record& agent, const Text& ctx, const List& options);

double rate_from(const Record& agent, double base = 0.1);              // how fast it learns in its present state
double dopamine_from_rpe(double rpe);

}
