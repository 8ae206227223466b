// Not built yet: answers as if there were none.
#include "rules/battle/BattleLogic.h"

namespace BattleLogic {

Record resolve(const Record&, const Record&, const Text&, int64_t, const Record&) { return {}; }
// Every id lands in the same line, which fits counter_factor() giving 1 for every pairing.
Text line_of(const Text&) { return "light"; }
double counter_factor(const Text&, const Text&, const Text&) { return 1; }
Record player_opts(const Record&, const Text&, int64_t) { return {}; }
Record forecast(const Record&, const Record&, const Text&, const Record&, int64_t, int64_t) { return {}; }
Record simulate(const Record&, const Record&, const Text&, int64_t, int64_t, const Record&) { return {}; }
// The same word for every input, 0.2 and 5 alike, so it says nothing about forecast().
Text verdict(double) { return "even"; }
Text counter_line(const Record&, const Text&) { return {}; }
double strength(const Record&, const Text&, bool) { return {}; }
// Neither this nor apply_losses() touches the Record passed in, so strength() is 0 before and
// after a fight.
void apply_result(const Record&, const Text&, int64_t) {}
void apply_losses(const Record&, const Text&) {}
Record record(const Record&, const Text&, int64_t, const Record&) { return {}; }
void annotate_last(const Record&) {}
Record fight(const Record&, const Text&, int64_t, bool, int64_t, const Record&, int64_t, bool) { return {}; }

}
