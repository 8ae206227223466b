#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "tests/bench/bench.h"

namespace {

int64_t next_seed() {
    static int64_t seed = 0;
    return ++seed;
}

double a_stored_system() {
    Sim::new_game(1);
    return bench::nanoseconds([] { bench::keep(SystemGen::ensure(0)); });
}

bench::Measure galaxy("galaxy_ms", "ms", [] { return bench::milliseconds([] { GalaxyGen::generate(next_seed()); }); });

bench::Measure system("system_new_ms", "ms", [] {
    return bench::milliseconds([] { SystemGen::generate(next_seed(), 5, "star_g", "Here"); });
});

bench::Measure stored("system_stored_ns", "ns", a_stored_system);

}
