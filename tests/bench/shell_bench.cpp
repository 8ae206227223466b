// The running game as its player's machine feels it, but for the graphics driver.
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "screens/main/Screens.h"
#include "tests/bench/bench.h"
#include "tests/bench/running.h"

#include <fstream>

namespace {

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

const bench::Measure start("start_ms", "ms", start_ms);
const bench::Measure memory("memory_mb", "MB", memory_mb);

}
