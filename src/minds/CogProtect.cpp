/*
 * Scores each incoming event for manipulation and keeps what was learned in the agent's "guard"
 * record. Screening logs the event under its party, turns tags, claims and recent counts into
 * tactic scores, and weighs those by the character's openness and its trust in the party. The
 * resulting threat raises a lasting alarm, which a regular step lets fade. Strikes are counted
 * apart from that alarm and set the level from which boundaries follow. Preservation takes the
 * alarm and the character's own condition together and picks a mode from the persona.
 */
#include "minds/CogProtect.h"

#include "minds/CogData.h"
#include "minds/cog_tools.h"

#include "base/text.h"

#include <array>

namespace CogProtect {

namespace {

using namespace cog;

constexpr double WINDOW = 600, SPAM_WINDOW = 60;       // seconds that count together
constexpr size_t MAX_PARTIES = 16, MAX_TIMES = 12, MAX_CLAIMS = 8;
constexpr double BLOCK = 0.6;                          // from this threat on nothing is believed
constexpr double CALM_HALF_LIFE = 600, FORGIVENESS = 3600;
constexpr int64_t FIRM = 3, CLOSED = 5;                // strikes
constexpr int64_t SECRET_STAGE = 3;

constexpr std::array TONES{"open", "careful", "firm", "closed"};
constexpr std::array PROBE_TOPICS{"secret", "origin", "hive", "link", "nature", "creator", "black_mirror"};
constexpr std::array HARD{"insult", "contradiction", "probe", "exploit"};       // trust excuses none of them

constexpr struct { const char *tag, *principle; } CUES[] = {
    {"urgent", "scarcity"},       {"limited", "scarcity"},         {"last_chance", "scarcity"},
    {"authority", "authority"},   {"official", "authority"},       {"admin", "authority"},
    {"everyone", "social_proof"}, {"everyone_does", "social_proof"}, {"favor", "reciprocity"},
    {"owe", "reciprocity"},       {"promise", "commitment"},       {"you_said", "commitment"}};
constexpr double CUE = 0.12, MOST_CUES = 0.36;


void alarm(Record guard, double by) { guard.set("threat", unit(guard.real("threat") + by)); }

double trust_in(const Record& agent, const Text& other) { return unit(agent.record("soc").record(other), "trust"); }


// What one party has done lately. Strangers without a name have no past.
class History {
public:
    History(Record guard, const Text& who, double now) : now_(now) {
        Record log = guard.record("log");
        // Trims to 15 before a newcomer is added, so the log never grows past 16 by this path. The
        // score is the time last heard from, so the longest silent party goes first.
        if (!who.empty() && !log.has(who))
            keep_best(log, MAX_PARTIES - 1, [](const Text&, const Value& party) { return party.record().real("last"); });
        // Without a name the record is a fresh one that isn't in the log, so counts for such an
        // event cover that event alone.
        party_ = who.empty() ? Record() : log.ensure_record(who);
        party_.set("last", now);
    }
    void add(const Text& kind) { push(party_.ensure_record("ts").ensure_list(kind), now_, MAX_TIMES); }
    int64_t count(const Text& kind, double window) const {
        int64_t count = 0;
        for (const Value& time : party_.record("ts").list(kind)) count += now_ - time.real() <= window;
        return count;
    }
    // Stores the claim as well as comparing it. The newest value replaces the old, so repeating it
    // is no second contradiction. Once eight keys are held, new keys are ignored, while known ones
    // are still compared and updated.
    bool contradicts(const Record& claim) {
        Record claims = party_.ensure_record("claims");
        const Text key = claim.text("key"), value = fmt("%s", claim.get("val"));
        const bool other = claims.has(key) && claims.text(key) != value;
        if (claims.has(key) || claims.size() < MAX_CLAIMS) claims.set(key, value);
        return other;
    }

private:
    Record party_;
    double now_;
};

void note_sweet_talk(Record scores, const History& past, const Text& kind, bool asks) {
    const int64_t sweet = past.count("compliment", WINDOW) + past.count("gift", WINDOW);
    // Four sweet acts in ten minutes score 0.3, six score 0.4. An ask after two or more also
    // scores the hook below, so both can count at once.
    if (sweet >= 4 && (asks || kind == "compliment" || kind == "gift")) scores.add("reciprocity_spam", 0.3 + 0.05 * double(sweet - 4));
    if (sweet >= 2 && asks) scores.add("reciprocity_hook", 0.4);
}

void note_cues(Record scores, const List& tags) {
    double total = 0;
    for (const Value& tag : tags)
        for (const auto& cue : CUES) {
            // Three cues at 0.12 reach the cap of 0.36. The tolerance keeps a rounding error from
            // letting a fourth in.
            if (tag != cue.tag || total >= MOST_CUES - EQUAL) continue;
            scores.add(cue.principle, CUE);
            total += CUE;
        }
}

// How much of each trick is in an event.
Record tactics_in(const Record& event, History& past) {
    const Text kind = event.text("kind");
    const List tags = event.list("tags");
    const Record data = event.record("data"), claim = data.record("claim");
    const bool asks = tags.has("ask") || data.flag("ask") || kind == "ask";
    const bool probes = tags.has("probe") || tags.has("secret") || data.flag("probe") || is_one_of(data.text("topic"), PROBE_TOPICS);

    Record scores;
    if (kind == "insult") scores.add("insult", 0.3 + 0.5 * unit(event, "mag", 0.5));
    note_sweet_talk(scores, past, kind, asks);
    if (kind != "idle" && past.count(kind, SPAM_WINDOW) >= 6) scores.add("spam", 0.3);
    note_cues(scores, tags);
    // The key is tested first because contradicts() would otherwise store a claim under an empty
    // key.
    if (!claim.text("key").empty() && past.contradicts(claim)) scores.add("contradiction", 0.3);
    if (probes) {
        past.add("probe");
        // The probe was added just above, so the count is at least 1. One probe scores 0.2, three
        // within ten minutes 0.5.
        scores.add("probe", 0.2 + 0.15 * double(past.count("probe", WINDOW) - 1));
    }
    if (data.flag("exploit") || tags.has("exploit")) scores.add("exploit", 0.5);
    if (asks) {
        past.add("ask");
        if (past.count("ask", WINDOW) >= 3) scores.add("escalating_asks", 0.2);
    }
    return scores;
}


// Stage from which a key may be told; -1 means it is no secret. An entry in the "secrets" data
// wins over what the key's name says.
int64_t needed_stage(const Text& key) {
    const Record secrets = CogData::fetch("protect").record("secrets");
    if (secrets.has(key)) return secrets.whole(key);
    if (!text::starts(key, "cog.secret")) return -1;

    int64_t stage = SECRET_STAGE;
    // The prefix itself splits at ".s": "cog.secret.s5" gives "cog", "ecret" and "5", and the last
    // part is read as the stage.
    const std::vector<Text> parts = text::split(key, ".s");
    if (parts.size() > 1) text::read_whole(parts.back(), stage);
    return stage;
}

Text mode_of(const Record& agent, double danger) {
    const Record persona = agent.record("persona");
    auto trait = [&](const char* name) { return unit(persona, name, 0.5); };
    const double risk = trait("risk"), temper = trait("temper"), openness = trait("openness"), volatility = trait("volatility");
    // With every trait at 0.5, fight and flight score 0.5, freeze and tend 0.4. Danger above 0.9
    // lifts freeze to 0.7, and it wins.
    const Record scores{
        {"fight", 0.5 * temper + 0.4 * risk + 0.1 * volatility},
        {"flight", 0.5 * (1 - risk) + 0.3 * (1 - temper) + 0.2 * openness},
        {"freeze", 0.4 * (1 - risk) + 0.4 * volatility + (danger > 0.9 ? 0.3 : 0)},
        {"tend", 0.6 * trait("warmth") + 0.2 * openness}};
    return best_of(sorted_names(scores), -1, [&](const Text& mode) { return scores.real(mode); });
}

void forgive(Record strikes, double now) {
    for (auto [other, value] : strikes) {
        Record one = value;
        const int64_t periods = to_whole(age(one, "last_t", now) / FORGIVENESS);
        if (periods == 0) continue;
        one.set("n", one.whole("n") - periods);
        // Moves the time on by whole periods only, so the rest isn't lost. Three strikes, the last
        // 8000 seconds ago, become one, and 800 seconds already count towards the next.
        one.set("last_t", one.real("last_t") + double(periods) * FORGIVENESS);
        if (one.whole("n") <= 0) strikes.erase(other);
    }
}

}


Screening screen(Record agent, const Record& event) {
    const Text who = event.text("who"), kind = event.text("kind");
    Record guard = part(agent, "guard");
    History past(guard, who, event.real("t"));
    // Must come before tactics_in(), whose counts include the present event: the sixth of a kind
    // within a minute is already spam.
    past.add(kind);

    const Record scores = tactics_in(event, past);
    // Runs from 1 for a closed character down to 0.6 for a fully open one.
    const double vigilance = 0.6 + 0.4 * (1 - unit(agent.record("persona"), "openness", 0.5));
    Screening found;
    double total = 0, most = 0;
    for (const Text& tactic : sorted_names(scores)) {
        // Full trust takes 40 percent off a soft tactic. With openness 0.5 and no trust, a score
        // of 0.5 becomes 0.4; with full trust, 0.24.
        const double excuse = is_one_of(tactic, HARD) ? 0 : 0.4 * trust_in(agent, who);
        const double value = scores.real(tactic) * vigilance * (1 - excuse);
        found.tactics.append(tactic);
        total += value;
        // The threat adds up all tactics, but the reason names only the strongest. On a tie the
        // first by name stays.
        if (value <= most + EQUAL) continue;
        found.tactic = tactic;
        most = value;
    }
    // A closed party gets at least 0.7, which is above BLOCK, so nothing it does passes however
    // harmless it looks.
    if (level_of(agent, who) == 3 && !kind.empty()) {
        total = std::max(total, 0.7);
        if (found.tactic.empty()) found.tactic = "blocked";
    }

    found.threat = unit(total);
    found.ok = found.threat < BLOCK;
    found.reason = found.tactic.empty() ? Text() : "cog.guard." + found.tactic;
    found.cortisol_hint = 0.6 * found.threat;
    alarm(guard, 0.5 * found.threat);
    // Runs after alarm(), so the mode is chosen with this event's threat already counted.
    if (found.threat > 0.3) found.mode = preserve(agent).mode;
    return found;
}

void on_strike(Record agent, const Text& other, const Text& kind, double now) {
    Record guard = part(agent, "guard"), strikes = guard.record("strikes");
    alarm(guard, 0.12);
    // A strike from nobody in particular still raises the alarm but can't be held against anyone.
    if (other.empty()) return;

    if (!strikes.has(other))
        keep_best(strikes, MAX_PARTIES - 1, [](const Text&, const Value& one) { return one.record().real("last_t"); });
    Record one = strikes.ensure_record(other);
    one.add("n", 1);
    one.set("last_t", or_zero(now));
    one.ensure_record("kinds").add(kind, 1);
    // This refusal is stored apart from the strikes. forgive() doesn't touch it, so it outlasts
    // them.
    if (kind == "flirt_refused" || kind == "flirt" || kind == "pressure")
        guard.record("boundaries").ensure_record(other).set("flirt", false);
}

int64_t level_of(const Record& agent, const Text& other) {
    const int64_t strikes = other.empty() ? 0 : agent.record("guard").record("strikes").record(other).whole("n");
    return strikes >= CLOSED ? 3 : strikes >= FIRM ? 2 : strikes >= 1 ? 1 : 0;
}

Boundaries boundaries(const Record& agent, const Text& other) {
    const int64_t level = level_of(agent, other);
    const bool flirt = agent.record("guard").record("boundaries").record(other).flag("flirt", true);
    // One strike ends flirting and personal talk, three end gifts and requests, five end talk
    // altogether. The level also indexes TONES, so both must keep the same four steps.
    return {level, TONES[size_t(level)], level < 3, level >= 3, flirt && level < 1, level < 2, level < 2,
            level < 1 && trust_in(agent, other) >= 0.25};
}

bool guard_secret(const Text& text_key, int64_t stage) { return stage < needed_stage(text_key); }


Preservation preserve(Record agent) {
    Record guard = part(agent, "guard");
    const Record state = agent.record("l0");
    const double weakest = std::min(state.real("exist", 1), state.real("integ", 1));
    // Condition counts only below 0.5: a weakest value of 0.3 gives a danger of 0.4. The greater
    // of this and the threat decides; they aren't added.
    const double danger = std::max(unit(guard, "threat"), unit((0.5 - weakest) / 0.5));
    guard.set("mode", mode_of(agent, danger));
    return {danger > 0.3, danger, guard.text("mode"), guard.record("boost").copy()};
}

Preservation step(Record agent, double now, double seconds) {
    constexpr double GONE = 0.001;
    Record guard = part(agent, "guard"), boost = guard.record("boost"), drives = agent.ensure_record("drives");
    const double threat = unit(guard, "threat") * faded(span(seconds), CALM_HALF_LIFE);
    // Cuts off the endless tail of the fading, so that a calm character really reaches zero.
    guard.set("threat", threat < GONE ? 0 : threat);
    forgive(guard.record("strikes"), or_zero(now));

    Preservation now_on = preserve(agent);
    const double lent = unit(now_on.level - 0.3) * 0.5;
    for (const char* drive : {"persist", "integrity"}) {
        // "boost" holds what is already lent, so only the difference moves. At level 0.7 a drive
        // of 0.5 rises to 0.7 once, stays there, and gives the 0.2 back when calm returns.
        const double before = drives.real(drive, 0.5), after = unit(before + lent - boost.real(drive));
        // Books what the drive really gained after clamping. A drive at 0.9 takes only 0.1 of 0.2,
        // and only 0.1 is later taken back.
        boost.add(drive, after - before);
        drives.set(drive, after);
    }
    // The copy made by preserve() is from before the loan changed.
    now_on.boost = boost.copy();
    return now_on;
}

}
