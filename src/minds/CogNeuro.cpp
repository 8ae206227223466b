/*
 * Keeps a level, a sensitivity and a time for each messenger in the agent's `neuro` record and
 * turns them into tendencies. Numbers come from a built-in table amended by the catalogue, which
 * is read again when its revision changes. Events and errors of expectation go through release,
 * which scales a change by the room left; decay takes levels back towards a baseline shaped by the
 * persona, shifts the sensitivity and lets strong messengers lower others. Most public functions
 * call ensure first, because the inner helpers take complete rows for granted.
 */
#include "minds/CogNeuro.h"

#include "minds/CogData.h"
#include "minds/cog_tools.h"

namespace CogNeuro {

namespace {

using namespace cog;

constexpr size_t COUNT = IDS.size();
// In the order of MOD_IDS, so the low 0.15 belongs to stress: at rest a character is hardly
// strained but halfway in all else.
constexpr double RESTING[] = {0.5, 0.5, 0.5, 0.5, 0.15, 0.5, 0.5};      // of the tendencies
constexpr double GAIN = 1.5;                           // of a messenger's excess on them

constexpr double LEAST_SENS = 0.5, MOST_SENS = 1.25;
constexpr double CHUNK = 600;                          // seconds of decay at a time, after which messengers damp one another

// As data/cognition/neuro.json may change it.
constexpr const char* BUILT_IN = R"({"mediators": {
    "dopamine": {"base": 0.4, "half_life": 300, "tol_rate": 0.1,
        "effects": {"learn_rate": 0.3, "explore": 0.3, "risk": 0.2, "focus": 0.1}},
    "serotonin": {"base": 0.5, "half_life": 1800, "tol_rate": 0.03,
        "effects": {"risk": -0.2, "social": 0.1, "stress": -0.2, "inhibition": 0.2}},
    "oxytocin": {"base": 0.4, "half_life": 900, "tol_rate": 0.05,
        "effects": {"social": 0.5, "stress": -0.2, "risk": -0.05}},
    "cortisol": {"base": 0.25, "half_life": 1500, "tol_rate": 0.04,
        "effects": {"stress": 0.6, "learn_rate": -0.1, "focus": 0.1, "explore": -0.2, "risk": -0.1, "inhibition": -0.1}},
    "noradrenaline": {"base": 0.3, "half_life": 240, "tol_rate": 0.06,
        "effects": {"focus": 0.3, "stress": 0.2, "explore": 0.1, "learn_rate": 0.1}},
    "endorphin": {"base": 0.3, "half_life": 600, "tol_rate": 0.12,
        "effects": {"stress": -0.3, "social": 0.1, "risk": 0.1}},
    "acetylcholine": {"base": 0.4, "half_life": 300, "tol_rate": 0.03,
        "effects": {"focus": 0.5, "learn_rate": 0.4}},
    "gaba": {"base": 0.5, "half_life": 400, "tol_rate": 0.03,
        "effects": {"inhibition": 0.5, "stress": -0.3, "risk": -0.2, "explore": -0.1}},
    "glutamate": {"base": 0.4, "half_life": 200, "tol_rate": 0.02,
        "effects": {"learn_rate": 0.3, "explore": 0.1, "inhibition": -0.2}}
}, "events": {
    "achieve": {"dopamine": 0.25, "serotonin": 0.08, "endorphin": 0.1, "cortisol": -0.1},
    "fail": {"cortisol": 0.2, "dopamine": -0.15, "serotonin": -0.08, "noradrenaline": 0.1},
    "loss": {"cortisol": 0.2, "serotonin": -0.1, "dopamine": -0.1},
    "gain": {"dopamine": 0.15},
    "harm": {"cortisol": 0.3, "noradrenaline": 0.3, "gaba": -0.1},
    "repair": {"gaba": 0.1, "cortisol": -0.1, "endorphin": 0.1},
    "talk": {"oxytocin": 0.08, "cortisol": -0.04, "dopamine": 0.03},
    "compliment": {"oxytocin": 0.1, "dopamine": 0.1, "serotonin": 0.05},
    "insult": {"cortisol": 0.2, "serotonin": -0.1, "noradrenaline": 0.15, "oxytocin": -0.06},
    "flirt": {"oxytocin": 0.12, "dopamine": 0.12, "noradrenaline": 0.05},
    "gift": {"dopamine": 0.15, "oxytocin": 0.1},
    "help_given": {"oxytocin": 0.1, "serotonin": 0.08, "endorphin": 0.06},
    "help_got": {"oxytocin": 0.12, "cortisol": -0.1, "dopamine": 0.08},
    "betray": {"cortisol": 0.3, "oxytocin": -0.2, "serotonin": -0.12, "noradrenaline": 0.2},
    "learn": {"dopamine": 0.1, "acetylcholine": 0.15, "glutamate": 0.1},
    "discover": {"dopamine": 0.2, "acetylcholine": 0.12, "glutamate": 0.08},
    "surprise": {"noradrenaline": 0.25, "acetylcholine": 0.1, "dopamine": 0.08},
    "threat": {"noradrenaline": 0.35, "cortisol": 0.25, "glutamate": 0.1, "gaba": -0.1},
    "safe": {"gaba": 0.12, "cortisol": -0.1, "serotonin": 0.04, "oxytocin": 0.03},
    "idle": {"gaba": 0.02, "acetylcholine": -0.03, "dopamine": -0.02},
    "meet": {"oxytocin": 0.04, "noradrenaline": 0.06, "acetylcholine": 0.05},
    "part": {"oxytocin": -0.03, "cortisol": 0.02}
}})";

// How far somebody's nature moves the point of rest.
constexpr struct { const char *id, *trait; double weight; } SHIFTS[] = {
    {"oxytocin", "warmth", 0.12},      {"dopamine", "risk", 0.1},      {"noradrenaline", "volatility", 0.08},
    {"cortisol", "volatility", 0.08},  {"serotonin", "order", 0.1},    {"gaba", "order", 0.06},
    {"gaba", "volatility", -0.04}};


// The defaults hold for whatever neither the built-in table nor the catalogue states. `effects`
// has one weight for each entry of MOD_IDS, zero where none is given.
struct Mediator {
    double base = 0.5, half_life = 300, tolerance = 0;
    std::array<double, MOD_IDS.size()> effects{};
};

struct Tables {
    // Marks tables that have not been built yet.
    int64_t rev = -1;
    std::array<Mediator, COUNT> mediators;
    Record events;
};

// An unknown id gives the size of the list, which callers must test for before they use it as an
// index.
template <class Ids> size_t index_in(const Ids& ids, const Text& id) {
    return size_t(std::find_if(ids.begin(), ids.end(), [&](const char* known) { return id == known; }) - ids.begin());
}

// What `by` leaves out keeps its present value, so sources can be laid over one another. The
// limits keep rest away from both ends and the half life at 5 seconds or more, so that no
// catalogue can bring it to zero.
void amend(Mediator& mediator, const Record& by) {
    mediator.base = clamp(by.real("base", mediator.base), 0.05, 0.95);
    mediator.half_life = clamp(by.real("half_life", mediator.half_life), 5.0, 86400.0);
    mediator.tolerance = unit(by, "tol_rate", mediator.tolerance);
    for (auto [tendency, weight] : by.record("effects"))
        if (size_t i = index_in(MOD_IDS, tendency); i < MOD_IDS.size()) mediator.effects[i] = weight.real();
}

// Drops messengers that IDS does not know, so that an event row holds only changes that release
// can carry out.
Record known_changes(const Record& row) {
    Record changes;
    for (auto [id, change] : row)
        if (index_in(IDS, id) < COUNT) changes.set(id, both(change.real()));
    return changes;
}

// The built-in tables with what the catalogue changes in them.
const Tables& tables() {
    static Tables tables;
    if (tables.rev == CogData::rev()) return tables;

    tables = {CogData::rev(), {}, {}};
    // The built-in table must come first, as the later source wins. Mediators are merged field by
    // field, but an event row replaces the earlier one whole: a catalogue that gives "gift" only
    // dopamine takes its oxytocin away.
    for (const Record& source : {read_json(BUILT_IN).record(), CogData::fetch("neuro")}) {
        for (size_t i = 0; i < COUNT; ++i) amend(tables.mediators[i], source.record("mediators").record(IDS[i]));
        for (auto [kind, row] : source.record("events"))
            if (row.kind() == Kind::Record) tables.events.set(kind, known_changes(row));
    }
    return tables;
}


// A level of 0.6 at the lowest sensitivity of 0.5 is felt as 0.3.
double felt_level(const Record& row) { return unit(row.real("lvl", 0.5) * row.real("sens", 1)); }

void set_level(Record row, double level) { row.set("lvl", unit(level)); }

double change_level(Record row, double amount) {
    const double before = row.real("lvl"), change = both(amount);
    set_level(row, before + change * (change < 0 ? before : 1 - before));
    return row.real("lvl") - before;
}

// Who has much of it for long feels it less.
void adapt(Record row, double excess, double tolerance, double seconds) {
    double sens = row.real("sens");
    // With a tolerance of 0.1, an excess of 0.5 over 600 seconds costs 0.1 * 0.35 / 0.35 * 0.6 =
    // 0.06 of sensitivity. A clear lack wins it back at half the rate and can carry it above 1;
    // between the two limits it drifts towards 1.
    if (excess > 0.15) sens -= tolerance * (excess - 0.15) / 0.35 * seconds / 1000;
    else if (excess < -0.12) sens += tolerance * 0.5 * (-excess - 0.12) / 0.3 * seconds / 1000;
    else sens = move_toward(sens, 1, std::max(0.02, tolerance * 0.25) * seconds / 1000);
    row.set("sens", clamp(sens, LEAST_SENS, MOST_SENS));
}

// `share` is the part of a whole chunk that passed, so short steps damp less. Oxytocin felt at
// 0.775 lies halfway between 0.55 and 1 and takes 0.04 * 0.5 = 0.02 off cortisol in a full chunk.
// What is felt decides, but the raw level is lowered.
void damp_one_another(const Record& rows, double share) {
    auto above = [&](const char* id, double limit) { return (felt_level(rows.record(id)) - limit) / (1 - limit) * share; };
    auto lower = [&](const char* id, double by) { set_level(rows.record(id), rows.record(id).real("lvl") - by); };
    // All three are taken before anything is lowered, so that warmth calming cortisol does not
    // weaken what cortisol does in the same round.
    const double warmth = above("oxytocin", 0.55), stress = above("cortisol", 0.55), calm = above("gaba", 0.6);
    if (warmth > 0) lower("cortisol", 0.04 * warmth);
    if (stress > 0) {
        lower("serotonin", 0.04 * stress);
        lower("dopamine", 0.03 * stress);
    }
    if (calm > 0) lower("noradrenaline", 0.04 * calm);
}

// Adds to what is there, since one event may move the same messenger twice, by its row and by its
// value. Changes too small to matter are left out.
void note(Record changes, const Text& id, double change) {
    if (std::fabs(change) > EQUAL) changes.add(id, change);
}

}


// Fills gaps and pulls stray values back into range without moving sound ones. A messenger without
// a level starts at its baseline, so the persona should be in place before the first call.
Record ensure(Record agent) {
    Record rows = agent.ensure_record("neuro");
    for (const char* id : IDS) {
        Record row = rows.ensure_record(id);
        row.set("lvl", unit(row, "lvl", baseline(agent, id)));
        row.set("sens", clamp(row.real("sens", 1), LEAST_SENS, MOST_SENS));
        row.set("t", row.real("t"));
    }
    return rows;
}

// Builds the rows in a new record that holds only a copy of the persona, so they stand at rest and
// the agent given is left alone.
Record fresh(const Record& agent) {
    Record nobody{{"persona", agent.record("persona").copy()}};
    return ensure(nobody);
}

double baseline(const Record& agent, const Text& id) {
    const size_t index = index_in(IDS, id);
    if (index == COUNT) return 0.5;

    double rest = tables().mediators[index].base;
    // A trait of 0.5, or one that is not given, shifts nothing. Warmth 0.9 moves the rest of
    // oxytocin from 0.4 to 0.4 + 0.12 * 0.4 = 0.448. Several rows may shift one messenger, as
    // order and volatility do with gaba.
    for (const auto& shift : SHIFTS)
        if (id == shift.id) rest += shift.weight * (agent.record("persona").real(shift.trait, 0.5) - 0.5);
    return clamp(rest, 0.05, 0.95);
}


double level(Record agent, const Text& id) { return index_in(IDS, id) < COUNT ? felt_level(ensure(agent).record(id)) : 0; }

double raw(Record agent, const Text& id) { return index_in(IDS, id) < COUNT ? ensure(agent).record(id).real("lvl") : 0; }

double felt(const Record& agent, const Text& id) {
    const Record row = agent.record("neuro").record(id);
    return row.missing() ? 0.5 : felt_level(row);
}

Record levels(Record agent) {
    Record rows = ensure(agent), all;
    for (const char* id : IDS) all.set(id, felt_level(rows.record(id)));
    return all;
}

// Sums how far each messenger is felt from its baseline, so a character at rest with a sensitivity
// of 1 gets exactly RESTING. Dopamine felt 0.2 above rest adds 1.5 * 0.3 * 0.2 = 0.09 to
// learn_rate. Dulled sensitivity pulls the sum down even when the level is at rest.
Record modulators(Record agent) {
    Record rows = ensure(agent), all;
    for (size_t tendency = 0; tendency < MOD_IDS.size(); ++tendency) {
        double sum = 0;
        for (size_t i = 0; i < COUNT; ++i)
            sum += tables().mediators[i].effects[tendency] * (felt_level(rows.record(IDS[i])) - baseline(agent, IDS[i]));
        all.set(MOD_IDS[tendency], unit(RESTING[tendency] + GAIN * sum));
    }
    return all;
}


// An unknown messenger or an amount that is not finite changes nothing and returns 0. Otherwise
// the answer is the change after scaling by the room left, which may be much smaller than
// `amount`.
double release(Record agent, const Text& id, double amount, double now) {
    if (index_in(IDS, id) == COUNT || !std::isfinite(amount)) return 0;
    Record row = ensure(agent).record(id);
    row.set("t", or_zero(now));
    return change_level(row, amount);
}

Record on_event(Record agent, const Record& event) {
    const Text kind = event.text("kind");
    const double now = event.real("t"), value = both(event, "val");
    // An average event on an average nature, both at 0.5, gives 1.0 * 1.0, so the table applies as
    // written. Mag 1 makes it 1.6, mag 0 still 0.4.
    const double scale = (0.4 + 1.2 * unit(event, "mag", 0.5)) * (0.85 + 0.3 * unit(agent.record("persona"), "volatility", 0.5));

    Record changes;
    for (auto [id, amount] : tables().events.record(kind)) note(changes, id, release(agent, id, amount.real() * scale, now));
    // These four release cortisol by their built-in rows, so a bad value does not add more on top.
    const bool hurts_anyway = kind == "threat" || kind == "harm" || kind == "insult" || kind == "betray";
    if (value < -0.05 && !hurts_anyway) note(changes, "cortisol", release(agent, "cortisol", 0.1 * -value * scale, now));
    // An error brought along in the data is not scaled by the event's size or the persona.
    if (event.record("data").has("rpe")) note(changes, "dopamine", rpe(agent, event.record("data").real("rpe"), now));
    return changes;
}

double rpe(Record agent, double error, double now) {
    if (!std::isfinite(error)) return 0;
    const double surprise = both(error);
    // Disappointment weighs less than delight: an error of 0.5 asks for 0.3, one of -0.5 for
    // -0.175, before the scaling by room.
    return release(agent, "dopamine", surprise * (surprise >= 0 ? 0.6 : 0.35), now);
}

void decay(Record agent, double seconds) {
    constexpr double NOTHING = 1e-6;
    Record rows = ensure(agent);
    // 1500 seconds pass as 600, 600 and 300. The levels alone could fade in one go, but
    // sensitivity and mutual damping depend on levels that change meanwhile, so one long step
    // would give another result.
    for (double left = span(seconds); left > NOTHING; left -= CHUNK) {
        const double step = std::min(left, CHUNK);
        for (size_t i = 0; i < COUNT; ++i) {
            const Mediator& mediator = tables().mediators[i];
            // The excess is taken before the level fades, and both the sensitivity and the new
            // level are worked out from it.
            const double rest = baseline(agent, IDS[i]), excess = rows.record(IDS[i]).real("lvl") - rest;
            adapt(rows.record(IDS[i]), excess, mediator.tolerance, step);
            set_level(rows.record(IDS[i]), rest + excess * faded(step, mediator.half_life));
        }
        // Runs once all messengers have faded, so the outcome does not hang on their order in IDS.
        damp_one_another(rows, step / CHUNK);
    }
}

}
