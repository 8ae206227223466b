// The player's clan: founding or joining one, who sits in it and who may do what. Owner of the section `united`.
//
// A clan that a backend knows lives there, too. One founded without it lives in the game alone, and captains sit in it.
#pragma once
#include "base/colour.h"
#include "rules/social/People.h"

#include <functional>

namespace UnitedLogic {

constexpr int64_t MAX_MEMBERS = 50;

// What a clan can be, from data/united.json.
struct Government { Text id, name, about, bonus, malus; Colour accent; };
struct Role { Text id, name, icon; Colour accent; };
List emblems();
List accents();
std::vector<Government> governments();
std::vector<Role> roles();
Government government(const Text& id);                 // without an id when there is none
Role role(const Text& id);
Record cost();
Colour accent_color(const Text& token);                // cyan for one that there isn't


// Refusals are codes of `ui.united.err`, "" when there is none.
struct Charter { Text name, tag, emblem = "united", accent = "orange", government = "meritocracy"; };
Text name_error(const Text& name);
Text tag_error(const Text& tag);
Text check_create(const Charter& charter);
Text error_text(const Text& code);


struct Clan {
    Text name, tag, emblem;
    Colour colour;
    Government government;
    double since = 0;
    Record treasury;                                   // resource -> amount
};
struct Member {
    Text nick, role;
    Text captain;                                      // its number when the game plays it
};

// As it is saved: {id, name, tag, emblem, accent: "#rrggbb", government, members, treasury, created_at, me}; empty without a clan.
Record current();
Clan clan();
bool has_united();
bool is_local();                                       // no backend knows it
std::vector<Member> members();                         // by rank, then by time
Text my_nick();
Text role_of(const Text& nick);
bool can(const Text& right);                           // "set_role", "mute", "invite", "rename"
Text invite_code();
std::vector<Captain> listeners();                      // those of them who are on watch


// With a backend these ask it, and answer later.
using Done = std::function<void(const Text& error)>;

void create(const Charter& charter, const Done& done);
void join(const Text& code, const Done& done);
void set_role(const Text& nick, const Text& role, const Done& done);
void mute(const Text& nick, int64_t minutes, const Done& done);        // 0 lets them speak again
Text check_mute(const Text& nick);
double muted_left(const Text& nick);                   // seconds of the game
void leave(const Done& done);

// Captains sit in a clan of this game alone. Friends come when they are asked, unless their heart is with the story clan.
People guests();                                       // who would come
Text invite(const Text& captain_id);
Text check_expel(const Text& nick);
Text expel(const Text& nick);

}
