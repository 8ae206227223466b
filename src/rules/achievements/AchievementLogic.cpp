#include "rules/achievements/AchievementLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/table.h"
#include "base/terms.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/stats/StatsLogic.h"

#include <algorithm>

namespace AchievementLogic {

namespace {

constexpr const char* SECTION = "achievements";
constexpr int64_t VERSION = 1;
constexpr int PASSES = 3;                              // achievements that count achievements may open one another
constexpr size_t BEST = 3;
constexpr int64_t ABOVE_ALL_POINTS = 1000;             // a rarer material outweighs any number of points

const Material& material(const Text& id) {
    return *std::find_if(MATERIALS.begin(), MATERIALS.end() - 1, [&](const Material& known) { return id == known.id; });
}

Achievement read_achievement(const Record& row) {
    Achievement one = {row.text("id"), row.text("group"), row.text("metric"), row.text("emblem", "dot"),
                       named(SHAPES, row.text("shape"), 0)};
    const List mats = row.list("mats");
    int64_t tier = 0;
    for (const Value& need : row.list("tiers")) {
        const Text mat = mats.at(std::min(tier, int64_t(mats.size()) - 1)).text("carbon");     // the last one named stands for the rest
        one.tiers.push_back({need.real(), row.list("points").at(tier).whole(), &material(mat)});
        ++tier;
    }
    if (row.flag("title")) one.title_tier = row.whole("title_tier", tier);
    return one;
}

Table<Achievement> table(catalogue(), "achievements", read_achievement);
Table<Group> group_table(catalogue(), "groups", [](const Record& row) { return Group{row.text("id"), row.text("icon")}; });

// Games once kept their achievements themselves. The better of the two counts.
void adopt_from_game(Record store) {
    Record old = Sim::state().record(SECTION);
    if (old.missing()) return;

    Record got = store.record("got"), at = store.record("at"), visits = store.record("vis"), before = old.record("vis");
    for (auto [id, tier] : old.record("got")) {
        if (tier.whole() <= got.whole(id)) continue;
        got.set(id, tier.whole());
        at.set(id, old.record("at").whole(id, int64_t(wall::now())));
    }
    for (const char* most : {"n", "best"}) visits.set(most, std::max(visits.whole(most), before.whole(most)));
    if (before.whole("last") > visits.whole("last"))
        for (const char* latest : {"last", "streak"}) visits.set(latest, before.whole(latest));
    if (store.text("title").empty()) store.set("title", old.text("title"));
    Sim::state().erase(SECTION);
    ProfileLogic::save();
}

// False when today is counted already.
bool count_visit() {
    Record visits = kept().record("vis");
    const int64_t day = utc_day(wall::now()), last = visits.whole("last");
    if (day == last || day == last - 1) return false;  // what lies further ahead was a wrong clock

    const int64_t streak = last > 0 && day == last + 1 ? visits.whole("streak") + 1 : 1;
    visits.add("n", 1);
    visits.set("last", day);
    visits.set("streak", streak);
    visits.set("best", std::max(visits.whole("best"), streak));
    return true;
}

int64_t tiers_reached(const Achievement& one, double value) {
    return std::count_if(one.tiers.begin(), one.tiers.end(), [&](const Tier& tier) { return value >= tier.need; });
}

bool raise(const Achievement& one) {
    Record store = kept(), got = store.record("got");
    if (got.whole(one.id) >= one.tier_count()) return false;

    const int64_t tier = tiers_reached(one, metric(one.metric));
    if (tier <= got.whole(one.id)) return false;
    got.set(one.id, tier);
    store.record("at").set(one.id, int64_t(wall::now()));
    return true;
}

bool counts_achievements(const Achievement& one) { return text::starts(one.metric, "ach_"); }

}


int64_t Achievement::points(int64_t up_to) const {
    int64_t sum = 0;
    for (int64_t tier = 1; tier <= up_to; ++tier) sum += this->tier(tier).points;
    return sum;
}

Catalogue& catalogue() {
    static Catalogue file("data/achievements.json");
    return file;
}

const std::vector<Achievement>& all() { return table.all(); }

const std::vector<Group>& groups() { return group_table.all(); }

const Achievement& get_def(const Text& id) { return table.find(id); }

List ids_of_group(const Text& group) {
    List ids;
    for (const Achievement& one : all())
        if (group.empty() || one.group == group) ids.append(one.id);
    return ids;
}

Text name_of(const Text& id) { return tr("ach.n." + id); }

Text goal_text(const Text& id, int64_t tier) {
    const Achievement& one = get_def(id);
    return fill(tr("ach.m." + one.metric), {{"n", fmt_num(one.tier(tier).need)}});
}

Text fmt_num(double v) { return std::fabs(nearest(v)) < 10000 ? text::number(nearest(v)) : StatsLogic::fmt_full(v); }

Text roman(int64_t tier) {
    constexpr std::array NUMERALS = {"", "I", "II", "III", "IV", "V", "VI"};
    return NUMERALS[size_t(clamp<int64_t>(tier, 0, int64_t(NUMERALS.size()) - 1))];
}


Record kept() {
    Record store = ProfileLogic::section(SECTION);
    store.set("v", VERSION);
    for (const char* part : {"got", "at", "vis"}) store.ensure_record(part);
    adopt_from_game(store);
    return store;
}

int64_t tier_of(const Text& id) {
    return clamp<int64_t>(kept().record("got").whole(id), 0, get_def(id).tier_count());
}

Progress progress(const Text& id) {
    const Achievement& one = get_def(id);
    Progress now;
    if (one.tiers.empty()) return now;

    now.value = metric(one.metric);
    now.tiers = one.tier_count();
    now.tier = std::max(tier_of(id), tiers_reached(one, now.value));
    now.done = now.tier >= now.tiers;
    now.need = one.tier(std::min(now.tier + 1, now.tiers)).need;
    const double before = now.tier > 0 ? one.tier(now.tier).need : 0;
    now.frac = now.done ? 1 : clamp((now.value - before) / std::max(now.need - before, 0.0001), 0.0, 1.0);
    return now;
}

List advance() {
    if (!Sim::started()) return {};

    Batch batch;
    const bool new_day = count_visit();
    List risen;
    for (int pass = 0; pass < PASSES; ++pass) {
        bool any = false;
        for (const Achievement& one : all()) {
            if ((pass > 0 && !counts_achievements(one)) || !raise(one)) continue;
            any = true;
            if (!risen.has(one.id)) risen.append(one.id);
        }
        if (!any) break;
    }
    if (new_day || !risen.empty()) ProfileLogic::save();
    return risen;
}

Summary summary() {
    struct Worth { Text id; int64_t value; };
    std::vector<Worth> reached;
    Summary sum;
    for (const Achievement& one : all()) {
        const int64_t tier = tier_of(one.id), tiers = one.tier_count(), points = one.points(tier);
        ++sum.total;
        sum.tiers_total += tiers;
        sum.tiers_done += tier;
        sum.points += points;
        sum.points_max += one.points(tiers);
        if (tier > 0) reached.push_back({one.id, one.material_of(tier).material_class * ABOVE_ALL_POINTS + points});
    }
    std::stable_sort(reached.begin(), reached.end(), [](const Worth& a, const Worth& b) { return a.value > b.value; });
    sum.done = int64_t(reached.size());
    for (size_t i = 0; i < std::min(reached.size(), BEST); ++i) sum.best.append(reached[i].id);
    return sum;
}


bool title_unlocked(const Text& id) {
    const int64_t tier = get_def(id).title_tier;
    return tier > 0 && tier_of(id) >= tier;
}

List titles_all() {
    List ids;
    for (const Achievement& one : all())
        if (one.has_title()) ids.append(one.id);
    return ids;
}

Text title_id() {
    const Text worn = kept().text("title");
    return title_unlocked(worn) ? worn : Text();
}

Text title() { return title_id().empty() ? Text() : "ach.t." + title_id(); }

Text title_text(const Text& id) { return tr("ach.t." + id); }

bool set_title(const Text& id) {
    if (!id.empty() && !title_unlocked(id)) return false;

    kept().set("title", id);
    ProfileLogic::save();
    Sim::state_changed("profile");
    return true;
}

}
