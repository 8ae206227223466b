// What the parts of ReconLogic share among themselves.
#pragma once
#include "rules/battle/ReconLogic.h"

namespace ReconLogic {

double setting(const char* part, const char* name);    // of data/recon.json, or what holds without it

bool store_report(const Record& report);               // false when what is known is better
void note_change();                                    // forecasts made so far are void
void forget_forecasts();

}
