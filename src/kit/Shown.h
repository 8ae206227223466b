// What a view has last shown, and in which language:
//
//     if (!shown_.anew(colony, level)) return;
#pragma once
#include "base/translate.h"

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
