// Energy: who makes and uses it, what a shortage costs, and the stock by the minute.
#pragma once
#include "base/values.h"
#include <functional>

namespace EnergyLogic {

struct Figures {
    double output = 0, use = 0;                        // by the minute
    bool charges = true;                               // else its owner moves the stock himself
};
using Provider = std::function<Figures()>;

void register_provider(const Text& id, Provider provider);
void unregister_provider(const Text& id);
List provider_ids();

// All providers together, by the minute.
struct Balance {
    double output = 0, use = 0;

    double eff(double stock) const;                    // how well everything runs on this stock
    double after_minute(double stock, double cap) const;       // first the gain up to the cap, then the use
};

Balance balance(bool charging_only = false);
double output_per_min();
double use_per_min();
double balance_per_min();
double eff();                                          // 0.25 to 1: how well everything runs
int64_t advance();                                     // settles whole minutes

}
