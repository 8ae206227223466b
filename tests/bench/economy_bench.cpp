#include "base/clock.h"
#include "base/files.h"
#include "rules/core/Sim.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"
#include "tests/late_game/playing.h"

#include <filesystem>

namespace {

constexpr double START = 1.9e9;
constexpr double WEEK = 7 * 86400;

// Every twelfth tick settles a whole minute of everything. Each of these does.
double tick_ms() {
    wall::pretend(START);
    late_game::build();
    return bench::milliseconds([] { let_time_pass(60, 60); });
}

// The whole way back into the game: read, caught up, settled.
double return_ms() {
    auto folder = std::filesystem::temp_directory_path() / "vantor-vessa-bench";
    user::set_root(folder.string());
    wall::pretend(START);
    late_game::build();
    Sim::save();
    double took = bench::milliseconds([] {
        wall::pretend(START + WEEK);
        Sim::load();
        let_time_pass(5, 5);
    });
    std::filesystem::remove_all(folder);
    return took;
}

const bench::Measure tick("tick_ms", "ms", tick_ms);
const bench::Measure come_back("return_ms", "ms", return_ms);

}
