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

void add(Balance& sum, const Figures& figures) {
    sum.output += std::max(figures.output, 0.0);
    sum.use += std::max(figures.use, 0.0);
}

// Of everything, on an empty store.
double eff_of(const Balance& all) { return all.use <= 0 ? 1 : clamp(all.output / all.use, EFF_MIN, 1.0); }

}


void register_provider(const Text& id, Provider provider) { providers().put(id, std::move(provider)); }

void unregister_provider(const Text& id) { providers().remove(id); }

List provider_ids() {
    List ids;
    for (auto& [id, provider] : providers()) ids.append(id);
    return ids;
}


Balance balance() {
    Balance sum;
    for (auto& [id, provider] : providers()) add(sum, provider());
    return sum;
}

Course::Course(double stock, int64_t settled_before) : stock_(stock), cap_(StorageLogic::cap("energy")), lit_(stock > 0) {
    for (auto& [id, provider] : providers()) {
        const Figures figures = provider();
        add(all_, figures);
        if (figures.charges) add(charging_, figures);
        else if (id == "fleet") ships_ = figures.use;
        else first_ += figures.output - figures.use;
    }
    stock_ -= first_ * double(settled_before);
}

double Course::next_minute() {
    const double eff = lit_ ? 1 : eff_of(all_);
    stock_ += first_;
    const double charged = stock_ + charging_.output;
    if (cap_ >= 0 && charging_.output > 0 && charged > cap_) ran_over_ = true;
    stock_ = cap_ < 0 ? charged : std::max(stock_, std::min(charged, cap_));
    stock_ -= std::min(charging_.use, std::max(stock_, 0.0));
    lit_ = stock_ > 0;                                 // ships go dark before they take the last of it
    const double taken = std::min(ships_, std::max(stock_, 0.0));
    stock_ -= taken;
    for_ships_ += taken;
    return eff;
}

double balance_per_min() { return balance().output - balance().use; }

double eff() {
    if (Sim::started() && Sim::get_resource("energy") > 0) return 1;

    static Economy::OncePerTick<double> short_of_energy;
    return short_of_energy.get([] { return eff_of(balance()); });
}

int64_t advance() {
    if (!Sim::started()) return 0;

    const int64_t periods = settle(StorageLogic::res_state(), "energy_at", Clock::base_seconds());
    if (periods == 0) return 0;

    const double before = Sim::get_resource("energy");
    Course course(before, periods);
    for (int64_t i = 0; i < periods; ++i) course.next_minute();
    if (course.ran_over()) StorageLogic::note_full("energy");
    if (course.stock() != before) Sim::add_resource("energy", course.stock() - before);
    return periods;
}

}
