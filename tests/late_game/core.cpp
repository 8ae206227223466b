#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/tutorial/TipLogic.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr double AGE = 60 * 86400.0;   // seconds of play

// Sixty days in, with full stores and a full log.
void begin(Random& random) {
    Sim::new_game(late_game::SEED);
    Clock::from_dict({{"base_seconds", AGE}, {"ship_seconds", AGE * 0.98}});
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, double(random.whole(20000, 90000)));
    TipLogic::mark_types_seen();
    for (int64_t i = 0; i < 200; ++i) Sim::log_event("log.storage_full", {{"res", "metal"}, {"name", "Metal"}, {"amount", i}});
}

const late_game::Part part(late_game::Turn::Core, "game", begin);

}
