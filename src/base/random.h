// The pinned hashes and the seeded generator. Saves and worlds depend on them: never change a result.
#pragma once
#include "base/values.h"
#include <initializer_list>

uint32_t fmix32(uint32_t h);
uint32_t fnv1a32(std::string_view bytes);
uint32_t fnv1a32_points(std::string_view text);        // over code points instead of bytes
int64_t hash_text(std::string_view text);              // unsigned 32 bits
int64_t hash_value(const Value& value);                // a text like hash_text, others by their canonical text
int64_t hash_numbers(std::initializer_list<int64_t> numbers);   // for looks only

// Every call takes exactly one draw, except `normal`, which takes two. The order of draws is part of a rule.
class Random {
public:
    explicit Random(int64_t seed = 0) : state_(uint64_t(seed)) {}
    explicit Random(std::string_view text) : Random(hash_text(text)) {}

    uint32_t raw();
    double real();                                     // 0 <= x < 1
    double real(double from, double to);
    int64_t whole(int64_t from, int64_t to);           // both ends included, in either order
    bool chance(double share) { return real() < share; }
    double normal(double mean, double deviation);
    int64_t weighted(const List& weights);             // an index; -1 when no weight is above 0
    void shuffle(const List& list);                    // size - 1 draws
    template <class Items> void shuffle(Items& items) {
        for (int64_t i = int64_t(items.size()) - 1; i > 0; --i) std::swap(items[size_t(i)], items[size_t(whole(0, i))]);
    }

private:
    uint64_t draw();
    uint64_t state_;
};

Random& decoration();                                  // seeded from the time, for looks that nobody saves
