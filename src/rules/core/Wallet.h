// What the wallet holds at the start of a game, and how wallets of older games are brought up to date.
#pragma once
#include "base/values.h"

namespace Wallet {

Record fresh();
void migrate();                            // every resource present, the old `materials` section drained
void drain_old_materials();                // older games kept crafted materials apart
void register_energy_providers();

}
