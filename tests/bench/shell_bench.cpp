// The running game as its player's machine feels it, but for the graphics driver.
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "tests/bench/bench.h"
#include "tests/bench/running.h"

namespace {

double start_ms() {
    Running game;
    double before = processor_seconds();
    translations::load();
    Sim::load();
    game.open();
    return (processor_seconds() - before) * 1000;
}

const bench::Measure start("start_ms", "ms", start_ms);

}
