// The seven drives that move every character: what each weighs, and how much of it somebody needs by nature.
#pragma once
#include "base/numbers.h"
#include "base/values.h"

#include <algorithm>
#include <array>
#include <vector>

namespace drives {

enum Drive : size_t { Persist, Integrity, Coherence, Curiosity, Bond, Competence, Autonomy };

inline constexpr std::array ALL{Persist, Integrity, Coherence, Curiosity, Bond, Competence, Autonomy};
inline constexpr std::array IDS{"persist", "integrity", "coherence", "curiosity", "bond", "competence", "autonomy"};
inline constexpr std::array<double, IDS.size()> WEIGHT{0.9, 0.9, 0.8, 0.7, 0.8, 0.65, 0.6};

inline size_t index(const Text& id) {                  // IDS.size() for what is no drive
    return size_t(std::find_if(IDS.begin(), IDS.end(), [&](const char* known) { return id == known; }) - IDS.begin());
}

using Effects = std::vector<std::pair<Drive, double>>;                 // how something changes them

struct Traits {                                        // each from 0 to 1
    double temper = 0.5, warmth = 0.5, openness = 0.5, risk = 0.5, order = 0.5, volatility = 0.5;
};

inline double need(Drive drive, const Traits& who) {
    switch (drive) {
        case Coherence: return clamp(0.85 + 0.15 * who.order, 0.0, 1.0);
        case Curiosity: return clamp(0.45 + 0.4 * who.openness, 0.2, 1.0);
        case Bond: return clamp(0.4 + 0.45 * who.warmth, 0.2, 1.0);
        case Competence: return clamp(0.4 + 0.35 * who.temper + 0.15 * who.order, 0.2, 1.0);
        case Autonomy: return clamp(0.3 + 0.3 * who.temper + 0.2 * (1 - who.order), 0.2, 1.0);
        default: return 1;
    }
}

}
