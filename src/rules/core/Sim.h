// The game itself: the one record that is saved, with the wallet, the log and the mothership inside it.
// Before a game is started everything here does nothing and answers false, 0 or an empty record.
#pragma once
#include "base/signal.h"
#include "base/typed_record.h"
#include "rules/core/Clock.h"

#include <array>

namespace Sim {

constexpr int64_t SAVE_VERSION = 2;

inline constexpr std::array DIRECTIONS{"ship", "base", "planets", "life", "resources",
                                       "cybernetics", "ai", "hybrid", "fields", "longevity"};

inline constexpr std::array HULLS{"ring", "needle", "sphere", "cylinder", "swarm", "field"};

inline constexpr std::array ALL_RESOURCES{
    "metal", "water", "energy", "volatiles", "he3", "exotic", "plasma", "carbon", "titanium",
    "tungsten", "neodymium", "iridium", "diamond", "gems", "xenon", "composite", "magnetic_alloy",
    "superalloy", "graphene", "tritium", "biomodule", "ancient_knowledge", "tech_core",
    "dark_matter", "science"};

// What some views list first.
inline constexpr std::array RESOURCES{"metal", "water", "volatiles", "he3", "energy", "science", "exotic", "plasma"};

// Whoever changes a section of the record says so: Sim::state_changed("colonies"). "all" after a new game or a load.
extern Signal<Text> state_changed;
void income_came(const Text& section);     // says so, too. It flows all the time, and is no event
int64_t events();                          // so many up to now. Figures of all kinds may be others after each
extern Signal<Record> resources_changed;   // with the wallet itself
extern Signal<int64_t> game_started;       // with the seed; new games only


// The game.
Record state();
inline Record section(Key name) { return state().record(name); }
bool started();
int64_t seed();                            // of the running game
void new_game(int64_t seed = 0, const Text& hull = "ring");   // seed 0 takes one from the wall clock; saves nothing
void adopt(const Record& state, const Record& clock);         // a record from a file or the cloud becomes the game


// The saved game.
extern Text save_path;                     // the active slot in the player's folder
extern bool entered;                       // false while a game waits behind the lobby: a new one isn't written before
bool waits();                              // a new one does, and its time with it
extern Signal<bool> kept;                  // after each save: whether the active slot holds it. A browser may say no later

bool save(const Text& path = {});
bool autosave();                           // false also when there is nothing to save
bool load(const Text& path = {});          // false when nothing usable was found; the running game then stays
bool take_up(const Text& file);            // one that was set aside; see SaveFile
bool has_save(const Text& path = {});


// The wallet. An id of a resource that no longer exists stands for what replaced it.
bool is_resource(const Text& id);          // one of ALL_RESOURCES
double get_resource(const Text& id);
double add_resource(const Text& id, double amount, bool capped = false);   // what was applied; `capped` by free storage
bool can_afford(const Record& cost);
bool spend(const Record& cost);            // all or nothing


// The event log. Repeats within a minute become one entry with a count.
struct LogEntry : TypedRecord {
    using TypedRecord::TypedRecord;

    Text key() const { return text("key"); }               // of its text
    Record params() const { return record("params"); }
    double time() const { return real("t"); }
    int64_t times() const { return whole("n", 1); }
};

List log();                                // the newest 200 entries, oldest first
void log_event(const Text& key, const Record& params = {});
Record log_params(const LogEntry& entry);  // "type_tr" also appears translated, as "type"; `system` as its name, a node's `id` as `name`,
                                           // a record of goods as their list
Text log_pattern(const LogEntry& entry);   // its text before they are filled in
Text log_text(const LogEntry& entry);


// The mothership, and research by the ten old directions.
constexpr int64_t MAX_DISTRICT = 4;

void set_velocity(double v_over_c);
bool set_hull(const Text& hull);
bool set_skin(const Text& skin);
List vessa_skins();
List skin_ids();
Record skin_def(const Text& skin);
Clock::Task district_task(const Text& district);      // the running one, or empty
Clock::Task upgrade_district(const Text& district);   // the started task, or empty
int64_t research_level(const Text& direction);
Clock::Task start_research(const Text& direction);


// What the application tells: each may save, and sets the pace of the frames.
void start();                              // once, before the first view; a new game or a load does it otherwise
void went_to_background();
void came_to_foreground();
void about_to_close();
bool save_on_lifecycle(bool force = false);

}
