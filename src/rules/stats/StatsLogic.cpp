#include "rules/stats/StatsLogic.h"

#include "base/numbers.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <algorithm>

namespace StatsLogic {

namespace {

constexpr int64_t VERSION = 1;
constexpr int64_t WEEK_DAYS = 7, SEASON_DAYS = 28;

const List COUNTERS = List::of("battles_won", "battles_lost", "ships_lost", "ships_built", "buildings_built", "resources_gained");
const List BASE_METRICS = List::of("power_total", "expeditions_done", "techs_done");

// Everything since the landing counts for the first period of a game.
Record snapshot(bool first) {
    Record values;
    for (Text id : BASE_METRICS) values.set(id, first ? 0.0 : fresh_metric(id));
    return values;
}

bool is_current(const Record& base, Key values, Key index, int64_t now) {
    return base.has(values) && base.whole(index, -1) == now;
}

bool renew(Record base, Key values, Key index, int64_t now) {
    if (is_current(base, values, index, now)) return false;

    base.set(index, now);
    base.set(values, snapshot(now == 0));
    return true;
}

int64_t season_index() { return Clock::day() / SEASON_DAYS; }

}


bool active() { return Sim::started() && !Sim::state().empty(); }

Record section() {
    if (!active()) return {};

    Record section = Sim::state().ensure_record("stats");
    section.set("v", VERSION);
    for (const char* part : {"c", "peak", "base"}) section.ensure_record(part);
    return section;
}

void note(const Text& key, int64_t n) {
    if (n != 0 && COUNTERS.has(key) && active()) section().record("c").add(key, n);
}

int64_t counter(const Text& key) { return section().record("c").whole(key, -1); }


void advance() {
    if (!active()) return;

    Record base = section().record("base");
    bool new_week = renew(base, "w", "wk", week_index()), new_season = renew(base, "s", "se", season_index());
    if (new_week || new_season) invalidate();
    update_peak();
}

void advance_if_needed() {
    if (!active()) return;

    Record base = section().record("base");
    if (!is_current(base, "w", "wk", week_index()) || !is_current(base, "s", "se", season_index())) advance();
}

void update_peak() {
    Record peak = section().record("peak");
    double power = fresh_metric("power_total");
    if (power > peak.real("power")) peak.set("power", power);
}

int64_t days_played() { return Clock::day() + 1; }
int64_t week_index() { return Clock::day() / WEEK_DAYS; }

}
