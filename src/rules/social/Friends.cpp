// The player among captains: friends, requests, and those whom the player doesn't want to hear.
#include "base/clock.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/healing.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/social/SocialStore.h"

namespace {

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
    List infos;
    for (Text id : SocialStore::friends().list("list"))
        if (const Record captain = bot(id); !captain.empty()) infos.append(info(captain));
    infos.sort([](const Record& a, const Record& b) {
        if (a.flag("online") != b.flag("online")) return a.flag("online");
        return text::lower(a.text("nick")) < text::lower(b.text("nick"));
    });
    return infos;
}

List incoming() {
    List infos;
    for (Record request : SocialStore::friends().list("incoming"))
        if (const Record captain = bot(request.text("id")); !captain.empty()) infos.append(info(captain));
    return infos;
}

bool is_friend(const Text& id) { return SocialStore::friends().list("list").has(id); }
bool is_blocked(const Text& id) { return SocialStore::friends().list("blocked").has(id); }

bool has_request(const Text& id) {
    const Record section = SocialStore::friends();
    return place_in(section.list("incoming"), id) >= 0 || place_in(section.list("outgoing"), id) >= 0;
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

}
