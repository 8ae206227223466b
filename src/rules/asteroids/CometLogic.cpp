#include "rules/asteroids/CometLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/settlement.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"

#include <map>
#include <vector>

namespace CometLogic {

namespace {

constexpr double GAP_MIN_H = 30, GAP_SPAN_H = 24, WINDOW = 8 * HOUR;
struct Range { int64_t least, most; };
constexpr Range WATER{400, 1200}, VOLATILES{300, 900}, HELIUM{30, 90};
constexpr double BIO_CHANCE = 0.1, AK_CHANCE = 0.04;
constexpr int64_t LOOT_SALT = 20973;
constexpr size_t TAKEN_MAX = 40;
constexpr int64_t SEARCH_MAX = 1 << 16;   // three hundred years of comets: no clock goes further

// Times of appearance by seed and system; each follows from the one before.
std::map<std::pair<int64_t, int64_t>, std::vector<double>> schedules;
const OnReset hook([] { schedules.clear(); });


Record entry(int64_t system) {
    static const Record FRESH = frozen({{"n", -1}, {"next_at", 0}, {"active", Record()}, {"taken", List()}});
    return healed(Sim::state().ensure_record("comets"), text::number(system), FRESH);
}

double gap_hours(int64_t system, int64_t n) {
    return GAP_MIN_H + GAP_SPAN_H * double(posmod(hash_value(List::of(Sim::seed(), system, n)), 1000)) / 1000;
}

int64_t comet_seed(int64_t system, int64_t n) { return hash_text(fmt("comet:%d:%d:%d", Sim::seed(), system, n)); }

}


double appear_at(int64_t system, int64_t n) {
    if (n < 0) return -1;
    auto& times = schedules[{Sim::seed(), system}];
    while (int64_t(times.size()) <= n)
        times.push_back((times.empty() ? 0 : times.back()) + gap_hours(system, int64_t(times.size())) * HOUR);
    return times[size_t(n)];
}


int64_t index_at(int64_t system, double t) {
    if (t < appear_at(system, 0)) return -1;

    int64_t from = 0, to = 1;
    while (to < SEARCH_MAX && appear_at(system, to) <= t) {
        from = to;
        to *= 2;
    }
    while (to - from > 1) {
        const int64_t middle = (from + to) / 2;
        (appear_at(system, middle) <= t ? from : to) = middle;
    }
    return from;
}


Text name_of(int64_t system, int64_t n) { return fmt("K-%03d", 100 + posmod(comet_seed(system, n), 900)); }


Comet current(int64_t system) {
    if (!Sim::started()) return {};
    const double now = Clock::base_seconds();
    const int64_t n = index_at(system, now);
    const double appear = appear_at(system, n), until = appear + WINDOW;
    if (n < 0 || now >= until) return {};
    return {n, comet_seed(system, n), appear, until, entry(system).list("taken").has(n), name_of(system, n)};
}


double next_at(int64_t system) { return appear_at(system, index_at(system, Clock::base_seconds()) + 1); }


void mark_taken(int64_t system, int64_t n) {
    const List taken = entry(system).list("taken");
    if (!taken.has(n)) push(taken, n, TAKEN_MAX);
}


bool present(int64_t system) { return StationLogic::vessa_here(system) || !StationLogic::colonies_in(system).empty(); }


bool visible_for(int64_t system) {
    return ResearchLogic::effect("comets_visible") > 0 || AsteroidLogic::has_scope(system);
}


Comet active_visible(int64_t system) { return present(system) && visible_for(system) ? current(system) : Comet(); }


void debug_force(int64_t system) {
    if (!DebugArgs::enabled() || !Sim::started()) return;
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
        if (tech.effects.has("comets_visible")) ResearchLogic::complete(tech.id);
    if (!current(system).empty()) return;

    Clock::skip(next_at(system) + 2.6 * HOUR - Clock::base_seconds());
}


Record roll_loot(int64_t system, int64_t n) {
    Random random(comet_seed(system, n) ^ LOOT_SALT);
    Record loot;
    loot.set("water", random.whole(WATER.least, WATER.most));
    loot.set("volatiles", random.whole(VOLATILES.least, VOLATILES.most));
    loot.set("he3", random.whole(HELIUM.least, HELIUM.most));
    if (random.chance(BIO_CHANCE)) loot.set("biomodule", random.whole(2, 4));
    if (random.chance(AK_CHANCE)) loot.set("ancient_knowledge", random.whole(5, 10));
    return loot;
}


Text loot_hint() {
    return fill(tr("p3.comet.loot"), {{"w", WATER.least}, {"w2", WATER.most}, {"v", VOLATILES.least}, {"v2", VOLATILES.most}});
}

}
