// Who comes into the player's clan, what becomes of them there, and who goes.
#include "base/clock.h"
#include "base/text.h"
#include "rules/chat/ChatLogic.h"
#include "rules/core/Sim.h"
#include "rules/profile/Net.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/Ranks.h"
#include "rules/united/UnitedLogic.h"

namespace UnitedLogic {

namespace {

constexpr size_t LONGEST_FOREIGN_TEXT = 48;            // letters of what a backend tells
constexpr int64_t DAY = 24 * 60;                       // minutes

using Accepted = std::function<void(const Record& data)>;

// The answer for a game that the player has left meanwhile is dropped.
void ask(const Text& name, const Record& parameters, const Done& done, const Accepted& accepted) {
    Net::client::rpc_call(name, parameters, [done, accepted, game = Sim::state()](const Net::Reply& result) {
        if (!game.same(Sim::state())) return;
        const Record data = result.record("data");
        if (!result.ok() || !data.flag("ok", true)) return done("rpc");
        accepted(data);
    });
}

// Nobody needs to wait for what only the backend has to know.
void tell(const Text& name, const Record& parameters) { Net::client::rpc_call(name, parameters, [](const Record&) {}); }

bool asks_backend() { return Net::online() && !is_local(); }

Text id_of(const Value& id) { return id.is_number() ? fmt("%d", id.whole()) : text::clean(id.text(), LONGEST_FOREIGN_TEXT); }

Record empty_treasury() {
    Record treasury;
    for (const char* id : Sim::RESOURCES) treasury.set(id, 0);
    return treasury;
}

void keep(const Record& clan) {
    Sim::state().set("united", clan);
    Sim::state_changed("united");
}

// In the chat captains go by their number.
Text speaker(const Text& nick) {
    const Text captain = Ranks::captain_called(nick).id;
    return captain.empty() ? nick : captain;
}

Text settle(const Text& id, const Charter& charter, const Colour& colour, const List& members, const Record& treasury, int64_t since) {
    const Text me = my_nick();
    keep({{"id", id}, {"name", charter.name}, {"tag", charter.tag}, {"emblem", charter.emblem}, {"accent", "#" + colour.to_hex()},
          {"government", charter.government}, {"members", members}, {"treasury", treasury}, {"created_at", since}, {"me", me}});
    return "";
}

Text found(Charter charter, const Text& server_id) {
    if (const Text error = check_create(charter); !error.empty()) return error;
    if (!Sim::spend(cost())) return "funds";
    const auto now = int64_t(wall::now());
    charter.name = text::trim(charter.name);
    charter.tag = text::upper(text::trim(charter.tag));
    return settle(server_id.empty() ? fmt("L%d", now % 1000000) : server_id, charter, accent_color(charter.accent),
                  List::of(Record{{"nick", my_nick()}, {"role", "leader"}, {"joined", now}}), empty_treasury(), now);
}

// Of what others say only what has the right shape is believed.
List foreign_members(const List& told) {
    List members, nicks;
    for (Record one : told) {
        const Text nick = text::trim(text::clean(one.text("nick"), LONGEST_FOREIGN_TEXT));
        if (nick.empty() || nicks.has(nick) || int64_t(members.size()) == MAX_MEMBERS) continue;
        nicks.append(nick);
        const Text role = one.text("role");
        members.append(Record{{"nick", nick}, {"role", UnitedLogic::role(role).id.empty() ? Text("member") : role},
                              {"joined", one.whole("joined")}, {"user_id", id_of(one.get("user_id"))}});
    }
    return members;
}

Text adopt(const Record& told) {
    const Text id = id_of(told.get("id"));
    const List members = foreign_members(told.list("members"));
    if (has_united()) return "have";
    if (id.empty() || text::starts(id, "L") || members.empty()) return "rpc";

    Record treasury = empty_treasury();
    for (auto [resource, none] : treasury) treasury.set(resource, std::max(0.0, told.record("treasury").real(resource)));
    const Text tag = told.text("tag"), emblem = told.text("emblem");
    const Charter charter = {.name = text::clean(told.text("name"), LONGEST_FOREIGN_TEXT),
                             .tag = tag_error(tag).empty() ? text::upper(text::trim(tag)) : Text("???"),
                             .emblem = emblems().has(emblem) ? emblem : Text("united"),
                             .government = text::clean(told.text("government"), LONGEST_FOREIGN_TEXT)};
    return settle(id, charter, Colour::from(told.text("accent"), accent_color("cyan")), members, treasury, told.whole("created_at"));
}

Text check_role(const Text& nick, const Text& role) {
    if (!has_united()) return "none";
    if (!can("set_role")) return "perm";
    if (role == "leader" || UnitedLogic::role(role).id.empty()) return "role";
    if (Ranks::seat_of(nick).missing()) return "not_found";
    return role_of(nick) == "leader" ? "role" : "";
}

Text give_role(const Text& nick, const Text& role) {
    if (const Text error = check_role(nick, role); !error.empty()) return error;
    Ranks::seat_of(nick).set("role", role);
    Sim::state_changed("united");
    return "";
}

Text check_over(const Text& nick, const Text& right) {
    if (!has_united()) return "none";
    if (!can(right)) return "perm";
    if (Ranks::seat_of(nick).missing()) return "not_found";
    if (nick == my_nick()) return "self";
    return Ranks::of(role_of(nick)) <= Ranks::of(role_of(my_nick())) ? "rank" : "";
}

}


void create(const Charter& charter, const Done& done) {
    const Text refusal = check_create(charter);
    if (!refusal.empty() || !Net::online()) return done(refusal.empty() ? found(charter, "") : refusal);

    const Record told{{"p_name", text::trim(charter.name)}, {"p_tag", text::upper(text::trim(charter.tag))}, {"p_emblem", charter.emblem},
                      {"p_accent", "#" + accent_color(charter.accent).to_hex()}, {"p_government", charter.government}};
    ask("united_create", told, done, [charter, done](const Record& data) {
        const Text id = id_of(data.get("id")), error = found(charter, id);
        if (!error.empty()) tell("united_leave", {{"p_united_id", id}});       // nobody is left behind there
        done(error);
    });
}

void join(const Text& code, const Done& done) {
    const Text letters = text::trim(code);
    if (letters.empty() || !Net::online()) return done(letters.empty() ? "code" : "offline");
    ask("united_join", {{"p_code", letters}}, done, [done](const Record& data) {
        const Record told = data.record("united");
        const Text error = adopt(told);
        if (!error.empty()) tell("united_leave", {{"p_united_id", told.get("id")}});
        done(error);
    });
}

void set_role(const Text& nick, const Text& role, const Done& done) {
    const Text error = check_role(nick, role);
    if (!error.empty() || !asks_backend()) return done(error.empty() ? give_role(nick, role) : error);
    ask("united_set_role", {{"p_united_id", current().text("id")}, {"p_target_nick", nick}, {"p_role", role}}, done,
        [=](const Record&) { done(give_role(nick, role)); });
}


Text check_mute(const Text& nick) { return check_over(nick, "mute"); }

double muted_left(const Text& nick) { return ChatLogic::mute_left(speaker(nick), "united"); }

// The player has their quiet at once. That the others may not have it is told.
void mute(const Text& nick, int64_t minutes, const Done& done) {
    Text error = check_mute(nick);
    if (error.empty() && (minutes < 0 || minutes > DAY)) error = "minutes";
    if (!error.empty()) return done(error);

    if (minutes > 0) ChatLogic::mute(speaker(nick), minutes, "united");
    else ChatLogic::unmute(speaker(nick), "united");
    const Text account = Ranks::seat_of(nick).text("user_id");
    if (!asks_backend() || account.empty()) return done("");

    auto answered = [done, game = Sim::state()](const Net::Reply& result) {
        if (game.same(Sim::state())) done(result.ok() && result.record("data").flag("ok", true) ? "" : "mute_here");
    };
    if (minutes > 0) Net::sync::mute_player(account, minutes, "", answered);
    else Net::sync::unmute_player(account, answered);
}


// A backend is asked first, and may refuse.
void leave(const Done& done) {
    if (!has_united()) return done("none");
    auto go = [done] {
        ChatLogic::unmute(my_nick(), "united");
        ChatLogic::forget("united");                   // the next clan has its own talk
        keep({});
        done("");
    };
    if (!asks_backend()) return go();
    ask("united_leave", {{"p_united_id", current().text("id")}}, done, [go](const Record&) { go(); });
}


People guests() {
    People coming;
    if (!is_local() || !can("invite")) return coming;
    for (const Person& person : SocialLogic::friends()) {
        const bool free = SocialLogic::bot(person.public_id).joins_clan == Captain::NEVER;
        if (free && Ranks::seat_of(person.nick).missing()) coming.push_back(person);
    }
    return coming;
}

Text invite(const Text& captain_id) {
    if (!has_united()) return "none";
    if (!can("invite")) return "perm";
    if (int64_t(Ranks::seats().size()) >= MAX_MEMBERS) return "full";
    for (const Person& person : guests()) {
        if (person.public_id != captain_id) continue;
        Ranks::seats().append(Record{{"nick", person.nick}, {"role", "member"}, {"joined", int64_t(wall::now())}});
        Sim::state_changed("united");
        return "";
    }
    return "not_found";
}

Text check_expel(const Text& nick) { return is_local() ? check_over(nick, "set_role") : Text(has_united() ? "perm" : "none"); }

Text expel(const Text& nick) {
    if (const Text error = check_expel(nick); !error.empty()) return error;
    ChatLogic::unmute(speaker(nick), "united");
    Ranks::seats().remove(Ranks::seat_of(nick));
    Sim::state_changed("united");
    return "";
}

}
