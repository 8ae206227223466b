#include "rules/battle/DebrisLogic.h"

#include "base/numbers.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <string>

namespace DebrisLogic {

namespace {

constexpr double STEP = 0.01;

Text key_of(int64_t system) { return std::to_string(system); }

Record section() { return Sim::state().ensure_record("debris"); }

Record clean(const Record& amounts) {
    Record kept;
    for (auto [id, amount] : amounts)
        if (double rounded = snapped(amount.real(), STEP); rounded > 0) kept.set(id, rounded);
    return kept;
}

void put(Record heap, const Record& amounts) {
    for (auto [id, amount] : amounts) heap.set(id, snapped(heap.real(id) + amount.real(), STEP));
}

Record take_from(Record heap, double share) {
    Record taken;
    for (auto [id, amount] : heap) {
        double part = share < 1 ? snapped(amount.real() * share, STEP) : amount.real();
        double left = snapped(amount.real() - part, STEP);
        if (part > 0) taken.set(id, part);
        if (left > 0) heap.set(id, left);
        else heap.erase(id);
    }
    return taken;
}

double sum(const Record& heap) {
    double total = 0;
    for (auto [id, amount] : heap) total += amount.real();
    return total;
}

Record saved(int64_t system) {
    if (Sim::state().empty()) return {};

    Record wrecks = section().record(key_of(system));
    bool empty = wrecks.record("res").empty() && wrecks.record("mat").empty();
    if (!empty && wrecks.real("expires") > Clock::base_seconds()) return wrecks;

    section().erase(key_of(system));
    return {};
}

}


void add(int64_t system, const Record& res, const Record& mat) {
    Record metals = clean(res), goods = clean(mat);
    if ((metals.empty() && goods.empty()) || Sim::state().empty()) return;

    double now = Clock::base_seconds();
    Record wrecks = saved(system);
    if (wrecks.empty()) {
        wrecks = Record{{"res", Record()}, {"mat", Record()}, {"born", now}};
        section().set(key_of(system), wrecks);
    }
    put(wrecks.ensure_record("res"), metals);
    put(wrecks.ensure_record("mat"), goods);
    wrecks.set("expires", now + LIFETIME);
    Sim::state_changed("debris");
}

Wrecks field(int64_t system) { return {saved(system).record("res"), saved(system).record("mat")}; }

double remaining(int64_t system) {
    Record wrecks = saved(system);
    return wrecks.empty() ? 0 : wrecks.real("expires") - Clock::base_seconds();
}

Wrecks take(int64_t system, double share) {
    Wrecks wrecks = field(system);
    if (wrecks.empty() || share <= 0) return {};

    Wrecks taken{take_from(wrecks.res, std::min(share, 1.0)), take_from(wrecks.mat, std::min(share, 1.0))};
    saved(system);                                     // an empty one goes at once
    Sim::state_changed("debris");
    return taken;
}

double total(int64_t system) {
    Wrecks wrecks = field(system);
    return sum(wrecks.res) + sum(wrecks.mat);
}

}
