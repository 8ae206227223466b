#include "base/clock.h"
#include "base/files.h"
#include "rules/core/Sim.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

#include <filesystem>

namespace {

constexpr size_t SIZE = 2'000'000;

// Until the late game has grown as large as that of a player, records of the catalogues stand for what it lacks.
void grow(Record state) {
    List filling = state.ensure_list("filling");
    while (write_json(state).size() < SIZE)
        for (const char* file : {"data/colony_buildings.json", "data/fleet_ships.json", "data/missions.json"})
            filling.append(read_json(packaged::read(file).value_or("")));
}

double save_ms() {
    auto folder = std::filesystem::temp_directory_path() / "vantor-vessa-bench";
    user::set_root(folder.string());
    late_game::build();
    grow(Sim::state());
    double took = bench::milliseconds([] { Sim::save(); });
    std::filesystem::remove_all(folder);
    return took;
}

const bench::Measure measure("save_ms", "ms", save_ms);

}
