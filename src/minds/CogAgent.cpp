/*
 * Keeps the core of a character's record: persona, the vitals in "l0" and the drives. create and
 * migrate complete a record, and clamp_all brings it back within bounds. Harm and repair change
 * vitals and commit a link to the hash chain, while recovery and drifting drives pass without one.
 * Levels are read through the vitals, pressures follow from levels, and top_drive picks among the
 * pressures. Records are handles, so a function given one by value still changes the caller's.
 */
#include "minds/CogAgent.h"

#include "minds/CogNeuro.h"
#include "minds/CogRand.h"
#include "minds/cog_tools.h"
#include "rules/mind/drives.h"

#include "base/text.h"

#include <span>

namespace CogAgent {

namespace {

using namespace cog;

constexpr int64_t VERSION = 1;
// The order matters: each vital stands at the index of the drive it limits, and level and
// drift_drives pair them by that index.
constexpr std::array VITALS{"exist", "integ", "coh"};  // what the first drives can't rise above: nobody is safer than he is whole
constexpr std::array TRAITS{"temper", "warmth", "openness", "risk", "order", "volatility"};

constexpr double INTEG_CRITICAL = 0.3;                 // below it harm eats into existence, which no longer recovers
constexpr double RECOVER_SECONDS = 3600;
constexpr double THREAT_D = 0.3;                       // from this deficit on
constexpr double HUNGER_FLOOR = 0.1;
constexpr size_t MAX_HIST = 8, MAX_SOC = 64;

constexpr struct { const char* drive; double rate; } HUNGER[] = {       // in 1000 seconds
    {"curiosity", 0.04}, {"bond", 0.03}, {"competence", 0.015}, {"autonomy", 0.01}};

// What lists and maps of a record hold at most; the oldest go.
constexpr struct { const char *part, *store; size_t most; } CAPS[] = {
    {"mem", "wm", 7},       {"mem", "stm", 24},   {"mem", "ltm", 64},   {"mem", "sem", 128},
    {"learn", "q", 512},    {"learn", "n", 512},  {"learn", "habit", 128}, {"ws", "focus", 3},
    {"sub", "prime", 64},   {"sub", "intuit", 64}, {"cur", "seen", 64}, {"cur", "q", 8},
    {"guard", "strikes", 32}, {"guard", "boundaries", 32}};

// Changes at a magnitude of 0.5, where the scale in on_event_drives is 1.
const Record& event_drives() {
    static const Record table = read_json(R"({
        "talk": {"bond": 0.05}, "compliment": {"bond": 0.06, "competence": 0.02}, "flirt": {"bond": 0.05},
        "gift": {"bond": 0.06}, "help_got": {"bond": 0.07}, "help_given": {"bond": 0.04, "competence": 0.04},
        "meet": {"bond": 0.04, "curiosity": 0.03}, "achieve": {"competence": 0.1, "autonomy": 0.03},
        "fail": {"competence": -0.08}, "gain": {"competence": 0.03}, "insult": {"bond": -0.06, "autonomy": -0.02},
        "betray": {"bond": -0.15, "autonomy": -0.04}, "learn": {"curiosity": 0.1, "competence": 0.03},
        "discover": {"curiosity": 0.12}, "surprise": {"curiosity": 0.05}, "loss": {"competence": -0.04}})");
    return table;
}


// The values are filled in by position, so their order must follow the fields of Traits.
drives::Traits traits_of(const Record& persona) {
    auto trait = [&](const char* name) { return unit(persona, name, 0.5); };
    return {trait("temper"), trait("warmth"), trait("openness"), trait("risk"), trait("order"), trait("volatility")};
}

// Depends on the id alone, so a record that lost its chain starts again from the same hash.
Text genesis(const Text& id) { return CogRand::hex8(id + "|genesis"); }

// A missing value counts as full, so harm to an incomplete record starts from 1.
void shift(Record state, Key name, double by) { state.set(name, unit(unit(state, name, 1) + by)); }

void clamp_unit(Record part, Key name, double otherwise) { part.set(name, unit(part, name, otherwise)); }

void trim(const Record& part, const char* store, size_t most) {
    if (Value held = part.get(store); held.kind() == Kind::Record) drop_oldest(held, most);
    else for (List list = held; list.size() > most;) list.erase(0);
}


// Fills what is missing and keeps what is there. Missing drives start from the needs of this
// persona, not from one common value.
void complete_state(Record agent) {
    Record state = agent.ensure_record("l0");
    clamp_unit(state, "exist", 1);
    clamp_unit(state, "integ", 1);
    clamp_unit(state, "coh", 0.9);
    state.set("rev", std::max<int64_t>(state.whole("rev"), 0));
    if (state.text("chain").empty()) state.set("chain", genesis(agent.text("id")));

    Record levels = agent.ensure_record("drives"), usual = default_drives(agent.record("persona"));
    for (const char* drive : drives::IDS) clamp_unit(levels, drive, usual.real(drive));
}

}


// Makes a new record of these six traits; anything else in the persona is dropped.
Record norm_persona(const Record& persona) {
    Record traits;
    for (const char* trait : TRAITS) traits.set(trait, unit(persona, trait, 0.5));
    return traits;
}

Record default_drives(const Record& persona) {
    Record levels;
    for (const drives::Drive drive : drives::ALL)
        levels.set(drives::IDS[drive], drives::need(drive, traits_of(persona)));
    return levels;
}

Record create(const Text& id, const Record& persona) {
    const drives::Traits traits = traits_of(persona);
    // Between 0.8 for a volatile character without order and 0.9 for the opposite; a middling one
    // gets 0.85.
    const double coherence = unit(0.85 + 0.05 * (traits.order - traits.volatility));
    Record state{{"exist", 1.0}, {"integ", 1.0}, {"coh", coherence}, {"chain", genesis(id)}, {"rev", 0}};
    Record agent{{"id", id}, {"v", VERSION}, {"persona", norm_persona(persona)}, {"l0", state}};
    migrate(agent);
    return agent;
}

// The order counts. The id becomes text before the chain is begun from it, and the persona is
// settled before drives are drawn from it. The parts are made before clamp_all, which reaches into
// them.
void migrate(Record agent) {
    if (!agent.get("id").is_text()) agent.set("id", fmt("%s", agent.get("id")));
    agent.set("v", VERSION);
    agent.set("persona", norm_persona(agent.record("persona")));
    complete_state(agent);
    CogNeuro::ensure(agent);
    for (const char* name : {"emo", "mem", "learn", "ws", "sub", "cur", "soc", "guard"}) part(agent, name);
    for (const char* log : {"trace", "hist"}) agent.ensure_list(log);
    for (const char* name : {"env", "sched"}) part(agent, name);
    agent.set("link", unit(agent, "link", 0.3));
    agent.set("t", std::max(agent.real("t"), 0.0));
    // Comes last, as its fallbacks are blunter: a missing coherence would become 1 here, where
    // complete_state gives 0.9.
    clamp_all(agent);
}

void clamp_all(Record agent) {
    for (const char* trait : TRAITS) clamp_unit(agent.record("persona"), trait, 0.5);
    for (const char* vital : VITALS) clamp_unit(agent.record("l0"), vital, 1);
    for (const char* drive : drives::IDS) clamp_unit(agent.record("drives"), drive, 0.5);
    CogNeuro::ensure(agent);

    Record emotions = agent.record("emo").record("cur"), mood = agent.record("emo").record("mood");
    // Sets only names that are already there, so the record does not grow while it is walked.
    for (auto [emotion, intensity] : emotions) clamp_unit(emotions, emotion, 0);
    for (const char* side : {"val", "aro", "dom"}) mood.set(side, both(mood, side));
    for (const auto& cap : CAPS) trim(agent.record(cap.part), cap.store, cap.most);
    // Ties are kept by familiarity, not by age: an old friend outlasts a passing stranger.
    keep_best(agent.record("soc"), MAX_SOC, [](const Text&, const Value& tie) { return tie.record().real("familiarity"); });
    for (const char* log : {"trace", "hist"}) trim(agent, log, MAX_HIST);

    clamp_unit(agent.record("ws").record("meta"), "conf", 0.5);
    clamp_unit(agent.record("guard"), "threat", 0);
    clamp_unit(agent, "link", 0.3);
}


// Each hash takes in the one before it, so the chain depends on all earlier causes and their
// order, even those dropped from the short history. Amounts and times are not part of it.
void commit(Record agent, const Text& cause, double now) {
    Record state = agent.ensure_record("l0");
    const int64_t revision = state.whole("rev") + 1;
    const Text chain = CogRand::hex8(fmt("%s|%s|%d", state.text("chain"), cause, revision));
    state.set("rev", revision);
    state.set("chain", chain);
    push(agent.ensure_list("hist"), Record{{"rev", revision}, {"cause", cause}, {"chain", chain}, {"t", or_zero(now)}}, MAX_HIST);
}

// Nothing happens and nothing is committed for an amount of zero or less.
void harm(Record agent, double amount, const Text& cause, double now) {
    const double loss = std::max(or_zero(amount), 0.0);
    if (loss == 0) return;

    Record state = agent.ensure_record("l0");
    shift(state, "integ", -loss);
    const double integrity = state.real("integ");
    // Looks at integrity after the blow. From 0.4 a loss of 0.2 leaves 0.2, below the critical
    // 0.3, so existence loses 0.2 * 1.1 = 0.22. From 1 the same blow leaves existence as it was.
    shift(state, "exist", integrity < INTEG_CRITICAL ? -loss * (1 + INTEG_CRITICAL - integrity) : 0);
    commit(agent, "harm:" + cause, now);
}

// Gives existence half the gain even when integrity is critical, which recover does not.
void repair(Record agent, double amount, const Text& cause, double now) {
    const double gain = std::max(or_zero(amount), 0.0);
    if (gain == 0) return;

    shift(agent.ensure_record("l0"), "integ", gain);
    shift(agent.record("l0"), "exist", gain / 2);
    commit(agent, "repair:" + cause, now);
}

// An hour gives back 0.5 of integrity and 0.25 of coherence. Existence gains 0.5 if integrity,
// with this gain already added, has reached 0.3: one hour from 0.1 ends at 0.6 and counts in full.
void recover(Record agent, double seconds) {
    const double share = span(seconds) / RECOVER_SECONDS;
    if (share == 0) return;

    Record state = agent.ensure_record("l0");
    shift(state, "integ", share / 2);
    shift(state, "coh", share / 4);
    if (state.real("integ") >= INTEG_CRITICAL) shift(state, "exist", share / 2);
}


void contact(Record agent, double now) {
    Record contacts = agent.ensure_record("env");
    contacts.set("n", contacts.whole("n") + 1);
    contacts.set("t", or_zero(now));
}

double isolation(const Record& agent, double now) { return age(agent.record("env"), "t", or_zero(now)); }


// The first three drives are capped by their vital: a stored 0.9 with existence at 0.6 reads 0.6.
// An unknown drive reads as full, so it lacks nothing.
double level(const Record& agent, const Text& drive) {
    const size_t index = drives::index(drive);
    const double most = index < VITALS.size() ? unit(agent.record("l0"), VITALS[index], 1) : 1;
    return std::min(unit(agent.record("drives"), drive, 1), most);
}

double pressure(const Record& agent, const Text& drive) {
    const size_t index = drives::index(drive);
    const double weight = index < drives::IDS.size() ? drives::WEIGHT[index] : 0.5, missing = 1 - level(agent, drive);
    // Rises in a line with what is missing, and more steeply between 0.3 and 0.7. Half missing
    // gives half the weight, all missing the whole weight.
    const double pressure = weight * (0.7 * missing + 0.3 * smoothstep(0.3, 0.7, missing));
    return index <= drives::Integrity && threatened(agent) ? pressure * 1.5 : pressure;
}

// Built on level, not on pressure, since pressure asks this function in turn.
bool threatened(const Record& agent) {
    return 1 - level(agent, "persist") >= THREAT_D || 1 - level(agent, "integrity") >= THREAT_D;
}

Text top_drive(const Record& agent) {
    const std::span<const char* const> all = drives::IDS;
    // Under threat only the first two drives compete, so persist and integrity must stay at the
    // front of IDS.
    return best_of(threatened(agent) ? all.first(2) : all, -1, [&](const Text& drive) { return pressure(agent, drive); });
}

// Unknown names are ignored, so no stray drives appear in the record. A change to one of the first
// three lasts only until drift_drives copies the vitals over it.
void satisfy(Record agent, const Text& drive, double delta) {
    if (drives::index(drive) == drives::IDS.size()) return;
    Record levels = agent.ensure_record("drives");
    levels.set(drive, unit(levels.real(drive, 0.5) + or_zero(delta)));
}

// A magnitude from 0 to 1 scales the table by 0.5 to 1.5: a compliment at 1 gives bond 0.09. The
// changes returned are those asked for, even where a drive was already full and could not rise.
Record on_event_drives(Record agent, const Record& event) {
    const double scale = 0.5 + unit(event, "mag", 0.5);
    Record changes;
    for (auto [drive, amount] : event_drives().record(event.text("kind"))) {
        changes.set(drive, amount.real() * scale);
        satisfy(agent, drive, amount.real() * scale);
    }
    return changes;
}

// The first three drives follow their vitals, the others sink toward the floor. Bond sinks faster
// in solitude, up to twice as fast after an hour.
void drift_drives(Record agent, double seconds, double now) {
    const double passed = span(seconds);
    if (passed == 0) return;

    Record levels = agent.ensure_record("drives"), state = agent.record("l0");
    for (size_t i = 0; i < VITALS.size(); ++i) levels.set(drives::IDS[i], unit(state, VITALS[i], 1));

    const double lonely = std::min(isolation(agent, now) / 3600, 1.0);
    for (const auto& [drive, rate] : HUNGER) {
        const double before = levels.real(drive, 0.5), hurried = drive == std::string_view("bond") ? 1 + lonely : 1;
        // One call takes at most half of the way to the floor, however long the absence. In 1000
        // seconds curiosity goes from 0.5 to 0.5 - 0.4 * 0.04 = 0.484.
        const double share = std::min(0.5, rate * hurried * passed / 1000);
        // A drive already at or under the floor is left alone; the clamp would otherwise lift it.
        if (before > HUNGER_FLOOR) levels.set(drive, clamp(before - (before - HUNGER_FLOOR) * share, HUNGER_FLOOR, 1.0));
    }
}

}
