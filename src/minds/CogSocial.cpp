/*
 * Keeps one record per acquaintance under the agent's "soc" and moves it with events, lets it fade
 * with time, and reads it to choose answers. An event is mapped to an act, whose effects are
 * scaled by size, freshness and warmth before they are stored. Answering is separate: it picks an
 * intent and a line from the tie, the threat and the mood, without applying the act's effects.
 * Flirts alone leave marks while being answered: a time, a count and flags, which later answers
 * and the character's own advances both obey. Repeated pressure is passed on to CogProtect as a
 * strike.
 */
#include "minds/CogSocial.h"

#include "minds/CogData.h"
#include "minds/CogEmotion.h"
#include "minds/CogNeuro.h"
#include "minds/CogProtect.h"
#include "minds/CogRand.h"
#include "minds/cog_tools.h"

#include "base/text.h"

namespace CogSocial {

namespace {

using namespace cog;

constexpr size_t MAX_REL = 48, MAX_FLAGS = 8, MAX_LT = 12;
constexpr double GRAIN = 0.0001;
constexpr double DAY = 86400, REST_AFFINITY = 0.2;
// Stands for "no flirt yet", so that a new tie passes the waiting times below.
constexpr double LONG_AGO = -1e6;

constexpr double PRESSING = 3600;                      // seconds in which another flirt is pressure, and none is begun
constexpr double TOO_FREQUENT = 60;
constexpr double GUARDED = 0.5;                        // from this threat on

// What an act changes, the trust it needs, and the seconds in which it wears off.
struct Act { double trust, affinity, attraction, familiarity, needs_trust, cooldown; };
constexpr struct { const char* id; Act act; } ACTS[] = {
    {"talk",       { 0.01,  0.02,  0,    0.03, 0,    30}},
    {"compliment", { 0.02,  0.04,  0.01, 0.01, 0,    120}},
    {"flirt",      { 0,     0,     0.05, 0.01, 0,    300}},
    {"insult",     {-0.12, -0.15, -0.05, 0.01, 0,    60}},
    {"gift",       { 0.04,  0.05,  0.01, 0.01, 0.1,  600}},
    {"help",       { 0.08,  0.07,  0,    0.02, 0,    300}},
    {"ask",        { 0,     0,     0,    0.01, 0.15, 30}},
    {"joke",       { 0.01,  0.03,  0,    0.01, 0,    60}},
    {"help_out",   { 0.02,  0.03,  0,    0.02, 0,    300}},
    {"betray",     {-0.35, -0.3,  -0.15, 0,    0,    0}},
    {"harm",       {-0.2,  -0.2,  -0.08, 0,    0,    0}},
    {"repair",     { 0.06,  0.04,  0,    0.01, 0,    300}},
    {"meet",       { 0,     0,     0,    0.05, 0,    30}},
    {"part",       { 0,     0,     0,    0,    0,    0}}};

// Event kinds on the left, acts on the right. The names differ for help: what was received counts
// as "help", what was given as "help_out".
constexpr struct { const char *kind, *act; } EVENT_ACTS[] = {
    {"talk", "talk"}, {"compliment", "compliment"}, {"flirt", "flirt"}, {"insult", "insult"}, {"gift", "gift"},
    {"help_got", "help"}, {"help_given", "help_out"}, {"betray", "betray"}, {"harm", "harm"}, {"repair", "repair"},
    {"meet", "meet"}, {"part", "part"}};


Act act_of(const Text& id) {
    // Unknown acts start from the values of "talk", so that entry must stay first. Data under
    // "acts" may then replace single fields and leave the others.
    Act act = ACTS[0].act;
    for (const auto& known : ACTS)
        if (id == known.id) act = known.act;

    const Record own = CogData::fetch("social").record("acts").record(id);
    return {own.real("trust", act.trust), own.real("affinity", act.affinity), own.real("attraction", act.attraction),
            own.real("familiarity", act.familiarity), own.real("needs_trust", act.needs_trust), own.real("cooldown", act.cooldown)};
}

double trait(const Record& agent, const char* name) { return unit(agent.record("persona"), name, 0.5); }

double threat(const Record& agent) { return unit(agent.record("guard"), "threat"); }

void store(Record tie, Key name, double v) { tie.set(name, snapped(unit(v), GRAIN)); }

// A tie that means something outlives all that don't.
void forget_distant(Record ties, const Text& keep) {
    keep_best(ties, MAX_REL, [&](const Text& id, const Value& value) {
        const Record tie = value;
        const double closeness = tie.real("familiarity") + tie.real("affinity") + tie.real("trust");
        // The three sides add up to at most 3, so one flag, worth 10, outweighs any closeness. The
        // tie just made gets 1000 and can't be dropped for being new.
        return id == keep ? 1000 : closeness + (tie.list("flags").empty() ? 0 : 10);
    }, Ties::InOrder);
}

void add_flag(Record tie, const char* flag) {
    List flags = tie.ensure_list("flags");
    if (!flags.has(flag)) push(flags, flag, MAX_FLAGS);
}

// The same thing again and again wears off.
double freshness(Record tie, const Text& act, double cooldown, double now) {
    Record times = tie.ensure_record("lt");
    const bool worn = times.has(act) && now - times.real(act) < cooldown;
    // Set even when the act is worn, so each repeat starts the wait anew. With a cooldown of 30,
    // talks at 0, 20 and 40 seconds leave both later ones at 0.3.
    times.set(act, now);
    drop_oldest(times, MAX_LT);
    return worn ? 0.3 : 1;
}

// A flirt only attracts who feels at ease with it.
void temper_flirt(Record agent, const Text& who, double scale, double& trust, double& attraction) {
    const double comfort = CogEmotion::flirt_comfort(agent, who);
    // After a refusal another flirt wins nothing and costs trust, whatever the comfort.
    if (has_flag(agent, who, "no_flirt")) {
        attraction = 0;
        trust = -0.02;
        return;
    }
    // Replaces the attraction worked out from the act. At scale 1 a comfort of 0.6 adds 0.03, and
    // one of 0.4 adds nothing.
    attraction = comfort >= 0.45 ? 0.05 * scale * comfort : 0;
    if (comfort < 0.35) trust = -0.01;
}


Text line_key(const Record& agent, const Text& other, const Text& intent, double now) {
    const size_t lines = CogData::fetch("social").record("lines").record(intent).list("ru").size();
    // The minute is part of the seed, so the same answer to the same person keeps its line within
    // a minute and may change in the next.
    const Text seed = fmt("%s|%s|%s|%d", agent.text("id"), other, intent, to_whole(now / 60));
    // Numbers run from 0 to one below the count of "ru" lines. Where the data has none, three are
    // assumed.
    return fmt("cog.social.%s.%d", intent, CogRand::range_i(seed, 0, int64_t(lines ? lines : 3) - 1));
}

struct Answer { const char* intent; double warmth; bool accept; const char* why; };

Response respond_with(const Record& agent, const Text& other, const Text& act, double now, const Answer& answer) {
    Record trace{{"module", "CogSocial"}, {"op", "respond"}, {"act", act}, {"other", other}, {"intent", answer.intent},
                 {"why", answer.why}, {"t", now}};
    return {answer.intent, shown(unit(answer.warmth)), answer.accept, line_key(agent, other, answer.intent, now), trace};
}

Answer decline(Record tie, const Answer& answer) {
    add_flag(tie, "no_flirt");
    // Counts the declined flirt as the first, so the next one makes two and can be a strike.
    tie.set("fc", 1);
    return answer;
}

Answer answer_repeated_flirt(Record agent, const Text& other, Record tie, double since, double now) {
    tie.add("fc", 1);
    // A strike needs both a second count and less than an hour since the last flirt. Later tries
    // are still turned down, but without a strike.
    if (tie.whole("fc") >= 2 && since < PRESSING) CogProtect::on_strike(agent, other, "pressure", now);
    return {"boundary", 0.4, false, "repeat_after_decline"};
}

Answer answer_flirt(Record agent, const Text& other, double warmth, double comfort, double now) {
    Record tie = rel(agent, other);
    // Read before the time is overwritten on the next line; the other way round, every flirt would
    // seem to follow at once.
    const double since = now - tie.real("fl_t", LONG_AGO);
    tie.set("fl_t", now);
    // The checks go from lasting refusals to passing ones, and comfort comes last. An earlier
    // "no_flirt" therefore holds even if comfort has risen since.
    if (has_flag(agent, other, "no_flirt")) return answer_repeated_flirt(agent, other, tie, since, now);
    if (!CogProtect::boundaries(agent, other).flirt) return decline(tie, {"boundary", 0.4, false, "boundary_set"});
    // Too soon is only a boundary for now: no flag is set, so a later flirt is judged afresh.
    if (since < TOO_FREQUENT) return {"boundary", 0.45, false, "too_frequent"};
    if (threat(agent) >= GUARDED || tie.real("familiarity") < 0.15)
        return decline(tie, {"flirt_decline", 0.45, false, "guarded_or_too_early"});
    // Comfort alone isn't enough: 0.7 with an attraction of 0.2 falls through to the playful
    // answer, which neither accepts nor refuses.
    if (comfort >= 0.62 && tie.real("attraction") >= 0.3) {
        add_flag(tie, "flirt_ok");
        return {"flirt_accept", warmth + 0.2, true, "comfort_high"};
    }
    if (comfort >= 0.45) return {"flirt_playful", warmth, false, "comfort_mid_light_banter"};
    return decline(tie, {"flirt_decline", clamp(warmth, 0.35, 0.6), false, "comfort_low_friendly_decline"});
}

Answer answer_to(Record agent, const Record& tie, const Text& act, double warmth) {
    const double trust = tie.real("trust"), affinity = tie.real("affinity"), needed = act_of(act).needs_trust;
    const bool guarded = threat(agent) >= GUARDED;
    if (act == "talk") return {"talk_reply", warmth, true, "talk"};
    // Order matters in these pairs: the guarded or distant case is tested first, and the plain one
    // below takes the rest.
    if (act == "compliment" && guarded && trust < 0.4) return {"boundary", 0.3, false, "compliment_while_guarded"};
    if (act == "compliment") return {"compliment_back", warmth + 0.1, true, "compliment"};
    if (act == "insult" && (trust >= 0.5 || affinity >= 0.5)) return {"insult_hurt", 0.2, false, "insult_from_close"};
    if (act == "insult") return {"insult_cold", 0.05, false, "insult_from_distant"};
    if (act == "gift" && (trust < needed || guarded)) return {"boundary", 0.3, false, "gift_low_trust_or_guarded"};
    if (act == "gift") return {"thanks", warmth + 0.15, true, "gift"};
    if (act == "help") return {"thanks", warmth + 0.2, true, "help"};
    if (act == "ask" && trust < needed) return {"ask_decline", 0.35, false, "ask_low_trust"};
    if (act == "ask") return {trust >= 0.4 ? "help_offer" : "ask_answer", warmth, true, "ask"};
    // From here on only a joke is left; unknown acts have been answered as talk.
    if (act != "joke") return {"talk_reply", warmth, true, "unknown_act_as_talk"};

    const bool sour = CogEmotion::mood(agent).real("val") < -0.4 && affinity < 0.5;
    return sour ? Answer{"joke_polite", 0.35, false, "joke_bad_mood"} : Answer{"joke_laugh", warmth + 0.1, true, "joke"};
}

}


Record rel(Record agent, const Text& other) {
    Record ties = agent.ensure_record("soc");
    // An existing tie is put in order each time it is fetched: the four sides are brought into 0
    // to 1 and the containers made if absent.
    if (ties.get(other).kind() == Kind::Record) {
        Record tie = ties.record(other);
        for (const char* side : {"trust", "affinity", "attraction", "familiarity"}) tie.set(side, unit(tie, side));
        tie.ensure_list("flags");
        tie.ensure_record("lt");
        return tie;
    }
    // First trust depends on openness, from 0.15 to 0.35; a middling character starts at 0.25.
    Record tie{{"trust", snapped(0.15 + 0.2 * trait(agent, "openness"), GRAIN)}, {"affinity", REST_AFFINITY},
               {"attraction", 0.0}, {"familiarity", 0.0}, {"last_t", 0.0}, {"flags", List()}, {"lt", Record()},
               {"fl_t", LONG_AGO}, {"fc", 0}};
    ties.set(other, tie);
    forget_distant(ties, other);
    return tie;
}

// Goes through rel(), so merely asking makes a tie with a stranger.
bool has_flag(Record agent, const Text& other, const Text& flag) { return rel(agent, other).list("flags").has(flag); }

void note_refusal(Record agent, const Text& other) { add_flag(rel(agent, other), "no_flirt"); }


void on_event(Record agent, const Record& event) {
    const Text who = event.text("who"), kind = event.text("kind");
    if (who.empty() || who == agent.text("id")) return;

    Record tie = rel(agent, who);
    const double now = event.real("t"), size = unit(event, "mag", 0.5);
    // Done before the kind is looked up, so a refusal counts even in an event that maps to no act.
    if (event.record("data").flag("refused")) note_refusal(agent, who);
    const auto* known = std::find_if(std::begin(EVENT_ACTS), std::end(EVENT_ACTS), [&](const auto& one) { return kind == one.kind; });
    if (known == std::end(EVENT_ACTS)) return;

    const Act act = act_of(known->act);
    // Size 0.5 gives 0.65 for a fresh act and 0.195 for a worn one.
    const double scale = (0.3 + 0.7 * size) * freshness(tie, known->act, act.cooldown, now);
    const double warmth = 0.8 + 0.4 * CogNeuro::level(agent, "oxytocin");
    double trust = act.trust * scale, attraction = act.attraction * scale;
    // A fresh insult of size 0.5 costs 0.12 * 0.65 * 1.5 = 0.117 trust.
    trust *= trust > 0 ? warmth : 1.5;                 // trust is lost faster than won
    if (kind == "flirt") temper_flirt(agent, who, scale, trust, attraction);
    else if (attraction > 0 && tie.real("affinity") < 0.5) attraction = 0;

    const double familiarity = tie.real("familiarity"), warmed = act.affinity * scale * (act.affinity < 0 ? 1 : warmth);
    const double affinity = unit(tie.real("affinity") + warmed);
    // Grows by a share of what is still missing, so it nears 1 ever more slowly: from 0.2 a talk
    // of size 0.5 leads to 0.224. Freshness plays no part here.
    store(tie, "familiarity", familiarity + (1 - familiarity) * act.familiarity * (0.5 + size));
    store(tie, "trust", tie.real("trust") + trust);
    store(tie, "affinity", affinity);
    // Attraction can't lead the new affinity by more than 0.2, so an insult that lowers affinity
    // may pull attraction down further.
    store(tie, "attraction", std::min(tie.real("attraction") + attraction, affinity + 0.2));
    tie.set("last_t", now);
}

void decay(Record agent, double seconds) {
    const double passed = span(seconds);
    if (passed == 0) return;
    for (auto [other, value] : agent.record("soc")) {
        Record tie = value;
        store(tie, "attraction", tie.real("attraction") * faded(passed, DAY));
        // Moves towards 0.2 from either side, so dislike softens too: in a week 0.6 becomes 0.4
        // and 0 becomes 0.1. Trust isn't touched by time.
        store(tie, "affinity", lerp(REST_AFFINITY, tie.real("affinity", REST_AFFINITY), faded(passed, 7 * DAY)));
        store(tie, "familiarity", tie.real("familiarity") * faded(passed, 30 * DAY));
    }
}


Response respond(Record agent, const Text& other, const Text& act, double now) {
    const Record tie = rel(agent, other);
    // A new tie with affinity 0.2 and trust 0.25 and a middling character gives 0.38.
    const double warmth = unit(0.25 + 0.4 * tie.real("affinity") + 0.2 * tie.real("trust") + 0.15 * (trait(agent, "warmth") - 0.5));
    if (act != "flirt") return respond_with(agent, other, act, now, answer_to(agent, tie, act, warmth));

    const double comfort = CogEmotion::flirt_comfort(agent, other);
    Response response = respond_with(agent, other, act, now, answer_flirt(agent, other, warmth, comfort, now));
    response.comfort = shown(comfort);
    return response;
}

Text can_flirt(Record agent, const Text& other, double now) {
    const Record tie = rel(agent, other);
    const bool close = tie.real("trust") >= 0.6 && tie.real("affinity") >= 0.55 && tie.real("attraction") >= 0.4 &&
                       tie.real("familiarity") >= 0.4;
    // The first obstacle found is the one reported, so a refusal is named even where closeness is
    // lacking too.
    if (tie.list("flags").has("no_flirt")) return "refused_before";
    if (!CogProtect::boundaries(agent, other).flirt) return "boundary";
    // Stricter than GUARDED: at a threat of 0.4 it may still answer a flirt but won't begin one.
    if (threat(agent) >= 0.3) return "threat";
    if (now - tie.real("fl_t", LONG_AGO) < PRESSING) return "cooldown";
    if (!close) return "not_close_enough";
    return trait(agent, "openness") < 0.25 ? "persona" : "ok";
}

Opening initiate_flirt(Record agent, const Text& other, double now) {
    const Text reason = can_flirt(agent, other, now);
    Opening opening{reason == "ok"};
    opening.trace = {{"module", "CogSocial"}, {"op", "initiate_flirt"}, {"other", other},
                     {"check", Record{{"ok", opening.ok}, {"reason", reason}}}, {"t", now}};
    if (!opening.ok) return opening;

    // The same time is set by incoming flirts, so a flirt from either side holds off the next
    // opening for an hour.
    rel(agent, other).set("fl_t", now);
    opening.intent = "flirt_playful";
    opening.line_key = line_key(agent, other, opening.intent, now);
    return opening;
}

}
