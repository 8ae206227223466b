// What the modules of a thinking character share: numbers out of records, time, and stores that keep the best.
#pragma once
#include "base/numbers.h"
#include "base/rows.h"
#include "base/steady.h"
#include "base/terms.h"

#include <algorithm>
#include <vector>

namespace cog {

constexpr double MAX_DT = 36000;                       // the longest span that one call applies
constexpr double EQUAL = 1e-9;                         // closer numbers count as equal: the first one wins

inline double unit(double v) { return clamp(or_zero(v), 0.0, 1.0); }
inline double both(double v) { return clamp(or_zero(v), -1.0, 1.0); }
inline double unit(const Record& from, Key name, double otherwise = 0) { return unit(from.real(name, otherwise)); }
inline double both(const Record& from, Key name, double otherwise = 0) { return both(from.real(name, otherwise)); }
inline double shown(double v) { return snapped(v, 0.001); }

// What a faculty keeps of a character, completed: "mem", "emo" and so on.
Record part(Record agent, const char* name);

inline double span(double seconds) { return clamp(or_zero(seconds), 0.0, MAX_DT); }
inline double faded(double seconds, double half_life) { return steady::halved(seconds / half_life); }   // what is left of 1
inline double age(const Record& one, Key since, double now) { return std::max(now - one.real(since, now), 0.0); }


// By code point, which is the order of bytes in UTF-8.
inline std::vector<Text> sorted_names(const Record& all) {
    std::vector<Text> names;
    for (auto [name, value] : all) names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

// The one worth most, if that is more than `least`; else nothing.
template <class Names, class Worth> Text best_of(const Names& names, double least, Worth worth) {
    Text best;
    for (const auto& name : names) {
        const double own = worth(name);
        if (own <= least + EQUAL) continue;
        best = name;
        least = own;
    }
    return best;
}

inline void drop_oldest(Record all, size_t most) {
    while (all.size() > most) all.erase(all.first());
}

// While there are more than so many, the one worth least goes. Of equals the first by name does, or in order the oldest.
enum class Ties { ByName, InOrder };
template <class Worth> void keep_best(Record all, size_t most, Worth worth, Ties ties = Ties::ByName) {
    while (all.size() > most) {
        Text least = all.first();
        double least_worth = worth(least, all.get(least));
        for (auto [name, value] : all) {
            const double own = worth(name, value);
            if (own > least_worth || (own == least_worth && (ties == Ties::InOrder || !(name < least)))) continue;
            least = name;
            least_worth = own;
        }
        all.erase(least);
    }
}

}
