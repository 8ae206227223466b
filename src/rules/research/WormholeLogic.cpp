#include "rules/research/WormholeLogic.h"

#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SystemLogic.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace WormholeLogic {

namespace {

const Record STABILIZE_COST = {{"exotic", STABILIZE_EXOTIC}, {"superalloy", STABILIZE_SUPERALLOY}};

constexpr int64_t MAX_HOLES = 12, MAX_SEEDED_AT_ONCE = 8;
constexpr double MIN_LY = 6, MAX_LY = 40;
constexpr double MAX_SCAN_CHANCE = 0.9;
constexpr double JUMP_EXOTIC = 40, MIN_COST = 0.25;
constexpr double COOLDOWN = 86400, SHORTEST_COOLDOWN = 4 * 3600, MIN_COOLDOWN = 0.1;
constexpr double STABLE = 0.5;   // of cost and cooldown
constexpr double TRANSIT_SECONDS = 10;
constexpr double RISK = 0.2, PLASMA_LOSS = 0.1;   // of a white hole
constexpr double ROUNDING_SLACK = 0.0001;

List stored() { return section().list("holes"); }

Wormhole hole(int64_t index) { return stored().at(index); }

Text name_of(int64_t system) { return GalaxyGen::ensure().at(system).name(); }

Record both_names(int64_t a, int64_t b) { return {{"a", name_of(a)}, {"b", name_of(b)}}; }

double stable_factor(int64_t index) { return hole(index).stable() ? STABLE : 1; }

// Research promises wormholes; each is looked for once, from where the mothership is.
void grant_promised() {
    if (!Sim::started()) return;

    Record sky = section();
    int64_t promised = to_whole(ResearchLogic::effect("wormhole_seed"));
    for (int64_t i = 0; i < MAX_SEEDED_AT_ONCE && sky.whole("seeded") < promised; ++i) {
        sky.add("seeded", 1);
        discover(GalaxyLogic::current_index(), "tech");
    }
}

int64_t pick_target(int64_t from, const Text& salt) {
    List systems = GalaxyGen::ensure();
    Record start = systems.at(from).record();
    if (start.missing()) return -1;

    std::vector<int64_t> targets;
    int64_t index = -1;
    for (Record system : systems) {
        ++index;
        if (index == from || GalaxyGen::galaxy_of(system) != GalaxyGen::galaxy_of(start) || hole_between(from, index) >= 0) continue;
        double away = GalaxyGen::distance_ly(start, system);
        if (away >= MIN_LY && away <= MAX_LY) targets.push_back(index);
    }
    if (targets.empty()) return -1;

    Random random(hash_value(List::of(Sim::seed(), from, salt, int64_t(stored().size()))));
    return targets[random.raw() % targets.size()];
}

double scan_chance() { return clamp(ResearchLogic::effect("wormhole_scan"), 0.0, MAX_SCAN_CHANCE); }

Record white_hole_burst(Random& rng) {
    double strength = std::max(ResearchLogic::effect("white_hole"), 0.0);
    Record burst{{"exotic", 0}, {"energy", 0}, {"plasma", 0}};
    if (strength == 0) return burst;

    burst.set("exotic", nearest_whole(rng.real(15, 40) * strength));
    burst.set("energy", nearest_whole(rng.real(200, 600) * strength));
    for (Text id : {"exotic", "energy"}) Sim::add_resource(id, burst.real(id));
    Sim::log_event("log.cos.white_hole", {{"exotic", burst.whole("exotic")}, {"energy", burst.whole("energy")}});

    if (!rng.chance(RISK)) return burst;
    int64_t loss = to_whole(std::floor(Sim::get_resource("plasma") * PLASMA_LOSS));
    if (loss > 0 && Sim::spend({{"plasma", loss}})) {
        burst.set("plasma", -loss);
        Sim::log_event("log.cos.white_hole_shock", {{"plasma", loss}});
    }
    return burst;
}

}


Record section() {
    Record state = Sim::state();
    if (state.empty()) return {};

    Record section = state.ensure_record("cosmology");
    section.ensure_list("holes");
    return section;
}

List holes() {
    grant_promised();
    return stored();
}

int64_t hole_between(int64_t a, int64_t b) {
    int64_t index = 0;
    for (Wormhole hole : stored()) {
        if ((hole.a() == a && hole.b() == b) || (hole.a() == b && hole.b() == a)) return index;
        ++index;
    }
    return -1;
}


int64_t discover(int64_t from, const Text& src) {
    int64_t count = int64_t(stored().size()), target = count >= MAX_HOLES ? -1 : pick_target(from, src);
    if (target < 0) return -1;

    stored().append(Record{{"a", from}, {"b", target}, {"src", src}, {"stable", false}, {"at", Clock::base_seconds()}});
    GalaxyLogic::make_known(target);
    Sim::log_event("log.cos.wormhole_found", both_names(from, target));
    Sim::state_changed("galaxy");
    return count;
}

int64_t on_system_scanned(const Clock::Task& task) {
    int64_t system = task.payload().whole("system", -1);
    if (!Sim::started() || task.kind() != SystemLogic::TASK_KIND || system < 0 || scan_chance() <= 0) return -1;

    List tried = section().ensure_list("tried");
    if (tried.has(system)) return -1;

    tried.append(system);
    bool found = Random(hash_value(List::of(Sim::seed(), system, "wh_scan"))).chance(scan_chance());
    return found ? discover(system, "scan") : -1;
}


double jump_cost(int64_t index) {
    double factor = clamp(1 + ResearchLogic::effect("wormhole_cost"), MIN_COST, 1.0) * stable_factor(index);
    return std::ceil(JUMP_EXOTIC * factor - ROUNDING_SLACK);
}

double cooldown_seconds(int64_t index) {
    double factor = clamp(1 + ResearchLogic::effect("wormhole_cooldown"), MIN_COOLDOWN, 1.0) * stable_factor(index);
    return std::max(COOLDOWN * factor, SHORTEST_COOLDOWN);
}

double ready_in() { return std::max(section().real("ready_at") - Clock::base_seconds(), 0.0); }

Text can_jump(int64_t to) {
    int64_t here = GalaxyLogic::current_index(), index = hole_between(here, to);
    if (!Sim::started() || index < 0 || to == here) return "none";
    if (ResearchLogic::effect("wormhole_transit") <= 0) return "tech";
    if (GalaxyLogic::is_traveling()) return "busy";
    if (ready_in() > 0) return "cooldown";
    return Sim::can_afford({{"exotic", jump_cost(index)}}) ? "" : "exotic";
}

Clock::Task jump(int64_t to, Random* rng) {
    int64_t from = GalaxyLogic::current_index(), index = hole_between(from, to);
    if (!can_jump(to).empty() || !Sim::spend({{"exotic", jump_cost(index)}})) return {};

    Clock::Task task = GalaxyLogic::depart(TRANSIT_SECONDS, {{"to", to}, {"from", from}, {"wormhole", index}});
    Record sky = section();
    sky.set("ready_at", Clock::base_seconds() + cooldown_seconds(index));
    sky.add("jumps", 1);
    Sim::log_event("log.cos.wormhole_jump", both_names(from, to));
    if (ResearchLogic::effect("white_hole") > 0) {
        Random own(hash_value(List::of(Sim::seed(), sky.whole("jumps"), "white_hole")));
        sky.set("burst", white_hole_burst(rng ? *rng : own));
    }
    Sim::state_changed("galaxy");
    return task;
}


Text check_stabilize(int64_t index) {
    const Wormhole link = holes().at(index);
    if (link.missing()) return "none";
    if (ResearchLogic::effect("wormhole_stabilize") <= 0) return "tech";
    if (link.stable()) return "done";
    return Sim::can_afford(STABILIZE_COST) ? "" : "cost";
}

bool stabilize(int64_t index) {
    if (!check_stabilize(index).empty() || !Sim::spend(STABILIZE_COST)) return false;

    hole(index).set("stable", true);
    Sim::log_event("log.cos.wormhole_stable");
    Sim::state_changed("galaxy");
    return true;
}

}
