// The player among captains: friends, requests, and those whom the player doesn't want to hear.
#include "base/clock.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/chat/ChatLogic.h"
#include "rules/core/healing.h"
#include "rules/profile/Net.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/social/SocialNet.h"
#include "rules/social/SocialStore.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr size_t MOST_FOUND = 30, MAX_BLOCKED = 200;   // players; captains can all be blocked

// How long captains think about a request, and how many in a thousand players they turn down.
struct Manner { Arch arch; double seconds; int64_t declines = 20; };
constexpr Manner MANNERS[] = {{Arch::Any, 30}, {Arch::Newbie, 6}, {Arch::Chatty, 8}, {Arch::Donor, 10}, {Arch::Romantic, 12},
                              {Arch::Troll, 15}, {Arch::Boaster, 20}, {Arch::Mentor, 25}, {Arch::Trader, 30}, {Arch::Raider, 35, 100},
                              {Arch::Explorer, 40}, {Arch::Whiner, 45, 50}, {Arch::Strategist, 50}, {Arch::Silent, 120, 60},
                              {Arch::Paranoid, 240, 150}};

const Manner& manner_of(const Captain& captain) {
    for (const Manner& manner : MANNERS)
        if (manner.arch == captain.arch) return manner;
    return MANNERS[0];
}

// The same two always give the same answer.
bool accepts(const Captain& captain) {
    const Text pair = fmt("%s:%s:req", captain.id, SocialLogic::my_id());
    return fnv1a32(pair) % 1000 >= manner_of(captain).declines;
}

const Record FRESH = frozen({{"list", List()}, {"incoming", List()}, {"outgoing", List()}, {"blocked", List()}, {"notices", List()}});

bool take_out(List requests, const Text& id) {
    const size_t before = requests.size();
    for (Record request : requests)
        if (request.text("id") == id) requests.remove(request);
    return requests.size() < before;
}

bool saved(bool changed) {
    if (changed) SocialLogic::save_now();
    return changed;
}

// Captains come first, then other players.
List both(const List& captains, const List& players) {
    List all = captains.shallow_copy();
    for (const Value& player : players) all.append(player);
    return all;
}

People people_of(const List& ids) {
    People people;
    for (Text id : ids)
        if (Person person = SocialLogic::person(id); !person.empty()) people.push_back(std::move(person));
    return people;
}

// Ids of those who have asked, or were.
List ids_of(const List& requests, const Record& players) {
    List ids;
    for (Record request : requests) ids.append(request.get("id"));
    for (auto [id, number] : players) ids.append(id);
    return ids;
}

// A number may be written with blanks, hyphens and a # before it.
Text search_key(const Text& query) {
    Text wanted = text::lower(text::trim(query));
    if (text::starts(wanted, "#")) wanted = text::cut(wanted, 1);
    const Text digits = text::replace(text::replace(wanted, " ", ""), "-", "");
    return SocialLogic::is_valid_id(digits) ? digits : text::trim(wanted);
}

List all_friends() { return both(SocialStore::friends().ids(), SocialNet::friends()); }
List all_incoming() { return ids_of(SocialStore::friends().incoming(), SocialNet::incoming()); }
List all_outgoing() { return ids_of(SocialStore::friends().outgoing(), SocialNet::outgoing()); }

}


SocialStore::Friends SocialStore::friends() {
    Record section = ProfileLogic::section("friends");
    heal(section, FRESH);
    return section;
}

void SocialStore::hear_answers() {
    SocialStore::Friends known = SocialStore::friends();
    List waiting = known.outgoing();
    bool heard = false;
    for (Record request : waiting) {
        if (!SocialStore::has_come(request.real("due"))) continue;
        const Text id = request.text("id");
        waiting.remove(request);
        heard = true;
        const Captain& captain = SocialLogic::bot(id);
        if (captain.empty() || SocialLogic::is_blocked(id)) continue;
        const FriendNews::Kind answer = accepts(captain) ? FriendNews::Kind::Accepted : FriendNews::Kind::Declined;
        if (answer == FriendNews::Kind::Accepted && !SocialLogic::is_friend(id)) known.ids().append(id);
        known.notices().append(Record{{"id", id}, {"kind", word_of(answer)}, {"t", request.real("due")}});
    }
    if (heard) SocialLogic::save_now();
}

namespace SocialLogic {

// A service gives players their number; until then there is one of their own.
Text my_id() {
    if (const Text id = ProfileLogic::public_id(); is_valid_id(id)) return id;
    Record own = SocialStore::letters().ensure_record("me");
    while (!is_valid_id(own.text("id")) || !bot(own.text("id")).empty()) own.set("id", fmt("%d", decoration().whole(100000, 999999)));
    return own.text("id");
}

Person person(const Text& id) {
    const Captain& captain = bot(id);
    return captain.empty() ? SocialNet::info(id) : info(captain);
}

Text my_nick() {
    const Text nick = ProfileLogic::nick();
    return nick.empty() ? tr("social.me.default") : nick;
}

// As long as the game is to be had nowhere, a number leads to nobody.
Text invite_text() {
    const Text page = ChatLogic::download_page();
    return page.empty() ? tr("social.invite.plain") : fmt(tr("social.invite.text"), my_id(), page);
}


People friends() {
    People friends = people_of(all_friends());
    std::stable_sort(friends.begin(), friends.end(), [](const Person& a, const Person& b) {
        return a.online != b.online ? a.online : text::lower(a.nick) < text::lower(b.nick);
    });
    return friends;
}

People incoming() { return people_of(all_incoming()); }

People outgoing() {
    People asked = people_of(all_outgoing());
    for (Person& person : asked) person.due = row_with(person.public_id, SocialStore::friends().outgoing()).real("due");
    return asked;
}

People blocked() { return people_of(both(SocialStore::friends().blocked(), SocialNet::blocked())); }

void ask_around(const Text& query) { SocialNet::search(search_key(query)); }

People find(const Text& query) {
    const Text wanted = search_key(query);
    const List players = SocialNet::found(wanted);
    if (is_valid_id(wanted)) return people_of(bot(wanted).empty() ? players : List::of(wanted));

    struct Hit {
        int64_t place;
        Text nick, id;
        bool operator<(const Hit& other) const { return std::tie(place, nick) < std::tie(other.place, other.nick); }
    };
    std::vector<Hit> hits;
    for (const Captain& captain : captains()) {
        const Text nick = text::lower(captain.nick);
        const int64_t place = wanted.empty() ? -1 : text::find(nick, wanted);
        if (place >= 0) hits.push_back({place, nick, captain.id});
    }
    for (Text id : players) {
        const Text nick = text::lower(person(id).nick);
        hits.push_back({std::max<int64_t>(0, text::find(nick, wanted)), nick, id});
    }
    std::stable_sort(hits.begin(), hits.end());
    List found;
    for (size_t i = 0; i < std::min(hits.size(), MOST_FOUND); ++i) found.append(hits[i].id);
    return people_of(found);
}

bool is_friend(const Text& id) { return SocialStore::friends().ids().has(id) || SocialNet::friends().has(id); }
bool is_blocked(const Text& id) { return SocialStore::friends().blocked().has(id) || SocialNet::blocked().has(id); }
bool has_request(const Text& id) { return all_incoming().has(id) || all_outgoing().has(id); }

Text add_friend(const Text& number) {
    SocialStore::hear_answers();
    const Text id = text::replace(number, " ", "");
    const Captain& captain = bot(id);
    if (!is_valid_id(id)) return "bad_id";
    if (id == my_id()) return "self";
    if (person(id).empty() || (captain.empty() && !Net::mp::active())) return "not_found";
    if (is_blocked(id)) return "blocked";
    if (is_friend(id)) return "already";
    if (all_incoming().has(id)) return accept_request(id);             // the two wishes meet
    if (all_outgoing().has(id)) return "pending";
    if (all_friends().size() >= MAX_FRIENDS || all_outgoing().size() >= MAX_OUTGOING) return "limit";
    if (captain.empty()) {
        SocialNet::request_friend(id);
        return "";
    }

    const double now = wall::now(), thinks = manner_of(captain).seconds + double(fnv1a32(id + my_id()) % 10);
    SocialStore::friends().outgoing().append(Record{{"id", id}, {"t", now}, {"due", now + thinks}});
    save_now();
    return "";
}

bool cancel_request(const Text& id) {
    if (SocialNet::cancel_request(id)) return true;
    return saved(take_out(SocialStore::friends().outgoing(), id));
}

Text accept_request(const Text& id) {
    SocialStore::Friends known = SocialStore::friends();
    List list = known.ids();
    if (!all_incoming().has(id)) return "not_found";
    if (is_blocked(id)) return "blocked";
    if (all_friends().size() >= MAX_FRIENDS && !list.has(id)) return "limit";          // the request waits until there is room
    if (SocialNet::answer_request(id, true)) return "";
    take_out(known.incoming(), id);
    if (!list.has(id)) list.append(id);
    save_now();
    return "";
}

bool decline_request(const Text& id) {
    if (SocialNet::answer_request(id, false)) return true;
    return saved(take_out(SocialStore::friends().incoming(), id));
}

bool ask_for_friendship(const Text& id, double at) {
    if (bot(id).empty() || is_friend(id) || is_blocked(id) || has_request(id)) return false;
    SocialStore::friends().incoming().append(Record{{"id", id}, {"t", at}});
    save_now();
    return true;
}

bool remove_friend(const Text& id) {
    if (SocialNet::remove_friend(id)) return true;
    return saved(SocialStore::friends().ids().remove(id));
}

Text block(const Text& id) {
    if (id == my_id()) return "self";
    if (bot(id).empty()) {
        if (person(id).empty() || !Net::mp::active()) return "not_found";
        if (SocialNet::blocked().size() >= MAX_BLOCKED) return "limit";
        SocialNet::block(id);
        return "";
    }
    SocialStore::Friends known = SocialStore::friends();
    if (!is_blocked(id)) known.blocked().append(id);
    known.ids().remove(id);
    for (const List& requests : {known.incoming(), known.outgoing(), SocialStore::letters().queue()}) take_out(requests, id);
    save_now();
    return "";
}

bool unblock(const Text& id) {
    if (SocialNet::unblock(id)) return true;
    return saved(SocialStore::friends().blocked().remove(id));
}

std::vector<FriendNews> take_notices() {
    SocialStore::hear_answers();
    Net::mp::touch_social();
    SocialStore::Friends known = SocialStore::friends();
    std::vector<FriendNews> notices;
    for (Record notice : known.notices())
        notices.push_back({notice.text("id"), named(notice.text("kind"), FriendNews::Kind::Declined), {}});
    if (!notices.empty()) {
        known.set("notices", List());
        save_now();
    }
    for (FriendNews& notice : SocialNet::take_notices()) notices.push_back(std::move(notice));
    return notices;
}

}
