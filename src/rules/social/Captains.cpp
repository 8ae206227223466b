// Who the captains are, and when they are on watch.
#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/table.h"
#include "base/translate.h"
#include "rules/bots/BotChat.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"

namespace {

using Schedule = Captain::Schedule;

constexpr int64_t TITLES = 8;
constexpr double GRID = 600, LATEST = 48 * 3600;       // seconds

struct Shift { double from, to; };                     // local hours; beyond 24 they go on in the morning
constexpr Shift SHIFTS[] = {{}, {}, {6, 12}, {9, 18}, {18, 24}, {22, 28}, {10, 23}}, EVENING_OFF = {20, 22};

Catalogue file("data/captains.json");
Table<Captain> roster(file, "captains", [](const Record& row) -> Captain {
    const Record about = row.record("about");
    return {.id = row.text("public_id"), .nick = row.text("nick"), .server = row.text("server"), .arch = arch_named(row.text("arch")),
            .language = named(row.text("lang"), Language::Russian), .schedule = named(row.text("schedule"), Schedule::Sporadic),
            .joins_clan = row.whole("bm_stage_join", Captain::NEVER), .about = {about.text("ru"), about.text("en")},
            .is_bot = row.flag("is_bot")};
});

int64_t roll(const Text& text) { return fnv1a32(text); }

// On watch by the hours of the schedule, but for days off and hours away.
bool keeps_watch(const Captain& captain, int64_t day, double hour) {
    const int64_t weekday = posmod(day + 4, 7), here = roll(fmt("%s:%d:%d", captain.id, day, int64_t(hour))) % 100;
    if (captain.schedule == Schedule::Always) return !(hour >= 3 && hour < 6) && here < 93;
    if (captain.schedule == Schedule::Sporadic) return here < 22;
    const bool weekend = weekday == 0 || weekday == 6;
    if (roll(fmt("%s:%d", captain.id, day)) % 9 == 0 || (captain.schedule == Schedule::Workday && weekend)) return false;

    auto [from, to] = SHIFTS[size_t(captain.schedule)];
    const auto shift = double(roll(captain.id) % 3 - 1);
    from += shift;
    to += shift;
    if (captain.schedule == Schedule::Weekend && !weekend) std::tie(from, to) = std::tie(EVENING_OFF.from, EVENING_OFF.to);
    const bool on = to <= 24 ? hour >= from && hour < to : hour >= from || hour < to - 24;
    return on && here < 88;
}

}

namespace SocialLogic {

const std::vector<Captain>& captains() { return roster.all(); }
const Captain& bot(const Text& id) { return roster.find(id); }

bool is_valid_id(const Text& id) {
    const std::string_view digits = id;
    return digits.size() == 6 && digits[0] != '0' && digits.find_first_not_of("0123456789") == digits.npos;
}

Person info(const Captain& captain) {
    return {.public_id = captain.id, .nick = captain.nick, .server_name = ProfileLogic::server_name(captain.server),
            .title = tr(fmt("social.title.t%d", roll(captain.id) % TITLES + 1)), .about = captain.about[size_t(BotChat::ui_language())],
            .avatar = AvatarLogic::rival_avatar(captain.id), .online = is_online(captain), .is_bot = captain.is_bot,
            .is_friend = is_friend(captain.id), .blocked = is_blocked(captain.id), .in_clan = in_clan(captain)};
}

int64_t bm_stage() { return Sim::state().record("black_mirror").whole("stage"); }

bool in_clan(const Captain& captain) { return bm_stage() > 0 && bm_stage() >= captain.joins_clan; }


double local_time(double t) { return t + double(wall::zone_minutes()) * 60; }

bool is_online(const Captain& captain, double at) {
    const double local = local_time(at < 0 ? wall::now() : at);
    return keeps_watch(captain, int64_t(std::floor(local / 86400)), posmod(local, 86400.0) / 3600);
}

double next_online(const Captain& captain, double after) {
    constexpr double NOT_FOUND = 6 * 3600;
    for (double t = after + GRID; t <= after + LATEST; t += GRID)
        if (is_online(captain, t)) return t;
    return after + NOT_FOUND;
}

}
