// What the goods in the bag do when they are used, and the effects that run for a while after that.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/shop/TaskSpeedUps.h"
#include "rules/vessa/VessaOrbit.h"

#include <cmath>

namespace ShopLogic {

namespace {

constexpr double MIN_FACTOR = 0.7;
constexpr int64_t HOME = 0;

Record effects() { return Sim::state().ensure_record("effects"); }

// Time bought while an effect runs is added to what is left of it.
void extend(const Text& effect, double seconds) {
    effects().set(effect, std::max(effects().real(effect), Clock::base_seconds()) + seconds);
}


// Tasks.

Record task_for(const Record& effect, const Record& target) {
    return target.has("task") ? Clock::task(target.whole("task")) : TaskSpeedUps::tasks(effect.text("group")).at(0).record();
}

Text check_task(const Text& id, const Record& effect, const Record& target) {
    const Record task = task_for(effect, target);
    if (task.empty()) return "no_task";
    return group_of(task.text("kind")) == effect.text("group") ? TaskSpeedUps::check(id, task) : "bad_task";
}


// Leaps of the Vessa.

int64_t system_of(const Record& target) { return target.whole("system", GalaxyLogic::current_index()); }

Text check_orbit(const Record& target) {
    return target.has("body") ? VessaOrbit::check_leap(system_of(target), target.whole("body")) : Text("bad_target");
}

Text check_system(const Record& target) {
    if (!target.has("system")) return "bad_target";
    if (GalaxyLogic::is_traveling()) return "busy";
    const int64_t to = target.whole("system");
    if (to == GalaxyLogic::current_index()) return "same";
    const bool known = to >= 0 && to < int64_t(GalaxyGen::ensure().size()) && Sim::state().record("galaxy").list("visited").has(to);
    return known ? "" : "not_visited";
}

Text check_leap(const Text& mode, const Record& target) {
    if (mode == "orbit") return check_orbit(target);
    if (mode == "system") return check_system(target);
    const bool home = mode == "recall" && GalaxyLogic::current_index() == HOME && !GalaxyLogic::is_traveling();
    return home ? "already_home" : "";
}

bool leap_to_body(int64_t system, int64_t body) {
    if (VessaOrbit::is_moving()) Clock::cancel_task(VessaOrbit::state().whole("task"));
    const Record flight = VessaOrbit::start_move(system, body);
    if (flight.empty()) return false;

    TaskSpeedUps::finish_now(flight);
    VessaOrbit::reconcile();
    return VessaOrbit::body_in(system) == body || VessaOrbit::is_deploying_at(system, body);
}

bool leap_to_system(int64_t to) {
    const Record payload = {{"to", to}, {"from", GalaxyLogic::current_index()}};
    return GalaxyLogic::finish_travel({{"kind", "travel"}, {"payload", payload}}) == to;
}

bool recall() {
    if (GalaxyLogic::is_traveling()) {
        for (Record trip : Clock::tasks_of_kind("travel")) Clock::cancel_task(trip.whole("id"));
        Sim::set_velocity(0);
    }
    if (GalaxyLogic::current_index() != HOME) return leap_to_system(HOME);
    Sim::state_changed("galaxy");
    return true;
}

bool leap(const Text& mode, const Record& target) {
    if (mode == "orbit") return leap_to_body(system_of(target), target.whole("body"));
    return mode == "system" ? leap_to_system(target.whole("system")) : mode == "recall" && recall();
}


// What runs for a while.

void start_haste(const Record& effect) {
    extend(HASTE, effect.real("seconds"));
    shop().set("haste_factor", std::min(shop().real("haste_factor", 1), effect.real("factor", 1)));
}

// Two taps drip one after the other: what is left of the first still comes, at the pace of the second.
void start_generator(const Record& effect) {
    const double rate = effect.real("per_min"), still_to_come = effect_remaining(PLASMA_GEN) * shop().real("gen_rate") / rate;
    shop().set("gen_at", Clock::base_seconds());
    shop().set("gen_rate", rate);
    effects().set(PLASMA_GEN, Clock::base_seconds() + still_to_come + effect.real("seconds"));
}

void pay_generator() {
    const double now = Clock::base_seconds(), from = shop().real("gen_at", now), to = std::min(now, effects().real(PLASMA_GEN));
    if (to <= from) return;
    shop().set("gen_at", to);                          // first, since whoever hears of the plasma may ask again
    Sim::add_resource("plasma", shop().real("gen_rate") * (to - from) / 60);
}

void forget(const Text& effect) {
    effects().erase(effect);
    if (effect == HASTE) shop().erase("haste_factor");
    if (effect != PLASMA_GEN) return;
    shop().erase("gen_rate");
    shop().erase("gen_at");
}


Text slot_flag(const Record& effect) { return "slot_" + effect.text("slot"); }

void add_slot(const Record& effect) {
    shop().set(slot_flag(effect), true);
    if (effect.text("slot") == "research") Sim::state().ensure_record("research").add("bonus_slots", 1);
}

// What has run out meanwhile is settled first, or it would pass into what begins now.
bool apply(const Text& id, const Record& target) {
    advance();
    const Record effect = effect_of(id);
    const Text type = effect.text("type");
    if (type == "reduce" || type == "finish") TaskSpeedUps::shorten(id, task_for(effect, target));
    else if (type == "haste") start_haste(effect);
    else if (type == "shield") extend(effect.text("effect"), effect.real("seconds"));
    else if (type == "teleport") return leap(effect.text("mode"), target);
    else if (type == "plasma_gen") start_generator(effect);
    else if (type == "slot") add_slot(effect);
    else receive(gains(id));
    return true;
}

}


Text check_use(const Text& id, const Record& target) {
    if (!Sim::started()) return "no_game";
    if (!exists(id)) return "unknown";
    if (owned(id) <= 0) return "none";

    const Record effect = effect_of(id);
    const Text type = effect.text("type");
    if (type == "reduce" || type == "finish") return check_task(id, effect, target);
    if (type == "teleport") return check_leap(effect.text("mode"), target);
    if (has_slot(id)) return "owned";
    return type == "unlock" ? "not_usable" : "";
}

// It leaves the bag first, so that nobody who hears of a change can use it again.
bool use(const Text& id, const Record& target) {
    if (!check_use(id, target).empty() || !take_item(id)) return false;

    const bool worked = apply(id, target);
    if (!worked) add_item(id);
    Sim::state_changed("shop");
    return worked;
}

Record gains(const Text& id) {
    const Record effect = effect_of(id);
    Record items, resources;
    for (auto [item, count] : effect.record("items")) items.add(item, count.whole());
    for (const char* given : {"give", "give_materials"})
        for (auto [resource, amount] : effect.record(given)) resources.add(resource, amount.real());
    if (effect.text("type") == "plasma") resources.set("plasma", effect.real("amount"));
    if (effect.text("type") == "income") resources.set(effect.text("res"), income_amount(id));
    return {{"items", items}, {"resources", resources}};
}

void receive(const Record& gains) {
    for (auto [item, count] : gains.record("items")) add_item(item, count.whole());
    for (auto [resource, amount] : gains.record("resources")) Sim::add_resource(resource, amount.real());
    if (!gains.record("resources").empty()) Sim::state_changed("materials");
}

bool has_slot(const Text& id) {
    const Record effect = effect_of(id);
    return effect.text("type") == "slot" && shop().flag(slot_flag(effect));
}


double effect_remaining(const Text& effect) {
    return Sim::started() ? std::max(0.0, effects().real(effect) - Clock::base_seconds()) : 0;
}

bool shield_active(const Text&) { return effect_remaining(SHIELD_PLANET) > 0; }

bool vessa_shield_active() { return effect_remaining(SHIELD_VESSA) > 0; }

int64_t colony_slots_bonus() { return Sim::started() && shop().flag("slot_build") ? 1 : 0; }

double speed_factor(const Text& kind) {
    if (effect_remaining(HASTE) <= 0 || group_of(kind).empty()) return 1;
    return clamp(shop().real("haste_factor", MIN_FACTOR), catalogue()().record("speed").real("min_factor", MIN_FACTOR), 1.0);
}

// What was paid for with resources gives its least amount only.
double income_amount(const Text& id) {
    const Record effect = effect_of(id);
    if (effect.text("type") != "income") return 0;

    const double least = effect.real("min");
    if (text::ends(id, "@x") || !Sim::started()) return least;
    return std::max(least, std::floor(std::max(0.0, StorageLogic::income_per_hour(effect.text("res"))) * effect.real("hours")));
}

void advance() {
    if (!Sim::started()) return;

    if (effects().has(PLASMA_GEN)) pay_generator();
    List over;
    for (auto [effect, ends_at] : effects())
        if (ends_at.real() <= Clock::base_seconds()) over.append(effect);
    for (Text effect : over) forget(effect);
    if (!over.empty()) Sim::state_changed("shop");
}

}
