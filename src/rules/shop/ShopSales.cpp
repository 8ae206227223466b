// Buying, and the daily find.
#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/shop/ShopLogic.h"

namespace ShopLogic {

namespace {

constexpr const char *DAY = "day", *SPENT = "dm", *ONCE = "once";
constexpr int64_t DARK_MATTER_CAP = 30, WEEK = 7;      // unless the catalogue says otherwise
constexpr int64_t STEP = 10;                           // in which the amounts of a find vary

int64_t today() { return utc_day(wall::now()); }

// What was bought today: item -> count, and the dark matter that went on capped goods. Empty before the first.
Record bought_today() {
    const Record bought = shop().record("bought");
    return bought.whole(DAY, -1) == today() ? bought : Record();
}

double price_in_dark_matter(const Text& id) { return price(id, Pay::DarkMatter).real("dark_matter"); }

void note_sale(const Text& id, Pay pay) {
    Record bought = bought_today();
    if (bought.empty()) shop().set("bought", bought = {{DAY, today()}});
    bought.add(id, 1);
    if (item(id).once) shop().ensure_record(ONCE).add(id, 1);
    if (pay == Pay::DarkMatter && item(id).capped) bought.add(SPENT, price_in_dark_matter(id));
}

Record daily() { return shop().record("daily"); }

// On one day the same for everybody.
Reward find_of(int64_t day, int64_t streak) {
    const Record rules = catalogue()().record("daily");
    Random random(day * 7919 + 13);
    const double more = 1 + rules.real("mult_per_streak", 0.2) * double(streak - 1);
    Reward found;
    for (auto [resource, range] : rules.record("base")) {
        const int64_t least = range.list().at(0).whole(), steps = (range.list().at(1).whole() - least) / STEP;
        found.resources.set(resource, nearest(more * double(steps > 0 ? least + STEP * random.whole(0, steps) : least)));
    }
    const List pool = rules.list("pool");
    if (!pool.empty()) found.items.add(pool.at(random.whole(0, int64_t(pool.size()) - 1)).text(), 1);

    const Text day_text = fmt("%d", streak);
    if (const Text extra = rules.record("streak_items").text(day_text); !extra.empty()) found.items.add(extra, 1);
    if (const double matter = rules.record("streak_dm").real(day_text); matter > 0) found.resources.set("dark_matter", matter);
    return found;
}

}


Record price(const Text& id, Pay pay) { return item(id).prices[size_t(pay)]; }

double capped_spent() { return bought_today().real(SPENT); }

double capped_most() { return catalogue()().real("dm_res_day_cap", DARK_MATTER_CAP); }

int64_t left_today(const Text& id) {
    if (kept_for_good(id)) return 0;
    const Item sold = item(id);
    if (sold.once) return std::max<int64_t>(0, std::max<int64_t>(sold.limit, 1) - shop().record(ONCE).whole(id));
    return sold.limit < 0 ? -1 : std::max<int64_t>(0, sold.limit - bought_today().whole(id));
}

Text check_buy(const Text& id, Pay pay) {
    if (!Sim::started()) return "no_game";
    if (!exists(id)) return "unknown";
    if (kept_for_good(id)) return "owned";

    const Record cost = price(id, pay);
    if (cost.empty()) return "no_price";
    if (left_today(id) == 0) return item(id).once ? "owned" : "limit";
    if (pay == Pay::DarkMatter && item(id).capped && capped_spent() + price_in_dark_matter(id) > capped_most()) return "dm_cap";
    return Sim::can_afford(cost) ? "" : "funds";
}

// Goods that bring income are worth less when resources paid for them, and are kept apart.
Text bought(const Text& id, Pay pay) { return effect_of(id).use == Use::Income && pay == Pay::Resources ? id + EXCHANGED : id; }

// A slot works from the moment it is paid for, a coat hangs in the wardrobe, everything else goes into the bag.
Text buy(const Text& id, Pay pay) {
    if (const Text refused = check_buy(id, pay); !refused.empty()) return refused;

    Sim::spend(price(id, pay));
    note_sale(id, pay);
    const Effect effect = effect_of(id);
    if (effect.use == Use::Coat) Sim::state().ensure_record("unlocks").set("skin:" + effect.of, true);
    else add_item(bought(id, pay));
    if (effect.use == Use::Slot) use(id);
    Sim::state_changed("shop");
    return {};
}


Text check_daily() {
    if (!Sim::started()) return "no_game";
    return daily().whole("last", -1) == today() ? "claimed" : "";
}

double daily_seconds_left() { return DailyLogic::time_left(); }       // both days end at midnight

int64_t longest_streak() { return catalogue()().record("daily").whole("max_streak", WEEK); }

int64_t daily_streak() {
    const int64_t last = daily().whole("last", -1), streak = daily().whole("streak");
    if (last == today()) return streak;
    return last == today() - 1 ? std::min(streak + 1, longest_streak()) : 1;
}

Reward claim_daily() {
    if (!check_daily().empty()) return {};

    const int64_t streak = daily_streak();
    daily().set("last", today());
    daily().set("streak", streak);
    const Reward found = find_of(today(), streak);
    found.claim();
    Sim::state_changed("shop");
    return found;
}

}
