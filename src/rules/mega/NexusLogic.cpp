// Stages and nodes of the Nexus and the fortresses: who holds them, what they give, and which are known.
#include "rules/mega/NexusLogic.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/steady.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/places.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/Holdings.h"

#include <cmath>
#include <map>

namespace NexusLogic {

namespace {

Catalogue document("data/nexus.json");

const Record FRESH = frozen({{"nodes", Record()}, {"assaults", Record()}, {"log", List()}, {"claimed", Record()},
                             {"attempts", Record()}, {"contrib", Record()}, {"truce", Record()}, {"revealed", List()},
                             {"control", Record()}});
const Record FRESH_CONTROL = frozen({{"holder", ""}, {"since", 0.0}, {"titles", List()}, {"season", List()}});

// What was made from the catalogue, as long as that stays the same.
struct Made {
    std::vector<Micro> micros;
    std::map<Text, Node> nodes;
};

Digest<Made> made(document, [](const Record& data) {
    Made made;
    for (Record micro : data.record("nexus").list("micro"))
        made.micros.push_back({Colour::from(micro.text("color", "#ffffff")), micro.real("frac", 0.5), micro.real("speed", 0.2),
                               micro.real("phase")});
    return made;
});


// "nexus:core:0" or "fort:57:outer:2"
NodeId parse(const Text& id) {
    auto parts = text::split(id, ":");
    if (parts.size() == 4 && parts[0] == "fort") {
        parts[1] = "fort:" + parts[1];
        parts.erase(parts.begin());
    }
    if (parts.size() != 3 || kind_of_site(parts[0]).empty()) return {};
    return {parts[0], kind_of_site(parts[0]), parts[1], system_index(parts[2])};
}

Node make_node(const Text& id) {
    const auto [site, kind, stage_id, idx] = parse(id);
    const List all = stages(kind);
    for (int64_t i = 0; i < int64_t(all.size()); ++i) {
        const Record stage = all.at(i);
        const int64_t count = stage.whole("count", 1), tether = stage.list("tethers").at(idx).whole(-1);
        const List joined = cfg("fortress").list("tethers").at(tether);
        if (stage.text("id") == stage_id && idx >= 0 && idx < count)
            return {.id = id, .site = site, .stage_id = stage_id, .stage = i, .idx = idx, .count = count,
                    .last = i + 1 == int64_t(all.size()), .strength = stage.real("strength", 100),
                    .assault_hours = stage.real("assault_hours", 2), .weaken = stage.real("weaken", 1),
                    .bonus = stage.list("bonus").at(idx), .stage_reward = stage.record("claim_reward"),
                    .planet = stage.list("planets").at(idx).whole(-1), .tether = tether,
                    .from = joined.at(0).whole(-1), .to = joined.at(1).whole(-1)};
    }
    return {};
}


// Makes nothing.
Record seen_nodes() { return Sim::state().record("nexus").record("nodes"); }


template <class Each>
void for_held(Each each) {
    for (auto [id, node] : seen_nodes())
        if (Holdings::Holder(node).owner() == PLAYER) each(node_def(id));
}

// What is left of its guards after the fall of earlier nodes.
double weakened(const Node& node) {
    double left = 1;
    for (int64_t stage = 0; stage < node.stage; ++stage)
        if (const std::vector<Node> nodes = stage_nodes(node.site, stage); !nodes.empty())
            left *= steady::pow(nodes[0].weaken, double(held_in_stage(node.site, stage)));
    return left;
}

int64_t held_citadels() {
    int64_t held = 0;
    for (const Site& site : sites()) held += !site.nexus() && site_complete(site.id);
    return held;
}

bool holds_any() {
    for (auto [id, node] : seen_nodes())
        if (Holdings::Holder(node).owner() == PLAYER) return true;
    return false;
}

}


Catalogue& catalogue() { return document; }


Record cfg(const Text& kind) { return document.get().record(kind); }


List stages(const Text& kind) { return cfg(kind).list("stages"); }


Text kind_of_site(const Text& site) { return site == SITE_NEXUS ? site : text::starts(site, "fort:") ? Text("fortress") : Text(); }


int64_t micro_count() { return int64_t(made().micros.size()); }

const Micro& micro(int64_t i) {
    static const Micro none;
    return i >= 0 && i < micro_count() ? made().micros[size_t(i)] : none;
}

Colour micro_color(int64_t i) { return micro(i).color; }

double micro_frac(int64_t i) { return micro(i).frac; }

double micro_angle(int64_t i, double t) { return std::fmod(micro(i).phase + micro(i).speed * t, TAU); }   // precise also after months

Vec2 micro_pos(int64_t i, double t) { return Vec2::from_angle(float(micro_angle(i, t)), float(micro_frac(i))); }


Text site_key(const Text& id) {
    return id == SITE_NEXUS ? Text("nexus.site.nexus") : fmt("nexus.fort.n%d", get_site(id).ordinal % 6);
}

Text site_name(const Text& id) { return tr(site_key(id)); }


// --- nodes

Text node_id(const Text& site, const Text& stage_id, int64_t idx) { return fmt("%s:%s:%d", site, stage_id, idx); }


const Node& node_def(const Text& id) {
    std::map<Text, Node>& nodes = made().nodes;
    auto found = nodes.find(id);
    return found != nodes.end() ? found->second : nodes.emplace(id, make_node(id)).first->second;
}


int64_t star_of(const Text& id) {
    const MegaLogic::Structure& whole = MegaLogic::get_object(id);
    return whole.empty() ? get_site(node_def(id).site).system : whole.system;
}


static int64_t stage_count(const Text& site) { return int64_t(stages(kind_of_site(site)).size()); }

std::vector<Node> site_nodes(const Text& site) {
    std::vector<Node> nodes;
    for (int64_t stage = 0; stage < stage_count(site); ++stage)
        for (const Node& node : stage_nodes(site, stage)) nodes.push_back(node);
    return nodes;
}


std::vector<Node> stage_nodes(const Text& site, int64_t stage) {
    std::vector<Node> nodes;
    const Record rules = stages(kind_of_site(site)).at(stage);
    const int64_t count = rules.missing() ? 0 : rules.whole("count", 1);
    for (int64_t idx = 0; idx < count; ++idx) nodes.push_back(node_def(node_id(site, rules.text("id"), idx)));
    return nodes;
}


// --- holders

Record section() {
    Record section = Sim::started() ? healed(Sim::state(), "nexus", FRESH) : FRESH.copy();
    heal(section.record("control"), FRESH_CONTROL);
    return section;
}


Record holder(const Text& id) { return Holdings::holder(section().record("nodes"), id, node_def(id).strength); }


Text owner(const Text& id) { return node_def(id).empty() ? Text() : seen_nodes().record(id).text("owner", DORMANT); }


bool is_player(const Text& id) { return owner(id) == PLAYER; }


int64_t held_in_stage(const Text& site, int64_t stage) {
    int64_t held = 0;
    for (const Node& node : stage_nodes(site, stage)) held += is_player(node.id);
    return held;
}


int64_t held_total(const Text& site) {
    int64_t held = 0;
    for (int64_t stage = 0; stage < stage_count(site); ++stage) held += held_in_stage(site, stage);
    return held;
}


bool stage_open(const Text& site, int64_t stage) {
    return stage <= 0 || held_in_stage(site, stage - 1) >= int64_t(stage_nodes(site, stage - 1).size());
}


bool stage_done(const Text& site, int64_t stage) {
    const int64_t nodes = int64_t(stage_nodes(site, stage).size());
    return nodes > 0 && held_in_stage(site, stage) == nodes;
}


bool site_complete(const Text& site) { return stage_count(site) > 0 && stage_done(site, stage_count(site) - 1); }


double defender_strength(const Text& id) {
    const Node& node = node_def(id);
    if (node.empty()) return 0;
    return owner(id) == DORMANT ? node.strength * weakened(node) : Holdings::Holder(seen_nodes().record(id)).strength();
}


// --- bonuses

double bonus(const Text& name) {
    if (!Sim::started() || !holds_any()) return 0;
    double sum = control_held() ? control_bonuses().real(name) : 0;
    for_held([&](const Node& node) { sum += node.bonus.real(name); });
    return sum;
}


Record bonuses() {
    Record sum;
    if (!Sim::started() || !holds_any()) return sum;
    for_held([&](const Node& node) {
        for (auto [name, value] : node.bonus) sum.add(name, value);
    });
    if (control_held())
        for (auto [name, value] : control_bonuses()) sum.add(name, value);
    return sum;
}


List bonus_lines(const Text& id) {
    const Node& node = node_def(id);
    if (node.empty()) return {};
    List lines = Holdings::lines_of(node.bonus, "nexus.control.reveal");
    if (node.last && node.nexus()) lines.append(tr("nexus.control.title"));
    return lines;
}


// --- knowledge

bool nexus_unlocked() { return held_citadels() >= document.get().whole("nexus_requires_citadels", 1); }


bool is_known(const Text& site) {
    const int64_t system = get_site(site).system;
    return system >= 0 && (section().list("revealed").has(site) || GalaxyLogic::knows(system) || control_held() ||
                           (site == SITE_NEXUS && nexus_unlocked()));
}


std::vector<Site> known_sites() {
    std::vector<Site> known;
    for (const Site& site : sites())
        if (is_known(site.id)) known.push_back(site);
    return known;
}


void reveal(const Text& site) { Holdings::reveal(section(), site); }


void reveal_all() {
    for (const Site& site : sites()) reveal(site.id);
}


void reveal_fortress() {
    const List systems = Holdings::systems();
    const Record here = systems.at(GalaxyLogic::current_index());
    const Site* nearest = nullptr;
    double least = INFINITY;
    for (const Site& site : sites()) {
        if (site.nexus()) continue;
        if (is_known(site.id)) return;
        const double away = GalaxyGen::distance_ly(here, systems.at(site.system));
        if (away < least) nearest = &site, least = away;
    }
    if (!nearest) return;

    reveal(nearest->id);
    GalaxyLogic::make_known(nearest->system);
    Sim::state_changed("mega");
}

}
