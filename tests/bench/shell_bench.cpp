// The running game as its player's machine feels it, but for the graphics driver.
#include "base/files.h"
#include "platform/input/Robot.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Loc.h"
#include "rules/core/Perf.h"
#include "rules/core/Sim.h"
#include "screens/main/MainScreen.h"
#include "screens/main/Screens.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

#include <ctime>
#include <filesystem>
#include <fstream>

namespace {

// A later start: the saved game of a late player is on the disk.
struct Running {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "vantor-vessa-shell-bench";
    Stage stage;
    Robot robot{stage};
    MainScreen* main = nullptr;

    Running() {
        user::set_root(folder.string());
        DebugArgs::set(List::of("--no-start"));
        late_game::build();
        Sim::save();
        stage.resize({1920, 1080});
    }
    ~Running() { std::filesystem::remove_all(folder); }

    void open() {
        main = &stage.root().add<MainScreen>(nullptr);
        robot.frames(1);
    }
};

double processor_seconds() { return double(std::clock()) / CLOCKS_PER_SEC; }

double start_ms() {
    Running game;
    double before = processor_seconds();
    translations::load();
    Sim::load();
    game.open();
    return (processor_seconds() - before) * 1000;
}

double memory_mb() {
    Running game;
    game.open();
    for (Text name : Screens::stations()) {
        game.main->show_screen(name);
        game.robot.seconds(0.5);
    }
    int64_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident) * 4096 / 1e6;
}

double background_cpu() {
    constexpr int SECONDS = 60;
    Running game;
    game.open();
    game.robot.seconds(2);
    Perf::background();
    double before = processor_seconds();
    for (int i = 0; i < SECONDS * Perf::BACKGROUND_FPS; ++i) {
        Clock::step(1.0 / Perf::BACKGROUND_FPS);
        game.robot.frames(1, 1.0 / Perf::BACKGROUND_FPS);
    }
    Perf::foreground();
    return (processor_seconds() - before) / SECONDS * 100;
}

const bench::Measure start("start_ms", "ms", start_ms);
const bench::Measure memory("memory_mb", "MB", memory_mb);
const bench::Measure background("background_cpu", "%", background_cpu);

}
