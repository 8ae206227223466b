// A campaign on the ground that is half won, and an expedition that is still down there.
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/Worlds.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr int64_t VICTORIES = 4;

// The first world of a system that can be landed on.
Record settled_world(int64_t system) {
    const int64_t bodies = int64_t(SystemGen::ensure(system).list("bodies").size());
    for (int64_t body = 0; body < bodies; ++body)
        if (const Record dossier = Worlds::describe(system, body); !dossier.empty()) return dossier;
    return {};
}

void win(const Record& dossier, Random& random) {
    Record result = dossier.copy();
    result.set("outcome", "victory");
    result.set("delivered", random.whole(12, 60));
    result.set("elapsed", random.whole(60, 300));
    Worlds::finish(dossier.whole("system_index"), dossier.whole("body_index"), result);
}

void land(Random& random) {
    for (int64_t system = 0; system < VICTORIES; ++system) win(settled_world(system), random);
    for (const char* branch : {"recon", "logistics", "logistics"}) Worlds::research(branch);

    Field field = Deployment::start(settled_world(VICTORIES), {});
    FieldOrders::order(field, "mine");
    for (int frame = 0; frame < 300; ++frame) Deployment::advance(field, 0.1);
}

const late_game::Part part(late_game::Turn::Research, "landings", land);

}
