// The player's clan: founding or joining one, who sits in it and who may do what. Owner of the section `united`.
//
// A clan that a backend knows lives there, too. One founded without it lives in the game alone, and captains sit in it.
#pragma once
#include "base/colour.h"
#include "base/values.h"

#include <functional>

namespace UnitedLogic {

constexpr int64_t MAX_MEMBERS = 50;

// What a clan can be, from data/united.json.
List emblems();
List accents();
List governments();
List roles();
Record government(const Text& id);
Record role(const Text& id);
Record cost();
Colour accent_color(const Text& token);                // cyan for one that there isn't


// Refusals are codes of `ui.united.err`, "" when there is none.
struct Charter { Text name, tag, emblem = "united", accent = "orange", government = "meritocracy"; };
Text name_error(const Text& name);
Text tag_error(const Text& tag);
Text check_create(const Charter& charter);
Text error_text(const Text& code);


// {id, name, tag, emblem, accent: "#rrggbb", government, members, treasury, created_at, me}; empty without a clan.
Record current();
bool has_united();
bool is_local();                                       // no backend knows it
List members();                                        // {nick, role, joined, user_id}, by rank, then by time
Text my_nick();
Text role_of(const Text& nick);
bool can(const Text& right);                           // "set_role", "mute", "invite", "rename"
Text invite_code();
Record captain_called(const Text& nick);               // of the members whom the game plays
List listeners();                                      // those of them who are on watch and may speak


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
List guests();                                         // who would come
Text invite(const Text& captain_id);
Text check_expel(const Text& nick);
Text expel(const Text& nick);

}
