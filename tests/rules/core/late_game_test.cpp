#include "base/text.h"
#include "rules/core/Sim.h"
#include "tests/late_game/late_game.h"

#include <gtest/gtest.h>
#include <map>

namespace {

using Homes = std::map<const void*, Text>;

// Set under two names, a record is one until the game is loaded, then two.
void expect_one_home(const Value& value, const Text& path, Homes& homes) {
    if (value.kind() != Kind::Record && value.kind() != Kind::List) return;
    auto [home, is_new] = homes.emplace(value.node(), path);
    EXPECT_TRUE(is_new) << path.view() << " is also " << home->second.view();
    if (!is_new) return;

    int64_t index = 0;
    for (const Value& item : value.list()) expect_one_home(item, fmt("%s[%d]", path, index++), homes);
    for (auto [name, inner] : value.record()) expect_one_home(inner, fmt("%s.%s", path, name), homes);
}

}


TEST(LateGame, ComesBackFromItsFileAsItWas) {
    late_game::build();
    Homes homes;
    expect_one_home(Sim::state(), "state", homes);
    EXPECT_GT(homes.size(), 100u);
    EXPECT_EQ(canonical(read_json(write_json(Sim::state()))), canonical(Sim::state()));
}
