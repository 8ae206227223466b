// What the goods in the bag do when they are used, and the effects that run for a while after that.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/shop/TaskSpeedUps.h"
#include "rules/vessa/SkinLogic.h"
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

Clock::Task task_for(const Effect& effect, const Target& target) {
    return target.task >= 0 ? Clock::task(target.task) : Clock::Task(TaskSpeedUps::tasks(effect.group).at(0));
}

Text check_task(const Text& id, const Effect& effect, const Target& target) {
    const Clock::Task task = task_for(effect, target);
    if (task.empty()) return "no_task";
    return group_of(task.kind()) == effect.group ? TaskSpeedUps::check(id, task) : "bad_task";
}


// Leaps of the Vessa.

Place world_of(const Target& target) { return {target.system >= 0 ? target.system : GalaxyLogic::current_index(), target.body}; }

Text check_system(int64_t to) {
    if (to < 0) return "bad_target";
    if (GalaxyLogic::is_traveling()) return "busy";
    if (to == GalaxyLogic::current_index()) return "same";
    return GalaxyLogic::been_to(to) ? "" : "not_visited";
}

Text check_leap(Leap leap, const Target& target) {
    if (leap == Leap::Orbit) return target.body >= 0 ? VessaOrbit::check_leap(world_of(target)) : Text("bad_target");
    if (leap == Leap::System) return check_system(target.system);
    return GalaxyLogic::current_index() == HOME && !GalaxyLogic::is_traveling() ? "already_home" : "";
}

bool leap_to_body(Place world) {
    if (VessaOrbit::is_moving()) Clock::cancel_task(VessaOrbit::now().task);
    const Clock::Task flight = VessaOrbit::start_move(world);
    if (flight.empty()) return false;

    TaskSpeedUps::finish_now(flight);
    VessaOrbit::reconcile();
    return VessaOrbit::body_in(world.system) == world.body || VessaOrbit::is_deploying_at(world);
}

bool leap_to_system(int64_t to) {
    const Record payload = {{"to", to}, {"from", GalaxyLogic::current_index()}};
    return GalaxyLogic::finish_travel({{"kind", "travel"}, {"payload", payload}}) == to;
}

bool recall() {
    if (GalaxyLogic::is_traveling()) {
        Clock::cancel_task(GalaxyLogic::active_travel().task.id());
        Sim::set_velocity(0);
    }
    if (GalaxyLogic::current_index() != HOME) return leap_to_system(HOME);
    Sim::state_changed("galaxy");
    return true;
}

bool go(Leap leap, const Target& target) {
    if (leap == Leap::Orbit) return leap_to_body(world_of(target));
    return leap == Leap::System ? leap_to_system(target.system) : recall();
}


// What runs for a while.

void start_haste(const Effect& effect) {
    extend(HASTE, effect.seconds);
    shop().set("haste_factor", std::min(shop().real("haste_factor", 1), effect.amount));
}

// A second tap adds its time, and both drip at the pace of the faster one.
void start_generator(const Effect& effect) {
    shop().set("gen_at", Clock::base_seconds());
    shop().set("gen_rate", std::max(shop().real("gen_rate"), effect.amount));
    extend(PLASMA_GEN, effect.seconds);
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


void add_slot(const Text& slot) {
    shop().set("slot_" + slot, true);
    if (slot == "research") Sim::state().ensure_record("research").add("bonus_slots", 1);
}

// What has run out meanwhile is settled first, or it would pass into what begins now.
bool apply(const Text& id, const Target& target) {
    advance();
    const Effect effect = effect_of(id);
    switch (effect.use) {
    case Use::Reduce:
    case Use::Finish: TaskSpeedUps::shorten(id, task_for(effect, target)); break;
    case Use::Haste: start_haste(effect); break;
    case Use::Shield: extend(effect.of, effect.seconds); break;
    case Use::Leap: return go(effect.leap, target);
    case Use::Tap: start_generator(effect); break;
    case Use::Slot: add_slot(effect.of); break;
    default: gains(id).give();
    }
    return true;
}

// What was paid for with resources gives the least of an income only.
double income_amount(const Text& id) {
    const Effect effect = effect_of(id);
    if (effect.use != Use::Income) return 0;

    const double hourly = text::ends(id, EXCHANGED) ? 0 : StorageLogic::income_per_hour(effect.of);
    return std::max(effect.amount, std::floor(hourly * effect.hours));
}

}


Text check_use(const Text& id, const Target& target) {
    if (!Sim::started()) return "no_game";
    if (!exists(id)) return "unknown";
    if (owned(id) <= 0) return "none";

    const Effect effect = effect_of(id);
    if (!effect.group.empty()) return check_task(id, effect, target);
    if (effect.use == Use::Leap) return check_leap(effect.leap, target);
    if (effect.use == Use::Coat) return "not_usable";
    return kept_for_good(id) ? "owned" : "";
}

// It leaves the bag first, so that nobody who hears of a change can use it again.
bool use(const Text& id, const Target& target) {
    if (!check_use(id, target).empty() || !take_item(id)) return false;

    const bool worked = apply(id, target);
    if (!worked) add_item(id);
    Sim::state_changed("shop");
    return worked;
}

Reward gains(const Text& id) {
    const Effect effect = effect_of(id);
    return effect.use == Use::Income ? Reward{{{effect.of, income_amount(id)}}, {}} : effect.gives;
}

bool kept_for_good(const Text& id) {
    const Effect effect = effect_of(id);
    if (effect.use == Use::Coat) return SkinLogic::owned("vessa", effect.of);
    return effect.use == Use::Slot && shop().flag("slot_" + effect.of);
}


double effect_remaining(const Text& effect) {
    return Sim::started() ? std::max(0.0, effects().real(effect) - Clock::base_seconds()) : 0;
}

// One that ends within the second no longer counts, or it would hide those that go on.
double until_next_end() {
    double least = INFINITY;
    for (auto [effect, ends_at] : Sim::state().record("effects"))
        if (const double left = std::ceil(effect_remaining(effect)) - 1; left > 0) least = std::min(least, left);
    return least;
}

bool shield_active(Place ) { return effect_remaining(SHIELD_PLANET) > 0; }

bool vessa_shield_active() { return effect_remaining(SHIELD_VESSA) > 0; }

int64_t colony_slots_bonus() { return Sim::started() && shop().flag("slot_build") ? 1 : 0; }

double speed_factor(const Text& kind) {
    if (effect_remaining(HASTE) <= 0 || group_of(kind).empty()) return 1;
    return clamp(shop().real("haste_factor", MIN_FACTOR), catalogue()().record("speed").real("min_factor", MIN_FACTOR), 1.0);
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
