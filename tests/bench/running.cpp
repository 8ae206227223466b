#include "tests/bench/running.h"

#include "base/files.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "tests/late_game/late_game.h"

#include <ctime>

Running::Running() {
    user::set_root(folder.string());
    DebugArgs::set(List::of("--no-start"));
    late_game::build();
    Sim::save();
    stage.resize({1920, 1080});
}

Running::~Running() { std::filesystem::remove_all(folder); }

void Running::open() {
    main = &stage.root().add<MainScreen>(nullptr);
    robot.frames(1);
}

double processor_seconds() { return double(std::clock()) / CLOCKS_PER_SEC; }
