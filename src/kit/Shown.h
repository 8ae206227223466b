// What a view has last shown, and in which language. Whatever an event of the game may change needs no naming:
//
//     if (!shown_.anew(Sim::events(), colony, ColonyLogic::check_hire(colony))) return;
#pragma once
#include "base/translate.h"
#include "rules/core/Sim.h"

#include <utility>

class Shown {
public:
    // True when something is to be shown that differs from last time.
    template <class... Parts> bool anew(const Parts&... parts) {
        const Text now = canonical(List::of(translations::locale(), parts...));
        return now != std::exchange(last_, now);
    }

private:
    Text last_;
};
