/*
 * Turns an event into a row of emotion weights and lets each weight raise or lower a stored
 * intensity, scaled by appraisal, messenger levels, persona and present mood. Intensities lie in
 * the agent's `emo.cur` and the mood in `emo.mood`. on_event() and decay() change the intensities
 * first and then call follow(), which draws the mood after them. dominant() and expression() only
 * read these two records. What an emotion is like comes from a built-in table, with the `emotions`
 * catalogue laid over it at each lookup.
 */
#include "minds/CogEmotion.h"

#include "minds/CogData.h"
#include "minds/CogNeuro.h"
#include "minds/cog_tools.h"

namespace CogEmotion {

namespace {

using namespace cog;

constexpr double FAINT = 0.01;                         // below it an emotion is gone
// An emotion between the two, say 0.1, can be the dominant one and set the tone without appearing
// among the tags.
constexpr double STIRS = 0.08, SHOWS = 0.15;           // from here on one can be the strongest, and be seen
constexpr double MOOD_HALF_LIFE = 1800, MOOD_JUMP = 0.35;
constexpr double GRAIN = 0.0001;                       // of all numbers kept

struct Weight { const char* id; double weight; };

// valence, arousal, dominance, half-life in seconds, tone, and the messengers that carry it
struct Kind {
    const char* id;
    double valence, arousal, dominance, half_life;
    const char* tone;
    // Rows with fewer than three carriers leave the rest with a null id, which emotion() has to
    // skip.
    Weight carriers[3];
};
// The order of rows matters: expression() lists equally strong emotions in it.
constexpr Kind KINDS[] = {
    {"joy",            0.76,  0.48,  0.35,  240, "warm",    {{"dopamine", 0.6}, {"serotonin", 0.3}, {"endorphin", 0.3}}},
    {"pride",           0.5,  0.25,  0.55,  420, "warm",    {{"dopamine", 0.5}, {"serotonin", 0.5}}},
    {"shame",         -0.35,   0.1,  -0.6,  600, "tense",   {{"cortisol", 0.5}, {"serotonin", -0.3}}},
    {"sadness",       -0.63, -0.27, -0.33,  900, "flat",    {{"serotonin", -0.6}, {"cortisol", 0.3}, {"dopamine", -0.3}}},
    {"anger",         -0.51,  0.59,  0.25,  300, "cold",    {{"noradrenaline", 0.5}, {"cortisol", 0.3}, {"gaba", -0.4}}},
    {"fear",          -0.64,   0.6, -0.43,  200, "tense",   {{"noradrenaline", 0.6}, {"cortisol", 0.5}, {"gaba", -0.5}}},
    {"surprise",       0.15,  0.67, -0.13,   60, "playful", {{"noradrenaline", 0.4}, {"glutamate", 0.3}}},
    {"interest",        0.4,   0.3,   0.1,  300, "warm",    {{"dopamine", 0.5}, {"acetylcholine", 0.5}}},
    {"affection",       0.6,   0.1,   0.1,  900, "warm",    {{"oxytocin", 0.7}}},
    {"attraction",      0.5,  0.45,     0,  600, "playful", {{"oxytocin", 0.4}, {"dopamine", 0.5}}},
    {"trust",           0.5,  -0.1,   0.2, 1800, "warm",    {{"oxytocin", 0.6}, {"cortisol", -0.3}}},
    {"disgust",        -0.6,  0.35,  0.11,  300, "cold",    {{"cortisol", 0.2}}},
    {"relief",          0.5,  -0.2,   0.3,  180, "warm",    {{"endorphin", 0.5}, {"gaba", 0.4}, {"cortisol", -0.2}}},
    {"boredom",        -0.5, -0.55,  -0.2,  600, "flat",    {{"dopamine", -0.4}, {"acetylcholine", -0.3}}},
    {"loneliness",     -0.6,  -0.3,  -0.5, 1200, "flat",    {{"oxytocin", -0.5}, {"serotonin", -0.3}}},
    {"gratitude",      0.64,  0.16, -0.21,  600, "warm",    {{"oxytocin", 0.4}, {"serotonin", 0.3}}},
    {"envy",           -0.4,   0.3,  -0.2,  600, "cold",    {{"serotonin", -0.4}, {"dopamine", 0.2}}},
    {"awe",             0.5,   0.5,  -0.3,  240, "playful", {{"glutamate", 0.3}, {"dopamine", 0.4}}},
    {"frustration",    -0.5,   0.4,  -0.2,  360, "tense",   {{"cortisol", 0.4}, {"noradrenaline", 0.3}, {"gaba", -0.3}}},
    {"calm",            0.3,  -0.6,   0.3,  900, "flat",    {{"gaba", 0.6}, {"serotonin", 0.3}, {"cortisol", -0.4}}},
    {"hope",            0.5,   0.2,   0.1,  480, "warm",    {{"dopamine", 0.5}}},
    {"guilt",          -0.5,   0.2,  -0.5,  700, "tense",   {{"cortisol", 0.3}, {"oxytocin", 0.2}}},
    {"embarrassment",  -0.3,   0.4,  -0.5,  120, "tense",   {{"cortisol", 0.3}, {"noradrenaline", 0.3}}},
    {"contentment",     0.6,  -0.3,   0.4,  600, "warm",    {{"serotonin", 0.5}, {"gaba", 0.3}, {"oxytocin", 0.2}}},
};

// How events move emotions. data/cognition/emotions.json may replace whole rows.
constexpr const char* EVENTS = R"({
    "achieve": {"pride": 0.7, "joy": 0.5, "relief": 0.15, "boredom": -0.5, "hope": 0.2},
    "fail": {"frustration": 0.6, "shame": 0.35, "sadness": 0.3, "pride": -0.4, "hope": -0.2},
    "loss": {"sadness": 0.6, "frustration": 0.25, "joy": -0.4, "contentment": -0.4},
    "gain": {"joy": 0.45, "pride": 0.1, "hope": 0.15},
    "harm": {"fear": 0.45, "anger": 0.4, "sadness": 0.3, "calm": -0.5, "contentment": -0.4},
    "repair": {"relief": 0.5, "gratitude": 0.15, "joy": 0.2, "frustration": -0.4},
    "talk": {"joy": 0.3, "interest": 0.15, "affection": 0.1, "loneliness": -0.6, "boredom": -0.4},
    "compliment": {"joy": 0.45, "pride": 0.3, "affection": 0.2, "gratitude": 0.15, "shame": -0.3},
    "insult": {"anger": 0.5, "sadness": 0.3, "shame": 0.2, "disgust": 0.15, "joy": -0.4, "trust": -0.3},
    "gift": {"joy": 0.5, "gratitude": 0.5, "surprise": 0.2, "affection": 0.2, "loneliness": -0.3},
    "help_given": {"pride": 0.3, "joy": 0.3, "contentment": 0.3, "affection": 0.15},
    "help_got": {"gratitude": 0.6, "relief": 0.4, "trust": 0.3, "affection": 0.2, "loneliness": -0.4, "frustration": -0.4},
    "betray": {"anger": 0.6, "sadness": 0.5, "disgust": 0.3, "fear": 0.25, "trust": -0.8, "affection": -0.5},
    "learn": {"interest": 0.45, "joy": 0.25, "awe": 0.1, "boredom": -0.5},
    "discover": {"awe": 0.5, "interest": 0.6, "joy": 0.3, "surprise": 0.3, "boredom": -0.6},
    "surprise": {"surprise": 0.8, "interest": 0.2},
    "threat": {"fear": 0.7, "anger": 0.1, "calm": -0.7, "contentment": -0.5},
    "safe": {"relief": 0.4, "calm": 0.5, "fear": -0.6, "contentment": 0.2},
    "idle": {"boredom": 0.25, "calm": 0.1, "loneliness": 0.08},
    "meet": {"interest": 0.35, "joy": 0.2, "loneliness": -0.3},
    "part": {"loneliness": 0.3, "sadness": 0.15}
})";

// val, self, other, unexp, ctrl, norm
constexpr struct { const char* event; Appraisal appraisal; } APPRAISALS[] = {
    {"achieve",    { 0.8, 0.9, 0.1, 0.2, 0.8, 0.5}},
    {"fail",       {-0.7, 0.7, 0.2, 0.4, 0.3, 0.5}},
    {"loss",       {-0.7, 0.2, 0.3, 0.5, 0.2, 0.5}},
    {"gain",       { 0.6, 0.4, 0.3, 0.3, 0.6, 0.5}},
    {"harm",       {-0.8,   0, 0.8, 0.5, 0.3, 0.1}},
    {"repair",     { 0.5, 0.2, 0.7, 0.3, 0.6, 0.5}},
    {"talk",       { 0.3, 0.2, 0.8, 0.1, 0.7, 0.5}},
    {"compliment", { 0.6, 0.4, 0.8, 0.3, 0.7, 0.5}},
    {"insult",     {-0.7, 0.1, 0.9, 0.4, 0.6, 0.1}},
    {"gift",       { 0.7, 0.1, 0.9, 0.5, 0.6, 0.5}},
    {"help_given", { 0.5, 0.9, 0.2, 0.1, 0.8, 0.5}},
    {"help_got",   { 0.7, 0.1, 0.9, 0.4, 0.5, 0.5}},
    {"betray",     {-0.9,   0,   1, 0.8, 0.3,   0}},
    {"learn",      { 0.5, 0.6, 0.2, 0.4, 0.7, 0.5}},
    {"discover",   { 0.6, 0.5, 0.1, 0.7, 0.7, 0.5}},
    {"surprise",   {   0, 0.3, 0.3,   1, 0.4, 0.5}},
    {"threat",     {-0.7, 0.1, 0.5, 0.6, 0.3, 0.2}},
    {"safe",       { 0.5, 0.3, 0.3, 0.2, 0.7, 0.5}},
    {"idle",       {-0.1, 0.3, 0.1,   0, 0.6, 0.5}},
    {"meet",       { 0.3, 0.3, 0.6, 0.5, 0.6, 0.5}},
    {"part",       {-0.2, 0.2, 0.5, 0.2, 0.4, 0.5}},
};


// A row of the table after the catalogue's changes. The defaults here serve an id that has no row.
struct Emotion {
    double valence = 0, arousal = 0, dominance = 0, half_life = 300;
    Text tone = "flat";
    Record carriers;
};

// A `decay` of 1 or more is taken as the half-life in seconds, and one between 0 and 1 as a rate
// per second: 0.01 gives 0.6931 / 0.01, about 69 seconds. Zero or less keeps the built-in value.
// The floor of one second also catches rates close to 1, as 0.9 would give 0.77.
double half_life_of(const Record& changes, double otherwise) {
    const double decay = changes.real("decay");        // a rate when it is below 1
    return std::max(decay >= 1 ? decay : decay > 0 ? 0.6931 / decay : otherwise, 1.0);
}

Emotion emotion(const Text& id) {
    Emotion found;
    for (const Kind& kind : KINDS) {
        if (id != kind.id) continue;
        found = {kind.valence, kind.arousal, kind.dominance, kind.half_life, kind.tone, {}};
        for (const Weight& carrier : kind.carriers)
            if (carrier.id) found.carriers.set(carrier.id, carrier.weight);
    }
    // The catalogue may change single numbers of an emotion, but a `neuro` record takes the place
    // of all built-in carriers and is not merged with them.
    const Record changes = CogData::fetch("emotions").record("emotions").record(id), carriers = changes.record("neuro");
    return {both(changes, "valence", found.valence), both(changes, "arousal", found.arousal),
            both(changes, "dominance", found.dominance), half_life_of(changes, found.half_life),
            changes.text("tone", found.tone), carriers.missing() ? found.carriers : carriers};
}

// Asks the built-in table alone, so the catalogue can alter an emotion but not add one: on_event()
// passes over ids without a row.
bool is_known(const Text& id) {
    return std::any_of(std::begin(KINDS), std::end(KINDS), [&](const Kind& kind) { return id == kind.id; });
}


Record felt_by(const Record& agent) { return agent.record("emo").record("cur"); }

// Every change of an intensity goes through here, which keeps the record free of entries below
// FAINT and all values within 0 to 1.
void store(Record current, const Text& id, double intensity) {
    if (intensity < FAINT) current.erase(id);
    else current.set(id, snapped(unit(intensity), GRAIN));
}

// Draws the mood toward what is felt.
void follow(Record agent, double share) {
    // Warmth shifts the resting mood by at most 0.1 to either side.
    const double nature = 0.2 * (unit(agent.record("persona"), "warmth", 0.5) - 0.5);
    // The 0.3 is the weight of the resting mood. It keeps the division below from ever being by
    // zero, makes a mood without emotions settle at `nature`, and lets faint emotions pull less
    // than strong ones. Joy alone at 0.6 with warmth 0.5 gives 0.456 / 0.9, a target of about 0.51
    // for valence.
    double sum = 0.3, valence = 0.3 * nature, arousal = 0, dominance = 0;
    for (auto [id, intensity] : felt_by(agent)) {
        const Emotion felt = emotion(id);
        sum += intensity.real();
        valence += intensity.real() * felt.valence;
        arousal += intensity.real() * felt.arousal;
        dominance += intensity.real() * felt.dominance;
    }
    Record mood = agent.record("emo").record("mood");
    auto move = [&](const char* side, double target) {
        // Moves only a share of the way from the old value. With MOOD_JUMP, a mood at 0 and a
        // target of 0.51 this comes to about 0.18.
        mood.set(side, snapped(both(lerp(mood.real(side), both(target / sum), share)), GRAIN));
    };
    move("val", valence);
    move("aro", arousal);
    move("dom", dominance);
}


// How much of a rising emotion the circumstances let through.
double gate(const Text& id, const Appraisal& a) {
    // The factors rely on appraise() keeping these fields within 0 to 1, so that no gate exceeds 1
    // or falls below 0.
    auto is = [&](std::initializer_list<const char*> ids) { return is_one_of(id, ids); };
    if (id == "pride") return 0.3 + 0.7 * a.self;
    if (is({"shame", "guilt"})) return (0.3 + 0.7 * a.self) * (0.5 + 0.5 * a.norm);
    if (id == "embarrassment") return 0.4 + 0.6 * a.self;
    // Anger needs someone else to blame, a broken norm and some control. A betrayal (other 1, norm
    // 0, ctrl 0.3) lets through 1 * 1 * 0.65. Control works the other way round for fear, sadness
    // and frustration, which grow as it shrinks.
    if (id == "anger") return (0.3 + 0.7 * a.other) * (0.5 + 0.5 * (1 - a.norm)) * (0.5 + 0.5 * a.ctrl);
    if (is({"frustration", "sadness"})) return 0.4 + 0.6 * (1 - a.ctrl);
    if (id == "fear") return (0.3 + 0.7 * (1 - a.ctrl)) * (0.6 + 0.4 * a.unexp);
    if (id == "surprise") return 0.2 + 0.8 * a.unexp;
    if (is({"gratitude", "trust", "affection", "envy"})) return 0.3 + 0.7 * a.other;
    if (is({"awe", "interest"})) return 0.5 + 0.5 * a.unexp;
    // Emotions without a rule of their own, joy among them, pass in full.
    return is({"relief", "hope"}) ? 0.5 + 0.5 * a.ctrl : 1;
}

// A messenger at 0.5 is neutral. With dopamine at 0.9 and the others at 0.5, joy gains 1 + 0.6 *
// 0.4 = 1.24. A negative weight turns this round, so low serotonin strengthens sadness. The clamp
// keeps extreme levels from silencing an emotion or more than doubling it.
double carried(Record agent, const Emotion& emotion) {
    double gain = 1;
    for (auto [messenger, weight] : emotion.carriers) gain += weight.real() * (CogNeuro::level(agent, messenger) - 0.5);
    return clamp(gain, 0.4, 2.0);
}

// Three answers to the same act, by comfort: unease below 0.35, mixed feelings below 0.6,
// attraction from there on. The `no_flirt` flag forces unease however high the comfort is. The
// disgust weight of 0 between 0.15 and 0.35 has no effect, since on_event() skips zero weights.
Record flirt_weights(const Record& agent, const Text& who) {
    const double comfort = flirt_comfort(agent, who);
    if (agent.record("soc").record(who).list("flags").has("no_flirt") || comfort < 0.35)
        return {{"embarrassment", 0.4}, {"fear", 0.08}, {"disgust", comfort < 0.15 ? 0.08 : 0.0}, {"calm", -0.2}, {"joy", -0.2}};
    if (comfort < 0.6) return {{"embarrassment", 0.25}, {"joy", 0.25}, {"interest", 0.2}, {"attraction", 0.12}};
    return {{"attraction", 0.55}, {"affection", 0.3}, {"joy", 0.35}, {"embarrassment", 0.08}};
}

Record weights_of(const Record& agent, const Record& event) {
    static const Record built_in = read_json(EVENTS);
    const Text kind = event.text("kind");
    // Returns before the catalogue is asked, so an `events` row for "flirt" there changes nothing.
    if (kind == "flirt") return flirt_weights(agent, event.text("who"));

    const Record own = CogData::fetch("emotions").record("events").record(kind);
    // A row in the catalogue replaces the built-in one whole, and an empty one counts as none. The
    // copy is needed because the lines below edit the row, which would otherwise alter the shared
    // table for all later events.
    Record weights = (own.empty() ? built_in.record(kind) : own).copy();
    const double value = event.real("val");
    // A surprise takes its colour from the event's own `val`: above 0.1 it brings joy and no fear,
    // below -0.1 a fear weight of at least 0.35, and in between the row stays as it is.
    if (kind == "surprise" && value > 0.1) {
        weights.erase("fear");
        weights.set("joy", 0.35);
    }
    if (kind == "surprise" && value < -0.1) weights.set("fear", std::max(weights.real("fear"), 0.35));
    return weights;
}

}


List ids() {
    List all;
    for (const Kind& kind : KINDS) all.append(kind.id);
    return all;
}

// An event kind without weights changes nothing, not even the mood, and gives an empty record.
Record on_event(Record agent, const Record& event) {
    Record current = part(agent, "emo").record("cur"), touched;
    const Record weights = weights_of(agent, event);
    if (weights.empty()) return touched;

    const Appraisal appraisal = appraise(event);
    // Even an event of magnitude 0 keeps 0.35 of its force; the default magnitude of 0.5 gives
    // 0.675.
    const double strength = 0.35 + 0.65 * unit(event, "mag", 0.5), stress = CogNeuro::modulators(agent).real("stress");
    // Reactivity runs from 0.7 to 1.3 and is 1 for a middling persona. The mood is read here,
    // before follow() moves it, so all emotions of one event meet the same mood.
    const double reactivity = 0.7 + 0.6 * unit(agent.record("persona"), "volatility", 0.5), pleasant = mood(agent).real("val");
    for (auto [id, value] : weights) {
        const double weight = value.real(), before = current.real(id);
        if (weight == 0 || !is_known(id)) continue;

        const Emotion felt = emotion(id);
        // A good mood strengthens pleasant emotions and weakens unpleasant ones, and a bad mood
        // does the reverse. The gain applies to falling emotions as well.
        double gain = carried(agent, felt) * (1 + 0.25 * pleasant * felt.valence);
        if (felt.valence < 0) gain *= 1 + 0.3 * (stress - 0.5);
        const double amount = std::fabs(weight) * strength * reactivity * gain;
        // A rise takes a share of the room left up to 1, a fall a share of what is there, so
        // neither can leave the range. With everything neutral, a weight of 0.5 gives an amount of
        // 0.3375: joy at 0.2 rises to 0.47, and one at 0.4 with weight -0.5 falls to 0.265. Only
        // rises pass the gate.
        store(current, id, weight > 0 ? before + (1 - before) * unit(amount * gate(id, appraisal)) : before * (1 - unit(amount)));
        // Read back after store(), so the caller sees the rounded value, or 0 for an emotion that
        // has just gone.
        touched.set(id, current.real(id));
    }
    follow(agent, MOOD_JUMP);
    return touched;
}

// Emotions fade first, each by its own half-life, and the mood then moves toward what is left of
// them.
void decay(Record agent, double seconds) {
    const double passed = span(seconds);
    if (passed == 0) return;

    Record current = part(agent, "emo").record("cur");
    for (auto [id, intensity] : current) store(current, id, intensity.real() * faded(passed, emotion(id).half_life));
    // Serotonin steadies the mood: its half-life is 1080 seconds at level 0, 1800 at 0.5 and 2520
    // at 1.
    const double half_life = MOOD_HALF_LIFE * (0.6 + 0.8 * CogNeuro::level(agent, "serotonin"));
    // After one half-life the mood has covered half the way to its target, so a long step cannot
    // overshoot.
    follow(agent, 1 - faded(passed, half_life));
}


// Starts from the row for the event's kind, or from the struct's defaults for a kind without one,
// such as "flirt". The event can then override each number: `val` directly, the other five through
// its `data`.
Appraisal appraise(const Record& event) {
    Appraisal found;
    for (const auto& row : APPRAISALS)
        if (event.text("kind") == row.event) found = row.appraisal;

    const Record data = event.record("data");
    return {both(event, "val", found.val), unit(data, "self", found.self), unit(data, "other", found.other),
            unit(data, "unexp", found.unexp), unit(data, "ctrl", found.ctrl), unit(data, "norm", found.norm)};
}

// Someone without a tie gets 0.4 * 0.2 + 0.25 * 0.2 = 0.13 with a middling persona, a neutral mood
// and no threat. That is below 0.15, the most guarded case of flirt_weights(). A full threat takes
// off 0.3.
double flirt_comfort(const Record& agent, const Text& who) {
    const Record tie = agent.record("soc").record(who), nature = agent.record("persona");
    return unit(0.4 * tie.real("trust", 0.2) + 0.25 * tie.real("affinity", 0.2) + 0.2 * tie.real("attraction") +
                0.1 * tie.real("familiarity") + 0.15 * (unit(nature, "warmth", 0.5) - 0.5) +
                0.1 * (unit(nature, "openness", 0.5) - 0.5) + 0.1 * mood(agent).real("val") -
                0.3 * unit(agent.record("guard"), "threat"));
}


Text dominant(const Record& agent) {
    const Text strongest = best_of(ids(), STIRS, [&](const Text& id) { return felt_by(agent).real(id); });
    return strongest.empty() ? Text("calm") : strongest;
}

// Hands out a copy, so changing the result leaves the character's mood alone. follow() goes to the
// record itself.
Record mood(const Record& agent) { return agent.record("emo").record("mood").copy(); }

Expression expression(const Record& agent) {
    const Record current = felt_by(agent), mood = agent.record("emo").record("mood");
    std::vector<Text> seen;
    for (const Kind& kind : KINDS)
        if (current.real(kind.id) >= SHOWS) seen.push_back(kind.id);
    // A stable sort keeps equally strong emotions in table order, so the same state gives the same
    // tags.
    std::stable_sort(seen.begin(), seen.end(), [&](const Text& a, const Text& b) { return current.real(a) > current.real(b); });

    List tags;
    // At most the three strongest are named. One tag for the pleasantness of the mood always
    // follows, and one for arousal only beyond 0.25 either way.
    for (size_t i = 0; i < std::min<size_t>(seen.size(), 3); ++i) tags.append(seen[i]);
    tags.append(mood.real("val") > 0.15 ? "positive" : mood.real("val") < -0.15 ? "negative" : "neutral");
    if (std::fabs(mood.real("aro")) > 0.25) tags.append(mood.real("aro") > 0 ? "high_arousal" : "low_arousal");

    const Text strongest = dominant(agent);
    // When nothing stirs, this is the tone of "calm" with whatever little calm is stored, less
    // than STIRS.
    return {emotion(strongest).tone, current.real(strongest), tags, strongest};
}

}
