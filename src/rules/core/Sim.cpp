#include "rules/core/Sim.h"

#include "rules/control/CaptureLogic.h"
#include "rules/core/Economy.h"
#include "rules/core/Orders.h"
#include "rules/core/Perf.h"
#include "rules/core/SaveFile.h"
#include "rules/core/SaveMigration.h"
#include "rules/core/SavedBounds.h"
#include "rules/core/SavedState.h"
#include "rules/core/Wallet.h"
#include "rules/galaxy/GalaxyLogic.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "base/terms.h"

namespace Sim {

Signal<Text> state_changed;
Signal<Record> resources_changed;
Signal<int64_t> game_started;
Signal<bool> kept;

Text save_path = "save.json";
bool entered = true;

namespace {

const OnFreshStart hook([] { entered = true; });

constexpr int64_t SEED_RANGE = 2147483647;
constexpr double LIFECYCLE_SAVE_GAP = 1;

int64_t happened = 0;
const Connection counting = state_changed.connect([] { ++happened; });         // before anybody else hears of it

struct Game {
    Record state = Record().record("none");   // refuses to be written to
    bool started = false;
    bool ready = false;                       // listens to the clock
    double saved_at = -100;                   // seconds of the program, by a lifecycle save
};

Game& game() {
    static Game one;
    return one;
}

Record fresh_ship(const Text& hull) {
    Record districts{{"habitat", 1}, {"industry", 1}, {"science", 1},   {"power", 1},  {"drive", 1},
                     {"defense", 0}, {"command", 1},  {"biosphere", 1}, {"digital", 0}};
    return {{"name", "Весса"},        {"hull", is_one_of(hull, HULLS) ? hull : Text(HULLS[0])}, {"population", 2000},
            {"districts", districts}, {"velocity_c", 0.0},                             {"skin", "forge"}};
}

Record fresh_research() {
    Record levels;
    for (Text direction : DIRECTIONS) levels.set(direction, 0);
    return {{"v", 2}, {"done", List()}, {"queue", List()}, {"levels", levels}};
}

Record fresh_state(int64_t seed, const Text& hull) {
    return {{"colonial_science_v", 1},
            {"version", SAVE_VERSION},
            {"seed", seed},
            {"resources", Wallet::fresh()},
            {"res", Record{{"v", 1}}},
            {"ship", fresh_ship(hull)},
            {"colonies", Record()},
            {"moons", Record()},
            {"missions", Record()},
            {"arcs", Record()},
            {"fleet", Record{{"ships", Record()}, {"pending", Record()}, {"last_tick_at", 0.0}}},
            {"research", fresh_research()},
            {"galaxy", Record{{"current_system", 0}, {"visited", List::of(0)}, {"known", List::of(0)}, {"v", 2}, {"nav_floor", 1}}},
            {"log", List()}};
}

}


Record state() { return game().state; }

bool started() { return game().started; }

int64_t seed() { return state().whole("seed", 1); }

void income_came(const Text& section) {
    --happened;
    state_changed(section);
}

int64_t events() { return happened; }

void new_game(int64_t seed, const Text& hull) {
    start();
    if (seed == 0) seed = to_whole(wall::now()) % SEED_RANGE;
    reset_caches();
    Clock::reset();
    game().state = fresh_state(seed, hull);
    game().started = true;
    game_started(seed);
    state_changed("all");
}

// The order matters: the game is completed as it was left, and the time away is lived through after that.
void adopt(const Record& state, const Record& saved_clock) {
    Record clock = saved_clock.missing() ? Record() : saved_clock;
    start();
    reset_caches();
    game().state = state;
    SavedState::sanitize(state);
    SavedBounds::apply(state, clock);
    SavedState::migrate(state, state.whole("version", 1));
    SavedState::normalize_ints(state);
    game().started = true;
    Wallet::migrate();
    Clock::resume(clock);
    SaveMigration::run_all();
    Clock::catch_up();
    GalaxyLogic::reconcile();
    state_changed("all");
}


namespace {

bool adopt_document(const Record& document) {
    if (document.missing()) return false;

    Record state = document.record("state");
    if (!state.has("version")) state.set("version", document.whole("version"));
    adopt(state, document.record("clock"));
    return true;
}

// Neither a new game that nobody has entered takes a place in the files, nor an older one that of a newer, unreadable one.
bool keeps_itself() { return started() && (entered || SaveFile::found(save_path) == SaveFile::Found::Newest); }

bool write(const Text& slot, user::Flush flush) {
    const bool written = SaveFile::write(slot, {{"version", SAVE_VERSION}, {"state", state()}, {"clock", Clock::to_dict()}}, flush);
    if (slot == save_path) kept(written);
    return written;
}

}


bool waits() {
    const SaveFile::Found found = SaveFile::found(save_path);
    return !entered && (found == SaveFile::Found::Nothing || found == SaveFile::Found::Unreadable);
}

bool save(const Text& path) { return started() && write(path.empty() ? save_path : path, user::Flush::Now); }

// Not before the disk has the last one: the backup is then never older than that.
bool autosave() { return keeps_itself() && user::flushed(save_path) && write(save_path, user::Flush::Behind); }

bool load(const Text& path) {
    const Text& slot = path.empty() ? save_path : path;
    if (adopt_document(SaveFile::recover(slot))) return true;
    if (SaveFile::found(slot) != SaveFile::Found::Nothing) return false;

    const std::vector<SaveFile::Aside> games = SaveFile::set_aside(slot);
    return !games.empty() && adopt_document(SaveFile::take_up(slot, games[0].file));
}

bool take_up(const Text& file) { return adopt_document(SaveFile::take_up(save_path, file)); }

bool has_save(const Text& path) {
    const Text& slot = path.empty() ? save_path : path;
    return SaveFile::exists(slot) && SaveFile::found(slot) != SaveFile::Found::Unreadable;
}


void start() {
    if (game().ready) return;

    game().ready = true;
    Perf::foreground();
    Wallet::register_energy_providers();
    Clock::stretch_passed.connect(Economy::tick);
    Clock::task_finished.connect(Orders::settle);
    Clock::task_cancelled.connect(GalaxyLogic::forget_trip);
    Clock::task_started.connect(CaptureLogic::handle_task_started);
}

void went_to_background() {
    save_on_lifecycle();
    Perf::background();
}

void came_to_foreground() {
    Perf::foreground();
    if (started()) Clock::catch_up();
}

void about_to_close() { save_on_lifecycle(true); }

bool save_on_lifecycle(bool force) {
    if (!keeps_itself()) return false;

    double now = wall::seconds();
    if (!force && now - game().saved_at < LIFECYCLE_SAVE_GAP) return false;
    game().saved_at = now;
    return write(save_path, force ? user::Flush::Now : user::Flush::Behind);       // who only looks away may still be watching
}

}
