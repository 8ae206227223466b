#include "rules/rating/RatingLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/table.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/mega/MegaLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/social/SocialLogic.h"

#include <algorithm>

namespace RatingLogic {

namespace {

constexpr double WEEK = 7 * DAY;
constexpr size_t SNAPSHOTS = 8;                        // one a day
constexpr double BOOST_MOST = 0.6;                     // unless the catalogue says otherwise
constexpr double LEAST_SCALE = 0.92, SCALE_SPREAD = 0.16;

struct Step { Text id; double share = 1; };            // of the ladder of leagues, and how many stand there or above

Catalogue catalogue("data/rating_rivals.json");
Table<Step> leagues(catalogue, "leagues", [](const Record& row) -> Step { return {row.text("id"), row.real("max_pct")}; });
Table<Rival> all_rivals(catalogue, "rivals", [](const Record& row) {
    Rival rival{row.text("id"), row.text("name"), row.text("npc"), row.text("race"), row.text("archetype"), row.text("power"),
                row.real("offset"), row.real("noise", 0.05), {}};
    for (const Scale axis : SCALES) {
        const Record curve = row.record("curve").record(word_of(axis));
        rival.curves[size_t(axis)] = {curve.real("s"), curve.real("c"), std::max(curve.real("tau"), 0.1)};
    }
    return rival;
});


int64_t week_index() { return to_whole(std::floor(Clock::base_seconds() / WEEK)); }

Record section() {
    Record rating = Sim::state().ensure_record("rating");
    rating.ensure_list("snaps");
    rating.ensure_record("pending");
    return rating;
}


// --- how rivals grow

// 0 <= x < 1, always the same for one thing in one game.
double roll(const std::string& salt) { return Random("rating|" + std::to_string(Sim::seed()) + "|" + salt).real(); }

double axis_value(const Rival& rival, Scale axis, double base_seconds) {
    const Rival::Curve& curve = rival.curves[size_t(axis)];
    const std::string who(rival.id + "|" + word_of(axis));
    const double days = std::max(base_seconds, 0.0) / DAY + rival.offset;
    const double grown = 1 - std::exp(-days / curve.tau);
    const double scale = LEAST_SCALE + SCALE_SPREAD * roll(who);
    const double wavers = 1 + rival.noise * mood(days, [&](const std::string& week) { return roll(who + "|" + week); });
    return std::max(lerp(curve.start, curve.most, grown) * scale * wavers, 0.0);
}


// --- boards

double player_score(Scale scale) {
    switch (scale) {
    case Scale::Tech: return PowerLogic::tech();
    case Scale::Economy: return PowerLogic::economy();
    case Scale::Military: return PowerLogic::military();
    default: return PowerLogic::total();
    }
}

// Who weighs the same as the player goes first.
std::vector<Entry> ranked(Scale scale, double base_seconds, const Boosts& boosts, const double* player) {
    std::vector<Entry> all;
    for (const Rival& rival : rivals())
        all.push_back({rival.id, name_of(rival), nearest_whole(rival_score(rival, scale, base_seconds, boosts))});
    if (player) all.push_back({.id = "player", .name = SocialLogic::my_nick(), .score = nearest_whole(*player), .is_player = true});
    std::sort(all.begin(), all.end(), [](const Entry& a, const Entry& b) {
        if (a.score != b.score) return a.score > b.score;
        return a.is_player != b.is_player ? b.is_player : a.id < b.id;
    });
    for (size_t i = 0; i < all.size(); ++i) all[i].rank = int64_t(i) + 1;
    return all;
}

// The latest snapshot that is a day old, or the oldest there is.
Record yesterday() {
    const List snapshots = Sim::state().record("rating").list("snaps");
    for (int64_t i = int64_t(snapshots.size()) - 1; i >= 0; --i)
        if (Record snapshot = snapshots.at(i); snapshot.real("t") <= Clock::base_seconds() - DAY) return snapshot;
    return snapshots.at(0);
}

// The last place that still belongs to a league.
int64_t worst_rank(int64_t league, int64_t size) {
    const double share = leagues.all()[size_t(league)].share;
    return std::max<int64_t>(to_whole(std::floor(share * double(size) + 1e-6)), 1);
}


// --- days and weeks

bool note_day(Record rating) {
    if (rating.whole("day", -1) == Clock::day()) return false;

    Record scores;
    for (const Scale scale : SCALES) scores.set(word_of(scale), nearest_whole(player_score(scale)));
    push(rating.list("snaps"), Record{{"t", Clock::base_seconds()}, {"day", Clock::day()}, {"player", scores}}, SNAPSHOTS);
    rating.set("day", Clock::day());
    return true;
}

bool note_week(Record rating) {
    const int64_t seen = rating.whole("week_seen", -1), week = week_index();
    if (seen == week) return false;

    rating.set("week_seen", week);
    if (seen < 0 || seen > week) return true;          // the first one, also after a clock that was wrong
    const League now = league();
    rating.set("pending", Record{{"week", week}, {"league", now.id}, {"rank", now.rank}});
    return true;
}

}


const std::vector<Rival>& rivals() { return all_rivals.all(); }

// Some are known from encounters, and are called the same here.
Text name_of(const Rival& rival) { return tr_or("npc.name." + rival.npc, rival.name); }

Boosts boosts() {
    struct Holdings { int64_t objects = 0; bool core = false; };
    std::unordered_map<Text, Holdings, NameHash> held;
    for (const MegaLogic::Structure& object : MegaLogic::objects()) {
        Holdings& of_owner = held[MegaLogic::owner(object.id)];
        ++of_owner.objects;
        of_owner.core = of_owner.core || object.core;
    }
    const Record rules = catalogue().record("boost");
    Boosts all;
    for (const auto& [power, holdings] : held)
        for (const Scale scale : SCALES) {
            const double each = rules.record("per_object").real(word_of(scale));
            const double bonus = each * double(holdings.objects) + holdings.core * rules.real("core");
            all[power][size_t(scale)] = 1 + std::min(bonus, rules.real("max", BOOST_MOST));
        }
    return all;
}

double rival_score(const Rival& rival, Scale scale, double base_seconds, const Boosts& boosts) {
    const auto boost = boosts.find(rival.power);
    double sum = 0;
    for (const Scale axis : SCALES)
        if (axis != Scale::Total && (scale == Scale::Total || scale == axis))
            sum += axis_value(rival, axis, base_seconds) * (boost == boosts.end() ? 1 : boost->second[size_t(axis)]);
    return sum;
}

double mood(double days, const std::function<double(const std::string&)>& luck) {
    const double week = std::floor(days / 7), part = days / 7 - week;
    auto of = [&](double w) { return 2 * luck(std::to_string(int64_t(w))) - 1; };
    return lerp(of(week), of(week + 1), part * part * (3 - 2 * part));
}

std::vector<Entry> board(Scale scale) {
    const Boosts now = boosts();
    const double player = Sim::started() ? player_score(scale) : 0;
    std::vector<Entry> entries = ranked(scale, Clock::base_seconds(), now, Sim::started() ? &player : nullptr);
    const Record before = yesterday();
    if (before.empty()) return entries;

    const double score_before = before.record("player").real(word_of(scale));
    std::unordered_map<Text, int64_t, NameHash> ranks;
    for (const Entry& entry : ranked(scale, before.real("t"), now, &score_before)) ranks[entry.id] = entry.rank;
    for (Entry& entry : entries) entry.delta_24h = ranks[entry.id] - entry.rank;
    return entries;
}

int64_t player_rank(Scale scale) {
    for (const Entry& entry : board(scale))
        if (entry.is_player) return entry.rank;
    return 0;
}

League league() {
    const std::vector<Step>& steps = leagues.all();
    const auto last = int64_t(steps.size()) - 1;
    League now;
    if (steps.empty()) return now;                     // of a damaged catalogue
    now.rank = player_rank();
    now.size = int64_t(rivals().size()) + Sim::started();
    while (now.index < last && now.rank > 0 && now.rank <= worst_rank(now.index + 1, now.size)) ++now.index;
    now.id = steps[size_t(now.index)].id;
    if (now.index < last) now.next_id = steps[size_t(now.index) + 1].id;
    if (now.rank == 0 || now.index == last) {
        now.progress = now.rank > 0;
        return now;
    }
    const int64_t worst = worst_rank(now.index, now.size), next = worst_rank(now.index + 1, now.size);
    now.progress = clamp(double(worst - now.rank) / double(std::max<int64_t>(worst - next, 1)), 0.0, 1.0);
    return now;
}


bool advance() {
    if (!Sim::started()) return false;

    Record rating = section();
    const bool new_day = note_day(rating), new_week = note_week(rating);
    if (new_day || new_week) Sim::state_changed("rating");
    return new_day || new_week;
}

Reward pending_reward() {
    const Text settled = Sim::state().record("rating").record("pending").text("league");
    return Reward::of(catalogue().record("rewards").record(settled.empty() ? league().id : settled));
}

Text check_claim() {
    if (!Sim::started()) return "no_game";
    const Record rating = Sim::state().record("rating"), result = rating.record("pending");
    if (result.empty()) return "not_ready";
    return rating.whole("claimed_week", -1) >= result.whole("week") ? "claimed" : "";
}

// Marked before it is paid: whoever hears of the new stocks may ask again.
Reward claim() {
    if (!check_claim().empty()) return {};

    const Reward reward = pending_reward();
    const Record result = section().record("pending");
    section().set("claimed_week", result.whole("week"));
    reward.claim();
    Sim::log_event("log.rating_claim", {{"league", result.text("league")}});
    Sim::state_changed("rating");
    return reward;
}

double claim_seconds_left() {
    return check_claim().empty() ? 0 : std::max(double(week_index() + 1) * WEEK - Clock::base_seconds(), 0.0);
}

}
