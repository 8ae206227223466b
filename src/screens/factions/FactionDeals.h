// What a faction offers, and what can be done to it, with price, gain and the reason if it is refused.
#pragma once
#include "rules/factions/FactionLogic.h"

#include <functional>
#include <vector>

namespace FactionDeals {

struct Deal {
    const char* tasks;                                 // of the day and the week that it fulfils
    Text icon, title, about, refusal = {};             // refusal: "" when it can be done now
    Record price = {}, gain = {};                      // resources, or "population"
    Text benefit = {};                                 // what is no resource
    int64_t power = 0;                                 // of the fleet that it takes
    double seconds = 0;                                // that it takes, or lasts
    std::function<void()> act = {};
};

std::vector<Deal> with(int64_t system, const FactionLogic::Presence& present);
int64_t star_for(const Text& task);                    // here, or the nearest known star where somebody offers it; -1 for none

}
