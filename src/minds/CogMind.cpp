/*
 * Carries one agent record through events, the passing of time, decisions and their outcomes by
 * calling the faculties in a set order. Each public call first completes the record, then the
 * faculties change it in place, so a later one sees what an earlier one did: an event is screened
 * before messengers, emotions, memory and social ties react to it. Time passes over the same parts
 * in step, which also runs the periodic work by the times kept in `sched`. Events and feedback
 * learn by one shared path, whose error becomes a release of dopamine. Both leave entries in the
 * agent's trace, and observe shows the last one.
 */
#include "minds/CogMind.h"

#include "minds/CogAgent.h"
#include "minds/CogCuriosity.h"
#include "minds/CogEmotion.h"
#include "minds/CogHive.h"
#include "minds/CogLearning.h"
#include "minds/CogMemory.h"
#include "minds/CogNeuro.h"
#include "minds/CogSocial.h"
#include "minds/cog_tools.h"
#include "rules/mind/drives.h"

#include "base/text.h"

namespace CogMind {

namespace {

using namespace cog;

constexpr double SHARE_IMPORTANCE = 0.55;
constexpr double CONSOLIDATE_PERIOD = 60, REFLECT_PERIOD = 3600, PULL_PERIOD = 300;
constexpr double THREAT_HALF_LIFE = 900;
constexpr double MANIP_DAMP = 0.3;                     // of an event that the guard has seen through
constexpr size_t TRACE_MAX = 8;
// Stands in for a missing time in the schedule, so far back that the work counts as overdue at
// once.
constexpr double NEVER = -1e9;


// Migrates only when the version or one of three parts is wanting, so each public call can begin
// with this at little cost. The faculties called afterwards rely on those parts being there.
void make_ready(Record agent) {
    bool whole = agent.real("v") == 1;
    for (const char* part : {"l0", "neuro", "guard"}) whole &= !agent.record(part).missing();
    if (!whole) CogAgent::migrate(agent);
}

// Builds a fresh event, so that damping it later leaves the caller's record alone; tags and data
// are copied for the same reason. An event without a time happens at the agent's own time, one
// without `mag` has 0.5.
Record normal(const Record& agent, const Record& event) {
    return {{"kind", fmt("%s", event.get("kind"))}, {"who", fmt("%s", event.get("who"))}, {"t", event.real("t", agent.real("t"))},
            {"val", both(event, "val")}, {"mag", unit(event, "mag", 0.5)}, {"tags", event.list("tags").copy()},
            {"data", event.record("data").copy()}};
}

// An event of mag 0.5 and val -0.8 goes on as 0.15 and -0.24. The tag is added once, even if the
// sender had set it already.
void damp(Record event) {
    event.set("mag", event.real("mag") * MANIP_DAMP);
    event.set("val", event.real("val") * MANIP_DAMP);
    if (!event.list("tags").has("manipulation")) event.list("tags").append("manipulation");
}

// Being on guard costs some stress: a threat of 0.6 asks for 0.11 of cortisol and 0.048 of
// noradrenaline. Without a `who`, as with the agent's own events, nobody gets a strike.
void resist(Record agent, const Text& who, const CogProtect::Screening& guard, double now) {
    CogNeuro::release(agent, "cortisol", 0.05 + 0.1 * guard.threat, now);
    CogNeuro::release(agent, "noradrenaline", 0.08 * guard.threat, now);
    if (!who.empty()) CogProtect::on_strike(agent, who, guard.reason, now);
}

Lesson learn(Record agent, const Text& ctx, const Text& action, double reward, double now) {
    const double worth = both(reward);
    Lesson lesson;
    // At a resting learn_rate of 0.5 this gives 0.05 + 0.15 = 0.2. It is read before rpe releases
    // dopamine, so a reward does not change the speed at which it is itself learned.
    lesson.rate = clamp(0.05 + 0.3 * CogNeuro::modulators(agent).real("learn_rate"), 0.02, 0.5);
    lesson.err = CogLearning::update(agent, ctx, action, worth, lesson.rate);
    lesson.dopa = CogNeuro::rpe(agent, lesson.err, now);
    CogWorkspace::intuit_learn(agent, ctx, action, worth);
    CogAgent::satisfy(agent, "competence", 0.05 * worth);
    return lesson;
}

// Compares sizes without their sign: of cortisol 0.2 and dopamine -0.3 the second is named.
Text strongest(const Record& all) {
    return best_of(sorted_names(all), 0, [&](const Text& name) { return std::fabs(all.real(name)); });
}

// Whether the others hear of it.
bool tell(Record hive, const Record& agent, const Record& event, double importance, double now) {
    if (hive.empty() || importance < SHARE_IMPORTANCE || agent.real("link", 0.3) <= 0) return false;
    // An event that brings no key of its own is shared under its kind and sender, such as
    // "harm|wolf".
    const Text key = event.record("data").text("key"), usual = fmt("%s|%s", event.text("kind"), event.text("who"));
    CogHive::share(hive, agent, {{"key", key.empty() ? usual : key}, {"val", event.get("val")}, {"conf", importance},
                                 {"importance", importance}}, now);
    return true;
}

void log(Record agent, const Record& entry) { push(agent.ensure_list("trace"), entry, TRACE_MAX); }

// Whether it is time again, which then counts as done.
bool is_due(Record schedule, const char* what, double now, double period, double never = NEVER) {
    // The time is set to now and not to the last time plus the period, so a long absence leads to
    // one run, not to a row of them. When it is not yet time the schedule stays as it was.
    if (now - schedule.real(what, never) < period) return false;
    schedule.set(what, now);
    return true;
}

}


// Works on a normalised copy of the event and returns what each faculty made of it. Nearly every
// step changes the agent, so their order is part of the result.
Perception perceive(Record agent, const Record& source, Record hive) {
    make_ready(agent);
    Record event = normal(agent, source);
    // What the agent does itself has an empty `who`: it is no contact and earns no strike. The
    // trace still names the sender.
    const Text kind = event.text("kind"), sender = event.text("who"), who = sender == agent.text("id") ? Text() : sender;
    const double now = event.real("t");

    Perception result;
    result.guard = CogProtect::screen(agent, event);
    Record guard = agent.record("guard");
    // The higher threat stays, so a harmless event cannot talk the agent out of its alarm; only
    // step lets it fade.
    guard.set("threat", std::max(guard.real("threat"), result.guard.threat));
    if (!result.guard.ok) {
        damp(event);
        resist(agent, who, result.guard, now);
    }

    // Read after the damping: harm of mag 0.5 from an event that was seen through counts as 0.15,
    // hence 0.05 + 0.25 * 0.15 = 0.0875 instead of 0.175.
    const double size = event.real("mag");
    if (!who.empty()) CogAgent::contact(agent, now);
    result.neuro = CogNeuro::on_event(agent, event);
    result.emotions = CogEmotion::on_event(agent, event);
    if (kind == "harm") CogAgent::harm(agent, 0.05 + 0.25 * size, "ev", now);
    if (kind == "repair") CogAgent::repair(agent, 0.05 + 0.2 * size, "ev", now);
    CogAgent::on_event_drives(agent, event);
    const CogMemory::Place place = CogMemory::encode(agent, event, now);
    result.importance = place.importance;
    result.stored = place.where != "wm";

    result.trace = {{"t", now}, {"level", "perceive"}, {"kind", kind}, {"who", sender}, {"ok", result.guard.ok},
                    {"threat", shown(result.guard.threat)}, {"imp", shown(place.importance)}, {"where", place.where}};
    const Record data = event.record("data");
    // An event that names both a situation and an action is also a lesson, with its value, damped
    // or not, as the reward.
    if (data.has("ctx") && data.has("action"))
        result.trace.set("rpe", shown(learn(agent, data.text("ctx"), data.text("action"), event.real("val"), now).err));
    // Kindness that failed the screening earns no standing with the agent, while unkindness still
    // counts against its sender.
    if (result.guard.ok || event.real("val") < 0) CogSocial::on_event(agent, event);
    CogWorkspace::prime(agent, kind, 0.3 * size);
    CogCuriosity::on_event(agent, event);
    // The test for ok comes first because tell already shares when it returns true; what failed
    // the screening does not reach the hive.
    result.trace.set("shared", result.guard.ok && tell(hive, agent, event, place.importance, now));
    result.trace.set("neuro", strongest(result.neuro));
    result.trace.set("emo", strongest(result.emotions));

    log(agent, result.trace);
    CogAgent::commit(agent, fmt("ev:%s:%s", kind, sender), now);
    // An event that arrives late is taken in with its own time but does not turn the agent's clock
    // back.
    agent.set("t", std::max(agent.real("t"), now));
    CogAgent::clamp_all(agent);
    return result;
}

void step(Record agent, double now, const Record& hive) {
    make_ready(agent);
    // The clock moves by the time that span lets through instead of being set to `now`, so it
    // agrees with what the decays below are given. A `now` that is not finite counts as no time at
    // all.
    const double before = agent.real("t"), passed = span(std::isfinite(now) ? now - before : 0), after = before + passed;
    if (passed == 0) return;

    CogNeuro::decay(agent, passed);
    CogEmotion::decay(agent, passed);
    CogSocial::decay(agent, passed);
    CogAgent::recover(agent, passed);
    CogAgent::drift_drives(agent, passed, after);
    Record guard = agent.record("guard"), schedule = agent.ensure_record("sched");
    // A threat of 0.8 is down to 0.4 after 900 seconds without a new alarm.
    guard.set("threat", unit(guard, "threat") * faded(passed, THREAT_HALF_LIFE));
    CogWorkspace::sub_decay(agent, passed);

    if (is_due(schedule, "cons", after, CONSOLIDATE_PERIOD)) CogMemory::consolidate(agent, after);
    // A new agent has no reflection behind it, so the hour is counted from `before` and not from
    // NEVER, which would make it reflect on its first step.
    if (is_due(schedule, "reflect", after, REFLECT_PERIOD, before)) CogWorkspace::reflect(agent, after);
    // Writes down where the first hour began. Without it each step would measure from its own
    // start, and steps of 60 seconds would never add up to 3600.
    if (!schedule.has("reflect")) schedule.set("reflect", before);
    // is_due stands last since it marks the pull as done: an agent without a hive or a link does
    // not use up its turn.
    if (!hive.empty() && agent.real("link", 0.3) > 0 && is_due(schedule, "pull", after, PULL_PERIOD)) CogHive::pull(hive, agent);
    agent.set("t", after);
    CogAgent::clamp_all(agent);
}

// Leaves the agent's clock where it is, as feedback_info does; `now` only dates the choice. The
// tendencies put into the trace are read after the deliberation.
CogWorkspace::Decision decide(Record agent, const Text& ctx, const std::vector<CogWorkspace::Option>& options, double now,
                              const Record& hive) {
    make_ready(agent);
    CogWorkspace::Decision decision = CogWorkspace::deliberate(agent, ctx, options, now, hive);
    Record tendencies;
    for (auto [name, value] : CogNeuro::modulators(agent)) tendencies.set(name, shown(value.real()));
    decision.trace.set("mods", tendencies);
    CogAgent::commit(agent, fmt("decide:%s:%s", ctx, decision.pick), now);
    return decision;
}


// Learns just as an event with `ctx` and `action` does, but without screening, memory or social
// effects, and logs the lesson as an entry of its own.
Lesson feedback_info(Record agent, const Text& ctx, const Text& action, double reward, double now) {
    make_ready(agent);
    const Lesson lesson = learn(agent, ctx, action, reward, now);
    log(agent, {{"t", now}, {"level", "feedback"}, {"ctx", ctx}, {"pick", action}, {"rpe", shown(lesson.err)},
                {"dopa", shown(lesson.dopa)}, {"rate", shown(lesson.rate)}});
    CogAgent::commit(agent, fmt("fb:%s|%s", ctx, action), now);
    CogAgent::clamp_all(agent);
    return lesson;
}


// Not purely a look: a record with missing parts is completed on the way. Focus, the last trace
// and `l0` are copied, so the caller may change the answer without touching the agent.
Record observe(Record agent) {
    make_ready(agent);
    const Record space = agent.record("ws"), below = agent.record("sub"), primes = below.record("prime");
    const CogCuriosity::Question want = CogCuriosity::want(agent);
    Record conscious{{"focus", space.list("focus").copy()}, {"conf", space.record("meta").real("conf", 0.5)},
                     {"dominant", CogEmotion::dominant(agent)}, {"mood", CogEmotion::mood(agent)},
                     {"top_drive", CogAgent::top_drive(agent)}, {"want", Record{{"topic", want.topic}, {"strength", want.strength}}},
                     {"last", agent.list("trace").last().record().copy()}};

    std::vector<Text> primed = sorted_names(primes);
    // The names come sorted and the sort is stable, so primes of equal strength stand in order of
    // name and the first three are the same each time.
    std::stable_sort(primed.begin(), primed.end(), [&](const Text& a, const Text& b) { return primes.real(a) > primes.real(b); });
    List strongest_primes;
    for (size_t i = 0; i < std::min<size_t>(primed.size(), 3); ++i) strongest_primes.append(primed[i]);
    Record subconscious{{"primes", strongest_primes}, {"intuitions", below.record("intuit").size()},
                        {"habits", agent.record("learn").record("habit").size()}, {"modulators", CogNeuro::modulators(agent)},
                        {"threat", agent.record("guard").real("threat")}};

    Record sens, state = agent.record("l0").copy(), levels, pressures;
    for (const char* id : CogNeuro::IDS) sens.set(id, agent.record("neuro").record(id).real("sens", 1));
    for (const char* drive : drives::IDS) {
        levels.set(drive, CogAgent::level(agent, drive));
        pressures.set(drive, CogAgent::pressure(agent, drive));
    }
    Record unconscious{{"neuro", CogNeuro::levels(agent)}, {"sens", sens}, {"l0", state}, {"drives", levels},
                       {"pressure", pressures}, {"link", agent.real("link", 0.3)}};
    return {{"conscious", conscious}, {"subconscious", subconscious}, {"unconscious", unconscious}};
}

}
