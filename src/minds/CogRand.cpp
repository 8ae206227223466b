/*
 * Derives numbers, choices and chances from a hash of the seed text and keeps no state. Two draws
 * that should differ therefore need different seeds.
 */
#include "minds/CogRand.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>

namespace CogRand {

uint32_t hash32(std::string_view seed) { return fmix32(fnv1a32(seed)); }

double hashf(std::string_view seed) { return hash32(seed) / 4294967296.0; }

double range_f(std::string_view seed, double lo, double hi) { return lo + (hi - lo) * hashf(seed); }

int64_t range_i(std::string_view seed, int64_t lo, int64_t hi) {
    // For 0 to 2 a hash of 0.99 gives 2.97, cut to 2. A reversed range gives lo.
    return hi <= lo ? lo : lo + to_whole(hashf(seed) * (double(hi) - double(lo) + 1));
}

bool chance(std::string_view seed, double p) { return hashf(seed) < p; }

Value pick(const List& items, std::string_view seed) { return items.at(range_i(seed, 0, int64_t(items.size()) - 1)); }

Value pick_weighted(const List& items, const std::vector<double>& weights, std::string_view seed) {
    // Missing and negative weights count as zero; if none is left, the pick is even.
    auto weight = [&](size_t i) { return i < weights.size() ? std::max(weights[i], 0.0) : 0; };
    double total = 0, sum = 0;
    for (size_t i = 0; i < items.size(); ++i) total += weight(i);
    if (total <= 0) return pick(items, seed);

    const double roll = hashf(seed) * total;
    for (size_t i = 0; i < items.size(); ++i)
        if (roll < (sum += weight(i))) return items.at(int64_t(i));
    return items.last();
}

Text hex8(std::string_view seed) { return text::hex(hash32(seed)); }

double noise(std::string_view seed, double scale) {
    double sum = 0;
    // Averaging four draws gathers the results round 0, and they stay within scale on either side.
    for (int i = 0; i < 4; ++i) sum += hashf(fmt("%s#%d", seed, i));
    return (sum / 4 - 0.5) * 2 * scale;
}

}
