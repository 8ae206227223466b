#include "rules/npc/NpcEventLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/NpcLogic.h"
#include "rules/npc/NpcSchedule.h"

#include "base/rows.h"

#include <algorithm>
#include <utility>

namespace NpcEventLogic {

Text force_event;

namespace {

constexpr double FIRST_MIN = 180, FIRST_MAX = 360;     // seconds to the first roll of a game
constexpr double RETRY = 300;                          // after a roll that brought nobody
constexpr double ONCE = 1e8;                           // from this cooldown on an encounter never returns

Catalogue catalogue("data/npc_events.json");
Rows rows(catalogue, "events");

const Record FRESH = frozen({{"pending", ""}, {"next_at", -1.0}, {"rolls", 0}, {"seen", Record()}, {"choices", Record()},
                             {"follow", List()}, {"log", List()}});

bool is_follow_up(const Event& event) { return st().list("follow").has(event.id()); }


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
    state.record("seen").set(id, Clock::base_seconds());
    state.list("follow").remove(id);
    NpcLogic::mark_met(get_event(id).npc());
    Sim::state_changed("npc");
}

List eligible() {
    List found;
    for (Event event : events())
        if (is_eligible(event)) found.append(event);
    return found;
}

Text next_event() {
    return get_event(force_event).empty() ? pick(spread(eligible()), lot(Lot::Pick)) : std::exchange(force_event, {});
}

// Anywhere.
bool natives_peaceful() {
    const std::vector<NativesLogic::Relation> all = NativesLogic::relations();
    return std::any_of(all.begin(), all.end(), NativesLogic::is_peaceful);
}

}


Random lot(Lot salt) {
    return Random(hash_value(List::of(Sim::seed(), st().whole("rolls"), int64_t(salt))));
}


List events() { return rows.all(); }

Event get_event(const Text& id) { return rows.find(id); }


Record st() { return Sim::started() ? healed(NpcLogic::section(), "ev", FRESH) : Record(); }

Text pending() { return st().text("pending"); }

bool has_pending() { return !pending().empty(); }

Event pending_event() { return get_event(pending()); }

double next_at() { return st().real("next_at", -1); }

void set_next_at(double base_seconds) {
    if (Sim::started()) st().set("next_at", base_seconds);
}

Text choice_made(const Text& event) { return st().record("choices").text(event); }

List history(int64_t limit) {
    const List log = st().list("log");
    List newest;
    for (int64_t i = int64_t(log.size()) - 1; i >= 0 && int64_t(newest.size()) < limit; --i) newest.append(log.at(i));
    return newest;
}

void reset() {
    if (Sim::started()) NpcLogic::section().set("ev", Record());
    force_event = {};
}


static Text current_star_class() { return Data::get_entry(SystemGen::ensure(GalaxyLogic::current_index()).star_id()).text("class"); }

static bool trigger_ok(const Event& event) {
    const Record trigger = event.trigger(), before = trigger.record("prev");
    for (auto [id, least] : trigger.record("materials"))
        if (Sim::get_resource(id) < least.real()) return false;

    return Clock::base_seconds() >= trigger.real("min_time") && check_needs(event, trigger).empty() &&
           (!trigger.has("star_class") || current_star_class() == trigger.text("star_class")) &&
           (!trigger.flag("natives_peaceful") || natives_peaceful()) &&
           (before.missing() || choice_made(before.text("event")) == before.text("choice"));
}

bool is_eligible(const Event& event) {
    const Text id = event.id();
    bool follows = is_follow_up(event);
    if (id == pending() || (event.trigger().flag("follow_up_only") && !follows)) return false;

    if (st().record("seen").has(id) && !follows) {
        double pause = event.real("cooldown", ONCE), since = Clock::base_seconds() - st().record("seen").real(id);
        if (pause >= ONCE || (since >= 0 && since < pause)) return false;
    }
    return trigger_ok(event);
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
    const double now = Clock::base_seconds();
    if (has_pending()) {
        if (!pending_event().empty()) return false;
        st().set("pending", "");                       // the catalogue has it no more
        set_next_at(now + RETRY);
        return false;
    }
    const bool lost_clock = next_at() > now + ROLL_MAX;
    if (next_at() < 0 || lost_clock) set_next_at(now + lot(Lot::First).real(FIRST_MIN, FIRST_MAX));
    if (now < next_at()) return false;

    st().add("rolls", 1);
    const Text next = next_event();
    if (next.empty()) {
        set_next_at(now + RETRY);
        return false;
    }
    begin(next);
    return true;
}

bool force_pending(const Text& event, bool replace) {
    if (!Sim::started() || get_event(event).empty() || (has_pending() && !replace)) return false;
    begin(event);
    return true;
}


int64_t faction_rep(const Text& faction) { return FactionLogic::rep(faction); }

int64_t colonies_count() { return int64_t(Sim::state().record("colonies").size()); }

}
