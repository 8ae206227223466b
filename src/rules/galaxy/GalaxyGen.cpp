#include "rules/galaxy/GalaxyGen.h"

#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SharedGalaxyGen.h"

#include "base/catalogue.h"
#include "base/log.h"
#include "base/numbers.h"
#include "base/rows.h"
#include "base/translate.h"

#include <algorithm>

namespace GalaxyGen {

namespace {

constexpr int64_t EXTRAS_NAV = 5;                      // the level that shows the other galaxies
constexpr int64_t MOST_SYSTEMS = 400;                  // that the map of one galaxy has room for
constexpr const char* CORE_LANDMARKS[] = {"sgr_a_star", "cygnus_x1", "v404_cyg", "eta_carinae", "wr_104"};

Catalogue& shapes_file() {
    static Catalogue file("data/galaxy_shapes.json");
    return file;
}

Catalogue& galaxies_file() {
    static Catalogue file("data/galaxies.json");
    return file;
}

Catalogue& landmarks_file() {
    static Catalogue file("data/landmarks.json");
    return file;
}

List ids_of(const List& definitions) {
    List ids;
    for (Record definition : definitions) ids.append(definition.text("id"));
    return ids;
}

Range range_of(const Record& definition) {
    int64_t from = definition.whole("offset");
    return {from, from + clamp<int64_t>(definition.whole("count"), 0, MOST_SYSTEMS)};
}


Record section() {
    Record state = Sim::state();
    if (!state.has("galaxy"))
        state.set("galaxy", Record{{"current_system", 0},
                                   {"visited", List::of(0)},
                                   {"known", List::of(0)},
                                   {"v", GALAXY_VERSION},
                                   {"nav_floor", 1}});
    return state.record("galaxy");
}

void create(Record galaxy, int64_t seed) {
    if (!shape_ids().has(galaxy.get("shape"))) galaxy.set("shape", shape_for(seed));
    galaxy.set("systems", generate(seed, COUNT, galaxy.text("shape")));
}

// Zones came later than the first games, and with them the levels that open them.
void add_zones(const SystemEntries& systems) {
    for (SystemEntry system : systems) {
        if (!system.has("zone")) system.set("zone", word_of(zone_of(system, systems.at(0))));
        if (!system.has("galaxy")) system.set("galaxy", galaxy_of_index(system.whole("index")));
    }
}

// The navigation level that opens a system.
int64_t level_of(const SystemEntries& systems, int64_t index) {
    if (index < 0 || index >= int64_t(systems.size())) return 1;
    return index == 0 ? 2 : 2 + int64_t(systems.at(index).zone());
}

// Nobody loses a system that they have already reached.
int64_t level_reached(const Record& galaxy, const SystemEntries& systems) {
    int64_t level = level_of(systems, galaxy.whole("current_system"));
    for (const Value& index : galaxy.list("visited")) level = std::max(level, level_of(systems, index.whole(-1)));
    return level;
}

void migrate(Record galaxy, const SystemEntries& systems) {
    if (!systems.at(0).has("zone")) add_zones(systems);
    if (galaxy.whole("v") >= GALAXY_VERSION) return;

    galaxy.set("nav_floor", std::max(galaxy.whole("nav_floor", 1), level_reached(galaxy, systems)));
    galaxy.set("v", GALAXY_VERSION);
}

void append_extras(List systems) {
    int64_t seed = Sim::seed();
    for (Record definition : galaxies()) {
        if (definition.text("id") == HOME_ID || range_of(definition).from != int64_t(systems.size())) continue;
        for (Record system : generate_galaxy(seed, definition.text("id"))) systems.append(system);
    }
}


// Names of landmarks and gates follow the language. Looked up again only when it changes.
struct Named {
    Text locale;
    size_t systems = 0;
    bool operator==(const Named&) const = default;
} named;
const OnReset hook([] { named = {}; });

void localize(const List& systems) {
    Named now{translations::locale(), systems.size()};
    if (named == now) return;

    named = now;
    for (Record system : systems)
        if (system.has("name_key")) system.set("name", tr_or(system.text("name_key"), system.text("name")));
}

bool is_current(const Record& galaxy, const SystemEntries& systems) {
    return !systems.empty() && galaxy.whole("v") >= GALAXY_VERSION && systems.at(0).has("zone");
}

// The stored list as it should be, or as it is while a catalogue cannot be read: what is made without it never lasts.
SystemEntries stored(bool with_extras) {
    if (Sim::state().missing()) return {};

    Record galaxy = section();
    SystemEntries systems = galaxy.list("systems");
    bool lacks_extras = int64_t(systems.size()) < TOTAL && (with_extras || GalaxyLogic::nav_level() >= EXTRAS_NAV);
    if (!is_current(galaxy, systems) || lacks_extras) {
        if (!readable()) {
            log_error_once("without its catalogues no galaxy is made or changed");
            return systems.missing() ? SystemEntries() : systems;
        }
        if (systems.empty()) create(galaxy, Sim::seed());
        systems = galaxy.list("systems");
        if (!is_current(galaxy, systems)) migrate(galaxy, systems);
        if (lacks_extras) append_extras(systems);
    }
    localize(systems);
    return systems;
}

}


List shapes() { return shapes_file()().list("shapes"); }

List galaxies() { return galaxies_file()().list("galaxies"); }

List landmarks() { return landmarks_file()().list("landmarks"); }

List shape_ids() { return ids_of(shapes()); }

List galaxy_ids() { return ids_of(galaxies()); }

Record shape_def(const Text& id) { return row_with(id, shapes()); }

Record galaxy_def(const Text& id) { return row_with(id, galaxies()); }

Record landmark(const Text& id) { return row_with(id, landmarks()); }

bool is_core_landmark(const Text& id) {
    return std::any_of(std::begin(CORE_LANDMARKS), std::end(CORE_LANDMARKS),
                       [&](const char* core) { return id == core; });
}

bool readable() {
    return !shapes().empty() && !galaxy_def(HOME_ID).empty() && !landmarks().empty() && !Data::stars().empty();
}


SystemEntries ensure() { return stored(false); }

SystemEntries ensure_extras() { return stored(true); }

SystemEntries systems_of(const Text& galaxy) {
    SystemEntries all = ensure(), part;
    Range range = galaxy_range(galaxy);
    for (int64_t i = range.from; i < std::min(range.to, int64_t(all.size())); ++i) part.append(all.at(i));
    return part;
}


Text galaxy_of(const Record& system) { return system.text("galaxy", HOME_ID); }

Text galaxy_of_index(int64_t index) {
    for (Record definition : galaxies()) {
        Range range = range_of(definition);
        if (index >= range.from && index < range.to) return definition.text("id");
    }
    return {};
}

Range galaxy_range(const Text& id) { return range_of(galaxy_def(id)); }

int64_t gate_index(const Text& id) {
    Range range = galaxy_range(id);
    SystemEntries systems = ensure();
    range.to = std::min(range.to, int64_t(systems.size()));
    if (range.from >= range.to) return -1;
    if (id != HOME_ID) return range.from;

    int64_t best = -1;
    std::pair<bool, double> best_rank;
    for (int64_t i = 1; i < range.to; ++i) {
        SystemEntry system = systems.at(i);
        if (system.landmark() == "nexus") return i;

        std::pair rank(system.zone() == Zone::Core, distance_ly(system, systems.at(0)));
        if (best >= 0 && rank <= best_rank) continue;
        best = i;
        best_rank = rank;
    }
    return best;
}

Vec2 pos_of(const Record& system) {
    List position = system.list("position");
    return {float(position.at(0).real()), float(position.at(1).real())};
}

double distance_ly(const Record& a, const Record& b) {
    List from = a.list("position"), to = b.list("position");
    MapPoint way{to.at(0).real() - from.at(0).real(), to.at(1).real() - from.at(1).real()};
    return way.length() / UNITS_PER_LY;
}

Zone zone_of(const SystemEntry& system, const SystemEntry& first) {
    const Family star_class = Data::get_entry(system.star_id()).family();
    bool core = system.danger() >= 3 || star_class == Family::BlackHole || star_class == Family::ActiveGalaxy ||
                is_core_landmark(system.landmark());
    if (core) return Zone::Core;
    return distance_ly(system, first) <= HOME_LY ? Zone::Home : Zone::Arm;
}

void assign_zones(const SystemEntries& systems) {
    for (SystemEntry system : systems) system.set("zone", word_of(zone_of(system, systems.at(0))));
}


List generate_shared(int64_t seed, int64_t players) { return SharedGalaxyGen::generate(seed, players); }

}
