// What captains are at: building, searching, flying, fighting.
#include "base/numbers.h"
#include "base/random.h"
#include "rules/bots/BotState.h"

namespace {

constexpr int64_t SUCCESS = 82;                        // in a hundred
// `is_busy` needs a window that surely holds the latest start or end. The longest period is 8399
// seconds and each holds one activity, so this spans more than two.
constexpr double LOOK_BACK = 20000;                    // seconds; longer than anything lasts

// What is told when one has ended, well or badly: one of these intents; others speak of the work alone.
struct Activity {
    const char* id;
    // Below this level the activity has no chance at all.
    int64_t from_level;
    double weight;
    // Captains of this kind give it three times the weight.
    Arch liked_by;
    std::vector<Text> success = {}, failure = {};
};
// Events point into this table, so it must outlive them and stay unchanged. At level 1 the open
// weights add up to 16, of which BUILD has 5; for a Mentor it is 15 of 26.
const Activity ACTS[] = {
    {"BUILD", 1, 5, Arch::Mentor, {"OUT_EV_BUILD_DONE"}}, {"RESEARCH", 1, 4, Arch::Strategist, {"OUT_EV_TECH_DONE"}},
    {"SCAN_SYSTEM", 1, 2, Arch::Explorer}, {"SCAN_BODY", 1, 2, Arch::Explorer}, {"COLLECT", 1, 2, Arch::Trader},
    {"HARVEST", 2, 1.5, Arch::Explorer}, {"REPAIR", 2, 1.2, Arch::Paranoid, {"OUT_EV_REPAIR"}}, {"UPGRADE", 3, 2, Arch::Boaster},
    {"EXPEDITION", 3, 3.5, Arch::Explorer,
     {"OUT_EV_EXPEDITION_BIG", "OUT_EV_EXPEDITION_SMALL", "OUT_EV_EXPEDITION_RUINS", "OUT_EV_EXPEDITION_EMPTY"},
     {"OUT_EV_EXPEDITION_LOST", "OUT_EV_EXPEDITION_EMPTY"}},
    {"SHIP_BUILD", 4, 2.5, Arch::Raider, {"OUT_EV_SHIP_BUILT"}}, {"SCOUT", 3, 1.2, Arch::Explorer}, {"RECON", 5, 1, Arch::Paranoid},
    {"DEEP_SURVEY", 6, 1, Arch::Explorer}, {"BIO_SURVEY", 6, 0.8, Arch::Romantic}, {"NATIVES", 8, 0.8, Arch::Romantic},
    {"FLEET_MINERS", 7, 1, Arch::Trader}, {"HARVESTER_BUILD", 8, 0.8, Arch::Trader}, {"CAPTURE", 9, 1, Arch::Raider, {"OUT_EV_COLONY_NEW"}},
    {"RAID_FIGHT", 6, 1.5, Arch::Raider, {"OUT_EV_RAID_REPELLED"}, {"OUT_EV_RAID_LOST"}},
    {"RAID_SHIELD", 5, 1.2, Arch::Paranoid, {"OUT_EV_RAID_REPELLED"}, {"OUT_EV_RAID_LOST"}}, {"STATION", 10, 0.8, Arch::Strategist},
    {"SHOP_DAILY", 1, 1, Arch::Trader}, {"JUMP", 7, 0.8, Arch::Explorer}, {"WORMHOLE", 12, 0.5, Arch::Explorer},
    {"HALFRING", 16, 0.5, Arch::Strategist, {"OUT_EV_MEGA"}}, {"ANCIENT", 11, 0.6, Arch::Explorer},
    {"RUINS", 9, 0.7, Arch::Explorer, {"OUT_EV_EXPEDITION_RUINS"}}, {"COMET", 6, 0.6, Arch::Explorer, {"OUT_EV_RARE_FIND"}},
    {"VESSA_UPGRADE", 10, 1, Arch::Boaster}, {"VESSA_MODULE", 10, 0.8, Arch::Strategist}, {"HIRE", 5, 0.7, Arch::Chatty},
    {"FORTRESS", 14, 0.5, Arch::Paranoid}};

// A captain's rhythm: something new every so many seconds.
class Rhythm {
public:
    // Periods run from 3000 to 8399 seconds, and phases from 0 to 7199.
    explicit Rhythm(const Captain& captain)
        : id_(captain.id), arch_(captain.arch), level_(BotState::level(captain)),
          period_(3000 + roll("per") % 5400), phase_(roll("pha") % 7200) {}

    std::vector<BotState::Event> between(double from, double to) const {
        std::vector<BotState::Event> events;
        const auto period = double(period_), phase = double(phase_);
        // Cycle j begins at phase + j * period. With a period of 4000, a phase of 1000 and a span
        // from 10000 to 14000, cycles 1 to 3 are looked at. The first of them is a margin, and the
        // test of times below drops what lies outside.
        const int64_t first = to_whole(std::floor((from - phase - period) / period)), last = to_whole(std::floor((to - phase) / period));
        for (int64_t j = first; j <= last; ++j) {
            const double start = double(phase_ + j * period_ + roll(fmt("st%d", j)) % 600);
            // The start is at most 599 seconds into the cycle and the work lasts at most period -
            // 601, so it ends before the next cycle begins and a captain never does two things at
            // once. The shortest period leaves 1200 for the remainder, which must stay above zero.
            const double end = start + double(1200 + roll(fmt("du%d", j)) % (period_ - 1800));
            const bool succeeds = roll(fmt("ok%d", j)) % 100 < SUCCESS;
            const Activity& act = act_of(j);
            // The span includes `from` but not `to`, so spans that follow one another tell each
            // event once.
            for (bool ends : {false, true})
                if (const double t = ends ? end : start; t >= from && t < to)
                    events.push_back({t, ends, succeeds, act.id, succeeds ? &act.success : &act.failure, j});
        }
        std::stable_sort(events.begin(), events.end(), [](const auto& a, const auto& b) { return a.t < b.t; });
        return events;
    }

private:
    // The same captain and salt give the same number each time, so nothing has to be stored. Each
    // decision has its own salt; changing one changes what captains did in the past as well.
    int64_t roll(const Text& salt) const { return fnv1a32_points(id_ + "|" + salt); }

    double weight_of(const Activity& act) const {
        return act.from_level > level_ ? 0 : act.weight * (act.liked_by == arch_ ? 3 : 1);
    }

    const Activity& act_of(int64_t cycle) const {
        // Runs from 0 to 0.9999 and never reaches 1.
        const double chance = double(roll(fmt("act%d", cycle)) % 10000) / 10000;
        return BotVoice::drawn(ACTS, chance, [this](const Activity& act) { return weight_of(act); });
    }

    // Must stay declared before the period and the phase: members are set up in this order, and
    // both are rolled from the id.
    Text id_;
    Arch arch_;
    int64_t level_, period_, phase_;
};

}


std::vector<BotState::Event> BotState::activity_events(const Captain& captain, double from, double to) {
    return Rhythm(captain).between(from, to);
}

bool BotState::is_busy(const Captain& captain, double t) {
    // The end of the span is left out, so the added second lets a start or end at exactly `t`
    // count. The captain is busy if the latest event is a start.
    const auto events = activity_events(captain, t - LOOK_BACK, t + 1);
    return !events.empty() && !events.back().ends;
}
