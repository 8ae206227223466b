// A campaign on the ground that is half won, and an expedition that is still down there.
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/Worlds.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr int64_t VICTORIES = 4;

// The first world of a system that can be landed on.
Landing::Dossier settled_world(int64_t system) {
    const int64_t bodies = int64_t(SystemGen::ensure(system).list("bodies").size());
    for (int64_t body = 0; body < bodies; ++body)
        if (const Landing::Dossier dossier = Worlds::describe({system, body}); !dossier.empty()) return dossier;
    return {};
}

void win(const Landing::Dossier& dossier, Random& random) {
    Landing::Report report = {.outcome = Landing::Outcome::Victory, .delivered = int(random.whole(12, 60))};
    report.elapsed = int(random.whole(60, 300));
    Worlds::finish(dossier.at, report);
}

void land(Random& random) {
    for (int64_t system = 0; system < VICTORIES; ++system) win(settled_world(system), random);
    Worlds::research(Landing::Branch::Recon);
    for (int rank = 0; rank < 2; ++rank) Worlds::research(Landing::Branch::Logistics);

    Field field = Deployment::start(settled_world(VICTORIES), {});
    FieldOrders::order(field, "mine");
    for (int frame = 0; frame < 300; ++frame) Deployment::advance(field, 0.1);
}

const late_game::Part part(late_game::Turn::Research, "landings", land);

}
