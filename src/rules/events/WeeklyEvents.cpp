#include "rules/events/WeeklyEvents.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/table.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Absence.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"

#include <algorithm>

namespace WeeklyEvents {

namespace {

constexpr size_t REMEMBERED_WEEKS = 26;
const Record CLAIMS = frozen({{"claimed", List()}, {"tiers", List()}});

const List LOWER_IS_BETTER = List::of("diplomacy_cost", "diplomacy_speed", "ship_build_time", "biocode_speed");
const List THREATS = List::of("pirate_spawn", "swarm_spawn");       // fewer of them are also less loot

Tier read_tier(const Record& row) { return {row.whole("points"), Reward::of(row.record("reward"))}; }

Week read_week(const Record& row) {
    Week week = {row.text("id"), row.text("name_key"), row.text("theme_key"),
                 row.record("art").text("emoji", "star"), row.record("mods"), {}};
    for (Record goal : row.list("goals")) week.goals.push_back({read_tier(goal), goal.text("kind"), goal.real("target")});
    return week;
}

Catalogue file("data/weekly_events.json");
Table<Week> weeks(file, "events", read_week);
Table<Tier> tiers(file, "tiers", read_tier);

// What goals measure as growth.
struct Figure {
    const char* kind;
    int64_t (*now)();
    int64_t (*most)() = nullptr;                       // there are, for what comes to an end
};
constexpr Figure FIGURES[] = {
    {"visited", StoryLogic::visited_count, [] { return int64_t(GalaxyGen::ensure().size()); }},
    {"colonies", [] { return int64_t(ColonyLogic::keys().size()); }},
    {"research", ResearchLogic::done_count, [] { return int64_t(ResearchLogic::techs().size()); }},
    {"biocode", BiocodeLogic::level, [] { return int64_t(BiocodeLogic::stages().size()); }},
    {"mega", MegaLogic::held_count, [] { return int64_t(MegaLogic::objects().size()); }},
    {"treaties", StoryLogic::treaties_count},
    {"ruins", [] { return StoryLogic::natives_count(List::of("studied")); }},
};

const Figure* figure_of(const Text& kind) {
    for (const Figure& figure : FIGURES)
        if (kind == figure.kind) return &figure;
    return nullptr;
}

bool follows_calendar = false;
const OnFreshStart hook([] { follow_calendar(false); });


// A time away may have begun a week earlier.
int64_t week_number() { return to_whole(std::floor((wall::now() - Absence::still_away()) / WEEK_SECONDS)); }

Record new_week() {
    Record base;
    for (const Figure& figure : FIGURES) base.set(figure.kind, figure.now());
    return {{"counters", Record()}, {"claimed", List()}, {"tiers", List()}, {"base", base}};
}

// The weeks before are kept with what was claimed in them: a clock that is set back brings no reward twice.
void turn_to(const Text& key, Record section) {
    Record past = section.ensure_record("past"), left;
    for (const char* part : {"counters", "claimed", "tiers", "base"}) left.set(part, section.get(part));
    if (!left.record("counters").missing()) past.set(section.text("key"), left);

    Record week = past.has(key) ? past.record(key) : new_week();
    past.erase(key);
    while (past.size() > REMEMBERED_WEEKS) past.erase(past.first());
    for (auto [part, value] : week) section.set(part, value);
    section.set("key", key);
}

Record state() {
    if (!Sim::started()) return {};

    Record section = Sim::state().ensure_record("weekly");
    Text key = fmt("%d:%s", week_number(), current().id);
    if (section.text("key") != key || section.record("counters").missing()) turn_to(key, section);
    heal(section, CLAIMS);
    return section;
}

template <class Entry> void mark(std::vector<Entry>& in, Entry& entry, bool done, const List& claimed) {
    entry.index = &entry - in.data();
    entry.done = done;
    entry.claimed = claimed.has(entry.index);
}

// Marked before it is paid: whoever hears of the new stocks may ask again.
template <class Entry> bool take(const std::vector<Entry>& entries, int64_t index, Key claimed) {
    const auto entry = std::find_if(entries.begin(), entries.end(), [&](const Entry& one) { return one.index == index; });
    if (entry == entries.end() || !entry->ready()) return false;

    state().list(claimed).append(index);
    entry->reward.claim();
    Sim::state_changed("weekly");
    return true;
}

}


int64_t week_index() { return posmod(week_number(), EVENT_COUNT); }

const Week& current() {
    static const Week none;
    const size_t index = size_t(week_index());
    return index < weeks.all().size() ? weeks.all()[index] : none;
}

double time_left() { return WEEK_SECONDS - posmod(wall::now(), WEEK_SECONDS); }

void advance() { state(); }


void follow_calendar(bool follow) { follows_calendar = follow; }

double mult(const Text& name) { return follows_calendar ? current().rules.real(name, 1) : 1; }

bool is_beneficial(const Text& name, double value) {
    if (THREATS.has(name)) return false;
    return LOWER_IS_BETTER.has(name) ? value < 1 : value >= 1;
}

Text modifier_text(const Text& name, double value) {
    Text change = value < 1 ? fmt_percent(fmt("−%d", nearest_whole((1 - value) * 100))) : "×" + text::trimmed(value, 2);
    return fmt(tr("weekly.mod." + name), change);
}


void track(const Text& kind, double amount) {
    if (amount > 0 && Sim::started() && !figure_of(kind)) state().record("counters").add(kind, amount);
}

// Whether so much was left when the week began.
static bool can_be_met(const Goal& goal) {
    const Figure* figure = figure_of(goal.kind);
    return !figure || !figure->most || state().record("base").real(goal.kind) + goal.target <= double(figure->most());
}

double value(const Text& kind) {
    const Figure* figure = figure_of(kind);
    if (!figure) return state().record("counters").real(kind);
    return Sim::started() ? std::max(double(figure->now()) - state().record("base").real(kind), 0.0) : 0;
}

Progress progress() {
    const Record week = state();
    if (week.empty()) return {};

    Progress now = {.goals = current().goals, .tiers = tiers.all()};
    for (Goal& goal : now.goals) {
        goal.value = value(goal.kind);
        mark(now.goals, goal, goal.value >= goal.target, week.list("claimed"));
    }
    std::erase_if(now.goals, [](const Goal& goal) { return !can_be_met(goal); });
    for (const Goal& goal : now.goals) {
        now.total_points += goal.points;
        if (goal.done) now.points += goal.points;
    }
    for (Tier& tier : now.tiers) {
        tier.points = std::min(tier.points, now.total_points);
        mark(now.tiers, tier, now.points >= tier.points, week.list("tiers"));
    }
    return now;
}


bool claim(int64_t goal) {
    if (!take(progress().goals, goal, "claimed")) return false;
    MissionLogic::set_flag("weekly_claimed_once");     // also for a mission that asks in a later week
    return true;
}

bool claim_tier(int64_t tier) { return take(progress().tiers, tier, "tiers"); }

int64_t claimable_count() {
    const Progress now = progress();
    auto ready = [](const Tier& entry) { return entry.ready(); };
    return std::count_if(now.goals.begin(), now.goals.end(), ready) + std::count_if(now.tiers.begin(), now.tiers.end(), ready);
}

}
