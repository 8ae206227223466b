#include "tests/rules/planetary_ops/players.h"

#include "base/random.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"

namespace players {

namespace {

using Landing::Building;
using Landing::Unit;

bool send(Field& f, Unit unit, const char* order) { return FieldOrders::select(f, unit) && FieldOrders::order(f, order); }

// The escort's part in the objective, if it has one.
bool attack(Field& f) {
    if (f.supply) return send(f, Unit::Guard, "supply_act");
    return f.mission == Landing::Mission::Siege && send(f, Unit::Guard, "secure");
}

bool build(Field& f) {
    const FieldSim::Goal& goal = FieldSim::goal_of(f.mission);
    if (goal.seconds > 0 && !f.has(Building::Relay)) return FieldOrders::order(f, "relay");
    return f.structures < goal.structures && FieldOrders::order(f, "turret");
}

bool defend(Field& f) {
    if (f.raid_announced || !f.hostiles.empty()) return send(f, Unit::Guard, "intercept");
    return send(f, Unit::Guard, f.relay_done ? "secure" : "defend");
}

}


void idle(Field&) {}

void leave(Field& f) { f.guard_target = {0.95f, 0.95f}; }

void learn(Field& f) { FieldOrders::order(f, "mine") || build(f) || attack(f) || defend(f); }

void master(Field& f) {
    FieldOrders::order(f, "mine");
    build(f);
    if (!attack(f)) defend(f);
}

Story play(const Terms& terms, const Player& player) {
    Story story = {std::make_unique<Field>(), {}};
    Field& f = *story.field;
    FieldSim::configure(f, {.biome = terms.biome}, terms.mission, {.loadout = Landing::Kit::Standard});
    f.army_units.clear();
    const Connection heard = f.finished.connect([&](const Landing::Report& report) { story.outcome = word_of(report.outcome); });

    Random random(terms.seed);
    auto pause = [&] { return random.real(double(player.quickest), double(player.slowest)); };
    for (double time = 0, glance = pause(); !f.ended && f.elapsed < terms.longest;) {
        const double frame = random.real(0.004, 0.09);
        if (time >= glance) {
            player.look(f);
            glance = time + pause();
        }
        FieldSim::advance(f, frame);
        time += frame;
    }
    f.finished.disconnect(heard);
    return story;
}

}
