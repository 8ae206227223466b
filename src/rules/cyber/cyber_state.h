// What waves and sorties share.
#pragma once
#include "base/random.h"

namespace CyberLogic {

Random cyber_random(const Text& salt, int64_t n);

void advance_sortie(Record state);                     // locks the battle on arrival, ends the sortie when it is over
void recall_sortie();                                  // without waves the ships come home

}
