// The Nexus and the fortresses: sites of stages, stages of nodes, taken one assault at a time.
// Owner of the section `nexus`. Its changes are announced as "mega".
#pragma once
#include "base/geometry.h"
#include "rules/core/Clock.h"
#include "rules/mega/MegaLogic.h"

namespace NexusLogic {

// Holders are the same, and so is the fleet that comes for them.
using MegaLogic::DORMANT, MegaLogic::PLAYER, MegaLogic::attack_power, MegaLogic::owner_color;

inline constexpr const char* SITE_NEXUS = "nexus";
inline constexpr const char* ASSAULT_KIND = "nexus_assault";
inline constexpr int64_t FORT_SALT = 20056;            // in the seed of fortress systems

Catalogue& catalogue();                                // tests replace it
Record cfg(const Text& kind);                          // of "nexus" or "fortress"
List stages(const Text& kind);
Text kind_of_site(const Text& site);

// A small structure that circles the artificial sun. Lengths are shares of the radius of the innermost orbit.
struct Micro {
    Colour color = Colour::hex(0xffffff);
    double frac = 0, speed = 0, phase = 0;             // frac: of its orbit; speed: radians a second
};
int64_t micro_count();
const Micro& micro(int64_t i);                         // a white one in the sun when there is none
Colour micro_color(int64_t i);
double micro_frac(int64_t i);
double micro_angle(int64_t i, double t);
Vec2 micro_pos(int64_t i, double t);
double sun_frac();
int64_t planet_count_nexus();
List planet_phases(double base, int64_t n = 3);
double base_phase(int64_t seed_value);

void annotate_shared(const List& systems);
struct Site {
    Text id;
    int64_t system = -1, ordinal = 0;                  // ordinal: among the fortresses
    bool shared = false;                               // the Nexus stands beside a star that was there before it

    bool empty() const { return id.empty(); }
    bool nexus() const { return id == SITE_NEXUS; }
};
const std::vector<Site>& sites();                      // the Nexus first
const Site& get_site(const Text& id);                  // empty when there is none
const Site& at_system(int64_t i);                      // never generates a system: the generator asks it
const Site& nexus_site();
const Site& known_at(int64_t i);                       // empty also when nobody knows of it
Text site_key(const Text& id);                         // of its name's text
Text site_name(const Text& id);

struct Node {
    Text id, site, stage_id;
    int64_t stage = 0, idx = 0, count = 1;             // count: of its stage
    bool last = false;                                 // its stage is
    double strength = 0, assault_hours = 2, weaken = 1;        // weaken: what its fall leaves of those of later stages
    Record bonus = {}, stage_reward = {};
    int64_t planet = -1, tether = -1;                  // of a fortress: where it stands
    int64_t from = -1, to = -1;                        // the planets that its tether joins

    bool empty() const { return id.empty(); }
    bool nexus() const { return site == SITE_NEXUS; }
};
struct NodeId {
    Text site, kind, stage_id;
    int64_t idx = -1;

    bool empty() const { return site.empty(); }
};
Text node_id(const Text& site, const Text& stage_id, int64_t idx);
const Node& node_def(const Text& id);                  // empty when there is none
int64_t star_of(const Text& id);                       // of a node or a megastructure; -1 when there is neither
std::vector<Node> site_nodes(const Text& site);
std::vector<Node> stage_nodes(const Text& site, int64_t stage);

Record section();
Record holder(const Text& id);                         // {owner, strength, since}
Text owner(const Text& id);
bool is_player(const Text& id);
int64_t held_in_stage(const Text& site, int64_t stage);
int64_t held_total(const Text& site);
bool stage_open(const Text& site, int64_t stage);
bool stage_done(const Text& site, int64_t stage);
bool site_complete(const Text& site);
double defender_strength(const Text& id);
double bonus(const Text& name);
Record bonuses();
List bonus_lines(const Text& id);
bool nexus_unlocked();
bool is_known(const Text& site);
std::vector<Site> known_sites();
void reveal(const Text& site);
void reveal_all();
void reveal_fortress();                                // the nearest one, for a player who knows of none

bool shielded(const Text& id);
Clock::Task active_assault();
Clock::Task assault_task_of(const Text& id);
bool site_under_assault(const Text& site);
Text check_assault(const Text& id);
double win_chance(const Text& id);
double assault_seconds(const Text& id);
Clock::Task start_assault(const Text& id, double roll_override = -1, const Text& pid = PLAYER);      // pid: whose part in it is noted
std::vector<MegaLogic::Event> log_of(const Text& id, size_t limit = 4);
Text node_name(const Text& id);
void advance();                                        // settles whole hours
double counter_strength(const Text& id, int64_t hour_index);

// Whoever holds the whole Nexus holds control.
Record control_bonuses();
List control_lines();
bool control_held();
List titles();
struct Stage {
    Text id;
    int64_t held = 0, total = 0;                       // nodes
    bool open = false, done = false;
};
std::vector<Stage> progress(const Text& site);
Record rewards_won(const Text& site);                  // all that its stages paid when they fell
void debug_capture(const Text& site, int64_t n);

}
