/*
 * Builds the systems of a shared galaxy from a seed and a number of players. A Maker first places
 * points around a centre at the origin, homes before all others, then turns each point into a
 * record in systems_ and gives some of these records to landmarks. Its draws come from one
 * generator, rng_, so an added, dropped or moved draw changes everything drawn after it. Records
 * are handles: the slot lists and systems_ hold the same ones, and a change through either shows
 * in both.
 */
#include "later/SharedGalaxyGen.h"

#include "rules/galaxy/GalaxyGen.h"
#include "later/HomeGen.h"
#include "rules/galaxy/StellarPopulation.h"
#include "rules/galaxy/Weights.h"
#include "rules/mega/NexusLogic.h"

#include "base/numbers.h"
#include "base/steady.h"

#include <algorithm>
#include <map>

namespace SharedGalaxyGen {

namespace {

constexpr int64_t SALT = 23063;
constexpr double HOME_SHARE = 0.18;
// The disc grows with the number of systems, so density stays the same: 2778 systems give a radius
// of about 2488.
constexpr double AREA_PER_SYSTEM = 7000;
constexpr double MIN_DIST = 38, HOME_MIN_DIST = 100;
constexpr double CORE_TO = 0.3, RIM_FROM = 0.65, EDGE = 0.97;      // of the radius
constexpr double SECTOR_SIZE = 50;                     // players
constexpr double MARGIN = 20;                          // between the disc and the edge of the map

using Pool = std::vector<Weight>;

// Lairs come only from the middle belt and fortresses only from the core. A belt without an entry
// makes at() throw.
const Pool& roles(const Text& belt) {
    static const std::map<Text, Pool> all{{"rim", {{"resource", 100}}},
                                          {"mid", {{"resource", 55}, {"lair", 28}, {"object", 17}}},
                                          {"core", {{"fortress", 30}, {"object", 30}, {"resource", 40}}}};
    return all.at(belt);
}

// By role, ordinary systems by their belt.
const Pool& stars(const Text& role, const Text& belt) {
    static const std::map<Text, Pool> all{
        {"rim",
         {{"star_m", 45}, {"star_k", 20}, {"star_g", 12}, {"star_f", 7}, {"star_a", 3}, {"bd_l", 8}, {"bd_t", 5}}},
        {"mid",
         {{"star_m", 30}, {"star_k", 15}, {"star_g", 10}, {"star_f", 8}, {"star_a", 5}, {"star_b", 2}, {"bd_l", 5},
          {"giant_red", 4}, {"binary_system", 12}, {"triple_system", 3}, {"white_dwarf", 4}, {"t_tauri", 2}}},
        {"core",
         {{"star_a", 10}, {"star_b", 8}, {"star_o", 2}, {"giant_blue", 6}, {"giant_red", 10}, {"white_dwarf", 12},
          {"binary_system", 18}, {"triple_system", 6}, {"star_f", 8}}},
        {"lair",
         {{"star_m", 30}, {"star_k", 15}, {"star_g", 8}, {"binary_system", 20}, {"triple_system", 6},
          {"white_dwarf", 8}, {"t_tauri", 5}, {"giant_red", 8}}},
        {"object",
         {{"vantor", 8}, {"millisecond_vantor", 4}, {"neutron_star", 6}, {"magnetar", 3}, {"white_dwarf", 8},
          {"giant_red", 8}, {"giant_blue", 5}, {"supergiant_red", 3}, {"wolf_rayet", 4}, {"bh_stellar", 6},
          {"cataclysmic_variable", 6}, {"blue_straggler", 4}, {"protostar", 4}}},
        {"fortress",
         {{"bh_stellar", 14}, {"bh_intermediate", 6}, {"bh_supermassive", 2}, {"wolf_rayet", 10}, {"hypergiant", 6},
          {"magnetar", 10}, {"vantor", 14}, {"neutron_star", 14}, {"supergiant_red", 8}, {"giant_blue", 8}}}};
    // A resource system is looked up by its belt, other roles by their own name, so a new role in
    // roles() needs a pool here too.
    return all.at(role == "resource" ? belt : role);
}

// The lower bound belongs to the outer belt: 0.3 is already mid and 0.65 already rim.
Text belt_at(double distance) { return distance < CORE_TO ? "core" : distance >= RIM_FROM ? "rim" : "mid"; }

int64_t danger(const Text& belt, const Text& role, Random& rng) {
    if (belt == "rim") return rng.chance(0.7) ? 0 : 1;
    if (belt == "mid") return std::min<int64_t>((role == "lair" ? 2 : 1) + rng.chance(0.25), 3);
    // The chance is drawn for resource systems only. Drawing it for the others too would shift all
    // later draws.
    return role != "resource" || rng.chance(0.6) ? 3 : 2;
}


// Places that have been taken, filed so that only neighbours are measured.
class Places {
public:
    // Takes the point and returns true, or returns false and files nothing. The distance counts
    // for the new point alone: others may come within 38 of a home, though homes keep 100 between
    // them.
    bool take(MapPoint at, double distance) {
        auto [column, row] = cell(at);
        // Two points less than a cell's width apart lie in the same or in touching cells, so these
        // nine are enough. A distance above CELL would miss neighbours.
        for (int64_t x = column - 1; x <= column + 1; ++x)
            for (int64_t y = row - 1; y <= row + 1; ++y)
                for (MapPoint other : cells_[{x, y}])
                    if ((at - other).length() < distance) return false;
        cells_[{column, row}].push_back(at);
        return true;
    }

private:
    static constexpr double CELL = 100;                // no distance asked for is larger

    using Cell = std::pair<int64_t, int64_t>;
    // Rounds down, not toward zero, because coordinates left of or below the centre are negative
    // and all cells must be equally wide.
    static Cell cell(MapPoint at) { return {to_whole(std::floor(at.x / CELL)), to_whole(std::floor(at.y / CELL))}; }

    std::map<Cell, std::vector<MapPoint>> cells_;
};


// The order of angles from -π upward, without measuring one.
bool before_on_circle(MapPoint a, MapPoint b) {
    // 0 is below the axis, 1 the angle zero, 2 above the axis and the angle π itself. So (0,-1),
    // (1,0), (0,1), (-1,0) are in order.
    auto half = [](MapPoint p) { return p.y < 0 ? 0 : p.y > 0 || p.x < 0 ? 2 : 1; };
    if (half(a) != half(b)) return half(a) < half(b);
    // Within one half a positive cross product means that b lies further round than a. Points at
    // the same angle count as equal, as the sort needs.
    return a.x * b.y - a.y * b.x > 0;
}


class Maker {
public:
    Maker(int64_t seed, int64_t players)
        : seed_(seed),
          players_(players),
          count_(total_systems(players)),
          radius_(std::sqrt(double(count_) * AREA_PER_SYSTEM / PI)),
          rng_(mix(seed, SALT)) {}

    List make();

private:
    void place_homes();
    void place_others();
    void shuffle_landmarks();
    void add_homes();
    void add_others();
    void put_landmarks();
    void add(MapPoint from_centre, Record system);

    // Members are set in this order, and radius_ is worked out from count_, so count_ must stay
    // ahead of it.
    int64_t seed_, players_, count_;
    double radius_;
    Random rng_;
    Places places_;
    std::vector<MapPoint> homes_, others_;             // measured from the centre
    GalaxyGen::Names names_;
    std::vector<GalaxyGen::Landmark> landmarks_;
    std::vector<Record> core_slots_, middle_slots_;
    List systems_;
};

// Evenly over a ring, which grows inward while there is no room.
void Maker::place_homes() {
    constexpr int64_t PATIENCE = 150;
    double inner = RIM_FROM;
    for (int64_t failed = 0; int64_t(homes_.size()) < players_;) {
        // The root spreads points evenly by area; without it they would crowd at the inner side.
        // The first ring runs from 0.65 to 1, times EDGE.
        double far = EDGE * std::sqrt(inner * inner + (1 - inner * inner) * rng_.real());
        MapPoint at = MapPoint::from_angle(TAU * rng_.real()) * (radius_ * far);
        if (places_.take(at, HOME_MIN_DIST)) {
            homes_.push_back(at);
            failed = 0;
        } else if (++failed == PATIENCE) {
            // After 150 refusals in a row the ring opens inward by 0.03, down to 0.05 at the
            // least. A home placed sets the count back.
            inner = std::max(inner - 0.03, 0.05);
            failed = 0;
        }
    }
    // Sorted before they are numbered, so that neighbouring home numbers are neighbours on the
    // circle and a sector is one slice of it.
    std::sort(homes_.begin(), homes_.end(), before_on_circle);
}

// Two arms: between them fewer than half of the systems survive.
void Maker::place_others() {
    // Homes count toward the total. The tries are bounded, so a crowded disc may end with fewer
    // systems than count_.
    for (int64_t tries = 400 * count_; tries > 0 && int64_t(homes_.size() + others_.size()) < count_; --tries) {
        double far = std::sqrt(rng_.real()), angle = TAU * rng_.real();
        if (far > CORE_TO) {
            // The 2 makes two crests around the circle, and the logarithm winds them into spirals.
            // On a crest arm is 1 and each point passes; midway it is 0 and 40% pass. The core has
            // no arms, which also keeps zero away from the logarithm.
            double arm = 0.5 + 0.5 * steady::cos(2 * (angle - 1.6 * steady::ln(far)));
            if (rng_.real() > 0.4 + 0.6 * arm) continue;
        }
        MapPoint at = MapPoint::from_angle(angle) * (radius_ * far);
        if (places_.take(at, MIN_DIST)) others_.push_back(at);
    }
}

// Runs before any system is named, so that names_ already holds the landmarks' names when
// make_name gets it. The shuffle decides who goes without when slots run short.
void Maker::shuffle_landmarks() {
    for (const GalaxyGen::Landmark& landmark : GalaxyGen::landmarks())
        if (!landmark.start_only) landmarks_.push_back(landmark);
    rng_.shuffle(landmarks_);
    for (const GalaxyGen::Landmark& landmark : landmarks_) names_.insert(landmark.name);
}

// Expects the belt in the record, since zone and tier follow from it. The index is the place in
// systems_, so homes have their home number as index. Positions move from the centre to map
// coordinates, which stay positive.
void Maker::add(MapPoint from_centre, Record system) {
    double centre = radius_ + MARGIN;
    Text belt = system.text("belt");
    system.set("index", systems_.size());
    system.set("position", List::of(centre + from_centre.x, centre + from_centre.y));
    system.set("zone", belt == "rim" ? "home" : belt == "mid" ? "arm" : "core");
    system.set("galaxy", GALAXY_ID);
    system.set("tier", belt == "rim" ? 1 : belt == "mid" ? 2 : 3);
    systems_.append(system);
}

void Maker::add_homes() {
    // 500 players make 10 sectors: homes 0 to 49 fall in sector 0, home 50 opens sector 1. Few
    // players still get one.
    int64_t sectors = std::max<int64_t>(1, nearest_whole(double(players_) / SECTOR_SIZE));
    for (int64_t home = 0; home < players_; ++home) {
        int64_t seed = home_seed(seed_, home);
        add(homes_[size_t(home)], {{"star_id", HomeGen::star_id_for(seed)},
                                   {"name", GalaxyGen::make_name(rng_, names_)},
                                   {"danger", 0},
                                   {"belt", "rim"},
                                   {"role", "home"},
                                   {"home", true},
                                   {"home_no", home},
                                   {"sector", home * sectors / players_},
                                   {"home_seed", seed}});
    }
}

void Maker::add_others() {
    for (MapPoint at : others_) {
        double distance = at.length() / radius_;
        Text belt = belt_at(distance), role = weighted(roles(belt), rng_), star = weighted(stars(role, belt), rng_);
        int64_t dangerous = danger(belt, role, rng_);
        Record system{{"star_id", star}, {"name", GalaxyGen::make_name(rng_, names_)}, {"danger", dangerous},
                      {"belt", belt},    {"role", role},                               {"_d", distance}};
        // The record is added first and then remembered as a slot, so a landmark put there later
        // changes the system in the list.
        add(at, system);
        if (belt == "core" && role != "resource") core_slots_.push_back(system);
        if (belt == "mid" && role == "object") middle_slots_.push_back(system);
    }
}

void Maker::put_landmarks() {
    // Core landmarks take the innermost slots first; equal distances keep their order. Middle
    // slots stay in the order of placing.
    std::stable_sort(core_slots_.begin(), core_slots_.end(),
                     [](const Record& a, const Record& b) { return a.real("_d") < b.real("_d"); });
    auto core = core_slots_.begin(), middle = middle_slots_.begin();
    for (const GalaxyGen::Landmark& landmark : landmarks_) {
        bool in_core = GalaxyGen::is_core_landmark(landmark.id);
        auto& slot = in_core ? core : middle;
        // A landmark without a free slot is left out, but the loop goes on, as the other belt may
        // still have room.
        if (slot == (in_core ? core_slots_ : middle_slots_).end()) continue;

        Record system = *slot++;
        system.set("star_id", landmark.star_id);
        system.set("name", landmark.name);
        system.set("danger", landmark.danger);
        system.set("landmark", landmark.id);
    }
}

List Maker::make() {
    place_homes();
    place_others();
    shuffle_landmarks();
    add_homes();
    add_others();
    put_landmarks();
    NexusLogic::annotate_shared(systems_);
    StellarPopulation::apply(systems_, seed_);
    // The distance was needed only for sorting and does not leave with the result.
    for (Record system : systems_) system.erase("_d");
    return systems_;
}

}


List generate(int64_t seed, int64_t players) { return Maker(seed, std::max<int64_t>(players, 1)).make(); }

// Homes are 18% of all systems: 1 player gives 6, 500 give 2778. Fewer than one player count as
// one.
int64_t total_systems(int64_t players) {
    players = std::max<int64_t>(players, 1);
    return std::max(to_whole(std::ceil(double(players) / HOME_SHARE)), players + 1);
}


// Unsigned arithmetic lets the products wrap without undefined behaviour, for negative seeds too.
// Shifts bind tighter than ^, so x is mixed with its own upper bits. The last mask keeps the
// result from 0 to 2147483647.
int64_t mix(int64_t a, int64_t b) {
    constexpr uint64_t BITS = 9223372036854775807;
    uint64_t x = (uint64_t(a) * 6364136223846793005 + uint64_t(b) * 1442695040888963407 + 2654435769) & BITS;
    x = ((x ^ x >> 29) * 2685821657736338717) & BITS;
    return int64_t((x ^ x >> 32) & 2147483647);
}

// Takes nothing from the generator, so a home's seed can be found again from the galaxy seed and
// its number alone.
int64_t home_seed(int64_t galaxy_seed, int64_t home) { return mix(galaxy_seed, home + 1); }

}
