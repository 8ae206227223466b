// What a clan is: the catalogue, the checks before one is founded, and what can be asked about the player's own.
#include "base/catalogue.h"
#include "base/palette.h"
#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/Ranks.h"
#include "rules/united/UnitedLogic.h"

#include <algorithm>

namespace {

constexpr std::array RANKS{"leader", "officer", "diplomat", "quartermaster", "member"};

Catalogue clans("data/united.json");

struct Accent { const char* token; Colour colour; };
constexpr Accent ACCENTS[] = {{"cyan", palette::CYAN}, {"lime", palette::LIME}, {"lilac", palette::LILAC}, {"cosmic", palette::COSMIC},
                              {"orange", palette::ORANGE}, {"magenta", palette::MAGENTA}, {"muted", palette::MUTED}};

struct Bounds {
    int64_t least, most;
    bool hold(const Text& text) const { return int64_t(text::length(text)) >= least && int64_t(text::length(text)) <= most; }
};
Bounds name_bounds() { return {clans().whole("name_min", 3), clans().whole("name_max", 24)}; }
Bounds tag_bounds() { return {clans().whole("tag_min", 3), clans().whole("tag_max", 5)}; }

}


int64_t Ranks::of(const Text& role) { return std::find(RANKS.begin(), RANKS.end(), role) - RANKS.begin(); }

bool Ranks::may(const Text& role, const Text& right) { return row_with(role, clans().list("roles")).list("rights").has(right); }

Captain Ranks::captain_called(const Text& nick) {
    if (!UnitedLogic::is_local() || nick == UnitedLogic::my_nick()) return {};
    for (const Captain& captain : SocialLogic::captains())
        if (captain.nick == nick) return captain;
    return {};
}

List Ranks::seats() { return UnitedLogic::current().list("members"); }

Ranks::Seat Ranks::seat_of(const Text& nick) {
    for (Seat seat : seats())
        if (seat.nick() == nick) return seat;
    return Value();
}

namespace UnitedLogic {

List emblems() { return clans().list("emblems"); }
List accents() { return clans().list("accents"); }
Record cost() { return clans().record("cost"); }

Government government(const Text& id) {
    const Record row = row_with(id, clans().list("governments"));
    if (row.missing()) return {.name = tr("ui.united.gov_label"), .about = tr("ui.united.gov_label"), .accent = palette::CYAN};
    return {id, tr(row.text("name_key")), tr(row.text("desc_key")), tr(row.record("bonus").text("key")),
            tr(row.record("malus").text("key")), accent_color(row.text("accent"))};
}

Role role(const Text& id) {
    const Record row = row_with(id, clans().list("roles"));
    return {row.text("id"), tr(row.text("name_key", "ui.united.role.member")), row.text("emoji", "user"), accent_color(row.text("accent"))};
}

template <class Thing> std::vector<Thing> all_of(const char* list, Thing (*named)(const Text&)) {
    std::vector<Thing> all;
    for (Record row : clans().list(list)) all.push_back(named(row.text("id")));
    return all;
}
std::vector<Government> governments() { return all_of("governments", government); }
std::vector<Role> roles() { return all_of("roles", role); }

Colour accent_color(const Text& token) {
    for (const Accent& accent : ACCENTS)
        if (token == accent.token) return accent.colour;
    return palette::CYAN;
}


Text name_error(const Text& name) { return ProfileLogic::check_name(name, name_bounds().least, name_bounds().most); }

Text tag_error(const Text& tag) {
    const Text letters = text::upper(text::trim(tag));
    const std::string_view view = letters;
    const bool plain = std::all_of(view.begin(), view.end(), [](char letter) { return letter >= 'A' && letter <= 'Z'; });
    return plain && tag_bounds().hold(letters) ? "" : "tag";
}

Text check_create(const Charter& charter) {
    if (has_united()) return "have";
    if (const Text error = name_error(charter.name); !error.empty()) return error;
    if (const Text error = tag_error(charter.tag); !error.empty()) return error;
    if (!emblems().has(charter.emblem)) return "emblem";
    if (!accents().has(charter.accent)) return "accent";
    if (government(charter.government).id.empty()) return "gov";
    return Sim::can_afford(cost()) ? "" : "funds";
}

Text error_text(const Text& code) {
    if (code.empty()) return "";
    const Text words = tr("ui.united.err." + code);
    if (code == "full") return fmt(words, MAX_MEMBERS);
    const Bounds bounds = code == "tag" ? tag_bounds() : name_bounds();
    return code == "tag" || code == "name_len" ? fmt(words, bounds.least, bounds.most) : words;
}


Record current() { return Sim::state().record("united"); }
bool has_united() { return !current().empty(); }
bool is_local() { return text::starts(current().text("id"), "L"); }

Clan clan() {
    const Record saved = current();
    return {saved.text("name"), saved.text("tag"), saved.text("emblem"), Colour::from(saved.text("accent"), palette::CYAN),
            government(saved.text("government")), saved.real("created_at"), saved.record("treasury")};
}

std::vector<Member> members() {
    List ranked = Ranks::seats().shallow_copy();
    ranked.sort([](const Ranks::Seat& a, const Ranks::Seat& b) {
        return std::pair(Ranks::of(a.role()), a.since()) < std::pair(Ranks::of(b.role()), b.since());
    });
    std::vector<Member> members;
    for (Ranks::Seat seat : ranked) members.push_back({seat.nick(), seat.role(), Ranks::captain_called(seat.nick()).id});
    return members;
}

// In the clan the player keeps the name under which they came.
Text my_nick() { return current().text("me", SocialLogic::my_nick()); }

Text role_of(const Text& nick) { return Ranks::seat_of(nick).role(); }

bool can(const Text& right) { return Ranks::may(role_of(my_nick()), right); }

Text invite_code() { return current().text("tag") + "#" + current().text("id"); }

std::vector<Captain> listeners() {
    std::vector<Captain> awake;
    for (Ranks::Seat seat : Ranks::seats()) {
        const Captain captain = Ranks::captain_called(seat.nick());
        if (!captain.empty() && SocialLogic::is_online(captain)) awake.push_back(captain);
    }
    return awake;
}

}
