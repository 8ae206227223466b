#include "rules/core/Wallet.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/terms.h"

#include <algorithm>
#include <cmath>

namespace {

struct Amount {
    const char* id;
    double amount;
};

constexpr Amount START_RESOURCES[] = {{"metal", 200}, {"water", 200},  {"volatiles", 50}, {"he3", 0},
                                      {"energy", 100}, {"science", 0}, {"exotic", 0},     {"plasma", 30}};

struct Removed {
    const char* id;
    std::vector<Amount> becomes;
};

const std::vector<Removed> REMOVED_RESOURCES = {
    {"oxygen", {{"water", 5}}},
    {"hydrogen", {{"volatiles", 5}}},
    {"krypton", {{"xenon", 1}}},
    {"sapphire", {{"diamond", 1 / 3.0}}},
    {"ruby", {{"diamond", 1 / 3.0}}},
    {"semiconductor_alloy", {{"carbon", 3}, {"titanium", 1}, {"iridium", 1}, {"energy", 10}}},
    {"superhard", {{"diamond", 1}, {"tungsten", 2}, {"carbon", 2}}},
    {"alien_tech", {{"ancient_knowledge", 1}}},
};

constexpr double ALIEN_TECH_TO_KNOWLEDGE = 5;   // once, for what a game had gathered before

const Removed* removed(const Text& id) {
    for (const Removed& entry : REMOVED_RESOURCES)
        if (id == entry.id) return &entry;
    return nullptr;
}

Record wallet() { return Sim::state().record("resources"); }

void put_in_place_of(const Text& id, double amount) {
    const Removed* old = removed(id);
    if (!old) {
        wallet().add(id, amount);
        return;
    }
    for (const Amount& target : old->becomes) wallet().add(target.id, amount * target.amount);
}

double take_alien_tech_factor() {
    Record ancient = Sim::state().ensure_record("ancient");
    if (ancient.flag("migrated_alien")) return 1;

    ancient.set("migrated_alien", true);
    return ALIEN_TECH_TO_KNOWLEDGE;
}

}


namespace Wallet {

Record fresh() {
    Record wallet;
    wallet.reserve(Sim::ALL_RESOURCES.size());
    for (Text id : Sim::ALL_RESOURCES) wallet.set(id, 0.0);
    for (const Amount& start : START_RESOURCES) wallet.set(start.id, start.amount);
    return wallet;
}

void migrate() {
    Record amounts = wallet();
    if (!Sim::started() || amounts.missing()) return;

    Record res = Sim::state().ensure_record("res");
    for (Text id : Sim::ALL_RESOURCES)
        if (!amounts.has(id)) amounts.set(id, 0.0);
    drain_old_materials();
    res.set("v", 1);
}

void drain_old_materials() {
    Record state = Sim::state();
    if (!state.has("materials")) return;

    Record materials = state.record("materials");
    state.erase("materials");
    if (materials.missing() || wallet().missing()) return;

    double gems = std::max(0.0, materials.real("sapphire")) + std::max(0.0, materials.real("ruby"));
    if (gems > 0) wallet().add("diamond", std::ceil(gems / 3));
    for (auto [id, value] : materials) {
        double amount = value.real();
        if (id == "sapphire" || id == "ruby" || !(amount > 0)) continue;
        if (id == "alien_tech") amount *= take_alien_tech_factor();
        put_in_place_of(id, amount);
    }
    Sim::resources_changed(wallet());
}

void register_energy_providers() {
    VessaLogic::register_providers();
    ColonyLogic::register_providers();
    StationLogic::register_providers();
    EnergyLogic::register_provider("fleet", FleetLogic::energy_provider);
    EnergyLogic::register_provider("natives", NativesLogic::energy_provider);
}

}


namespace Sim {

namespace {

double what_fits(const Text& id, double amount) {
    double room = StorageLogic::room(id);
    if (room >= amount) return amount;

    StorageLogic::note_full(id);
    return room;
}

}


bool is_resource(const Text& id) { return is_one_of(id, ALL_RESOURCES); }

double get_resource(const Text& id) {
    Wallet::drain_old_materials();
    return wallet().real(id);
}

double add_resource(const Text& id, double amount, bool capped) {
    if (wallet().missing() || !std::isfinite(amount)) return 0;

    Wallet::drain_old_materials();
    if (const Removed* old = removed(id)) {
        double applied = 0;
        for (const Amount& target : old->becomes) applied += add_resource(target.id, amount * target.amount, capped);
        return applied;
    }
    double applied = capped && amount > 0 ? what_fits(id, amount) : amount;
    if (capped && amount > 0 && applied <= 0) return 0;

    wallet().add(id, applied);
    resources_changed(wallet());
    return applied;
}

bool can_afford(const Record& cost) {
    for (auto [id, price] : cost) {
        double amount = price.real(NAN);
        if (!(amount <= std::max(0.0, get_resource(id)))) return false;
    }
    return true;
}

bool spend(const Record& cost) {
    if (!can_afford(cost)) return false;

    AncientLogic::note_stock();
    for (auto [id, price] : cost) wallet().add(id, -price.real());
    resources_changed(wallet());
    return true;
}

}
