#include "rules/fleet/DevourerLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/Roster.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"

#include <algorithm>

namespace DevourerLogic {

namespace {

constexpr const char* OLD_ID = "devourer";             // in saves from before there were others
constexpr int64_t OLD_TIER = 2;
constexpr double NO_CAP = 1000000, COOLDOWN_HOURS = 12;                // where the catalogue is silent
constexpr double CLASS_SECONDS[] = {1800, 3600, 7200, 14400, 28800};
constexpr double TIME_CUT = 0.1, MIN_TIME = 0.6;       // per tier above the moon's class
constexpr double MIN_MASS = 0.01;
constexpr double EATEN_STEP = 0.00001;

struct Tier {
    double mult;                                       // of what a moon yields
    Colour rim;
};
constexpr Tier TIERS[] = {{1, Colour::hex(0xff3d3d)}, {1.15, Colour::hex(0x9d5cff)}, {1.3, Colour::hex(0x2f8bff)},
                          {1.5, Colour::hex(0xff8a1e)}, {1.75, Colour::hex(0xff2e88)}};

// What a body yields by its kind, and rock also by the resource groups in it; all for a mass of 1.
const Record GAS_GIANT{{"he3", 90}, {"volatiles", 160}, {"plasma", 14}, {"energy", 40}, {"exotic", 20}};
const Record ROCK{{"metal", 200}, {"energy", 30}, {"exotic", 25}};
const Record BELT{{"metal", 400}, {"water", 100}, {"exotic", 8}};
const Record GROUPS{{"water", 90}, {"volatiles", 100}, {"he3", 25}, {"metal", 100}, {"exotic", 10}};

// Rare finds never count towards what a stomach holds.
bool is_extra(const Text& resource) {
    return resource == "ancient_knowledge" || resource == "biomodule" || resource == "tech_core";
}

const Tier& tier_def(int64_t t) { return TIERS[size_t(clamp(t, int64_t(1), MAX_TIER) - 1)]; }

// The highest of all that are owned, or of those that are ready; 0 for none.
int64_t highest(bool ready, int64_t most = MAX_TIER) {
    int64_t found = 0;
    for (const FleetLogic::Ship& ship : FleetLogic::ships_of(FleetLogic::Role::Devourer)) {
        const int64_t tier = tier_of_id(ship.id), ships = ready ? FleetLogic::active(ship.id) : FleetLogic::count(ship.id);
        if (ships > 0 && tier <= most) found = std::max(found, tier);
    }
    return found;
}

int64_t ready_tier() { return highest(true); }

int64_t tier_or_ready(int64_t t) {
    if (t < 0) t = ready_tier();
    return t > 0 ? t : std::max<int64_t>(tier(), 1);
}

bool is_built_up(Place at) {
    return MoonLogic::terminal_level(at) > 0 || MoonLogic::in_use(at);
}

bool has_colony(Place at) { return ColonyLogic::colonies().has(at.key()); }

Place target_of(const Record& order) { return {order.whole("system"), order.whole("body")}; }

Text order_on(Place at) {
    for (auto [task, order] : pending())
        if (target_of(order).key() == at.key()) return task;
    return {};
}


// --- yields

// Always the same for the same moon: what the preview promises is paid.
void add_extras(Record yield, Place at, const Body& body) {
    Random random(fmt("devour:%d:%d:%d", Sim::seed(), at.system, at.body));
    const Text id = body.id();
    int64_t size = SystemGen::moon_class(body);
    if (!body.text("special").empty() || NativesLogic::kind(at) == NativesLogic::Life::Ruins)
        yield.add("ancient_knowledge", 20);
    if (id == "m_icy_ocean" && size >= 2) yield.add("biomodule", random.whole(2, 6));
    if (id == "m_titan_like" && size == 5 && random.chance(0.1)) yield.add("tech_core", 1);
}

int64_t sum_without_extras(const Record& amounts) {
    int64_t sum = 0;
    for (auto [resource, amount] : amounts)
        if (!is_extra(resource)) sum += amount.whole();
    return sum;
}

Text list_text(const Record& amounts) {
    List parts;
    for (auto [resource, amount] : amounts)
        if (amount.real() > 0) parts.append(paired(tr("res." + resource), fmt_num(amount.real())));
    return parts.empty() ? Text("—") : listed(parts);
}


// --- the end of a devour and of an evolution

void consume(Record body, const Payout& meal) {
    body.erase("devouring");
    if (!meal.capped) {
        body.set("devoured", true);
        return;
    }
    double eaten = body.real("eaten");
    body.set("eaten", snapped(std::min(1.0, eaten + (1 - eaten) * meal.share), EATEN_STEP));
}

void rest_after(double end) {
    double ready = std::min(end, Clock::base_seconds()) + cooldown_seconds();
    state().set("ready_at", std::max(state().real("ready_at"), ready));
}

void finish_devour(const Orders::Done& done) {
    Record order = done.order;
    const Place at = target_of(order);
    const Body body = SystemGen::body(at);
    if (body.empty() || FleetLogic::is_devoured(body)) return;

    Payout meal = payout(at, order.whole("tier"));
    consume(body, meal);
    for (auto [resource, amount] : meal.gain)
        AncientLogic::note(resource, Sim::add_resource(resource, amount.real(), true), KIND);
    rest_after(done.task.real("ends_at", order.real("ends_at")));

    Sim::log_event(meal.capped ? "log.devoured_part" : "log.devoured",
                   {{"body", body.name()}});
    StoryLogic::note("devourer");
    Sim::state_changed("fleet");
    Sim::state_changed("systems");
}

void rename_last(List order, const Text& from, const Text& to) {
    for (int64_t i = int64_t(order.size()) - 1; i >= 0; --i) {
        if (!(order.at(i) == from)) continue;
        order.set(i, to);
        return;
    }
    order.append(to);
}

void finish_evolution(const Orders::Done& done) {
    Record running = done.order;
    int64_t grown = running.whole("to", 2);
    Text from = running.text("id", ship_id(running.whole("from", 1))), to = ship_id(grown);
    state().set("evolve", Record());

    Roster::change(FleetLogic::AWAY, from, -1);
    Roster::change(FleetLogic::OWNED, from, -1);
    Roster::change(FleetLogic::OWNED, to, 1);
    rename_last(FleetLogic::section().list("order"), from, to);
    Roster::settle(from);

    Sim::log_event("log.devourer_evolved", {{"tier", grown}});
    Sim::state_changed("fleet");
}

const Orders meals({KIND}, "devourer.pending.#", finish_devour);
const Orders evolutions({EVOLVE_KIND}, "devourer.evolve.task", finish_evolution);

Text ship_to_evolve(int64_t from) {
    return FleetLogic::active(ship_id(from)) > 0 ? ship_id(from) : Text(OLD_ID);
}

int64_t running_count() { return int64_t(pending().size() + FleetLogic::devour_pending().size()); }

bool is_evolving() { return !evolve_state().empty(); }

}


Record state() {
    Record game = Sim::state();
    Record section = game.empty() ? Record() : game.ensure_record("devourer");
    section.set("v", 1);
    section.ensure_record("pending");
    section.ensure_record("evolve");
    return section;
}

Record pending() { return state().record("pending"); }


int64_t tier() { return highest(false); }

int64_t count() {
    int64_t owned = 0;
    for (const FleetLogic::Ship& ship : FleetLogic::ships_of(FleetLogic::Role::Devourer)) owned += FleetLogic::count(ship.id);
    return owned;
}

int64_t ready_count() {
    int64_t ready = 0;
    for (const FleetLogic::Ship& ship : FleetLogic::ships_of(FleetLogic::Role::Devourer)) ready += FleetLogic::active(ship.id);
    return ready;
}

int64_t limit() { return std::max<int64_t>(1, 1 + nearest_whole(ResearchLogic::effect("devourer_limit"))); }

Text ship_id(int64_t t) { return fmt("devourer_%d", clamp(t, int64_t(1), MAX_TIER)); }

Colour tier_color(int64_t t) { return tier_def(t).rim; }

int64_t tier_of_id(const Text& id) {
    if (id == OLD_ID) return OLD_TIER;
    if (!text::starts(id, "devourer_")) return 0;

    int64_t t = 0;
    return text::read_whole(text::split(id, "_")[1], t) ? clamp(t, int64_t(0), MAX_TIER) : 0;
}


Text check_devour(Place at) {
    if (!Sim::started()) return "no_game";
    if (tier() == 0) return "no_devourer";
    int64_t ready = ready_tier();
    if (ready == 0) return is_evolving() ? "evolving" : "no_devourer";

    const Body body = SystemGen::body(at);
    if (body.empty()) return "no_body";
    if (FleetLogic::is_star_body(body)) return "star";
    if (FleetLogic::is_devoured(body)) return "devoured";
    int64_t size = SystemGen::moon_class(body);
    if (size == 0 || size > ready) return "class";
    if (is_built_up(at) || !MoonLogic::active_task(MoonLogic::TERMINAL_KIND, at).empty()) return "terminal";
    if (has_colony(at) || CaptureLogic::is_capturing(at)) return "colonized";
    if (at.system != GalaxyLogic::current_index()) return "far";
    if (!order_on(at).empty()) return "busy";
    if (cooldown_remaining() > 0) return "cooldown";
    return running_count() >= ready_count() ? "busy" : "";
}

Clock::Task devour(Place at) {
    if (!check_devour(at).empty()) return {};

    Body body = SystemGen::body(at);
    int64_t size = SystemGen::moon_class(body), t = ready_tier();
    body.set("devouring", true);
    Record order{{"system", at.system}, {"body", at.body}, {"body_id", body.id()}, {"tier", t}, {"cls", size}};
    Record payload = order.copy();
    order.set("ends_at", 0.0);
    Clock::Task task = meals.begin({KIND, devour_seconds(size, t), payload}, order);
    Sim::state_changed("fleet");
    return task;
}

double devour_seconds(int64_t moon_class, int64_t t) {
    if (t < 0) t = ready_tier();
    double practice = std::max(MIN_TIME, 1 - TIME_CUT * double(std::max<int64_t>(t - moon_class, 0)));
    return CLASS_SECONDS[clamp<int64_t>(moon_class, 1, 5) - 1] * practice * FleetLogic::speed_factor(KIND);
}

Record yield_of(const Body& body) {
    bool belt = body.is_belt(), gas = Data::get_entry(body.id()).family() == Family::GasGiant;
    Record rates = (belt ? BELT : gas ? GAS_GIANT : ROCK).copy();
    if (!belt && !gas)
        for (Text group : ColonyLogic::body_groups(body.id()))
            if (GROUPS.has(group)) rates.add(group, GROUPS.get(group));

    Record yield;
    double size = std::sqrt(std::max(FleetLogic::body_mass(body), MIN_MASS));
    for (auto [resource, rate] : rates)
        if (int64_t amount = nearest_whole(rate.real() * size); amount > 0) yield.set(resource, amount);
    return yield;
}

Record yield_for(Place at, int64_t t) {
    const Body body = SystemGen::body(at);
    if (body.empty()) return {};

    Record yield;
    double mult = tier_def(tier_or_ready(t)).mult * (1 + MegaLogic::bonus("devour_yield")) *
                  (1 + ControlLogic::system_bonus(at.system, "devourer_yield")) * MoonLogic::richness_mult(at) *
                  std::max(0.0, 1 - body.real("eaten"));
    for (auto [resource, amount] : yield_of(body)) yield.set(resource, nearest_whole(amount.real() * mult));
    add_extras(yield, at, body);
    return yield;
}

double cap_for(int64_t t) {
    const List caps = SystemGen::moons_config().record("devourer").list("caps");
    return caps.empty() ? NO_CAP : caps.at(clamp<int64_t>(t, 1, int64_t(caps.size())) - 1).real();
}

Payout payout(Place at, int64_t t) {
    t = tier_or_ready(t);
    Payout meal{.gain = yield_for(at, t), .cap = cap_for(t)};
    meal.total = sum_without_extras(meal.gain);
    if (double(meal.total) <= meal.cap) return meal;

    meal.capped = true;
    meal.share = meal.cap / double(meal.total);
    Record all = meal.gain;
    meal.gain = Record();
    for (auto [resource, amount] : all) {
        if (is_extra(resource)) continue;
        int64_t eaten = to_whole(std::floor(amount.real() * meal.share));
        meal.gain.set(resource, eaten);
        meal.left.set(resource, amount.whole() - eaten);
    }
    return meal;
}

double cooldown_seconds() {
    return SystemGen::moons_config().record("devourer").real("cooldown_hours", COOLDOWN_HOURS) * HOUR;
}

double cooldown_remaining() {
    return Sim::started() ? std::max(0.0, state().real("ready_at") - Clock::base_seconds()) : 0;
}

Clock::Task devour_task(Place at) { return Orders::task(order_on(at)); }

Meal active_devour(int64_t system) {
    for (auto [key, order] : pending()) {
        const Record meal = order;
        const Clock::Task task = Orders::task(key);
        if (target_of(meal).system == system && !task.empty()) return {target_of(meal).body, meal.whole("tier"), task};
    }
    return {};
}

Text err_text(const Text& code) {
    return fill(tr("devour.err." + code), {{"time", Clock::format_duration(cooldown_remaining())}});
}

List info_lines(Place at) {
    int64_t t = tier_or_ready(-1);
    Payout meal = payout(at, t);
    Record numbers{{"tier", t},
                   {"cap", fmt_num(meal.cap)},
                   {"gain", fmt_num(double(sum_without_extras(meal.gain)))},
                   {"total", fmt_num(double(meal.total))},
                   {"rest", list_text(meal.left)}};
    List lines = List::of(fill(tr("devour.yield"), {{"list", list_text(meal.gain)}}),
                          fill(tr(meal.capped ? "devour.capped" : "devour.cap_ok"), numbers));
    if (Text richness = MoonLogic::richness_text(at); !richness.empty()) lines.append(richness);

    double left = cooldown_remaining();
    lines.append(left > 0 ? fill(tr("devour.cd_left"), {{"time", Clock::format_duration(left)}})
                          : fill(tr("devour.cd_info"), {{"hours", nearest_whole(cooldown_seconds() / HOUR)}}));
    return lines;
}

Text moon_status(Place at) {
    const Body body = SystemGen::body(at);
    if (body.empty()) return {};
    if (has_colony(at)) return "colony";
    if (is_built_up(at)) return "terminal";

    int64_t size = SystemGen::moon_class(body), own = tier();
    if (own == 0 || size == 0) return {};
    return size <= own ? "devour" : "class";
}


int64_t evolve_from() { return highest(true, MAX_TIER - 1); }

// Whoever grows already has the body of the first tier, and pays and waits for the rest.
Record evolve_cost(int64_t from) {
    if (from < 0) from = evolve_from();
    if (from == 0 || from >= MAX_TIER) return {};
    const FleetLogic::Ship &grown = FleetLogic::ship(ship_id(from + 1)), &first = FleetLogic::ship(ship_id(1));
    Record cost;
    for (Record FleetLogic::Ship::*part : {&FleetLogic::Ship::cost, &FleetLogic::Ship::materials})
        for (auto [id, amount] : grown.*part)
            if (const int64_t more = amount.whole() - (first.*part).whole(id); more > 0) cost.set(id, more);
    return FuelLogic::overlay_quanta(cost, FuelLogic::devourer_fuel(from + 1));
}

double evolve_seconds(int64_t from) {
    if (from < 0) from = evolve_from();
    if (from == 0 || from >= MAX_TIER) return 0;
    const double grown = FleetLogic::ship(ship_id(from + 1)).build_seconds, first = FleetLogic::ship(ship_id(1)).build_seconds;
    return std::max(grown - first, 0.0) * FleetLogic::speed_factor("fleet");
}

Text check_evolve() {
    if (!Sim::started()) return "no_game";
    if (is_evolving()) return "evolving";
    int64_t from = evolve_from();
    if (from == 0) return tier() == MAX_TIER ? "max" : "no_devourer";
    if (running_count() > 0) return "busy";
    if (!ResearchLogic::is_done(FleetLogic::ship(ship_id(from + 1)).need_node)) return "tech";
    return Sim::can_afford(evolve_cost(from)) ? "" : "cost";
}

Clock::Task evolve() {
    if (!check_evolve().empty()) return {};

    int64_t from = evolve_from();
    Text id = ship_to_evolve(from);
    if (!Sim::spend(evolve_cost(from))) return {};

    Roster::change(FleetLogic::AWAY, id, 1);
    Record change{{"from", from}, {"to", from + 1}, {"id", id}};
    Clock::Task task = evolutions.begin({EVOLVE_KIND, evolve_seconds(from), change}, change);
    Sim::state_changed("fleet");
    return task;
}

Record evolve_state() { return evolutions.running().empty() ? Record() : state().record("evolve"); }

}
