#include "rules/mind/MindDrives.h"

#include "rules/mind/MindAppraisal.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindPersona.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/steady.h"
#include "base/text.h"

#include <algorithm>
#include <numeric>

namespace MindDrives {

namespace {

using namespace drives;
constexpr size_t COUNT = IDS.size();

constexpr std::array VITALS{"exist", "integ", "coh"};  // what the first drives follow; the others hunger
constexpr size_t HUNGRY = VITALS.size();

constexpr double RISE = 0.0002;                        // of the first drives, in a second
constexpr double HUNGER_FLOOR = 0.1;                   // nobody's drive comes to rest below
constexpr double THREAT = 0.3;                         // from this deficit on safety goes before all else
constexpr double EVENT_HALF_LIFE = 900;                // seconds in which half of an event's mark on the mood is gone


double hunger_of(Drive drive, const Traits& who) {     // in a second
    switch (drive) {
        case Curiosity: return 0.04 / 1000 * (0.5 + who.openness);
        case Bond: return 0.03 / 1000 * (0.5 + who.warmth);
        case Competence: return 0.015 / 1000 * (0.5 + who.temper);
        case Autonomy: return 0.01 / 1000 * (1.5 - who.warmth);
        default: return 0;
    }
}

double rest_of(double setpoint) { return std::max(HUNGER_FLOOR, setpoint - REST_GAP); }


// The drives in somebody's record, looked up once.
class Needs {
public:
    explicit Needs(const Record& agent) : levels_(agent.record("drives")), setpoints_(agent.record("sp")) {
        for (size_t i = 0; i < HUNGRY; ++i) vitals_[i] = clamp(agent.real(VITALS[i], 1), 0.0, 1.0);
    }

    double vital(Drive drive) const { return vitals_[drive]; }

    double level(Drive drive) const {
        const double level = clamp(levels_.real(IDS[drive], 1), 0.0, 1.0);
        return drive < HUNGRY ? std::min(level, vitals_[drive]) : level;
    }

    // Before somebody's own setpoints are settled those of a middling person count.
    double setpoint(Drive drive) const { return setpoints_.real(IDS[drive], need(drive, {})); }

    double deficit(Drive drive) const { return clamp(setpoint(drive) - level(drive), 0.0, 1.0); }

    double pressure(Drive drive) const {
        const double missing = deficit(drive);
        const double pressure = WEIGHT[drive] * (0.25 * missing + 0.75 * missing * missing * (3 - 2 * missing));
        const double alarm = drive <= Integrity ? smoothstep(0.1, 0.35, missing) * (0.8 + 0.2 * missing) : 0;
        return clamp(std::max(pressure, alarm), 0.0, 1.0);
    }

    std::array<double, COUNT> pressures() const {
        std::array<double, COUNT> all;
        for (const Drive drive : ALL) all[drive] = pressure(drive);
        return all;
    }

private:
    Record levels_, setpoints_;
    std::array<double, HUNGRY> vitals_;
};

double tension_of(const std::array<double, COUNT>& pressures) {
    const double sum = std::accumulate(pressures.begin(), pressures.end(), 0.0);
    return clamp(0.6 * *std::max_element(pressures.begin(), pressures.end()) + 0.4 * sum / double(COUNT), 0.0, 1.0);
}


// Settled once, by the persona of that moment.
void settle_setpoints(Record agent, const Traits& who) {
    if (agent.has("sp")) return;
    Record setpoints = agent.ensure_record("sp");
    for (const Drive drive : ALL) setpoints.set(IDS[drive], need(drive, who));
}

void change(Record agent, Drive drive, double amount) {
    Record levels = agent.ensure_record("drives");
    levels.set(IDS[drive], clamp(levels.real(IDS[drive], 0.5) + or_zero(amount), 0.0, 1.0));
}

void feel(Record agent, const Traits& who) {
    const std::array<double, COUNT> pressures = Needs(agent).pressures();
    const double largest = *std::max_element(pressures.begin(), pressures.end());
    Record affect = agent.ensure_record("affect");
    const double event = affect.real("ev");
    affect.set("val", clamp(0.35 - 1.3 * tension_of(pressures) + event, -1.0, 1.0));
    affect.set("aro", clamp(0.15 + 0.6 * largest + 0.3 * std::fabs(event) + 0.15 * who.volatility, 0.0, 1.0));
    affect.set("ev", event);
}

}


double level(const Record& agent, Drive drive) { return Needs(agent).level(drive); }

double rest_level(const Record& agent, Drive drive) { return rest_of(Needs(agent).setpoint(drive)); }

double deficit(const Record& agent, Drive drive) { return Needs(agent).deficit(drive); }

double pressure(const Record& agent, Drive drive) { return Needs(agent).pressure(drive); }

std::array<double, COUNT> pressures(const Record& agent) { return Needs(agent).pressures(); }

double threat(const Record& agent) { return std::max(Needs(agent).deficit(Persist), Needs(agent).deficit(Integrity)); }

Drive top(const Record& agent) {
    const Needs needs(agent);
    if (threat(agent) >= THREAT) return needs.deficit(Persist) >= needs.deficit(Integrity) ? Persist : Integrity;

    constexpr double EQUAL = 1e-9;                     // then the earlier one
    const std::array<double, COUNT> pressures = needs.pressures();
    Drive best = Persist;
    for (const Drive drive : ALL)
        if (pressures[drive] > pressures[best] + EQUAL) best = drive;
    return best;
}

double total_pressure(const Record& agent) { return tension_of(pressures(agent)); }


Record defaults(const Text& id) {
    const Traits who = MindPersona::of(id);
    Record levels;
    for (const Drive drive : ALL) {
        const double chance = double(hash_text(fmt("%s:%s", id, IDS[drive])) % 100) / 100;
        const double below = drive < HUNGRY ? 0 : 0.05 + 0.15 * chance;
        levels.set(IDS[drive], drive < HUNGRY ? 1.0 : clamp(need(drive, who) - below, 0.0, 1.0));
    }
    return levels;
}

double setpoint(const Text& id, Drive drive) { return need(drive, MindPersona::of(id)); }


void decay(const Text& id, double seconds) {
    const double span = std::min(seconds, MAX_DT);
    if (!(span > 0)) return;

    const Traits who = MindPersona::of(id);
    Record agent = MindCore::get_a(id), levels = agent.ensure_record("drives");
    settle_setpoints(agent, who);
    const Needs needs(agent);
    for (const Drive drive : ALL) {
        const double before = levels.real(IDS[drive], 1);
        const double after = drive < HUNGRY
            ? std::min(before + RISE * span, needs.vital(drive))
            : lerp(rest_of(needs.setpoint(drive)), before, steady::exp(-hunger_of(drive, who) * span));
        levels.set(IDS[drive], clamp(after, 0.0, 1.0));
    }
    Record affect = agent.ensure_record("affect");
    affect.set("ev", affect.real("ev") * steady::halved(span / EVENT_HALF_LIFE));
    feel(agent, who);
}

void satisfy(const Text& id, Drive drive, double amount, const Text& cause) {
    const Traits who = MindPersona::of(id);
    Record agent = MindCore::get_a(id);
    settle_setpoints(agent, who);
    change(agent, drive, amount);
    feel(agent, who);
    MindCore::commit(id, fmt("drive:%s:%s", IDS[drive], cause));
}

double apply_effects(const Text& id, const Effects& effects, const Text& cause) {
    const Traits who = MindPersona::of(id);
    Record agent = MindCore::get_a(id);
    settle_setpoints(agent, who);
    const double value = MindAppraisal::appraise(id, effects).val;
    for (const auto& [drive, amount] : effects) change(agent, drive, amount);

    Record affect = agent.ensure_record("affect");
    affect.set("ev", clamp(0.5 * affect.real("ev") + 0.6 * value, -1.0, 1.0));
    feel(agent, who);
    MindCore::commit(id, "outcome:" + cause);
    return value;
}

void update_affect(const Text& id) { feel(MindCore::get_a(id), MindPersona::of(id)); }

}
