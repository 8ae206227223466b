// A galaxy from its seed: suns dealt along its outline, named, given their dangers and landmarks.
#include "rules/galaxy/GalaxyGen.h"

#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/StellarPopulation.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>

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


using Definitions = std::vector<Record>;

Definitions landmarks_where(bool (*wanted)(const Record&)) {
    Definitions found;
    for (Record landmark : landmarks())
        if (wanted(landmark)) found.push_back(landmark);
    return found;
}

bool is_normal(const Record& landmark) { return !landmark.flag("start_only") && !landmark.flag("extra"); }

bool is_extra(const Record& landmark) { return landmark.flag("extra"); }

bool near_start(const Record& landmark) { return landmark.flag("near_start"); }

void keep_first(Definitions& landmarks, int64_t at_most) {
    landmarks.resize(std::min(landmarks.size(), size_t(std::max<int64_t>(at_most, 0))));
}

// The friendly neighbours of the first system are always among them.
Definitions pick_normal(int64_t seed, int64_t systems) {
    Random rng(seed ^ NORMAL_SALT);
    Definitions all = landmarks_where(is_normal);
    rng.shuffle(all);

    Definitions picks = all;
    keep_first(picks, std::min(rng.whole(NORMAL_MIN, NORMAL_MAX), systems - 1));
    for (size_t i = picks.size(); i < all.size(); ++i) {
        auto replaced = std::find_if_not(picks.rbegin(), picks.rend(), near_start);
        if (near_start(all[i]) && replaced != picks.rend()) *replaced = all[i];
    }
    return picks;
}

Definitions pick_extra(int64_t seed, int64_t room) {
    Random rng(seed ^ EXTRA_SALT);
    Definitions picks = landmarks_where(is_extra);
    rng.shuffle(picks);
    keep_first(picks, std::min(rng.whole(EXTRA_MIN, EXTRA_MAX), room));
    return picks;
}


void become(Record system, const Record& landmark, int64_t more_danger = 0) {
    system.set("star_id", landmark.text("star_id"));
    system.set("name", landmark.text("name"));
    system.set("name_key", landmark.text("name_key"));
    system.set("danger", clamp<int64_t>(landmark.whole("danger") + more_danger, 0, MOST_DANGER));
    system.set("landmark", landmark.text("id"));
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

void place_landmarks(const List& systems, const Definitions& picks, int64_t seed) {
    std::vector<int64_t> places;
    for (int64_t i = 1; i < int64_t(systems.size()); ++i) places.push_back(i);
    Random(seed ^ PLACES_SALT).shuffle(places);

    for (const Record& landmark : picks)
        if (int64_t place = nearest_free(systems); near_start(landmark) && place >= 0)
            become(systems.at(place), landmark);

    auto place = places.begin();
    for (const Record& landmark : picks) {
        if (near_start(landmark)) continue;
        while (place != places.end() && systems.at(*place).record().has("landmark")) ++place;
        if (place == places.end()) return;
        become(systems.at(*place), landmark);
    }
}

// A name that chance gave away before its landmark came.
void free_names(const List& systems, const Definitions& landmarks) {
    for (Record system : systems) {
        bool taken = std::any_of(landmarks.begin(), landmarks.end(),
                                 [&](const Record& l) { return l.text("name") == system.text("name"); });
        if (taken && !system.has("landmark")) system.set("name", fmt("Sys-%d", system.whole("index")));
    }
}


// Puts suns on the map one by one.
class Placement {
public:
    Placement(int64_t seed, const Record& shape, const Record& galaxy)
        : rng_(seed), outline_(shape, rng_), galaxy_(galaxy), stars_(weighted_stars()) {}

    void reserve_name(const Text& name) { names_.insert(name); }
    void put_first();
    void fill(int64_t count);
    List systems() const { return systems_; }

private:
    bool is_home() const { return galaxy_.text("id") == HOME_ID; }
    List weighted_stars() const;
    bool is_free(MapPoint at, double distance) const;
    void add(MapPoint at, Record system);
    void add_random(MapPoint at);
    bool add_along_outline();
    void fill_anywhere(int64_t count);

    Random rng_;
    GalaxyShape outline_;
    Record galaxy_;
    List stars_, systems_;
    std::vector<MapPoint> places_;
    Names names_;
};

// The star catalogue as this galaxy weighs it.
List Placement::weighted_stars() const {
    Record factors = galaxy_.record("star_mult");
    List stars;
    for (Record star : Data::stars())
        stars.append(
            Record{{"id", star.text("id")}, {"rarity", star.real("rarity") * factors.real(star.text("id"), 1)}});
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
    Record first = is_home() ? Record{{"star_id", START_STAR}, {"name", START_NAME}, {"landmark", START_LANDMARK}}
                             : Record{{"star_id", "star_k"}, {"name", galaxy_.text("gate_name", galaxy_.text("id"))}};
    first.set("name_key", is_home() ? landmark(START_LANDMARK).text("name_key") : galaxy_.text("gate_key"));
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


void place_capital(const List& systems, int64_t more_danger) {
    Record nexus = landmark("nexus");
    if (systems.size() <= 2 || nexus.empty()) return;
    become(systems.at(nearest_free(systems)), nexus, more_danger);
}

void finish(const List& systems, const Record& galaxy) {
    int64_t offset = galaxy.whole("offset"), more_danger = galaxy.whole("danger_bonus");
    for (Record system : systems) {
        system.set("index", system.whole("index") + offset);
        system.set("galaxy", galaxy.text("id"));
        if (more_danger > 0) system.set("danger", std::min(system.whole("danger") + more_danger, MOST_DANGER));
    }
    if (galaxy.flag("capital")) place_capital(systems, more_danger);
    assign_zones(systems);
}

int64_t seed_of(int64_t world_seed, const Text& galaxy) {
    return galaxy == HOME_ID ? world_seed : hash_value(List::of(world_seed, galaxy)) % 2147483647;
}

Record shape_of(const Text& shape, int64_t seed) { return shape_def(shape.empty() ? shape_for(seed) : shape); }

}


Text shape_for(int64_t seed) {
    List ids = shape_ids();
    if (ids.empty()) return {};

    int64_t mixed = int64_t(uint64_t(seed) * 1103515245 + 12345) >> 8;
    return ids.at(std::abs(mixed) % int64_t(ids.size()));
}

List generate(int64_t seed, int64_t count, const Text& shape, const Text& galaxy) {
    Record definition = galaxy_def(galaxy);
    Placement placement(seed, shape_of(shape, seed), definition);
    Definitions picks, extras;
    if (galaxy == HOME_ID) {
        picks = pick_normal(seed, count);
        extras = pick_extra(seed, count - 1 - int64_t(picks.size()));
    }
    for (const Record& landmark : picks) placement.reserve_name(landmark.text("name"));
    placement.put_first();
    placement.fill(count);

    List systems = placement.systems();
    picks.insert(picks.end(), extras.begin(), extras.end());
    place_landmarks(systems, picks, seed);
    free_names(systems, extras);
    finish(systems, definition);
    StellarPopulation::apply(systems, seed);
    return systems;
}

List generate_galaxy(int64_t world_seed, const Text& id) {
    Range range = galaxy_range(id);
    if (id == HOME_ID || range.from == range.to) return {};
    return generate(seed_of(world_seed, id), range.to - range.from, galaxy_def(id).text("shape"), id);
}

GalaxyShape outline_of(const Text& galaxy) {
    Record state = Sim::state();
    int64_t seed = seed_of(state.whole("seed", 1), galaxy);
    Text shape = galaxy == HOME_ID ? state.record("galaxy").text("shape") : galaxy_def(galaxy).text("shape");
    Random rng(seed);
    return GalaxyShape(shape_of(shape, seed), rng);
}

}
