// The player among captains: friends, requests, and those whom the player doesn't want to hear.
#include "base/clock.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/bots/BotState.h"
#include "rules/core/healing.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/social/SocialStore.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr size_t MOST_FOUND = 30;

// How long captains think about a request, and how many in a thousand players they turn down.
struct Manner { Arch arch; double seconds; int64_t declines = 20; };
constexpr Manner MANNERS[] = {{Arch::Any, 30}, {Arch::Newbie, 6}, {Arch::Chatty, 8}, {Arch::Donor, 10}, {Arch::Romantic, 12},
                              {Arch::Troll, 15}, {Arch::Boaster, 20}, {Arch::Mentor, 25}, {Arch::Trader, 30}, {Arch::Raider, 35, 100},
                              {Arch::Explorer, 40}, {Arch::Whiner, 45, 50}, {Arch::Strategist, 50}, {Arch::Silent, 120, 60},
                              {Arch::Paranoid, 240, 150}};

const Manner& manner_of(const Record& captain) {
    for (const Manner& manner : MANNERS)
        if (manner.arch == BotState::arch_of(captain)) return manner;
    return MANNERS[0];
}

// The same two always give the same answer.
bool accepts(const Record& captain) {
    const Text pair = fmt("%s:%s:req", captain.text("public_id"), SocialLogic::my_id());
    return fnv1a32(pair) % 1000 >= manner_of(captain).declines;
}

const Record FRESH = frozen({{"list", List()}, {"incoming", List()}, {"outgoing", List()}, {"blocked", List()}, {"notices", List()}});

// Entries of these lists have the captain's id under `id`.
int64_t place_in(const List& requests, const Text& id) {
    for (size_t i = 0; i < requests.size(); ++i)
        if (requests.at(int64_t(i)).record().text("id") == id) return int64_t(i);
    return -1;
}

bool take_out(List requests, const Text& id) {
    bool found = false;
    for (int64_t place; (place = place_in(requests, id)) >= 0; found = true) requests.erase(place);
    return found;
}

// Captains answer when somebody next looks after their time has come.
void hear_answers() {
    Record section = SocialStore::friends();
    List waiting = section.list("outgoing");
    bool heard = false;
    for (Record request : waiting) {
        if (request.real("due") > wall::now()) continue;
        const Text id = request.text("id");
        waiting.remove(request);
        heard = true;
        const Record captain = SocialLogic::bot(id);
        if (captain.empty() || SocialLogic::is_blocked(id)) continue;
        const bool yes = accepts(captain);
        if (yes && !SocialLogic::is_friend(id)) section.list("list").append(id);
        section.list("notices").append(Record{{"id", id}, {"kind", yes ? "accepted" : "declined"}, {"t", request.real("due")}});
    }
    if (heard) SocialLogic::save_now();
}

List infos_of(const List& entries, Key time = "t") {
    List infos;
    for (Record entry : entries) {
        const Record captain = SocialLogic::bot(entry.text("id"));
        if (captain.empty()) continue;
        Record info = SocialLogic::info(captain);
        info.set(time, entry.real(time));
        infos.append(info);
    }
    return infos;
}

}


Record SocialStore::friends() {
    Record section = ProfileLogic::section("friends");
    heal(section, FRESH);
    return section;
}

namespace SocialLogic {

// A service gives players their number; until then there is one of their own.
Text my_id() {
    if (const Text id = ProfileLogic::public_id(); is_valid_id(id)) return id;
    Record own = SocialStore::letters().ensure_record("me");
    while (!is_valid_id(own.text("id")) || !bot(own.text("id")).empty()) own.set("id", fmt("%d", decoration().whole(100000, 999999)));
    return own.text("id");
}

Text my_nick() {
    const Text nick = ProfileLogic::nick();
    return nick.empty() ? tr("social.me.default") : nick;
}


List friends() {
    hear_answers();
    List infos;
    for (Text id : SocialStore::friends().list("list"))
        if (const Record captain = bot(id); !captain.empty()) infos.append(info(captain));
    infos.sort([](const Record& a, const Record& b) {
        if (a.flag("online") != b.flag("online")) return a.flag("online");
        return text::lower(a.text("nick")) < text::lower(b.text("nick"));
    });
    return infos;
}

List incoming() { return infos_of(SocialStore::friends().list("incoming")); }

List outgoing() {
    hear_answers();
    return infos_of(SocialStore::friends().list("outgoing"), "due");
}

List blocked() {
    List infos;
    for (Text id : SocialStore::friends().list("blocked"))
        if (const Record captain = bot(id); !captain.empty()) infos.append(info(captain));
    return infos;
}

List find(const Text& query) {
    Text wanted = text::lower(text::trim(query));
    if (text::starts(wanted, "#")) wanted = text::cut(wanted, 1);
    const Text digits = text::replace(text::replace(wanted, " ", ""), "-", "");
    if (is_valid_id(digits)) return bot(digits).empty() ? List() : List::of(info(bot(digits)));

    struct Hit { int64_t place; Text nick; Record captain; };
    std::vector<Hit> hits;
    for (Record captain : captains()) {
        const Text nick = text::lower(captain.text("nick"));
        if (const int64_t place = wanted.empty() ? -1 : text::find(nick, wanted); place >= 0) hits.push_back({place, nick, captain});
    }
    std::sort(hits.begin(), hits.end(), [](const Hit& a, const Hit& b) { return std::tie(a.place, a.nick) < std::tie(b.place, b.nick); });
    List found;
    for (size_t i = 0; i < std::min(hits.size(), MOST_FOUND); ++i) found.append(info(hits[i].captain));
    return found;
}

bool is_friend(const Text& id) { return SocialStore::friends().list("list").has(id); }
bool is_blocked(const Text& id) { return SocialStore::friends().list("blocked").has(id); }

bool has_request(const Text& id) {
    const Record section = SocialStore::friends();
    return place_in(section.list("incoming"), id) >= 0 || place_in(section.list("outgoing"), id) >= 0;
}

Text add_friend(const Text& number) {
    hear_answers();
    const Text id = text::replace(number, " ", "");
    const Record section = SocialStore::friends(), captain = bot(id);
    if (!is_valid_id(id)) return "bad_id";
    if (id == my_id()) return "self";
    if (captain.empty()) return "not_found";
    if (is_blocked(id)) return "blocked";
    if (is_friend(id)) return "already";
    if (place_in(section.list("incoming"), id) >= 0) return accept_request(id);        // the two wishes meet
    if (place_in(section.list("outgoing"), id) >= 0) return "pending";
    if (section.list("list").size() >= MAX_FRIENDS || section.list("outgoing").size() >= MAX_OUTGOING) return "limit";

    const double now = wall::now(), thinks = manner_of(captain).seconds + double(fnv1a32(id + my_id()) % 10);
    section.list("outgoing").append(Record{{"id", id}, {"t", now}, {"due", now + thinks}});
    save_now();
    return "";
}

bool cancel_request(const Text& id) {
    const bool found = take_out(SocialStore::friends().list("outgoing"), id);
    if (found) save_now();
    return found;
}

Text accept_request(const Text& id) {
    Record section = SocialStore::friends();
    List list = section.list("list");
    if (place_in(section.list("incoming"), id) < 0) return "not_found";
    if (is_blocked(id)) return "blocked";
    if (list.size() >= MAX_FRIENDS && !list.has(id)) return "limit";       // the request waits until there is room
    take_out(section.list("incoming"), id);
    if (!list.has(id)) list.append(id);
    save_now();
    return "";
}

bool decline_request(const Text& id) {
    const bool found = take_out(SocialStore::friends().list("incoming"), id);
    if (found) save_now();
    return found;
}

bool ask_for_friendship(const Text& id, double at) {
    if (bot(id).empty() || is_friend(id) || is_blocked(id) || has_request(id)) return false;
    SocialStore::friends().list("incoming").append(Record{{"id", id}, {"t", at}});
    save_now();
    return true;
}

bool remove_friend(const Text& id) {
    const bool found = SocialStore::friends().list("list").remove(id);
    if (found) save_now();
    return found;
}

Text block(const Text& id) {
    if (id == my_id()) return "self";
    if (bot(id).empty()) return "not_found";
    Record section = SocialStore::friends();
    if (!is_blocked(id)) section.list("blocked").append(id);
    section.list("list").remove(id);
    for (const char* requests : {"incoming", "outgoing"}) take_out(section.list(requests), id);
    take_out(SocialStore::letters().list("queue"), id);
    save_now();
    return "";
}

bool unblock(const Text& id) {
    const bool found = SocialStore::friends().list("blocked").remove(id);
    if (found) save_now();
    return found;
}

List take_notices() {
    hear_answers();
    Record section = SocialStore::friends();
    const List notices = section.list("notices");
    if (notices.empty()) return notices;
    section.set("notices", List());
    save_now();
    return notices;
}

}
