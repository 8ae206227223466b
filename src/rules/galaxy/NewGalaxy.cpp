// A galaxy from its seed: suns dealt along its outline, named, given their dangers and landmarks.
#include "rules/galaxy/GalaxyGen.h"

#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/StellarPopulation.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <functional>

namespace GalaxyGen {

namespace {

constexpr double BORDER = 20;                          // of the map, kept free of suns
constexpr int64_t TRIES = 300;                         // for one sun, each straying further from the outline
constexpr double TRIES_PER_WIDENING = 80;
constexpr double CLOSER = 0.9;                         // how much nearer suns may stand when there is no room left
constexpr int64_t MOST_DANGER = 3;

// Salts of the generators that place landmarks.
constexpr int64_t NORMAL_SALT = 107733, EXTRA_SALT = 373671, PLACES_SALT = 32273;
constexpr int64_t NORMAL_MIN = 6, NORMAL_MAX = 10, EXTRA_MIN = 3, EXTRA_MAX = 5;


using Landmarks = std::vector<Landmark>;

// In the order of chance.
Landmarks shuffled_landmarks(bool extra, Random& rng) {
    Landmarks found;
    for (const Landmark& landmark : landmarks())
        if (!landmark.start_only && landmark.extra == extra) found.push_back(landmark);
    rng.shuffle(found);
    return found;
}

void keep_first(Landmarks& landmarks, int64_t at_most) {
    landmarks.resize(std::min(landmarks.size(), size_t(std::max<int64_t>(at_most, 0))));
}

// The friendly neighbours of the first system are always among them.
Landmarks pick_normal(int64_t seed, int64_t systems) {
    Random rng(seed ^ NORMAL_SALT);
    const Landmarks all = shuffled_landmarks(false, rng);
    Landmarks picks = all;
    keep_first(picks, std::min(rng.whole(NORMAL_MIN, NORMAL_MAX), systems - 1));
    for (size_t i = picks.size(); i < all.size(); ++i) {
        auto replaced = std::find_if_not(picks.rbegin(), picks.rend(), std::mem_fn(&Landmark::near_start));
        if (all[i].near_start && replaced != picks.rend()) *replaced = all[i];
    }
    return picks;
}

Landmarks pick_extra(int64_t seed, int64_t room) {
    Random rng(seed ^ EXTRA_SALT);
    Landmarks picks = shuffled_landmarks(true, rng);
    keep_first(picks, std::min(rng.whole(EXTRA_MIN, EXTRA_MAX), room));
    return picks;
}


void become(Record system, const Landmark& landmark, int64_t more_danger = 0) {
    system.set("star_id", landmark.star_id);
    system.set("name", landmark.name);
    system.set("name_key", landmark.name_key);
    system.set("danger", std::min(landmark.danger + more_danger, MOST_DANGER));
    system.set("landmark", landmark.id);
}

// The free system nearest to the first one; the lowest index wins a tie. -1 when all are taken.
int64_t nearest_free(const List& systems) {
    int64_t nearest = -1;
    double least = 0;
    for (int64_t i = 1; i < int64_t(systems.size()); ++i) {
        double distance = distance_ly(systems.at(i), systems.at(0));
        if (systems.at(i).record().has("landmark") || (nearest >= 0 && distance >= least)) continue;
        nearest = i;
        least = distance;
    }
    return nearest;
}

void place_landmarks(const List& systems, const Landmarks& picks, int64_t seed) {
    std::vector<int64_t> places;
    for (int64_t i = 1; i < int64_t(systems.size()); ++i) places.push_back(i);
    Random(seed ^ PLACES_SALT).shuffle(places);

    for (const Landmark& landmark : picks)
        if (int64_t place = nearest_free(systems); landmark.near_start && place >= 0)
            become(systems.at(place), landmark);

    auto place = places.begin();
    for (const Landmark& landmark : picks) {
        if (landmark.near_start) continue;
        while (place != places.end() && systems.at(*place).record().has("landmark")) ++place;
        if (place == places.end()) return;
        become(systems.at(*place), landmark);
    }
}

// A name that chance gave away before its landmark came.
void free_names(const List& systems, const Landmarks& landmarks) {
    for (SystemEntry system : systems) {
        bool taken = std::any_of(landmarks.begin(), landmarks.end(), [&](const Landmark& l) { return l.name == system.name(); });
        if (taken && !system.has("landmark")) system.set("name", fmt("Sys-%d", system.whole("index")));
    }
}


// Puts suns on the map one by one.
class Placement {
public:
    Placement(int64_t seed, const Record& shape, const Galaxy& galaxy)
        : rng_(seed), outline_(shape, rng_), galaxy_(galaxy), stars_(weighted_stars()) {}

    void reserve_name(const Text& name) { names_.insert(name); }
    void put_first();
    void fill(int64_t count);
    List systems() const { return systems_; }

private:
    List weighted_stars() const;
    bool is_free(MapPoint at, double distance) const;
    void add(MapPoint at, Record system);
    void add_random(MapPoint at);
    bool add_along_outline();
    void fill_anywhere(int64_t count);

    Random rng_;
    GalaxyShape outline_;
    const Galaxy& galaxy_;
    List stars_, systems_;
    std::vector<MapPoint> places_;
    Names names_;
};

// The star catalogue as this galaxy weighs it.
List Placement::weighted_stars() const {
    List stars;
    for (Data::Entry star : Data::stars())
        stars.append(Record{{"id", star.id()}, {"rarity", star.rarity() * galaxy_.star_mult.real(star.id(), 1)}});
    return stars;
}

bool Placement::is_free(MapPoint at, double distance) const {
    if (std::min(at.x, at.y) < BORDER || std::max(at.x, at.y) > SIZE - BORDER) return false;
    return std::none_of(places_.begin(), places_.end(),
                        [&](MapPoint other) { return (at - other).length() < distance; });
}

void Placement::add(MapPoint at, Record system) {
    places_.push_back(at);
    system.set("index", systems_.size());
    system.set("position", List::of(at.x, at.y));
    systems_.append(system);
}

void Placement::put_first() {
    double x = rng_.real(-60, 60), y = rng_.real(-60, 60);
    const bool home = galaxy_.id == HOME_ID;
    Record first = home ? Record{{"star_id", START_STAR}, {"name", START_NAME}, {"landmark", START_LANDMARK}}
                        : Record{{"star_id", "star_k"}, {"name", galaxy_.gate_name}};
    first.set("name_key", home ? landmark(START_LANDMARK).name_key : galaxy_.gate_key);
    first.set("danger", 0);
    reserve_name(first.text("name"));
    add(GalaxyShape::CENTRE + MapPoint{x, y}, first);
}

void Placement::add_random(MapPoint at) {
    Text star = Data::pick_weighted(stars_, rng_).text("id", START_STAR);
    Text name = make_name(rng_, names_);
    const Family star_class = Data::get_entry(star).family();
    bool deadly = star_class == Family::Compact || star_class == Family::BlackHole || star_class == Family::ActiveGalaxy;
    int64_t danger = rng_.whole(0, 2) + deadly;
    add(at, {{"star_id", star}, {"name", name}, {"danger", danger}});
}

bool Placement::add_along_outline() {
    for (int64_t i = 0; i < TRIES; ++i) {
        MapPoint at = outline_.deal(rng_, 1 + double(i) / TRIES_PER_WIDENING);
        if (!is_free(at, MIN_DIST)) continue;
        add_random(at);
        return true;
    }
    return false;
}

void Placement::fill_anywhere(int64_t count) {
    double distance = MIN_DIST;
    for (int64_t tries = 1; int64_t(places_.size()) < count; ++tries) {
        double x = rng_.real(BORDER, SIZE - BORDER), y = rng_.real(BORDER, SIZE - BORDER);
        if (is_free({x, y}, distance)) add_random({x, y});
        if (tries % (TRIES * 10) == 0) distance *= CLOSER;
    }
}

void Placement::fill(int64_t count) {
    for (int64_t failed = 0; int64_t(places_.size()) < count && failed < count;)
        if (!add_along_outline()) ++failed;
    fill_anywhere(count);
}


void finish(const SystemEntries& systems, const Galaxy& galaxy) {
    for (SystemEntry system : systems) {
        system.set("index", system.whole("index") + galaxy.range.from);
        system.set("galaxy", galaxy.id);
        if (galaxy.more_danger > 0) system.set("danger", std::min(system.danger() + galaxy.more_danger, MOST_DANGER));
    }
    if (galaxy.capital) become(systems.at(nearest_free(systems)), landmark("nexus"), galaxy.more_danger);
    assign_zones(systems);
}

int64_t seed_of(int64_t world_seed, const Text& galaxy) {
    return galaxy == HOME_ID ? world_seed : hash_value(List::of(world_seed, galaxy)) % 2147483647;
}

Record shape_of(const Text& shape, int64_t seed) { return shape_def(shape.empty() ? shape_for(seed) : shape); }

}


Text shape_for(int64_t seed) {
    int64_t mixed = int64_t(uint64_t(seed) * 1103515245 + 12345) >> 8;
    return shape_ids().at(posmod(std::abs(mixed), shapes().size()));
}

List generate(int64_t seed, int64_t count, const Text& shape, const Text& galaxy) {
    Placement placement(seed, shape_of(shape, seed), galaxy_def(galaxy));
    Landmarks picks, extras;
    if (galaxy == HOME_ID) {
        picks = pick_normal(seed, count);
        extras = pick_extra(seed, count - 1 - int64_t(picks.size()));
    }
    for (const Landmark& landmark : picks) placement.reserve_name(landmark.name);
    placement.put_first();
    placement.fill(count);

    List systems = placement.systems();
    picks.insert(picks.end(), extras.begin(), extras.end());
    place_landmarks(systems, picks, seed);
    free_names(systems, extras);
    finish(systems, galaxy_def(galaxy));
    StellarPopulation::apply(systems, seed);
    return systems;
}

List generate_galaxy(int64_t world_seed, const Galaxy& galaxy) {
    return generate(seed_of(world_seed, galaxy.id), galaxy.range.to - galaxy.range.from, galaxy.shape, galaxy.id);
}

GalaxyShape outline_of(const Text& galaxy) {
    Record state = Sim::state();
    int64_t seed = seed_of(state.whole("seed", 1), galaxy);
    Text shape = galaxy == HOME_ID ? state.record("galaxy").text("shape") : galaxy_def(galaxy).shape;
    Random rng(seed);
    return GalaxyShape(shape_of(shape, seed), rng);
}

}
