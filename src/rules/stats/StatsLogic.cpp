#include "rules/stats/StatsLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <algorithm>

namespace StatsLogic {

namespace {

constexpr int64_t VERSION = 1;

const List BASE_METRICS = List::of("power_total", "expeditions_done", "techs_done");

// Everything since the landing counts for the first period of a game.
Record snapshot(bool first) {
    Record values;
    for (Text id : BASE_METRICS) values.set(id, first ? 0.0 : fresh_metric(id));
    return values;
}

bool renew(Record base, Key values, Key index, int64_t now) {
    if (base.has(values) && base.whole(index, -1) == now) return false;

    base.set(index, now);
    base.set(values, snapshot(now == 0));
    return true;
}

}


bool active() { return Sim::started() && !Sim::state().empty(); }

Record section() {
    if (!active()) return {};

    Record section = Sim::state().ensure_record("stats");
    section.set("v", VERSION);
    for (const char* part : {"c", "peak", "base"}) section.ensure_record(part);
    return section;
}

void note(Counter counter, int64_t n) {
    if (n != 0 && active()) section().record("c").add(word_of(counter), n);
}

int64_t counter(Counter counter) { return section().record("c").whole(word_of(counter), -1); }


void advance() {
    if (!active()) return;
    advance_if_needed();
    update_peak();
}

void advance_if_needed() {
    Record base = section().record("base");
    bool new_week = renew(base, "w", "wk", week_index()), new_season = renew(base, "s", "se", Clock::day() / SEASON_DAYS);
    if (new_week || new_season) invalidate();
}

void update_peak() {
    Record peak = section().record("peak");
    double power = fresh_metric("power_total");
    if (power > peak.real("power")) peak.set("power", power);
}

int64_t days_played() { return Clock::day() + 1; }
int64_t week_index() { return Clock::day() / WEEK_DAYS; }

}
