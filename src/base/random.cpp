#include "base/random.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/steady.h"
#include "base/text.h"

#include <algorithm>

namespace {

constexpr uint64_t GOLDEN = 0x9E3779B97F4A7C15;
constexpr uint32_t OF_TEXTS = 2;   // sets our text hash apart from plain FNV-1a

uint64_t mixed(uint64_t z) {
    z += GOLDEN;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
}

uint32_t fnv_step(uint32_t hash, uint32_t unit) {
    return (hash ^ unit) * 16777619u;
}

uint64_t high_half(uint64_t a, uint64_t b) {
    return uint64_t((unsigned __int128)a * b >> 64);
}

}


uint32_t fmix32(uint32_t h) {
    h = (h ^ h >> 16) * 2246822507u;
    h = (h ^ h >> 13) * 3266489909u;
    return h ^ h >> 16;
}


uint32_t fnv1a32(std::string_view bytes) {
    uint32_t hash = 2166136261u;
    for (char c : bytes) hash = fnv_step(hash, (unsigned char)c);
    return hash;
}


uint32_t fnv1a32_points(std::string_view text) {
    uint32_t hash = 2166136261u;
    while (!text.empty()) hash = fnv_step(hash, text::next(text));
    return hash;
}


int64_t hash_text(std::string_view text) {
    return fmix32(fnv1a32(text) ^ OF_TEXTS);
}


int64_t hash_value(const Value& value) {
    return hash_text(value.is_text() ? value.text() : canonical(value));
}


int64_t hash_numbers(std::initializer_list<int64_t> numbers) {
    uint64_t z = 0;
    for (int64_t n : numbers) z = mixed(z ^ uint64_t(n));
    return int64_t(z >> 32);
}


uint64_t Random::draw() {
    uint64_t x = mixed(state_);
    state_ += GOLDEN;
    return x;
}


uint32_t Random::raw() {
    return uint32_t(draw() >> 32);
}


double Random::real() {
    return double(draw() >> 11) * 0x1p-53;
}


double Random::real(double from, double to) {
    return from + (to - from) * real();
}


int64_t Random::whole(int64_t from, int64_t to) {
    if (from > to) std::swap(from, to);
    uint64_t x = draw(), count = uint64_t(to) - uint64_t(from) + 1;
    uint64_t chosen = count == 0 ? x : high_half(x, count);   // 0: all numbers there are
    return int64_t(uint64_t(from) + chosen);
}


double Random::normal(double mean, double deviation) {
    double distance = std::sqrt(-2 * steady::ln(1 - real()));
    return mean + deviation * distance * steady::cos(TAU * real());
}


int64_t Random::weighted(const List& weights) {
    double total = 0;
    for (const Value& weight : weights) total += std::max(0.0, weight.real());

    double point = real() * total;
    int64_t index = 0, last = -1;
    for (const Value& weight : weights) {
        double share = std::max(0.0, weight.real());
        if (share > 0) {
            if (point < share) return index;
            last = index;
        }
        point -= share;
        ++index;
    }
    return last;   // rounding may leave a grain behind the last one
}


void Random::shuffle(const List& list) {
    List items = list;
    for (int64_t i = int64_t(items.size()) - 1; i > 0; --i) {
        int64_t j = whole(0, i);
        Value moved = items.at(i);
        items.set(i, items.at(j));
        items.set(j, moved);
    }
}


Random& decoration() {
    static Random generator(int64_t(wall::now() * 1000));
    return generator;
}
