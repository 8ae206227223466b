/*
 * Reports a balanced supply of 0 in and 0 out at an efficiency of 1, and keeps no provider it is
 * given.
 */
#include "rules/economy/EnergyLogic.h"

namespace EnergyLogic {

void register_provider(const Text&, Provider) {}
void unregister_provider(const Text&) {}
List provider_ids() { return {}; }
Record breakdown() { return {}; }
double output_per_min() { return 0; }
double use_per_min() { return 0; }
double balance_per_min() { return 0; }
double eff() { return 1; }
int64_t advance() { return 0; }

}
