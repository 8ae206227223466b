#include "rules/achievements/AchievementLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/rows.h"
#include "base/translate.h"
#include "rules/achievements/AchievementStore.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/stats/StatsLogic.h"

#include <algorithm>

namespace AchievementLogic {

namespace {

constexpr int PASSES = 3;                              // achievements that count achievements may open one another
constexpr size_t BEST = 3;
constexpr int64_t ABOVE_ALL_POINTS = 1000;             // a rarer material outweighs any number of points

Rows& rows() {
    static Rows all(catalogue(), "achievements");
    return all;
}

int64_t tiers_reached(const Record& definition, double value) {
    int64_t tier = 0;
    for (const Value& need : definition.list("tiers")) {
        if (value < need.real()) break;
        ++tier;
    }
    return tier;
}

bool raise(const Record& definition) {
    const Text id = definition.text("id");
    Record store = AchievementStore::get(), got = store.record("got");
    if (got.whole(id) >= tier_count(id)) return false;

    const int64_t tier = tiers_reached(definition, metric(definition.text("metric")));
    if (tier <= got.whole(id)) return false;
    got.set(id, tier);
    store.record("at").set(id, int64_t(wall::now()));
    return true;
}

bool counts_achievements(const Record& definition) { return text::starts(definition.text("metric"), "ach_"); }

}


Catalogue& catalogue() {
    static Catalogue file("data/achievements.json");
    return file;
}

List all() { return rows().all(); }

List groups() { return catalogue()().list("groups"); }

List ids_of_group(const Text& group) {
    List ids;
    for (Record definition : all())
        if (group.empty() || definition.text("group") == group) ids.append(definition.get("id"));
    return ids;
}

Record get_def(const Text& id) { return rows().find(id); }

int64_t tier_count(const Text& id) { return int64_t(get_def(id).list("tiers").size()); }

int64_t points_of(const Text& id, int64_t tier) { return get_def(id).list("points").at(tier - 1).whole(); }

int64_t points_up_to(const Text& id, int64_t tier) { return tier > 0 ? points_of(id, tier) + points_up_to(id, tier - 1) : 0; }

const Material& material_of(const Text& id, int64_t tier) {
    const List materials = get_def(id).list("mats");
    const Text name = materials.at(clamp<int64_t>(tier - 1, 0, int64_t(materials.size()) - 1)).text();
    const auto* found = std::find_if(MATERIALS.begin(), MATERIALS.end(), [&](const Material& known) { return name == known.id; });
    return found == MATERIALS.end() ? MATERIALS[0] : *found;
}

Text name_of(const Text& id) { return tr("ach.n." + id); }

Text goal_text(const Text& id, int64_t tier) {
    const Record definition = get_def(id);
    const Value need = definition.list("tiers").at(tier - 1);
    return need.is_number() ? fill(tr("ach.m." + definition.text("metric")), {{"n", fmt_num(need.real())}}) : Text();
}

Text fmt_num(double v) { return std::fabs(nearest(v)) < 10000 ? text::number(nearest(v)) : StatsLogic::fmt_full(v); }

Text roman(int64_t tier) {
    constexpr std::array NUMERALS = {"", "I", "II", "III", "IV", "V", "VI"};
    return NUMERALS[size_t(clamp<int64_t>(tier, 0, int64_t(NUMERALS.size()) - 1))];
}


int64_t tier_of(const Text& id) { return clamp<int64_t>(AchievementStore::get().record("got").whole(id), 0, tier_count(id)); }

Progress progress(const Text& id) {
    const Record definition = get_def(id);
    const List tiers = definition.list("tiers");
    Progress now;
    if (tiers.empty()) return now;

    now.value = metric(definition.text("metric"));
    now.tiers = int64_t(tiers.size());
    now.tier = std::max(tier_of(id), tiers_reached(definition, now.value));
    now.done = now.tier >= now.tiers;
    now.need = tiers.at(std::min(now.tier, now.tiers - 1)).real();
    const double before = tiers.at(now.tier - 1).real();
    now.frac = now.done ? 1 : clamp((now.value - before) / std::max(now.need - before, 0.0001), 0.0, 1.0);
    return now;
}

List advance() {
    if (!Sim::started()) return {};

    Batch batch;
    const bool new_day = AchievementStore::count_visit();
    List risen;
    for (int pass = 0; pass < PASSES; ++pass) {
        bool any = false;
        for (Record definition : all()) {
            if ((pass > 0 && !counts_achievements(definition)) || !raise(definition)) continue;
            any = true;
            if (!risen.has(definition.get("id"))) risen.append(definition.get("id"));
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
    for (Record definition : all()) {
        const Text id = definition.text("id");
        const int64_t tier = tier_of(id), tiers = tier_count(id), points = points_up_to(id, tier);
        ++sum.total;
        sum.tiers_total += tiers;
        sum.tiers_done += tier;
        sum.points += points;
        sum.points_max += points_up_to(id, tiers);
        if (tier > 0) reached.push_back({id, material_of(id, tier).rarity * ABOVE_ALL_POINTS + points});
    }
    std::stable_sort(reached.begin(), reached.end(), [](const Worth& a, const Worth& b) { return a.value > b.value; });
    sum.done = int64_t(reached.size());
    for (size_t i = 0; i < std::min(reached.size(), BEST); ++i) sum.best.append(reached[i].id);
    return sum;
}


bool has_title(const Text& id) { return get_def(id).flag("title"); }

int64_t title_tier(const Text& id) { return get_def(id).whole("title_tier", tier_count(id)); }

bool title_unlocked(const Text& id) { return has_title(id) && tier_of(id) >= title_tier(id); }

List titles_all() {
    List ids;
    for (Text id : ids_of_group({}))
        if (has_title(id)) ids.append(id);
    return ids;
}

Text title_id() {
    const Text worn = AchievementStore::get().text("title");
    return title_unlocked(worn) ? worn : Text();
}

Text title() { return title_id().empty() ? Text() : "ach.t." + title_id(); }

Text title_text(const Text& id) { return tr("ach.t." + id); }

bool set_title(const Text& id) {
    if (!id.empty() && !title_unlocked(id)) return false;

    AchievementStore::get().set("title", id);
    ProfileLogic::save();
    Sim::state_changed("profile");
    return true;
}

}
