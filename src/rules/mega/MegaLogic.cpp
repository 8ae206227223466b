// Where the megastructures lie, who holds them, who knows them, and what they give.
#include "rules/mega/MegaLogic.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/table.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/Holdings.h"
#include "rules/mega/NexusLogic.h"

#include <algorithm>

namespace MegaLogic {

namespace {

Catalogue document("data/megastructures.json");

constexpr double MIN_GAP = 90;          // map units between two of them
constexpr double CORE_MIN_FRAC = 0.8;   // of the galaxy's radius

Holdings::Sky placed_for;
std::vector<Structure> placed;
const OnReset hook([] {
    placed.clear();
    placed_for = {};
});


const Record FRESH = frozen({{"owners", Record()}, {"assaults", Record()}, {"log", List()}, {"applied", List()},
                             {"revealed", List()}, {"attempts", Record()}});


struct Site {
    int64_t system;
    Vec2 position;
    double distance;
    bool home;
};

std::vector<Site> survey(const List& systems) {
    std::vector<Site> sites;
    if (systems.empty()) return sites;
    const Vec2 start = GalaxyGen::pos_of(systems.at(0));
    for (Record system : systems) {
        const Vec2 position = GalaxyGen::pos_of(system);
        const bool home = GalaxyGen::galaxy_of(system) == GalaxyGen::HOME_ID;
        sites.push_back({int64_t(sites.size()), position, position.distance(start), home});
    }
    return sites;
}


// Far enough from home, if possible with room around it; else the farthest that is left.
const Site* choose(const std::vector<Site>& sites, const std::vector<const Site*>& used, double from, Random random) {
    std::vector<const Site*> loose, roomy;
    const Site* farthest = nullptr;
    for (const Site& site : sites) {
        const bool taken = std::find(used.begin(), used.end(), &site) != used.end();
        if (site.system == 0 || taken || !site.home) continue;
        if (!farthest || site.distance > farthest->distance) farthest = &site;
        if (site.distance < from) continue;

        loose.push_back(&site);
        const bool room = std::all_of(used.begin(), used.end(), [&](const Site* other) {
            return site.position.distance(other->position) >= MIN_GAP;
        });
        if (room) roomy.push_back(&site);
    }
    const auto& candidates = roomy.empty() ? loose : roomy;
    return candidates.empty() ? farthest : candidates[size_t(random.whole(0, int64_t(candidates.size()) - 1))];
}


Structure read_structure(const Record& row) {
    return {.id = row.text("id"), .sides = row.whole("sides", 6), .core = row.flag("core"), .min_frac = row.real("min_frac", 0.3),
            .strength = row.real("strength", 100), .assault_hours = row.real("assault_hours", 3),
            .claim_hours = row.real("claim_hours", 48), .bonus = row.record("bonus"), .claim_reward = row.record("claim_reward")};
}


Table<Structure> catalogued(document, "objects", read_structure);


std::vector<Structure> place(const List& systems, int64_t seed) {
    std::vector<Structure> objects = catalogued.all();
    std::vector<Structure*> order;                     // the core ones choose first, the last of them before the others
    for (Structure& object : objects) order.insert(object.core ? order.begin() : order.end(), &object);

    const double radius = Holdings::radius_of(systems);
    const std::vector<Site> sites = survey(systems);
    std::vector<const Site*> used;
    for (Structure* object : order) {
        const double from = radius * (object->core ? CORE_MIN_FRAC : object->min_frac);
        const Site* site = choose(sites, used, from, Random(fmt("mega:%d:%s", seed, object->id)));
        if (!site) continue;

        used.push_back(site);
        object->system = site->system;
    }
    std::erase_if(objects, [](const Structure& object) { return object.system < 0; });
    return objects;
}


Rival read_rival(const Record& row) { return {row.text("id"), Colour::from(row.text("color"), Rival().colour)}; }

Table<Rival> known_rivals(document, "rivals", read_rival);

// Makes nothing: bonuses are read from everywhere.
template <class Each>
void for_held(Each each) {
    Record owners = Sim::state().record("mega").record("owners");
    if (owners.empty()) return;
    for (const Structure& object : objects())
        if (Holdings::Holder(owners.record(object.id)).owner() == PLAYER) each(object);
}

}


Catalogue& catalogue() { return document; }


const std::vector<Rival>& rivals() { return known_rivals.all(); }


List rival_ids() {
    List ids;
    for (const Rival& rival : rivals()) ids.append(rival.id);
    return ids;
}


int64_t core_requires() { return document.get().whole("core_requires", 3); }


const std::vector<Structure>& objects() {
    static const std::vector<Structure> none;
    if (!Sim::started()) return none;

    const Holdings::Sky sky = Holdings::Sky::now(document);
    if (sky == placed_for && !placed.empty()) return placed;
    placed = place(Holdings::systems(), sky.seed);
    placed_for = sky;
    return placed;
}


const Structure& get_object(const Text& id) { return Holdings::find(objects(), &Structure::id, id); }


const Structure& at_system(int64_t i) { return Holdings::find(objects(), &Structure::system, i); }


const Structure& known_at(int64_t i) { return get_object(is_known(at_system(i).id) ? at_system(i).id : Text()); }


bool is_core(const Text& id) { return get_object(id).core; }


double distance_ly(const Text& id) {
    const Structure& object = get_object(id);
    if (object.empty()) return 0;
    List systems = Holdings::systems();
    return GalaxyGen::distance_ly(systems.at(GalaxyLogic::current_index()), systems.at(object.system));
}


// --- holders

Record section() { return Sim::started() ? healed(Sim::state(), "mega", FRESH) : FRESH.copy(); }


Record holder(const Text& id) {
    return Holdings::holder(section().record("owners"), id, get_object(id).strength);
}


Text owner(const Text& id) { return get_object(id).empty() ? Text() : Holdings::Holder(holder(id)).owner(); }


double holder_strength(const Text& id) { return get_object(id).empty() ? 0 : Holdings::Holder(holder(id)).strength(); }


bool is_player(const Text& id) { return owner(id) == PLAYER; }


int64_t held_count() {
    int64_t held = 0;
    for_held([&](const Structure&) { ++held; });
    return held;
}


int64_t held_regular() {
    int64_t held = 0;
    for_held([&](const Structure& object) { held += !object.core; });
    return held;
}


bool core_unlocked() { return held_regular() >= core_requires(); }


bool core_held() { return is_player(Holdings::find(objects(), &Structure::core, true).id); }


// --- names and colours

Text name_key(const Text& id) { return "mega." + id + ".name"; }


Text display_name(const Text& id) { return tr(name_key(id)); }


Text rival_name(const Text& rival) { return tr("mega.rival." + rival); }


Text owner_label_key(const Text& own) {
    return (own == PLAYER || own == DORMANT ? "mega.owner." : "mega.rival.") + own;
}


Colour owner_color(const Text& own) {
    if (own == PLAYER) return palette::COSMIC.mix(palette::CYAN, 0.35f);
    return own == DORMANT || own.empty() ? palette::MUTED : known_rivals.find(own).colour;
}


// --- knowledge

bool is_known(const Text& id) {
    const int64_t system = get_object(id).system;
    return system >= 0 && (section().list("revealed").has(id) || GalaxyLogic::knows(system) || bonus("reveal") > 0);
}


std::vector<Structure> known_objects() {
    std::vector<Structure> known;
    for (const Structure& object : objects())
        if (is_known(object.id)) known.push_back(object);
    return known;
}


void reveal(const Text& id) { Holdings::reveal(section(), id); }


void reveal_all() {
    for (const Structure& object : objects()) reveal(object.id);
}


// --- bonuses

double bonus(const Text& name) {
    if (!Sim::started()) return 0;
    double sum = NexusLogic::bonus(name);
    for_held([&](const Structure& object) { sum += object.bonus.real(name); });
    return sum;
}


Record bonuses() {
    Record sum;
    for_held([&](const Structure& object) {
        for (auto [name, value] : object.bonus) sum.add(name, value);
    });
    for (auto [name, value] : NexusLogic::bonuses()) sum.add(name, value);
    return sum;
}


List bonus_lines(const Text& id) { return Holdings::lines_of(get_object(id).bonus, "mega.bonus.reveal"); }

}
