#include "rules/npc/NpcEventLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/NpcLogic.h"
#include "rules/npc/NpcSchedule.h"

#include "base/catalogue.h"

#include <algorithm>

namespace NpcEventLogic {

Text force_event;

namespace {

constexpr double FIRST_MIN = 180, FIRST_MAX = 360;     // seconds to the first roll of a game
constexpr double RETRY = 300;                          // after a roll that brought nobody
constexpr double ONCE = 1e8;                           // from this cooldown on an encounter never returns
constexpr int64_t ANY_REPUTATION = 1000000;

Catalogue& encounters() {
    static Catalogue file("data/npc_events.json");
    return file;
}

// Built from the catalogue, and again when it is read anew.
struct Index {
    int64_t version = -1;
    List events;
    Record by_id;
};

const Index& index() {
    static Index index;
    encounters().get();
    if (index.version == encounters().version()) return index;

    index = {encounters().version(), {}, {}};
    for (Record event : encounters()().list("events")) {
        if (!event.has("id")) continue;
        index.events.append(event);
        index.by_id.set(event.text("id"), event);
    }
    freeze(index.events);
    return index;
}

double now() { return Clock::base_seconds(); }

bool is_follow_up(const Event& event) { return st().list("follow").has(event.id()); }

template <class Holds> bool each(const Record& wanted, Holds holds) {
    for (auto [id, least] : wanted)
        if (!holds(id, least)) return false;
    return true;
}

bool answered(const Record& before) {
    return before.missing() || choice_made(before.text("event")) == before.text("choice");
}


// Not the same speaker twice, nor the same faction, while there is somebody else.
List spread(const List& candidates) {
    const Event event = get_event(history(1).at(0).record().text("id"));
    if (candidates.size() < 2 || event.empty()) return candidates;
    for (Event candidate : candidates)
        if (is_follow_up(candidate)) return candidates;

    const Text speaker = event.npc(), faction = NpcLogic::get_npc(speaker).faction;
    List others, strangers;
    for (Event candidate : candidates) {
        const Text who = candidate.npc();
        if (who == speaker) continue;
        others.append(candidate);
        if (faction.empty() || NpcLogic::get_npc(who).faction != faction) strangers.append(candidate);
    }
    return !strangers.empty() ? strangers : !others.empty() ? others : candidates;
}

void begin(const Text& id) {
    Record state = st();
    state.set("pending", id);
    state.record("seen").set(id, now());
    state.list("follow").remove(id);
    NpcLogic::mark_met(get_event(id).npc());
    Sim::state_changed("npc");
}

Text next_event() {
    if (get_event(force_event).empty()) return pick(spread(eligible()), lot(Lot::Pick));
    Text forced = force_event;
    force_event = {};
    return forced;
}

Text current_star_class() {
    Record system = SystemGen::ensure(GalaxyLogic::here());
    return Data::get_entry(system.text("star_id")).text("class");
}

bool trigger_ok(const Record& trigger) {
    int64_t fame = NativesLogic::marauder();
    return now() >= trigger.real("min_time") &&
           each(trigger.record("research"),
                [](const Text& id, const Value& least) { return Sim::research_level(id) >= least.whole(); }) &&
           colonies_count() >= trigger.whole("min_colonies") && fame >= trigger.whole("marauder_min") &&
           fame <= trigger.whole("marauder_max", ANY_REPUTATION) &&
           each(trigger.record("rep_min"),
                [](const Text& id, const Value& least) { return faction_rep(id) >= least.whole(); }) &&
           each(trigger.record("materials"),
                [](const Text& id, const Value& least) { return MaterialsLogic::amount(id) >= least.real(); }) &&
           (!trigger.has("star_class") || current_star_class() == trigger.text("star_class")) &&
           (!trigger.flag("natives_peaceful") || natives_peaceful()) && answered(trigger.record("prev"));
}

}


Random lot(Lot salt) {
    return Random(hash_value(List::of(Sim::seed(), st().whole("rolls"), int64_t(salt))));
}


List events() { return index().events; }

Event get_event(const Text& id) { return index().by_id.record(id); }


Record st() {
    if (!Sim::started()) return {};
    Record state = NpcLogic::section().ensure_record("ev");
    if (!state.has("pending")) state.set("pending", "");
    if (!state.has("next_at")) state.set("next_at", -1.0);
    if (!state.has("rolls")) state.set("rolls", 0);
    state.ensure_record("seen");
    state.ensure_record("choices");
    state.ensure_list("follow");
    state.ensure_list("log");
    return state;
}

Text pending() { return st().text("pending"); }

bool has_pending() { return !pending().empty(); }

Event pending_event() { return get_event(pending()); }

double next_at() { return st().real("next_at", -1); }

void set_next_at(double base_seconds) {
    if (Sim::started()) st().set("next_at", base_seconds);
}

Text choice_made(const Text& event) { return st().record("choices").text(event); }

List history(int64_t limit) {
    List log = st().list("log"), newest;
    for (int64_t i = int64_t(log.size()) - 1; i >= 0 && int64_t(newest.size()) < limit; --i) newest.append(log.at(i));
    return newest;
}

void reset() {
    if (Sim::started()) NpcLogic::section().set("ev", Record());
    force_event = {};
}


bool is_eligible(const Event& event) {
    const Text id = event.id();
    bool follows = is_follow_up(event);
    if (id == pending() || (event.trigger().flag("follow_up_only") && !follows)) return false;

    if (st().record("seen").has(id) && !follows) {
        double pause = event.real("cooldown", ONCE), since = now() - st().record("seen").real(id);
        if (pause >= ONCE || (since >= 0 && since < pause)) return false;
    }
    return trigger_ok(event.trigger());
}

List eligible() {
    List found;
    for (Record event : events())
        if (is_eligible(event)) found.append(event);
    return found;
}

// What an earlier answer has called for comes first.
Text pick(const List& events, Random rng) {
    List weights;
    for (Event event : events) {
        if (is_follow_up(event)) return event.id();
        weights.append(event.real("weight", 1));
    }
    return events.at(rng.weighted(weights)).record().text("id");
}

bool advance() {
    if (!Sim::started()) return false;
    if (has_pending()) {
        if (!get_event(pending()).empty()) return false;
        st().set("pending", "");
        set_next_at(now() + RETRY);
        return false;
    }
    const bool lost_clock = next_at() > now() + ROLL_MAX;
    if (next_at() < 0 || lost_clock) set_next_at(now() + lot(Lot::First).real(FIRST_MIN, FIRST_MAX));
    if (now() < next_at()) return false;

    st().add("rolls", 1);
    Text id = next_event();
    if (id.empty()) {
        set_next_at(now() + RETRY);
        return false;
    }
    begin(id);
    return true;
}

bool force_pending(const Text& event, bool replace) {
    if (!Sim::started() || get_event(event).empty() || (has_pending() && !replace)) return false;
    begin(event);
    return true;
}


int64_t faction_rep(const Text& faction) { return FactionLogic::rep(faction); }

int64_t colonies_count() { return int64_t(Sim::state().record("colonies").size()); }

bool natives_peaceful() {
    for (auto [key, entry] : NativesLogic::section())
        if (NativesLogic::is_peaceful_status(entry.record().text("status"))) return true;
    return false;
}

}
