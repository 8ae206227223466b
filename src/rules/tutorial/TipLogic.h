// Which tips a player sees, and when: one at a time, only what applies now, and never in the way of anything else.
// Owner of the section `tips`, and of the preferences of tips and tour.
#pragma once
#include "base/colour.h"
#include "rules/missions/MissionLogic.h"

namespace TipLogic {

using MissionLogic::Condition;

constexpr double TOUR_SKIP_AFTER = 600;    // seconds of game time; whoever plays longer is not offered the tour

// A page of the strip under the top bar. The mission's has its kind as its id.
struct Page {
    enum Kind : unsigned char { Mission, Tip };

    Kind kind = Mission;
    Text id;
    friend bool operator==(const Page&, const Page&) = default;
};

struct Tip {
    Text id, title_key, text_key;
    Text real_key;                         // of a fact of real science; "" for none
    Text icon;
    Colour accent;
    int64_t priority = 0;
    Condition trigger;
};

// Catalogue.
Catalogue& catalogue();                    // data/tips.json; tests replace it
const std::vector<Tip>& all_tips();
const Tip& tip(const Text& id);

// What the player has read and wants.
Record ensure();
bool is_enabled();
bool real_enabled();                       // facts of real science with the tips
void set_enabled(bool on);
void set_real_enabled(bool on);
bool is_seen(const Text& id);
List seen_ids();
void mark_seen(const Text& id);
void reset();
bool is_collapsed(bool unless_stored = false);
void set_collapsed(bool on);

// The guided tour.
extern bool tour_active;                   // others wait with windows and notices meanwhile
bool tour_done();
void set_tour_done(bool on);
void tour_restart();
bool tour_due();

// The guide to the kinds of planets, which comes once by itself.
void mark_types_seen();
bool types_due();

// What applies now.
extern bool reveal_hold;                   // no new tip may come up
bool is_known_trigger(const Condition& trigger);
bool check_trigger(const Condition& trigger, const Text& screen);
std::vector<Tip> pending(const Text& screen);          // unread ones, the most important first
Text mission_screen(const MissionLogic::Step& step);    // where it is done; "" when that is nowhere in particular
std::vector<Page> screen_pages(const Text& screen);    // may reveal one tip more than last time

}
