// Where the megastructures lie, who holds them, who knows them, and what they give.
#include "rules/mega/MegaLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/rows.h"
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

// Placement follows from these alone, and is asked for many times a frame.
struct Sky {
    int64_t seed = 0, systems = 0, version = 0;
    Text shape;
    bool operator==(const Sky&) const = default;
};
Sky placed_for;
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


// The core ones choose first, the last of them before the others.
std::vector<Record> in_order_of_choice() {
    std::vector<Record> order;
    for (Record object : data().list("objects"))
        order.insert(object.flag("core") ? order.begin() : order.end(), object);
    return order;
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


std::vector<Structure> place(const List& systems, int64_t seed) {
    const std::vector<Site> sites = survey(systems);
    double radius = 1;
    for (const Site& site : sites)
        if (site.home) radius = std::max(radius, site.distance);

    Record chosen;                                     // id -> system
    std::vector<const Site*> used;
    for (const Record& object : in_order_of_choice()) {
        const double from = radius * (object.flag("core") ? CORE_MIN_FRAC : object.real("min_frac", 0.3));
        const Site* site = choose(sites, used, from, Random(fmt("mega:%d:%s", seed, object.text("id"))));
        if (!site) continue;

        used.push_back(site);
        chosen.set(object.text("id"), site->system);
    }

    std::vector<Structure> objects;
    for (Record row : data().list("objects"))
        if (const Text id = row.text("id"); chosen.has(id))
            objects.push_back({id, chosen.whole(id), row.whole("sides", 6), row.flag("core"), row.real("strength", 100),
                               row.real("assault_hours", 3), row.real("claim_hours", 48), row.record("bonus"), row.record("claim_reward")});
    return objects;
}

const Structure NONE;


// Makes nothing: bonuses are read from everywhere.
template <class Each>
void for_held(Each each) {
    Record owners = Sim::state().record("mega").record("owners");
    if (owners.empty()) return;
    for (const Structure& object : objects())
        if (owners.record(object.id).text("owner") == PLAYER) each(object);
}

Colour rival_color(const Text& rival) {
    return Colour::from(row_with(rival, rivals()).text("color"), Colour::hex(0x9aa3b2));
}

}


Catalogue& catalogue() { return document; }


Record data() { return document.get(); }


List rivals() { return data().list("rivals"); }


List rival_ids() {
    List ids;
    for (Record rival : rivals()) ids.append(rival.text("id"));
    return ids;
}


int64_t core_requires() { return data().whole("core_requires", 3); }


const std::vector<Structure>& objects() {
    static const std::vector<Structure> none;
    if (!Sim::started()) return none;

    List systems = Holdings::systems();
    const Sky sky{Sim::seed(), int64_t(systems.size()), Holdings::version_of(document),
                  Sim::state().record("galaxy").text("shape")};
    if (sky == placed_for && !placed.empty()) return placed;
    placed = place(systems, sky.seed);
    placed_for = sky;
    return placed;
}


const Structure& get_object(const Text& id) {
    for (const Structure& object : objects())
        if (object.id == id) return object;
    return NONE;
}


const Structure& at_system(int64_t i) {
    for (const Structure& object : objects())
        if (object.system == i) return object;
    return NONE;
}


bool is_core(const Text& id) { return get_object(id).core; }


double distance_ly(const Text& id) {
    const Structure& object = get_object(id);
    if (object.empty()) return 0;
    List systems = Holdings::systems();
    return GalaxyGen::distance_ly(systems.at(GalaxyLogic::here()), systems.at(object.system));
}


// --- holders

Record section() { return Sim::started() ? healed(Sim::state(), "mega", FRESH) : FRESH.copy(); }


Record holder(const Text& id) {
    return Holdings::holder(section().record("owners"), id, get_object(id).strength);
}


Text owner(const Text& id) { return get_object(id).empty() ? Text() : holder(id).text("owner"); }


double holder_strength(const Text& id) { return get_object(id).empty() ? 0 : holder(id).real("strength"); }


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


bool core_held() {
    for (const Structure& object : objects())
        if (object.core) return is_player(object.id);
    return false;
}


// --- names and colours

Text display_name(const Text& id) { return tr("mega." + id + ".name"); }


Text rival_name(const Text& rival) { return tr("mega.rival." + rival); }


Text owner_label_key(const Text& own) {
    return (own == PLAYER || own == DORMANT ? "mega.owner." : "mega.rival.") + own;
}


Colour owner_color(const Text& own) {
    if (own == PLAYER) return palette::COSMIC.mix(palette::CYAN, 0.35f);
    return own == DORMANT || own.empty() ? palette::MUTED : rival_color(own);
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


void reveal(const Text& id) {
    List revealed = section().list("revealed");
    if (!revealed.has(id)) revealed.append(id);
}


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
