// Stages and nodes of the Nexus and the fortresses: who holds them, what they give, and which are known.
#include "rules/mega/NexusLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/steady.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/places.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/Holdings.h"
#include "rules/mega/MegaLogic.h"

#include <map>

namespace NexusLogic {

namespace {

Catalogue document("data/nexus.json");

const Record FRESH = frozen({{"nodes", Record()}, {"assaults", Record()}, {"log", List()}, {"claimed", Record()},
                             {"attempts", Record()}, {"contrib", Record()}, {"truce", Record()}, {"revealed", List()},
                             {"control", Record()}});
const Record FRESH_CONTROL = frozen({{"holder", ""}, {"since", 0.0}, {"titles", List()}, {"season", List()}});

std::map<Text, Node> known_nodes;
int64_t known_version = -1;   // of the catalogue they were made from


// "nexus:core:0" or "fort:57:outer:2"
Node make_node(const Text& id) {
    auto parts = text::split(id, ":");
    if (parts.size() == 4 && parts[0] == "fort") {
        parts[1] = "fort:" + parts[1];
        parts.erase(parts.begin());
    }
    if (parts.size() != 3) return {};

    const int64_t idx = system_index(parts[2]);
    const List all = stages(kind_of_site(parts[0]));
    for (int64_t i = 0; i < int64_t(all.size()); ++i) {
        const Record stage = all.at(i);
        const int64_t count = stage.whole("count", 1);
        if (stage.text("id") == parts[1] && idx >= 0 && idx < count)
            return {id, parts[0], parts[1], i, idx, count, i + 1 == int64_t(all.size()), stage.real("strength", 100),
                    stage.real("assault_hours", 2), stage.list("bonus").at(idx), stage.list("planets").at(idx).whole(-1),
                    stage.list("tethers").at(idx).whole(-1)};
    }
    return {};
}


Record stage_at(const Text& site, int64_t stage) { return stages(kind_of_site(site)).at(stage).record(); }


// Makes nothing.
Record seen_nodes() { return Sim::state().record("nexus").record("nodes"); }


template <class Each>
void for_held(Each each) {
    for (auto [id, node] : seen_nodes())
        if (node.record().text("owner") == PLAYER) each(node_def(id));
}

double weaken_mult(const Text& id) {
    const Node& node = node_def(id);
    double mult = 1;
    for (int64_t stage = 0; stage < node.stage; ++stage)
        mult *= steady::pow(stage_at(node.site, stage).real("weaken", 1), double(held_in_stage(node.site, stage)));
    return mult;
}

int64_t held_citadels() {
    int64_t held = 0;
    for (const Site& site : sites()) held += !site.nexus() && site_complete(site.id);
    return held;
}

}


Catalogue& catalogue() { return document; }


Record data() { return document.get(); }


Record cfg(const Text& kind) { return data().record(kind == SITE_NEXUS ? "nexus" : "fortress"); }


List stages(const Text& kind) { return kind.empty() ? List() : cfg(kind).list("stages"); }


Text kind_of_site(const Text& site) {
    if (site == SITE_NEXUS) return "nexus";
    return text::starts(site, "fort:") ? "fortress" : "";
}


Text site_name(const Text& id) {
    return id == SITE_NEXUS ? tr("nexus.site.nexus") : tr(fmt("nexus.fort.n%d", get_site(id).ordinal % 6));
}


// --- nodes

Text node_id(const Text& site, const Text& stage_id, int64_t idx) { return fmt("%s:%s:%d", site, stage_id, idx); }


const Node& node_def(const Text& id) {
    if (const int64_t version = Holdings::version_of(document); version != known_version) {
        known_nodes.clear();
        known_version = version;
    }
    auto found = known_nodes.find(id);
    return found != known_nodes.end() ? found->second : known_nodes.emplace(id, make_node(id)).first->second;
}


std::vector<Node> site_nodes(const Text& site) {
    std::vector<Node> nodes;
    for (int64_t stage = 0; stage < stage_count(site); ++stage)
        for (const Node& node : stage_nodes(site, stage)) nodes.push_back(node);
    return nodes;
}


std::vector<Node> stage_nodes(const Text& site, int64_t stage) {
    std::vector<Node> nodes;
    Record rules = stage_at(site, stage);
    const int64_t count = rules.missing() ? 0 : rules.whole("count", 1);
    for (int64_t idx = 0; idx < count; ++idx) nodes.push_back(node_def(node_id(site, rules.text("id"), idx)));
    return nodes;
}


int64_t stage_count(const Text& site) { return int64_t(stages(kind_of_site(site)).size()); }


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
    return owner(id) == DORMANT ? node.strength * weaken_mult(id) : seen_nodes().record(id).real("strength");
}


Colour owner_color(const Text& own) { return MegaLogic::owner_color(own); }


bool holds_any() {
    for (auto [id, node] : seen_nodes())
        if (node.record().text("owner") == PLAYER) return true;
    return false;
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

bool nexus_unlocked() { return held_citadels() >= data().whole("nexus_requires_citadels", 1); }


bool is_known(const Text& site) {
    const int64_t system = get_site(site).system;
    if (system < 0) return false;
    return section().list("revealed").has(site) || GalaxyLogic::knows(system) || control_held() ||
           (site == SITE_NEXUS && nexus_unlocked());
}


std::vector<Site> known_sites() {
    std::vector<Site> known;
    for (const Site& site : sites())
        if (is_known(site.id)) known.push_back(site);
    return known;
}


void reveal(const Text& site) {
    List revealed = section().list("revealed");
    if (!revealed.has(site)) revealed.append(site);
}


void reveal_all() {
    for (const Site& site : sites()) reveal(site.id);
}

}
