#include "rules/events/EventLogic.h"

#include "base/palette.h"
#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionLogic.h"
#include "rules/research/AncientLogic.h"

#include <algorithm>

namespace EventLogic {

namespace {

Rows events(catalogue(), "events");

// What a kind of situation looks like, and whose trade it is.
struct Archetype {
    const char* id;
    const char* emoji;
    const char* direction;
};

constexpr Archetype ARCHETYPES[] = {
    {"signal_echo", "vantor", "ai"},
    {"ancient_ruins", "skull", "planets"},
    {"lost_expedition", "ship", "ship"},
    {"drifting_artifact", "sparkle", "fields"},
    {"biosphere_surprise", "dna", "life"},
    {"vantor_storm", "bolt", "fields"},
    {"dark_matter_pocket", "blackhole", "fields"},
    {"first_contact", "alien", "hybrid"},
    {"cyber_relic", "chip", "cybernetics"},
    {"ai_glitch", "robot", "ai"},
    {"crew_incident", "ghost", "base"},
    {"derelict_ship", "rocket", "ship"},
    {"wormhole_rift", "wormhole", "cybernetics"},
    {"sleeping_guardian", "eye", "planets"},
    {"director_event", "dice", "resources"},
    {"time_dilation_colony", "hourglass", "longevity"},
    {"refugee_station", "users", "resources"},
    {"space_sickness", "sick", "longevity"},
    {"black_hole_trap", "blackhole", "cybernetics"},
};

const Archetype* archetype_of(const Record& event) {
    for (const Archetype& known : ARCHETYPES)
        if (event.text("archetype") == known.id) return &known;
    return nullptr;
}

bool fits(const Record& trigger, const Record& context) {
    Text where = trigger.text("where", "random"), value = trigger.text("value");
    if (where == "random") return true;
    if (where == "star_class") return context.text("star_class") == value;
    if (where == "body_class") return context.list("body_classes").has(value);
    if (where != "travel" || !(context.text("kind") == "travel")) return false;
    return value.empty() || value == "any" || (value == "deep_space" && context.flag("deep_space"));
}

bool levels_reached(const Record& needed) {
    for (auto [direction, level] : needed)
        if (Sim::research_level(direction) < level.whole()) return false;
    return true;
}

// Which of the crew's remarks suits the event.
Text situation_of(const Record& event) {
    Text tone = event.text("tone", "serious"), archetype = event.text("archetype");
    if (archetype == "biosphere_surprise" || archetype == "first_contact") return "life";
    return tone == "dark" ? "danger" : tone == "humor" ? "idle" : tone == "epic" ? "success" : "arrive";
}

List specialists(const Record& event) {
    List wanted, found;
    if (const Archetype* archetype = archetype_of(event)) wanted.append(archetype->direction);
    for (auto [direction, level] : event.record("trigger").record("min_direction_level")) wanted.append(direction);
    for (Record member : MissionLogic::roster())
        if (wanted.has(member.text("direction"))) found.append(member);
    return found;
}

}


Catalogue& catalogue() {
    static Catalogue file("data/events.json");
    return file;
}

List all_events() { return events.all(); }

Record get_event(const Text& id) { return events.find(id); }

Record get_choice(const Record& event, const Text& choice) { return row_with(choice, event.list("choices")); }


Record section() {
    Record events = Sim::state().ensure_record("events");
    events.ensure_record("seen");
    events.ensure_list("queue");
    return events;
}

Record flags() { return Sim::state().ensure_record("flags"); }

bool has_flag(const Text& flag) { return flags().flag(flag); }

void mark_seen(const Text& id) { section().record("seen").set(id, Clock::base_seconds()); }

bool was_seen_recently(const Text& id) {
    Record seen = section().record("seen");
    return seen.has(id) && Clock::base_seconds() - seen.real(id) < REPEAT_COOLDOWN;
}

List pending() { return section().list("queue"); }

void enqueue(const Text& id) {
    if (events.has(id)) pending().append(id);
}

Text next_pending() {
    for (Text id : pending()) {
        if (events.has(id)) return id;
        pass_over(id);                                 // an older version of the game knew it
    }
    return {};
}

void pass_over(const Text& id) { pending().remove(id); }


Record context_for_task(const Record& task) {
    Text kind = task.text("kind");
    Record payload = task.record("payload"), context = {{"kind", kind}};
    bool trip = kind == "travel";
    if (!trip && !(kind == "scan_system")) return {};

    int64_t system = payload.whole(trip ? "to" : "system", -1), from = payload.whole("from", -1);
    if (system < 0) return {};

    List systems = GalaxyGen::ensure();
    Record start = systems.at(from), end = systems.at(system);
    if (trip && !start.missing() && !end.missing())
        context.set("deep_space", GalaxyGen::distance_ly(start, end) >= DEEP_SPACE_LY);

    Record contents = SystemGen::ensure(system);
    List classes;
    for (Record body : contents.list("bodies")) {
        Text class_ = Data::get_entry(body.text("id")).text("class");
        if (!class_.empty() && !classes.has(class_)) classes.append(class_);
    }
    context.set("system", system);
    context.set("star_class", Data::get_entry(end.text("star_id")).text("class"));
    context.set("body_classes", classes);
    return context;
}

List candidates(const Record& context) {
    List found;
    for (Record event : all_events()) {
        Record trigger = event.record("trigger");
        if (!trigger.flag("follow_up_only") && fits(trigger, context) && levels_reached(trigger.record("min_direction_level")) &&
            !was_seen_recently(event.text("id")))
            found.append(event);
    }
    return found;
}

Text roll(const Record& context, Random& rng) {
    if (Text forced = AncientLogic::forced_event(context); events.has(forced)) {
        AncientLogic::mark_event_shown(forced);
        return forced;
    }
    double chance = context.text("kind") == "travel" ? CHANCE_TRAVEL : CHANCE_SCAN;
    return rng.chance(chance) ? pick(candidates(context), rng) : Text();
}


Text emoji_for(const Record& event) {
    const Archetype* archetype = archetype_of(event);
    return archetype ? archetype->emoji : "sparkle";
}

Colour accent_for(const Record& event) {
    Text tone = event.text("tone", "serious");
    return tone == "dark" ? palette::LILAC : tone == "epic" ? palette::NEON_BLUE : palette::CYAN;
}

Remark pick_crew(const Record& event, Random& rng) {
    List everybody = MissionLogic::roster(), pool = specialists(event);
    if (everybody.empty()) return {};
    if (pool.empty() || rng.chance(0.25)) pool = everybody;

    Record member = pool.at(rng.whole(0, int64_t(pool.size()) - 1));
    for (Record bark : member.list("barks"))
        if (bark.text("event") == situation_of(event)) return {member, bark.text("key")};
    return {};
}

}
