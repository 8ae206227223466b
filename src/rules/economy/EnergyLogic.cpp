#include "rules/economy/EnergyLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/Registry.h"
#include "rules/economy/StorageLogic.h"

#include "base/numbers.h"

#include <algorithm>

namespace EnergyLogic {

namespace {

constexpr double EFF_MIN = 0.25;

Registry<Provider>& providers() {
    static Registry<Provider> all;
    return all;
}

}


void register_provider(const Text& id, Provider provider) { providers().put(id, std::move(provider)); }

void unregister_provider(const Text& id) { providers().remove(id); }

List provider_ids() {
    List ids;
    for (auto& [id, provider] : providers()) ids.append(id);
    return ids;
}


Balance balance(bool charging_only) {
    Balance sum;
    for (auto& [id, provider] : providers()) {
        const Figures figures = provider();
        if (charging_only && !figures.charges) continue;
        sum.output += std::max(figures.output, 0.0);
        sum.use += std::max(figures.use, 0.0);
    }
    return sum;
}

double Balance::eff(double stock) const {
    if (stock > 0 || use <= 0 || output >= use) return 1;
    return clamp(output / use, EFF_MIN, 1.0);
}

double Balance::after_minute(double stock, double cap) const {
    double charged = cap < 0 ? stock + output : std::max(stock, std::min(stock + output, cap));
    return charged - std::min(use, std::max(charged, 0.0));
}

double output_per_min() { return balance().output; }

double use_per_min() { return balance().use; }

double balance_per_min() { return balance().output - balance().use; }

double eff() {
    if (Sim::started() && Sim::get_resource("energy") > 0) return 1;

    static Economy::OncePerTick<double> short_of_energy;
    return short_of_energy.get([] { return balance().eff(0); });
}

int64_t advance() {
    if (!Sim::started()) return 0;

    int64_t periods = settle(StorageLogic::res_state(), "energy_at", Clock::base_seconds());
    Balance charging = periods > 0 ? balance(true) : Balance();
    if (charging.output <= 0 && charging.use <= 0) return periods;

    double before = Sim::get_resource("energy"), cap = StorageLogic::cap("energy"), stock = before;
    bool spilled = false;
    for (int64_t i = 0; i < periods; ++i) {
        spilled |= cap >= 0 && charging.output > 0 && stock + charging.output > cap;
        stock = charging.after_minute(stock, cap);
    }
    if (spilled) StorageLogic::note_full("energy");
    if (stock != before) Sim::add_resource("energy", stock - before);
    return periods;
}

}
