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

struct Balance { double output = 0, use = 0; };        // by the minute
Balance balance();                                     // of all providers

// The stock from minute to minute, while nothing else changes. Owners who move it themselves take part, each in his turn.
class Course {
public:
    Course(double stock, int64_t settled_before = 0);  // minutes that all who come before the others have settled already

    double next_minute();                              // how well everything runs in it
    double stock() const { return stock_ + for_ships_; }       // the ships haven't taken theirs yet
    bool ran_over() const { return ran_over_; }

private:
    Balance all_, charging_;
    double first_ = 0, ships_ = 0;                     // by the minute: what comes before the others; the fleet is last
    double stock_, cap_, for_ships_ = 0;
    bool lit_, ran_over_ = false;
};

double balance_per_min();
double eff();                                          // 0.25 to 1: how well everything runs
int64_t advance();                                     // settles whole minutes

}
