#include "rules/core/SavedBounds.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/moons/MoonLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

namespace SavedBounds {

namespace {

constexpr double MOST = 9007199254740992;              // 2^53: what a saved game gives back exactly
constexpr double MOST_SHIPS = 400;                     // of one kind; command points allow far fewer
constexpr int64_t MOST_ORDERED = 1000;                  // by one task
constexpr double MOST_PEOPLE = 1e6, HIGHEST_LEVEL = 100, SYSTEMS = 1000, BODIES = 400;
constexpr double CENTURY = 100 * 365.25 * 86400, LONGEST_TASK = 90 * 86400;
constexpr double LATEST = 4e9;                         // any time, by the game's clock or by the calendar

double now = 0;                                        // of the game that is being read

// Where a number stands: the record around it, its own name and that of the record.
struct Spot {
    const Record& owner;
    const Text& name;
    const Text& around;
};

struct Range {
    double least = -MOST, most = MOST;
};

using Rule = Range (*)(const Spot&);

template <int64_t MOST_THERE> Range up_to(const Spot&) { return {0, double(MOST_THERE)}; }
Range moment(const Spot&) { return {-1, LATEST}; }
Range passed(const Spot&) { return {0, now}; }
Range to_come(const Spot&) { return {-1, now + LONGEST_TASK}; }
Range amount(const Spot&) { return {0, MOST}; }
Range share(const Spot&) { return {0, 100}; }
Range level(const Spot&) { return {-1, HIGHEST_LEVEL}; }
Range ships(const Spot&) { return {0, MOST_SHIPS}; }
Range people(const Spot&) { return {0, MOST_PEOPLE}; }
Range system(const Spot&) { return {-1, SYSTEMS}; }
Range body(const Spot&) { return {-1, BODIES}; }

Range building(const Spot& at) { return {1, double(ColonyLogic::building(at.owner.text("module")).max_level)}; }
Range on_moon(const Spot& at) { return {0, double(MoonLogic::max_level(at.around)) + 1}; }   // one more by help from below
Range station(const Spot& at) { return {0, double(StationLogic::def(at.around.view().substr(0, at.around.view().find(':'))).max_level)}; }
Range repeated(const Spot& at) { return {0, double(std::max<int64_t>(ResearchLogic::max_level(at.name), 1000))}; }

// By the way to them: `*` stands for any name, a list for its items. A rule that begins with `*.` holds wherever the name
// turns up and no other rule says more.
struct Bound {
    const char* path;
    Rule rule;
};

const Bound BOUNDS[] = {
    {"*.level", level},
    {"*.lv", level},
    {"*.t", moment},
    {"*.at", moment},
    {"*.since", moment},
    {"*.until", moment},
    {"*.last_tick_at", passed},
    {"*.tick_at", passed},
    {"*.system", system},
    {"*.current_system", system},
    {"*.home_system", system},
    {"*.body", body},
    {"*.body_index", body},

    {"resources.*", amount},
    {"inventory.*", amount},
    {"ship.districts.*", up_to<Sim::MAX_DISTRICT>},
    {"ship.population", people},
    {"ship.orbit.ends_at", to_come},

    {"colonies.*.pop", people},
    {"colonies.*.hired", people},
    {"colonies.*.dry_min", people},
    {"colonies.*.founded_at", passed},
    {"colonies.*.cells.*.level", building},
    {"colonies.*.pending.*.level", building},
    {"colonies.*.deposits.*.total", amount},
    {"colonies.*.deposits.*.left", amount},
    {"captures.*.task", amount},
    {"natives.*.uprising_check_at", passed},

    {"moons.*.composition.*", share},
    {"moons.*.terminal.level", [](const Spot&) { return Range{0, double(MoonLogic::max_level("moon_terminal"))}; }},
    {"moons.*.b.*.level", on_moon},
    {"orbital.st.*.level", [](const Spot&) { return Range{0, double(OrbitalLogic::max_level())}; }},
    {"space.st.*.*.level", station},
    {"space.ring.*.level", [](const Spot&) { return Range{0, double(HalfRingLogic::max_level())}; }},
    {"vessa.mods.*.level", up_to<VessaLogic::MAX_MODULE_LEVEL>},
    {"vessa.fleet.vessas.*.level", up_to<5>},
    {"surveys.*.bio_level", [](const Spot&) { return Range{0, double(SurveyLogic::max_bio_level())}; }},
    {"orbital_surveys.*.level", up_to<OrbitalSurvey::MAX_LEVEL>},
    {"orbital_surveys.*.levels.*", up_to<OrbitalSurvey::MAX_LEVEL>},
    {"research.rep.*", repeated},

    {"fleet.ships.*", ships},
    {"fleet.damaged.*", ships},
    {"fleet.away.*", ships},
    {"fleet.disabled.*", ships},
    {"fleet.vet.*", ships},
    {"fleet.vet_dmg.*", ships},
    {"expeditions.active.*.ships.*", ships},
    {"expeditions.active.*.target.distance", up_to<5>},
    {"expeditions.targets.distance", up_to<5>},

    {"npc.ev.next_at", to_come},
    {"first_contact.last_at", passed},
    {"factions.raid_at", to_come},
};

// The rules in the order in which the walk through the game meets them.
struct Branch {
    std::map<Text, std::unique_ptr<Branch>> named;
    std::unique_ptr<Branch> any;
    Rule rule = nullptr;

    Branch& grow(const Text& name) {
        std::unique_ptr<Branch>& next = name == "*" ? any : named[name];
        if (!next) next = std::make_unique<Branch>();
        return *next;
    }

    const Branch* find(const Text& name) const {
        if (named.empty()) return any.get();
        auto found = named.find(name);
        return found == named.end() ? any.get() : found->second.get();
    }

    bool holds_records() const { return any || !named.empty(); }
};

struct Rules {
    Branch root;
    std::unordered_map<Text, Rule, NameHash> anywhere;
};

const Rules& rules() {
    static const Rules& all = *[] {
        auto* made = new Rules;
        for (const Bound& bound : BOUNDS) {
            if (text::starts(bound.path, "*.")) {
                made->anywhere[Text(bound.path + 2)] = bound.rule;
                continue;
            }
            Branch* branch = &made->root;
            for (const Text& name : text::split(bound.path, ".")) branch = &branch->grow(name);
            branch->rule = bound.rule;
        }
        return made;
    }();
    return all;
}

Value bounded(const Value& number, const Range& range) {
    const double value = number.real(NAN);
    if (std::isnan(value)) return 0;
    if (value >= range.least && value <= range.most) return {};
    const double nearest = clamp(value, range.least, range.most);
    return number.kind() == Kind::Whole ? Value(to_whole(nearest)) : Value(nearest);
}

Range range_of(const Branch* branch, const Spot& spot) {
    if (branch && branch->rule) return branch->rule(spot);
    auto found = rules().anywhere.find(spot.name);
    if (found != rules().anywhere.end()) return found->second(spot);
    return spot.name.view().ends_with("_at") || spot.name.view().ends_with("_until") ? moment(spot) : Range();
}

void walk(Record record, const Branch* branch, const Text& around);

void walk(List list, const Branch* branch, const Record& owner, const Text& name, const Text& around) {
    int64_t index = 0;
    for (const Value& item : list) {
        if (item.kind() == Kind::Record) walk(item.record(), branch, name);
        else if (item.kind() == Kind::List) walk(item.list(), branch, owner, name, around);
        else if (item.is_number())
            if (Value mended = bounded(item, range_of(branch, {owner, name, around})); mended.is_number()) list.set(index, mended);
        ++index;
    }
}

void walk(Record record, const Branch* branch, const Text& around) {
    for (auto [name, value] : record) {
        const Branch* next = branch ? branch->find(name) : nullptr;
        if (value.kind() == Kind::Record) walk(value.record(), next, name);
        else if (value.kind() == Kind::List) walk(value.list(), next, record, name, around);
        else if (next && next->holds_records() && branch->any.get() == next) record.erase(name);
        else if (value.is_number())
            if (Value mended = bounded(value, range_of(next, {record, name, around})); mended.is_number()) record.set(name, mended);
    }
}


// The clock

// Several sections note when they were last settled. One of them may be damaged, hardly most.
double last_settled(const Record& state) {
    std::vector<double> marks{state.record("fleet").real("last_tick_at"), state.record("vessa").real("last_tick_at"),
                              state.record("space").real("tick_at")};
    std::sort(marks.begin(), marks.end());
    return clamp(marks[1], 0.0, CENTURY);
}

// Without its clock a game goes on from its last settlement, instead of standing still until the old time has come again.
void mend_clock(const Record& state, Record clock) {
    const double settled = last_settled(state), base = clock.real("base_seconds", -1);
    now = base >= settled && base <= CENTURY ? base : settled;
    clock.set("base_seconds", now);
    clock.set("ship_seconds", clamp(clock.real("ship_seconds", now), 0.0, now));
    clock.set("gamma", Clock::gamma_for(state.record("ship").real("velocity_c")));
    for (Clock::Task task : clock.list("tasks")) {
        const double present = task.frame() == "ship" ? clock.real("ship_seconds") : now;
        if (task.ends_at() > present + LONGEST_TASK) task.set("ends_at", present);
        if (task.started_at() > present) task.set("started_at", present);
        if (Record payload = task.payload(); payload.whole("n") > MOST_ORDERED) payload.set("n", MOST_ORDERED);
    }
}

}


void apply(const Record& state, const Record& clock) {
    mend_clock(state, clock);
    walk(state, &rules().root, {});
}

}
