#include "tests/platform/random_tree.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace {

// Up to 48 changes, layouts in between, and the end must be what the wishes alone give.
std::string play(int64_t seed) {
    RandomTree tree(seed);
    const int changes = int(Random(seed).whole(0, 48));
    for (int i = 0; i < changes; ++i) {
        tree.change();
        if (tree.sometimes(0.3)) tree.lay_out();
    }
    tree.lay_out();
    return tree.faults();
}

}

TEST(Layout, depends_on_wishes_alone) {
    const int64_t trees = std::getenv("LONG_TESTS") ? 100000 : 2000;
    for (int64_t seed = 1; seed <= trees; ++seed) ASSERT_EQ(play(seed), "") << "seed " << seed;
}
