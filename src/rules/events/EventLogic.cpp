#include "rules/events/EventLogic.h"

#include "base/palette.h"
#include "base/table.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionLogic.h"
#include "rules/research/AncientLogic.h"

#include <algorithm>

namespace EventLogic {

namespace {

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

const Archetype* archetype_of(const Event& event) {
    for (const Archetype& known : ARCHETYPES)
        if (event.archetype == known.id) return &known;
    return nullptr;
}

bool fits(const Event& event, const Occasion& occasion) {
    if (event.where == "random") return true;
    if (event.where == "star_class") return occasion.star_class == event.there;
    if (event.where == "body_class") return occasion.body_classes.has(event.there);
    if (event.where != "travel" || !occasion.trip) return false;
    return event.there.empty() || event.there == "any" || (event.there == "deep_space" && occasion.deep_space);
}

bool levels_reached(const Record& needed) {
    for (auto [direction, level] : needed)
        if (Sim::research_level(direction) < level.whole()) return false;
    return true;
}

// Which of the crew's remarks suits the event.
Text situation_of(const Event& event) {
    if (event.archetype == "biosphere_surprise" || event.archetype == "first_contact") return "life";
    return event.tone == "dark" ? "danger" : event.tone == "humor" ? "idle" : event.tone == "epic" ? "success" : "arrive";
}

std::vector<MissionLogic::Member> specialists(const Event& event) {
    List wanted;
    std::vector<MissionLogic::Member> found;
    if (const Archetype* archetype = archetype_of(event)) wanted.append(archetype->direction);
    for (auto [direction, level] : event.levels) wanted.append(direction);
    for (const MissionLogic::Member& member : MissionLogic::roster())
        if (wanted.has(member.direction)) found.push_back(member);
    return found;
}


Event read_event(const Record& row) {
    const Record trigger = row.record("trigger");
    Event event{row.text("id"), row.text("archetype"), row.text("tone"), row.text("title_key"), row.text("text_key"),
                row.real("weight", 1), trigger.text("where", "random"), trigger.text("value"),
                trigger.record("min_direction_level"), trigger.flag("follow_up_only")};
    for (Record choice : row.list("choices")) {
        const Record need = choice.record("requires");
        event.choices.push_back({choice.text("id"), choice.text("label_key"),
                                 {need.text("direction"), need.text("resource"), need.whole("level", 1), need.real("amount", 1)}});
        for (Record result : choice.list("outcomes"))
            event.choices.back().results.push_back({result.text("text_key"), result.real("weight", 1), result.record("effects")});
    }
    return event;
}

Table<Event> table(catalogue(), "events", read_event);

}


Catalogue& catalogue() {
    static Catalogue file("data/events.json");
    return file;
}

const std::vector<Event>& all_events() { return table.all(); }

const Event& get_event(const Text& id) { return table.find(id); }

Choice get_choice(const Event& event, const Text& id) {
    for (const Choice& choice : event.choices)
        if (choice.id == id) return choice;
    return {};
}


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
    if (!get_event(id).empty()) pending().append(id);
}

Text next_pending() {
    for (Text id : pending()) {
        if (!get_event(id).empty()) return id;
        pass_over(id);                                 // an older version of the game knew it
    }
    return {};
}

void pass_over(const Text& id) { pending().remove(id); }


Occasion context_for_task(const Clock::Task& task) {
    const Text kind = task.kind();
    const Record payload = task.payload();
    const bool trip = kind == "travel";
    if (!trip && kind != "scan_system") return {};

    int64_t system = payload.whole(trip ? "to" : "system", -1), from = payload.whole("from", -1);
    if (system < 0) return {};

    const SystemEntries systems = GalaxyGen::ensure();
    const SystemEntry start = systems.at(from), end = systems.at(system);
    const bool far = trip && !start.missing() && !end.missing() && GalaxyGen::distance_ly(start, end) >= DEEP_SPACE_LY;

    List classes;
    for (Body body : SystemGen::ensure(system).bodies()) classes.append(word_of(Data::get_entry(body.id()).family()));
    return {trip, far, system, word_of(Data::get_entry(end.star_id()).family()), classes};
}

std::vector<Event> candidates(const Occasion& occasion) {
    std::vector<Event> found;
    for (const Event& event : all_events())
        if (!event.only_follows && fits(event, occasion) && levels_reached(event.levels) && !was_seen_recently(event.id))
            found.push_back(event);
    return found;
}

Text roll(const Occasion& occasion, Random& rng) {
    if (const Text forced = occasion.trip ? AncientLogic::forced_event() : Text(); !get_event(forced).empty()) {
        AncientLogic::mark_event_shown(forced);
        return forced;
    }
    return rng.chance(occasion.trip ? CHANCE_TRAVEL : CHANCE_SCAN) ? pick(candidates(occasion), rng) : Text();
}


Text emoji_for(const Event& event) {
    const Archetype* archetype = archetype_of(event);
    return archetype ? archetype->emoji : "sparkle";
}

Colour accent_for(const Event& event) {
    return event.tone == "dark" ? palette::LILAC : event.tone == "epic" ? palette::NEON_BLUE : palette::CYAN;
}

Remark pick_crew(const Event& event, Random& rng) {
    std::vector<MissionLogic::Member> pool = specialists(event);
    if (pool.empty() || rng.chance(0.25)) pool = MissionLogic::roster();
    if (pool.empty()) return {};

    const MissionLogic::Member& member = pool[size_t(rng.whole(0, int64_t(pool.size()) - 1))];
    const Text remark = member.remarks.text(situation_of(event));
    return remark.empty() ? Remark() : Remark{member.id, member.name_key, member.direction, remark};
}

}
