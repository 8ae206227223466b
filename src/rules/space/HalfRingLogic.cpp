#include "rules/space/HalfRingLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/core/settlement.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"

namespace HalfRingLogic {

namespace {

Record rings() { return StationLogic::section().record("ring"); }


// One entry for each level; the last one holds for levels beyond the list.
double of_level(Key list, int64_t lvl, double otherwise) {
    List values = cfg().list(list);
    const int64_t index = std::min(clamp<int64_t>(lvl, 1, max_level()), int64_t(values.size())) - 1;
    return index < 0 ? otherwise : values.at(index).real(otherwise);
}


// How much plasma and tritium the star let pass in the minute that began at `t`.
double plasma_share(int64_t system, double t, double usual) {
    const StarInfluence::Weather event = StarInfluence::event_at(system, t);
    return event.is_sweep() ? 0 : usual * event.effects[StarInfluence::Plasma];
}


void finish(const Orders::Done& done) {
    Record ring = done.order;
    const int64_t system = system_index(done.at[0]);
    advance(system);
    StationLogic::complete_level(ring);
    Sim::log_event("log.ring_built", {{"level", ring.whole("level")}, {"system", SystemGen::ensure(system).name()}});
    Sim::state_changed("space");
}

const Orders crews({StationLogic::KIND}, "space.ring.*.task", finish);

}


Plan cfg() { return StationLogic::config().record("space").record("halfring"); }


Record ring(int64_t system) { return rings().record(text::number(system)); }


int64_t level(int64_t system) { return ring(system).whole("level"); }


int64_t building_segment(int64_t system) {
    const Record ring = HalfRingLogic::ring(system);
    return ring.whole("task") > 0 ? ring.whole("target") : 0;
}


int64_t max_level() { return cfg().whole("max_level", MAX_LEVEL); }


Record cost_at(int64_t lvl, int64_t system) {
    const int64_t level = clamp<int64_t>(lvl, 1, max_level());
    Record cost;
    for (auto [id, amount] : cfg().record("cost"))
        cost.set(id, StationLogic::round5(amount.real() * of_level("cost_mult", level, 1)));
    for (auto [id, amount] : cfg().record("extra").record(text::number(level))) cost.add(id, amount);
    return system < 0 ? cost : StationLogic::discounted(cost, ColonyLogic::space_discount(system));
}


double build_seconds(int64_t lvl, int64_t system) {
    return of_level("hours", lvl, 24) * HOUR * (system < 0 ? 1 : StationLogic::time_mult(system));
}


Text check_build(int64_t system) {
    if (!Sim::started()) return "no_game";
    if (level(system) >= max_level()) return "max";
    if (!ResearchLogic::is_done(cfg().tech())) return "tech";
    if (!StationLogic::vessa_here(system)) return "vessa";
    if (StationLogic::best_cc(system) < cfg().min_cc()) return "colony";
    if (StationLogic::yard_built(system) < cfg().min_yard()) return "yard";
    if (ring(system).whole("task") > 0) return "building";
    return Sim::can_afford(cost_at(level(system) + 1, system)) ? "" : "resources";
}


Clock::Task start_build(int64_t system) {
    if (!check_build(system).empty()) return {};

    const int64_t next = level(system) + 1;
    if (!Sim::spend(cost_at(next, system))) return {};
    Record ring = rings().ensure_record(text::number(system));
    if (ring.empty()) {
        ring.set("level", 0);
        ring.set("last_tick_at", Clock::base_seconds());
    }
    Clock::Task task = crews.begin({StationLogic::KIND, build_seconds(next, system), {{"system", system}, {"id", ID}, {"level", next}}},
                              Record{{"task", 0}, {"target", next}}, {text::number(system)});
    Sim::state_changed("space");
    return task;
}


Clock::Task active_task(int64_t system) { return crews.running({text::number(system)}); }


// --- output

double base_output(int64_t lvl, const char* what) { return lvl > 0 ? of_level(what, lvl, 0) : 0; }


bool is_sweeping(int64_t system) { return StarInfluence::active_event(system).is_sweep(); }


double star_mult(int64_t system, const char* what) {
    const bool energy = std::string_view(what) == "energy";
    return is_sweeping(system) ? 0 : StarInfluence::colony_mult(system, energy ? StarInfluence::Energy : StarInfluence::Plasma);
}


double output(int64_t system, const char* what) {
    const int64_t lvl = level(system);
    return lvl > 0 ? base_output(lvl, what) * star_mult(system, what) : 0;
}


Record income_per_min() {
    Record income;
    for (auto [system, ring] : rings())
        for (const char* what : {"plasma", "tritium"}) income.add(what, output(system_index(system), what));
    return income;
}


EnergyLogic::Figures energy_provider() {
    EnergyLogic::Figures figures;
    if (Sim::started())
        for (auto [system, ring] : rings()) figures.output += energy_per_min(system_index(system));
    return figures;
}


int64_t advance(int64_t system) {
    Record ring = HalfRingLogic::ring(system);
    const int64_t lvl = ring.whole("level");
    if (lvl <= 0) return 0;   // the mark stays: the first segment also pays for its building time

    const double now = Clock::base_seconds();
    const double last = ring.real("last_tick_at", now);
    const int64_t minutes = settle(ring, "last_tick_at", now);
    if (minutes == 0) return 0;

    const double usual = StarInfluence::factors(system).plasma;
    double share = 0;
    for (int64_t i = 0; i < minutes; ++i) share += plasma_share(system, last + double(i) * MINUTE, usual);

    const double plasma = Sim::add_resource("plasma", base_output(lvl, "plasma") * share, true);
    Sim::add_resource("tritium", base_output(lvl, "tritium") * share, true);
    if (plasma > 0) WeeklyEvents::track("plasma", plasma);
    Sim::income_came("space");
    return minutes;
}


void advance_all() {
    if (!Sim::started()) return;
    for (auto [system, ring] : rings()) advance(system_index(system));
}


double angle(int64_t system, double t) {
    const int64_t hash = hash_text(fmt("ring:%d:%d", Sim::seed(), system));
    return double(hash % 6283) / 1000 + TAU * posmod(t, ROTATION) / ROTATION;
}

}
