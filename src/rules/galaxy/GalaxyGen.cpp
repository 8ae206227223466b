#include "rules/galaxy/GalaxyGen.h"

#include "rules/core/Answers.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"

#include "base/log.h"
#include "base/numbers.h"
#include "base/rows.h"
#include "base/table.h"
#include "base/translate.h"

#include <algorithm>

namespace GalaxyGen {

namespace {

constexpr int64_t EXTRAS_NAV = 5;                      // the level that shows the other galaxies
constexpr std::array CORE_LANDMARKS{"sgr_a_star", "cygnus_x1", "v404_cyg", "eta_carinae", "wr_104"};

Catalogue shapes_file("data/galaxy_shapes.json"), galaxies_file("data/galaxies.json"), landmarks_file("data/landmarks.json");

Galaxy read_galaxy(const Record& row) {
    int64_t from = row.whole("offset");
    const Text id = row.text("id");
    return {.id = id, .name_key = row.text("name_key"), .shape = row.text("shape"), .gate_name = row.text("gate_name", id),
            .gate_key = row.text("gate_key"), .range = {from, from + row.whole("count")}, .nav = row.whole("nav", 1),
            .hours = row.real("hours", 12), .cost = row.record("cost"), .more_danger = row.whole("danger_bonus"),
            .capital = row.flag("capital"), .star_mult = row.record("star_mult"), .ruins_mult = row.real("ruins_mult", 1),
            .ancient_mult = row.real("ancient_mult", 1)};
}

Landmark read_landmark(const Record& row) {
    return {row.text("id"), row.text("name"), row.text("name_key"), row.text("star_id"), row.whole("danger"),
            row.flag("start_only"), row.flag("extra"), row.flag("near_start"), row.list("bodies")};
}

Rows shape_rows(shapes_file, "shapes");
Table<Galaxy> galaxy_table(galaxies_file, "galaxies", read_galaxy);
Table<Landmark> landmark_table(landmarks_file, "landmarks", read_landmark);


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
    if (!shape_rows.has(galaxy.text("shape"))) galaxy.set("shape", shape_for(seed));
    galaxy.set("systems", generate(seed, COUNT, galaxy.text("shape")));
}

static Zone zone_of(const SystemEntry& system, const SystemEntry& first) {
    const Family star_class = Data::get_entry(system.star_id()).family();
    bool core = system.danger() >= 3 || star_class == Family::BlackHole || star_class == Family::ActiveGalaxy ||
                is_core_landmark(system.landmark());
    if (core) return Zone::Core;
    return distance_ly(system, first) <= HOME_LY ? Zone::Home : Zone::Arm;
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
    for (const Galaxy& galaxy : galaxies()) {
        if (galaxy.id == HOME_ID || galaxy.range.from != int64_t(systems.size())) continue;
        for (Record system : generate_galaxy(seed, galaxy)) systems.append(system);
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


const std::vector<Galaxy>& galaxies() { return galaxy_table.all(); }

const std::vector<Landmark>& landmarks() { return landmark_table.all(); }

List shapes() { return shape_rows.all(); }

List shape_ids() {
    List ids;
    for (Record shape : shapes()) ids.append(shape.text("id"));
    return ids;
}

Record shape_def(const Text& id) { return shape_rows.find(id); }

const Galaxy& galaxy_def(const Text& id) { return galaxy_table.find(id); }

const Galaxy& galaxy_at(int64_t system) { return galaxy_def(galaxy_of(ensure().at(system))); }

const Landmark& landmark(const Text& id) { return landmark_table.find(id); }

bool is_core_landmark(const Text& id) { return is_one_of(id, CORE_LANDMARKS); }

Text name_key(const Text& name) {
    static Answers<Record> known(1);
    const Record keys = known.get(translations::locale(), [] {
        Record all;
        for (const Landmark& landmark : landmarks()) {
            all.set(tr(landmark.name_key), landmark.name_key);
            for (Record body : landmark.bodies) all.set(tr(body.text("name_key")), body.text("name_key"));
        }
        return all;
    });
    return keys.text(name, name);
}

bool readable() {
    return shapes_file.readable() && galaxies_file.readable() && landmarks_file.readable() && !Data::stars().empty();
}


SystemEntries ensure() { return stored(false); }

SystemEntries ensure_extras() { return stored(true); }

SystemEntries systems_of(const Text& galaxy) {
    SystemEntries all = ensure(), part;
    auto [from, to] = galaxy_range(galaxy);
    for (int64_t i = from; i < std::min(to, int64_t(all.size())); ++i) part.append(all.at(i));
    return part;
}


Text galaxy_of(const Record& system) { return system.text("galaxy", HOME_ID); }

Text galaxy_of_index(int64_t index) {
    for (const Galaxy& galaxy : galaxies())
        if (index >= galaxy.range.from && index < galaxy.range.to) return galaxy.id;
    return {};
}

Text galaxy_name(int64_t index) { return tr(galaxy_def(galaxy_of_index(index)).name_key); }

Range galaxy_range(const Text& id) { return galaxy_def(id).range; }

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

void assign_zones(const SystemEntries& systems) {
    for (SystemEntry system : systems) system.set("zone", word_of(zone_of(system, systems.at(0))));
}

}
