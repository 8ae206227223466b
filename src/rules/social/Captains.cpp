// Who the captains are, and when they are on watch.
#include "base/catalogue.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"

#include <unordered_map>

namespace {

constexpr int64_t TITLES = 8, NEVER_IN_CLAN = 7;
constexpr double GRID = 600, LATEST = 48 * 3600;       // seconds

Catalogue roster("data/captains.json");

struct Watch { const char* name; double from, to; };   // local hours; beyond 24 they go on in the morning
constexpr Watch WATCHES[] = {{"morning", 6, 12}, {"workday", 9, 18}, {"evening", 18, 24}, {"night", 22, 28}, {"weekend", 10, 23}};

int64_t roll(const Text& text) { return fnv1a32(text); }

// On watch by the hours of the schedule, but for days off and hours away.
bool keeps_watch(const Text& id, const Text& schedule, int64_t day, double hour) {
    const int64_t weekday = posmod(day + 4, 7), here = roll(fmt("%s:%d:%d", id, day, int64_t(hour))) % 100;
    if (schedule == "always") return !(hour >= 3 && hour < 6) && here < 93;
    if (schedule == "sporadic") return here < 22;
    const bool weekend = weekday == 0 || weekday == 6;
    if (roll(fmt("%s:%d", id, day)) % 9 == 0 || (schedule == "workday" && weekend)) return false;

    double from = 0, to = 24;
    for (const Watch& watch : WATCHES)
        if (schedule == watch.name) std::tie(from, to) = std::tie(watch.from, watch.to);
    const auto shift = double(roll(id) % 3 - 1);
    from += shift;
    to += shift;
    if (schedule == "weekend" && !weekend) std::tie(from, to) = std::make_tuple(20.0, 22.0);
    const bool on = to <= 24 ? hour >= from && hour < to : hour >= from || hour < to - 24;
    return on && here < 88;
}

}

namespace SocialLogic {

List captains() { return roster().list("captains"); }

Record bot(const Text& id) {
    static std::unordered_map<Text, Record, NameHash> known;
    static int64_t version = -1;
    const List all = captains();
    if (version != roster.version()) {
        known.clear();
        for (Record captain : all) known[captain.text("public_id")] = captain;
        version = roster.version();
    }
    const auto found = known.find(id);
    return found == known.end() ? Record() : found->second;
}

bool is_valid_id(const Text& id) {
    const std::string_view digits = id;
    return digits.size() == 6 && digits[0] != '0' && digits.find_first_not_of("0123456789") == digits.npos;
}

Person info(const Record& captain) {
    const Text id = captain.text("public_id");
    return {.public_id = id, .nick = captain.text("nick"), .server_name = ProfileLogic::server_name(captain.text("server")),
            .title = tr(fmt("social.title.t%d", roll(id) % TITLES + 1)),
            .about = captain.record("about").text(translations::locale() == "ru" ? "ru" : "en"),
            .avatar = AvatarLogic::rival_avatar(id), .online = is_online(captain), .is_bot = captain.flag("is_bot"),
            .is_friend = is_friend(id), .blocked = is_blocked(id), .in_clan = in_clan(captain)};
}

int64_t bm_stage() { return Sim::state().record("black_mirror").whole("stage"); }

bool in_clan(const Record& captain) { return bm_stage() > 0 && bm_stage() >= captain.whole("bm_stage_join", NEVER_IN_CLAN); }


double local_time(double t) { return t + double(wall::zone_minutes()) * 60; }

bool is_online(const Record& captain, double at) {
    const double local = local_time(at < 0 ? wall::now() : at);
    const auto day = int64_t(std::floor(local / 86400));
    return keeps_watch(captain.text("public_id"), captain.text("schedule", "sporadic"), day, posmod(local, 86400.0) / 3600);
}

double next_online(const Record& captain, double after) {
    constexpr double NOT_FOUND = 6 * 3600;
    for (double t = after + GRID; t <= after + LATEST; t += GRID)
        if (is_online(captain, t)) return t;
    return after + NOT_FOUND;
}

}
