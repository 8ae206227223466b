#include "tests/rules/planetary_ops/players.h"

#include "base/random.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"

namespace players {

namespace {

constexpr double FRAME = 1.0 / 60, GLANCE = 0.5;

void build_for_objective(Field& f) {
    if (f.mission == "relief") FieldOrders::order(f, "turret");
    else if (f.mission != "convoy" && f.mission != "siege") FieldOrders::order(f, "relay");
}

}


void idle(Field&) {}

void careful(Field& f) {
    FieldOrders::order(f, "mine");
    build_for_objective(f);
    FieldOrders::select(f, "guard");
    if (f.supply) FieldOrders::order(f, "supply_act");
    else if (f.mission == "siege") FieldOrders::order(f, "secure");
    else if (!FieldOrders::order(f, "intercept")) FieldOrders::order(f, "defend");
}

void defensive(Field& f) {
    for (const char* order : {"mine", "turret", "workshop", "train_support"}) FieldOrders::order(f, order);
    for (const char* unit : {"guard", "reserve"})
        if (FieldOrders::select(f, unit)) FieldOrders::order(f, "defend");
}

void careless(Field& f) { f.guard_target = {0.95f, 0.95f}; }

Story play(const Terms& terms, const Player& player) {
    Story story = {std::make_unique<Field>(), {}};
    Record dossier = {{"biome", terms.biome}, {"objective", terms.mission}};
    for (auto [name, value] : terms.more) dossier.set(name, value);
    Field& f = *story.field;
    FieldSim::configure(f, dossier);
    const Connection heard = f.finished.connect([&](const Record& result) { story.result = result; });

    Random random(terms.seed);
    for (double time = 0, glance = 0; !f.ended && f.elapsed < terms.longest;) {
        const double frame = terms.seed ? random.real(0.004, 0.09) : FRAME;
        if (time >= glance) {
            player(f);
            glance += terms.seed ? random.real(0.2, 2.5) : GLANCE;
        }
        FieldSim::advance(f, frame);
        time += frame;
    }
    f.finished.disconnect(heard);
    return story;
}

}
