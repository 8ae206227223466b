#include "rules/research/CosmologyLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/research/WormholeLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SystemLogic.h"

#include "base/numbers.h"
#include "base/random.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace CosmologyLogic {

namespace {

constexpr double HAWKING_COMPACT = 3, STRANGE_COMPACT = 2, DYSON_HALFRING = 2;
constexpr double STRING_HALF_WIDTH = 4;   // light years
constexpr double MIN_STRING_TIME = 0.4;
constexpr double LENS_COOLDOWN = 12 * 3600;
constexpr double RIFT_INTERVAL = 3 * 86400, MIN_RIFT_INTERVAL = 86400;
constexpr int64_t ANCHOR_TRIES = 16;

double gain(Key effect) { return std::max(ResearchLogic::effect(effect), 0.0); }

Record system_at(int64_t index) { return GalaxyGen::ensure().at(index); }

bool at_home(int64_t system) { return GalaxyGen::galaxy_of(system_at(system)) == GalaxyGen::HOME_ID; }

std::vector<int64_t> home_systems() {
    std::vector<int64_t> found;
    int64_t index = 0;
    for (Record system : GalaxyGen::ensure()) {
        if (GalaxyGen::galaxy_of(system) == GalaxyGen::HOME_ID) found.push_back(index);
        ++index;
    }
    return found;
}

double lens_range() { return gain("lens_range"); }

bool in_lens_range(int64_t system) {
    Record here = system_at(GalaxyLogic::current_index()), there = system_at(system);
    return GalaxyGen::galaxy_of(here) == GalaxyGen::galaxy_of(there) &&
           GalaxyGen::distance_ly(here, there) <= lens_range() + 0.000001;
}

bool on_string(int64_t system) { return string_distance(system) <= STRING_HALF_WIDTH; }

double event_interval() {
    return std::max(RIFT_INTERVAL * (1 + ResearchLogic::effect("cosmo_event_rate")), MIN_RIFT_INTERVAL);
}

bool event_due() {
    if (!Sim::started() || !ResearchLogic::is_done("cos_cmb")) return false;

    Record sky = WormholeLogic::section();
    return !sky.has("ev_at") || Clock::base_seconds() - sky.real("ev_at") >= event_interval();
}

}


bool compact(int64_t system) {
    if (system < 0) return false;

    Text kind = Data::get_entry(StarInfluence::star_id(system)).text("class");
    return kind == "compact" || kind == "black_hole";
}

double energy_bonus(int64_t system) {
    double bonus = gain("hawking_energy");
    return bonus > 0 && compact(system) ? bonus * HAWKING_COMPACT : bonus;
}

double exotic_bonus(int64_t system) {
    double bonus = gain("strange_matter");
    return bonus > 0 && compact(system) ? bonus * STRANGE_COMPACT : bonus;
}

double solar_mult(int64_t system) {
    double bonus = gain("dyson_swarm");
    return 1 + (bonus > 0 && HalfRingLogic::level(system) >= 1 ? bonus * DYSON_HALFRING : bonus);
}


List string_anchors() {
    std::vector<int64_t> systems = home_systems();
    if (systems.size() < 2) return {};

    Random random(hash_value(List::of(Sim::seed(), "cosmic_string")));
    auto pick = [&] { return systems[random.raw() % systems.size()]; };
    int64_t a = pick(), b = pick();
    for (int64_t tries = 1; b == a && tries < ANCHOR_TRIES; ++tries) b = pick();
    return a == b ? List() : List::of(a, b);
}

double string_distance(int64_t system) {
    List anchors = string_anchors();
    if (anchors.empty() || system_at(system).missing() || !at_home(system)) return INFINITY;

    Vec2 a = GalaxyGen::pos_of(system_at(anchors.at(0).whole())),
         b = GalaxyGen::pos_of(system_at(anchors.at(1).whole()));
    Vec2 along = (b - a).normalized(), to = GalaxyGen::pos_of(system_at(system)) - a;
    return std::abs(double(along.cross(to))) / GalaxyGen::UNITS_PER_LY;
}

double string_mult(int64_t a, int64_t b) {
    double bonus = gain("string_travel");
    return bonus > 0 && on_string(a) && on_string(b) ? clamp(1 - bonus, MIN_STRING_TIME, 1.0) : 1;
}


double lens_ready_in() {
    Record sky = WormholeLogic::section();
    return sky.has("lens_at") ? std::max(sky.real("lens_at") + LENS_COOLDOWN - Clock::base_seconds(), 0.0) : 0;
}

Text can_lens(int64_t system) {
    if (!Sim::started() || lens_range() <= 0) return "tech";
    if (system_at(system).missing() || system == GalaxyLogic::current_index()) return "here";
    if (SystemLogic::is_scanned(system)) return "scanned";
    if (!in_lens_range(system)) return "range";
    return lens_ready_in() > 0 ? "cooldown" : "";
}

bool lens_scan(int64_t system) {
    if (!can_lens(system).empty()) return false;

    WormholeLogic::section().set("lens_at", Clock::base_seconds());
    GalaxyLogic::make_known(system);
    const Clock::Task scan{{"kind", SystemLogic::TASK_KIND}, {"payload", Record{{"system", system}}}};
    SystemLogic::finish_scan(scan);
    WormholeLogic::on_system_scanned(scan);
    Sim::state_changed("galaxy");
    return true;
}


Text roll_event() {
    if (!event_due()) return {};

    WormholeLogic::section().set("ev_at", Clock::base_seconds());
    return "cos_wormhole_rift";
}

}
