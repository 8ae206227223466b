#include "rules/achievements/AchievementStore.h"

#include "base/clock.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"

#include <algorithm>

namespace AchievementStore {

namespace {

constexpr const char* SECTION = "achievements";
constexpr int64_t VERSION = 1;

void heal(Record store) {
    store.set("v", VERSION);
    for (const char* part : {"got", "at", "vis"}) store.ensure_record(part);
}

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

}


Record get() {
    Record store = ProfileLogic::section(SECTION);
    heal(store);
    adopt_from_game(store);
    return store;
}

bool count_visit() {
    Record visits = get().record("vis");
    const int64_t day = utc_day(wall::now()), last = visits.whole("last");
    if (day == last || day == last - 1) return false;  // what lies further ahead was a wrong clock

    const int64_t streak = last > 0 && day == last + 1 ? visits.whole("streak") + 1 : 1;
    visits.add("n", 1);
    visits.set("last", day);
    visits.set("streak", streak);
    visits.set("best", std::max(visits.whole("best"), streak));
    return true;
}

}
