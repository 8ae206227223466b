// How many seeds a test tries: a few each time, all of them in `./check --long`.
#pragma once
#include <cstdint>
#include <cstdlib>

inline int64_t samples(int64_t usually, int64_t when_long) {
    return std::getenv("LONG_TESTS") ? when_long : usually;
}
