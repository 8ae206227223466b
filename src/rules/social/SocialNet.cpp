#include "rules/social/SocialNet.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/text.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/Net.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/rating/BoardsLogic.h"
#include "rules/social/LiveLetters.h"
#include "rules/social/SocialLogic.h"

#include <map>

namespace SocialNet {

Signal<> changed;

namespace {

constexpr double FRIENDS_EVERY = 60;
constexpr size_t LONGEST_KEY = 40;                     // of servers, portraits and titles

struct Known {
    std::map<Text, Person> cards;                      // of all players met, by number
    std::vector<FriendNews> notices;
    List friends, blocked, found;
    Record incoming, outgoing;                         // player -> request
    Text found_for, wanted;
    bool loaded = false;
    double friends_at = 0;
} people;

int64_t account = 0;                                   // grows with every reset

const OnFreshStart hook([] { reset(); });

void befriend(const Text& id) {
    if (!people.friends.has(id)) people.friends.append(id);
}

void note(const Text& id, FriendNews::Kind kind, const Text& code = {}) { people.notices.push_back({id, kind, code}); }

void tell(const Text& name, const Record& parameters) { ask(name, parameters, [](const Net::Reply&) {}); }

// The change stands already: a refusal undoes it.
void confirm(const Text& id, const Text& name, const Record& parameters, std::function<void()> undo,
             Net::Answer accepted = [](const Net::Reply&) {}) {
    changed();
    ask(name, parameters, [=](const Net::Reply& reply) {
        if (reply.error() == STALE) return;
        if (reply.ok()) accepted(reply);
        else {
            undo();
            note(id, FriendNews::Kind::Error, reply.error());
        }
        changed();
    });
}


// --- what the backend knows

// A list that doesn't come, or not as one, leaves the old one as it was.
void load(const Text& name, Key field, const Done& done, Net::Answer take) {
    ask(name, {}, [=, field = Text(field.view())](const Net::Reply& reply) {
        if (reply.brings(field)) take(reply);
        done();
    });
}

List noted(const List& cards) {
    List ids;
    for (Record card : cards)
        if (const Text id = note_card(card); !id.empty() && !ids.has(id)) ids.append(id);
    return ids;
}

void load_friends(const Done& done) {
    people.friends_at = wall::now();
    load("vantor_list_friends", "friends", done, [](const Net::Reply& reply) {
        people.friends = noted(reply.list("friends"));
        changed();
    });
}

void load_blocks(const Done& done) {
    load("vantor_list_blocks", "blocked", done, [](const Net::Reply& reply) {
        people.blocked = noted(reply.list("blocked"));
        changed();
    });
}

Record requests(const List& told, Key person) {
    Record requests;
    for (Record one : told)
        if (const Text id = note_card(one.record(person)); !id.empty() && !requests.has(id)) requests.set(id, one.whole("id"));
    return requests;
}

// A request that has gone from the list was answered: whether with yes, the friends tell.
void load_requests(const Done& done) {
    auto answered = std::make_shared<List>();
    auto tell_answers = [answered, done] {
        if (answered->empty()) return done();
        load_friends([answered, done] {
            for (Text id : *answered) note(id, people.friends.has(id) ? FriendNews::Kind::Accepted : FriendNews::Kind::Declined);
            changed();
            done();
        });
    };
    load("vantor_list_requests", "incoming", tell_answers, [answered](const Net::Reply& reply) {
        const Record before = people.outgoing;
        people.incoming = requests(reply.list("incoming"), "from");
        people.outgoing = requests(reply.list("outgoing"), "to");
        for (auto [id, request] : before) {
            if (people.outgoing.has(id)) continue;
            if (request.whole() > 0) answered->append(id);
            else people.outgoing.set(id, 0);           // on its way
        }
        changed();
    });
}

// While nobody looks one call is enough, unless its numbers are new.
void compare_counters(const Done& done) {
    ask("vantor_my_profile", {}, [done](const Net::Reply& reply) {
        if (!reply.ok()) return done();
        Net::mp::note_presence();
        const bool letters = reply.whole("unread") != LiveLetters::unread();
        const Done then = letters ? Done([done] { LiveLetters::load_threads(done); }) : done;
        if (reply.whole("requests") != int64_t(people.incoming.size())) load_requests(then);
        else then();
    });
}

}


void ask(const Text& name, const Record& parameters, Net::Answer answered) {
    Net::mp::call_rpc(name, parameters, [answered = std::move(answered), asked = account](const Net::Reply& reply) {
        answered(asked == account ? reply : Net::Reply{{"ok", false}, {"error", STALE}});
    });
}

Record about(const Text& id) {
    int64_t number = 0;
    text::read_whole(id, number);
    return {{"p_public_id", number}};
}

void poll(bool in_use, double now, Done done) {
    if (!std::exchange(people.loaded, true))
        return load_blocks([done] { load_requests([done] { LiveLetters::load_threads([done] { load_friends(done); }); }); });
    if (!in_use) return compare_counters(done);

    const Done letters = [done] { LiveLetters::load_history(SocialLogic::open_peer, done); };
    const bool friends_due = now < people.friends_at || now - people.friends_at >= FRIENDS_EVERY;
    load_requests([=] { LiveLetters::load_threads(friends_due ? Done([letters] { load_friends(letters); }) : letters); });
}

void flush_outbox(double now, Done done) { LiveLetters::flush(now, std::move(done)); }

// They are looked at again by the first poll; until then something has to tell of new letters.
void apply_counters(int64_t unread) {
    if (!people.loaded) LiveLetters::expect(unread);
}

void reset() {
    ++account;
    people = {};
    LiveLetters::reset();
    changed();
}


// Of what others say only what has the right shape is believed, and nobody passes for a captain or the player.
Text note_card(const Record& told) {
    const Text id = fmt("%d", told.whole("public_id")), face = told.text("avatar");
    if (!SocialLogic::is_valid_id(id) || !SocialLogic::bot(id).empty() || id == SocialLogic::my_id()) return "";
    people.cards[id] = {.public_id = id,
                        .nick = text::clean(told.text("nick"), size_t(ProfileLogic::LONGEST_NICK)),
                        .server_name = text::clean(told.text("server_id", told.text("server")), LONGEST_KEY),
                        .title = text::clean(told.text("title"), LONGEST_KEY),
                        .avatar = AvatarLogic::light(face).empty() ? Text() : face,
                        .online = told.flag("online")};
    return id;
}

Person info(const Text& id) {
    const auto card = people.cards.find(id);
    if (card == people.cards.end()) return {};
    Person person = card->second;                      // its world and title are told by their keys
    person.title = BoardsLogic::title_text(person.title);
    person.server_name = ProfileLogic::server_name(person.server_name);
    person.is_friend = people.friends.has(id);
    person.blocked = people.blocked.has(id);
    return person;
}

const List& friends() { return people.friends; }
const List& blocked() { return people.blocked; }
const Record& incoming() { return people.incoming; }
const Record& outgoing() { return people.outgoing; }

std::vector<FriendNews> take_notices() { return std::exchange(people.notices, {}); }


void request_friend(const Text& id) {
    people.outgoing.set(id, 0);
    confirm(id, "vantor_send_friend_request", about(id), [id] { people.outgoing.erase(id); }, [id](const Net::Reply& reply) {
        if (reply.text("state") != "friends") return load_requests([] {});
        people.outgoing.erase(id);                     // they had asked, too
        people.incoming.erase(id);
        befriend(id);
        note(id, FriendNews::Kind::Accepted);
    });
}

bool answer_request(const Text& id, bool accept) {
    const int64_t request = people.incoming.whole(id);
    if (!people.incoming.erase(id)) return false;
    if (accept) befriend(id);
    confirm(id, "vantor_answer_friend_request", {{"p_request_id", request}, {"p_accept", accept}}, [id, accept] {
        if (accept) people.friends.remove(id);
        load_requests([] {});
    });
    return true;
}

bool cancel_request(const Text& id) {
    const int64_t request = people.outgoing.whole(id);
    if (!people.outgoing.erase(id)) return false;
    if (request > 0) tell("vantor_cancel_friend_request", {{"p_request_id", request}});
    changed();
    return true;
}

bool remove_friend(const Text& id) {
    if (!people.friends.remove(id)) return false;
    tell("vantor_remove_friend", about(id));
    changed();
    return true;
}

void block(const Text& id) {
    if (!people.blocked.has(id)) people.blocked.append(id);
    people.friends.remove(id);
    people.incoming.erase(id);
    people.outgoing.erase(id);
    LiveLetters::forget(id);
    confirm(id, "vantor_block_user", about(id), [id] { people.blocked.remove(id); });
}

bool unblock(const Text& id) {
    if (!people.blocked.remove(id)) return false;
    tell("vantor_unblock_user", about(id));
    changed();
    return true;
}


// Only the newest question is of interest.
void search(const Text& key) {
    if (!Net::mp::active() || text::length(key) < 2 || key == people.wanted) return;
    people.wanted = key;
    ask("vantor_find_profiles", {{"p_query", key}}, [key](const Net::Reply& reply) {
        if (key != people.wanted) return;
        people.found = noted(reply.list("results"));
        people.found_for = key;
        changed();
    });
}

List found(const Text& key) { return key == people.found_for ? people.found : List(); }

}
