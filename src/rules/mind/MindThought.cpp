#include "rules/mind/MindThought.h"

#include "rules/mind/MindCore.h"
#include "rules/mind/MindMemory.h"

#include "base/random.h"
#include "base/translate.h"

namespace MindThought {

namespace {

constexpr int64_t TH_VARIANTS = 3, RE_VARIANTS = 4;
constexpr double GOOD_AT = 0.15;

double trust(const Text& id) { return MindMemory::belief(id, "trust:player"); }

// The same until the character's record changes.
int64_t variant(const Text& id, const Text& salt, int64_t count) {
    const MindCore::Agent agent = MindCore::get_a(id);
    return 1 + hash_text(fmt("%s|%d|%s", agent.chain(), agent.rev(), salt)) % count;
}

Text mood(const Text& id) {
    const MindCore::Observation now = MindCore::observe(id);
    if (now.val < -0.35) return "low";
    if (now.pressure > 0.6) return "tense";
    if (trust(id) < -0.3) return "guarded";
    if (now.val > 0.35 && trust(id) > 0.2) return "warm";
    if (now.uncertainty > 0.5 || now.top_drive == drives::Curiosity) return "curious";
    return now.val > 0.35 ? "warm" : "calm";
}

}


Text mood_key(const Text& id) { return "mind.mood." + mood(id); }

Text mood_text(const Text& id) { return tr_or(mood_key(id)); }

Text thought(const Text& id) {
    const MindCore::Observation now = MindCore::observe(id);
    const Text drive = drives::IDS[now.top_drive];
    const bool bad = now.val < -0.05 || (now.val < 0.1 && trust(id) < -0.3);
    return tr_or(fmt("mind.th.%s.%s.%d", drive, bad ? "neg" : "pos", variant(id, "th:" + drive, TH_VARIANTS)));
}

Text reaction_line(const Text& id, double outcome_val) {
    const Text kind = outcome_val > GOOD_AT ? "good" : outcome_val < -GOOD_AT ? "bad" : "mixed";
    return tr_or(fmt("mind.re.%s.%d", kind, variant(id, "re:" + kind, RE_VARIANTS)));
}

}
