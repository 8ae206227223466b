/*
 * Keeps a record for each character in the saved game: vitals, contradictions, contacts and a
 * hashed chain of commits. get_a returns the live record, so what is set on it needs no writing
 * back. Events such as harm, adapt or note_contradiction alter the record first and then call
 * commit, which chains the cause to what came before. Time takes another path: follow_clock passes
 * the elapsed seconds to tick, which lets the active characters recover; of that, the code here
 * commits only the lapse of contradictions.
 */
#include "rules/mind/MindCore.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindPersona.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/text.h"

#include <algorithm>
#include <array>

namespace MindCore {

namespace {

constexpr int64_t VERSION = 1;
constexpr size_t MAX_HIST = 8, MAX_CONTRA = 8;

constexpr double TICK_PERIOD = 5;                      // seconds of game time between two recoveries
constexpr double MAX_STEP = 3600;                      // a longer absence counts as this
constexpr double RECOVER_SECONDS = 3600;               // from nothing to whole
constexpr double CONTRA_AGE = 1800;                    // then nobody minds any more

constexpr double INTEG_CRITICAL = 0.3;
// One contradiction takes coherence from 1 to 0.92. While it stays open, recovery stops at 0.95;
// resolving it gives back 0.05 at once, letting it lapse only 0.03.
constexpr double CONTRA_COST = 0.08, CONTRA_RESOLVED = 0.05, CONTRA_LAPSED = 0.03, CONTRA_CEILING = 0.05;

constexpr std::array ALWAYS_ACTIVE{"bm_", "cmd_"};     // beside the people met
constexpr std::array VITALS{"exist", "integ", "coh"};


Text hash(const Text& text) { return text::hex(uint32_t(hash_text(text))); }

// Each link covers the one before it, so a changed cause or revision no longer fits the links that
// follow. The time of a commit is not covered.
Text link(const Text& chain, const Text& cause, int64_t revision) {
    return hash(fmt("%s|%s|%d", chain, cause, revision));
}

// A missing vital counts as 1. A shift by 0 is of use too: heal_agent brings stored values back
// into 0 to 1 with it.
void shift(Record agent, Key vital, double by) { agent.set(vital, clamp(agent.real(vital, 1) + by, 0.0, 1.0)); }


Record newborn(const Text& id) {
    return {{"exist", 1.0}, {"integ", 1.0}, {"coh", 1.0}, {"rev", 0}, {"chain", hash(id + "|genesis")},
            {"drives", MindDrives::defaults(id)}, {"affect", Record{{"val", 0.0}, {"aro", 0.0}}},
            {"mem", List()}, {"bel", Record()}, {"contra", List()}, {"trace", List()}, {"hist", List()},
            {"adapt", Record()}, {"env", Record{{"n", 0}, {"t", Clock::base_seconds()}}}, {"last_t", Clock::base_seconds()}};
}

Agent heal_agent(const Text& id, Agent agent) {
    Record fresh = newborn(id);
    heal(agent, fresh);
    if (agent.chain().empty()) agent.set("chain", fresh.get("chain"));
    for (const char* vital : VITALS) shift(agent, vital, 0);
    agent.set("rev", std::max<int64_t>(agent.rev(), 0));
    agent.set("last_t", agent.real("last_t", Clock::base_seconds()));
    // The mark makes the persona count once; without it, each healing would move coherence again.
    // For a newborn, whose coherence is already 1, only a negative shift shows: order 0.2 and
    // volatility 0.8 give 0.97.
    if (agent.has("pers_ok")) return agent;

    MindPersona::Traits persona = MindPersona::of(id);
    shift(agent, "coh", 0.05 * (persona.order - persona.volatility));
    agent.set("pers_ok", 1);
    return agent;
}


void forget_old_contradictions(const Text& id, Agent agent) {
    List open;
    const double now = Clock::base_seconds();
    // A contradiction without a time counts as new and stays open.
    for (Record contra : agent.contra())
        if (now - contra.real("t", now) < CONTRA_AGE) open.append(contra);
    const size_t lapsed = agent.contra().size() - open.size();
    if (lapsed == 0) return;

    agent.set("contra", open);
    shift(agent, "coh", CONTRA_LAPSED * double(lapsed));
    commit(id, fmt("contra_aged:%d", lapsed));
}

void recover(const Text& id, double seconds) {
    const double share = seconds / RECOVER_SECONDS;
    Agent agent = get_a(id);
    shift(agent, "integ", share);
    // Existence follows integrity at half its pace and gets no help from time once it has caught
    // up.
    if (agent.exist() < agent.integ()) shift(agent, "exist", share / 2);

    // Lapsed contradictions must go first, since the ceiling below depends on how many remain: two
    // open ones hold it at 0.9. Coherence already above the ceiling is left alone.
    if (!agent.contra().empty()) forget_old_contradictions(id, agent);
    const double ceiling = 1 - CONTRA_CEILING * double(agent.contra().size()), coherence = agent.coh();
    if (coherence < ceiling) agent.set("coh", std::min(ceiling, coherence + share / 2));
    MindDrives::decay(id, seconds);
}

void follow_clock(double seconds) {
    Record section = Sim::state().record("mind");
    if (!Sim::started() || section.missing()) return;

    // Without a mark, the first call only sets one, as the elapsed time is then 0. A clock that
    // has gone back also moves the mark, and tick ignores the negative step.
    const double last = section.real("tt", seconds);
    if (section.has("tt") && seconds >= last && seconds - last < TICK_PERIOD) return;
    section.set("tt", seconds);
    tick(seconds - last);
}

// Nobody reads this variable; initialising it is what subscribes follow_clock to the clock.
[[maybe_unused]] const Connection hooked = Clock::tick.connect(follow_clock);

}


Record st() {
    if (!Sim::started()) return {};
    Record section = Sim::state().ensure_record("mind");
    if (!section.has("v")) section.set("v", VERSION);
    section.ensure_record("a");
    return section;
}

// Reads past st() on purpose, because st() would create the section.
bool has_a(const Text& id) { return Sim::state().record("mind").record("a").has(id); }

Agent get_a(const Text& id) {
    Agent agent = st().ensure_record("a").ensure_record(id);
    // A quick test by four keys, as this runs on nearly every access. heal_agent sets pers_ok
    // last, so a record that has it has been through the whole healing.
    const bool whole = agent.has("chain") && agent.has("rev") && agent.has("exist") && agent.has("pers_ok");
    return whole ? agent : heal_agent(id, agent);
}


// Call it after the change it stands for. The new hash is stored both in the record and in the
// history entry, and continuity_ok compares the two.
void commit(const Text& id, const Text& cause) {
    Agent agent = get_a(id);
    const int64_t revision = agent.rev() + 1;
    const Text chain = link(agent.chain(), cause, revision);
    agent.set("rev", revision);
    agent.set("chain", chain);
    agent.set("last_t", Clock::base_seconds());
    push(agent.ensure_list("hist"), Record{{"rev", revision}, {"cause", cause}, {"chain", chain}, {"t", Clock::base_seconds()}}, MAX_HIST);
}

List history(const Text& id) { return get_a(id).list("hist").copy(); }

bool continuity_ok(const Text& id) {
    Agent agent = get_a(id), before;
    List commits = agent.list("hist");
    if (commits.empty()) return agent.rev() == 0;

    for (Agent next : commits) {
        const int64_t revision = next.rev();
        const bool follows = revision == before.rev() + 1 &&
                             next.chain() == link(before.chain(), next.text("cause"), revision);
        // The oldest entry kept has no predecessor to be checked against, since earlier ones may
        // have left the limited history; it is taken as given.
        if (!before.empty() && !follows) return false;
        before = next;
    }
    return before.chain() == agent.chain();
}


void harm(const Text& id, double amount, const Text& cause) {
    Agent agent = get_a(id);
    // Written this way round, the test also turns away NaN. The record has been made by then, even
    // if nothing happens to it.
    if (!(amount > 0) || !std::isfinite(amount)) return;

    shift(agent, "integ", -amount);
    const double integrity = agent.integ();
    // Integrity is taken after the loss, so deeper damage costs more: harm of 0.2 at 0.4 leaves
    // 0.2, and existence falls by 0.2 * 1.1 = 0.22.
    if (integrity < INTEG_CRITICAL) shift(agent, "exist", -amount * (1 + INTEG_CRITICAL - integrity));
    commit(id, "harm:" + cause);
}

void repair(const Text& id, double amount, const Text& cause) {
    Agent agent = get_a(id);
    if (!(amount > 0) || !std::isfinite(amount)) return;

    shift(agent, "integ", amount);
    // Unlike recovery by time, this raises existence even where it is above integrity.
    shift(agent, "exist", amount / 2);
    commit(id, "repair:" + cause);
}

static double adaptation(const Text& id, const Text& param) { return get_a(id).record("adapt").real(param); }

void adapt(const Text& id, const Text& param, double delta, const Text& cause) {
    // The sum stays within -1 to 1, so 0.9 + 0.3 is stored as 1. A commit follows even if the
    // value was already at its limit.
    get_a(id).ensure_record("adapt").set(param, clamp(adaptation(id, param) + or_zero(delta), -1.0, 1.0));
    commit(id, fmt("adapt:%s:%s", param, cause));
}

// Contacts are counted without a commit, so they leave revision and chain alone. The source is
// ignored.
void env_contact(const Text& id, const Text&) {
    Record contacts = get_a(id).ensure_record("env");
    contacts.set("n", contacts.whole("n") + 1);
    contacts.set("t", Clock::base_seconds());
}

double isolation(const Text& id) {
    const double now = Clock::base_seconds();
    // Without a time of contact, or with one ahead of the clock, the answer is 0.
    return std::max(now - get_a(id).record("env").real("t", now), 0.0);
}


void note_contradiction(const Text& id, const Text& a, const Text& b) {
    Agent agent = get_a(id);
    // A known pair costs nothing again and keeps its old time. The order matters: a against b is
    // another entry than b against a.
    for (Record known : agent.contra())
        if (known.text("a") == a && known.text("b") == b) return;

    push(agent.ensure_list("contra"), Record{{"a", a}, {"b", b}, {"t", Clock::base_seconds()}}, MAX_CONTRA);
    shift(agent, "coh", -CONTRA_COST);
    commit(id, fmt("contra:%s|%s", a, b));
}

int64_t resolve_contradictions(const Text& id) {
    Agent agent = get_a(id);
    const int64_t open = int64_t(agent.contra().size());
    if (open == 0) return 0;

    agent.set("contra", List());
    // Gives back less than noting them took: two open ones return 0.10 of the 0.16.
    shift(agent, "coh", CONTRA_RESOLVED * double(open));
    commit(id, fmt("resolve:%d", open));
    return open;
}


Observation observe(const Text& id) {
    const Agent agent = get_a(id);
    const drives::Drive top = MindDrives::top(agent);
    // The mean of missing coherence and curiosity: coherence 0.8 and a pressure of 0.4 give 0.3.
    const double doubt = (1 - agent.coh() + MindDrives::pressure(agent, drives::Curiosity)) / 2;
    // Values are matched by position, so this order must stay that of the fields in Observation.
    return {agent.exist(), agent.integ(), agent.coh(), agent.val(), agent.aro(), top, MindDrives::pressure(agent, top),
            clamp(doubt, 0.0, 1.0), agent.contra().size(), agent.mem().size(), agent.rev()};
}


static List active_ids() {
    Record known = Sim::state().record("mind").record("a");
    List ids;
    for (auto [id, since] : Sim::state().record("npc").record("met")) ids.append(id);
    // The check for ids already listed matters, since a character listed twice would recover twice
    // in one tick.
    for (auto [id, agent] : known)
        for (const char* prefix : ALWAYS_ACTIVE)
            if (text::starts(id, prefix) && !ids.has(id)) ids.append(id);
    ids.sort([](const Value& a, const Value& b) { return a.view() < b.view(); });
    return ids;
}

void tick(double seconds) {
    // However long the absence, one call restores at most an hour's worth: all of integrity, but
    // only half of existence.
    const double step = clamp(seconds, 0.0, MAX_STEP);
    if (!(step > 0)) return;
    for (Text id : active_ids()) recover(id, step);
}

void migrate() {
    // Must come before st(), which would add the section to a game that has none.
    if (Sim::state().record("mind").missing()) return;

    Record section = st(), agents = section.record("a");
    section.set("v", VERSION);
    for (auto [id, agent] : agents) {
        // Heals even records that get_a would take for whole, so vitals out of range are corrected
        // here.
        if (agent.kind() == Kind::Record) heal_agent(id, agent);
        else agents.erase(id);
    }
}

}
