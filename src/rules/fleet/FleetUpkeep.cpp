// What the fleet does for the rest of the game, and what it costs and brings every minute.
#include "base/numbers.h"
#include "base/steady.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetWork.h"
#include "rules/fleet/Roster.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"

#include <algorithm>

namespace FleetLogic {

namespace {

constexpr double MAX_SURVEY = 0.6, MIN_UPKEEP = 0.5;
constexpr double RESERVE_MINUTES = 30;                 // of upkeep, before a ship is switched on again
constexpr double BELT_MASS = 0.3, MIN_RADIUS = 0.05;

double energy() { return std::max(Sim::get_resource("energy"), 0.0); }

int64_t drawing_power(const Text& id) {                // ships away draw it too
    return std::max<int64_t>(count(id) - disabled(id) - damaged(id), 0);
}

Record rate_of_all(Record Ship::*work) {
    Record rate;
    for (auto [id, n] : player_fleet())
        for (auto [resource, amount] : rate_of(ship(id), work)) rate.add(resource, amount.real() * n.real());
    return rate;
}

// The youngest ships go dark first.
void switch_off(double minutes) {
    int64_t off = 0;
    List order = Roster::order();
    for (int64_t i = int64_t(order.size()) - 1; i >= 0 && upkeep_per_min() * minutes > energy(); --i) {
        Text id = order.at(i);
        if (upkeep_of(id) <= 0 || drawing_power(id) == 0) continue;
        Roster::change(DISABLED, id, 1);
        ++off;
    }
    if (off == 0) return;

    Sim::log_event("log.fleet_disabled", {{"n", off}});
    Sim::state_changed("fleet");
}

// The oldest come back first, once there is energy for half an hour.
void switch_on() {
    if (counts(DISABLED).empty()) return;

    bool any = false;
    for (Text id : Roster::order()) {
        if (disabled(id) == 0) continue;
        if (energy() < (upkeep_per_min() + upkeep_of(id)) * RESERVE_MINUTES) break;
        Roster::change(DISABLED, id, -1);
        any = true;
    }
    if (any) Sim::state_changed("fleet");
}

void pay_upkeep(double minutes) {
    if (upkeep_per_min() * minutes > energy()) switch_off(minutes);
    double need = upkeep_per_min() * minutes;
    if (need > 0) Sim::add_resource("energy", -std::min(need, energy()));
    switch_on();
}

void earn(double minutes) {
    for (auto [resource, amount] : income_per_min()) Sim::add_resource(resource, amount.real() * minutes);
}

double total(double Ship::*effect) {
    double total = 0;
    for (auto [id, n] : player_fleet()) total += ship(id).*effect * n.real();
    return total;
}

// Before there was a line of devourers, a planet went down with all its moons, and nothing limited the meal.
void finish_old_devour(const Orders::Done& done) {
    Record order = done.order;
    const Bodies bodies = SystemGen::ensure(order.whole("system")).bodies();
    int64_t index = order.whole("body", -1);
    const Body eaten = bodies.at(index);
    if (eaten.missing() || is_devoured(eaten)) return;

    Record meal;
    for (Body body : bodies) {
        if (is_devoured(body) || !(body.parent() == index || body.same(eaten))) continue;
        for (auto [resource, amount] : DevourerLogic::yield_of(body)) meal.add(resource, amount);
        body.set("devoured", true);
        body.erase("devouring");
    }
    double mult = 1 + MegaLogic::bonus("devour_yield");
    for (auto [resource, amount] : meal) Sim::add_resource(resource, nearest(amount.real() * mult));

    Sim::log_event("log.devoured", {{"body", eaten.text("name", order.text("body_id"))}});
    StoryLogic::note("devourer");
    Sim::state_changed("fleet");
    Sim::state_changed("systems");
}

const Orders old_devours({DevourerLogic::KIND}, "fleet.devour.#", finish_old_devour);

// Nothing but where the miners and the Vessa are.
Record mine_rate(int64_t system) {
    return system == miners_at() && system == GalaxyLogic::current_index() ? rate_of_all(&Ship::mine) : Record();
}

}


double power() { return total(&Ship::power); }

double attack_space() { return total(&Ship::atk) * PowerLogic::mult(PowerLogic::Attack); }

double attack_siege() { return total(&Ship::siege) * PowerLogic::mult(PowerLogic::Attack); }

double defense() { return total(&Ship::def) * PowerLogic::mult(PowerLogic::Defense); }

double transport_capacity() { return total(&Ship::capacity); }

double scan_bonus() { return std::min(total(&Ship::scan), MAX_SCAN); }

double survey_factor() { return 1 - std::min(total(&Ship::survey), MAX_SURVEY); }

bool can_remote_survey() { return total(&Ship::remote_survey) > 0; }

int64_t recon_level() {
    int64_t level = 0;
    for (const Ship& recon : ships_of(Role::Recon))
        if (active(recon.id) > 0) level = recon.tier;
    return level;
}

double capture_mult() {
    double mult = 1;
    for (const Ship& vessa : ships_of(Role::Vessa))
        if (active(vessa.id) > 0 && vessa.capture > 0) mult = std::min(mult, vessa.capture);
    return mult;
}

bool has_forge() { return total(&Ship::repair) > 0; }

bool can_hold_mega() { return total(&Ship::hold_mega) > 0; }


double upkeep_of(const Text& id) { return ship(id).upkeep * std::max(1 + ResearchLogic::effect("pop_upkeep"), MIN_UPKEEP); }

double upkeep_per_min() {
    const Record off = counts(DISABLED), docked = counts(DAMAGED);
    double upkeep = 0;
    for (auto [id, n] : counts())
        upkeep += upkeep_of(id) * double(std::max<int64_t>(n.whole() - off.whole(id) - docked.whole(id), 0));
    return upkeep;
}

bool has_known_belt(int64_t system) {
    for (const Body body : SystemGen::ensure(system).bodies())
        if (body.is_belt() && body.scanned()) return true;
    return false;
}

Record rate_of(const Ship& ship, Record Ship::*work) {
    Record rate;
    for (auto [resource, amount] : ship.*work) rate.set(resource, amount.real() * (1 + ResearchLogic::effect("gather_mult")));
    return rate;
}

Record gather_rate(int64_t system) { return has_known_belt(system) ? rate_of_all(&Ship::gather) : Record(); }

Record income_per_min() {
    const int64_t here = GalaxyLogic::current_index();
    Record income = gather_rate(here);
    for (auto [resource, amount] : mine_rate(here)) income.add(resource, amount);
    return income;
}

int64_t miners_at() { return section().whole("miners_at", -1); }

void assign_miners(int64_t system) {
    section().set("miners_at", system < 0 ? GalaxyLogic::current_index() : system);
    Sim::state_changed("fleet");
}

bool has_role(Role role) {
    return std::any_of(ships_of(role).begin(), ships_of(role).end(), [](const Ship& ship) { return count(ship.id) > 0; });
}

void advance() {
    if (!Sim::started()) return;

    auto_repair();
    int64_t minutes = settle(section(), "last_tick_at", Clock::base_seconds());
    if (minutes == 0) return;

    if (!section().has("miners_at") && has_role(Role::Miner)) section().set("miners_at", GalaxyLogic::current_index());
    pay_upkeep(double(minutes));
    earn(double(minutes));
    repair_for_free(minutes);
}


bool node_done(const Text& id) { return ResearchLogic::is_done(id); }


Record devour_pending() { return section().record("devour"); }

bool is_devoured(const Body& body) { return body.devoured(); }

std::vector<int64_t> live_body_indices(int64_t system) {
    const Bodies bodies = SystemGen::ensure(system).bodies();
    std::vector<int64_t> live;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (!is_devoured(bodies.at(i))) live.push_back(i);
    return live;
}

bool is_star_body(const Body& body) {
    static const List star_classes = List::of("main_sequence", "evolved", "compact", "brown_dwarf", "multiple",
                                              "black_hole", "active_galaxy", "forming", "hypothetical");
    return body.text("kind") == "star" || star_classes.has(Data::get_entry(body.id()).text("class"));
}

double body_mass(const Body& body) {
    if (body.is_belt()) return BELT_MASS;

    double radius = std::max(body.radius(), MIN_RADIUS);
    Text kind = Data::get_entry(body.id()).text("class");
    if (kind == "gas_giant") return 0.9 * steady::pow(radius, 2.3);
    bool small = kind == "small_body" || kind == "dwarf" || kind == "moon";
    return std::max(steady::pow(radius, 3.2), small ? 0.0005 : 0.001);
}

}
