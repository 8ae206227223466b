#include "tests/rules/planetary_ops/players.h"

#include "base/random.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"

namespace players {

namespace {

constexpr double FRAME = 1.0 / 60, GLANCE = 0.5;

void give(Field& f, std::initializer_list<const char*> orders) {
    for (const char* order : orders) FieldOrders::order(f, order);
}

// Where the escort is needed: at the relay once it stands, and at a hostile station when a second vehicle goes along, if
// there can be one.
const char* post(const Field& f) {
    if (f.supply) return "supply_act";
    const bool attack = f.mission == "siege" && (f.reserve_ready || f.army_units.empty());
    return f.relay_done || attack ? "secure" : "intercept";
}

}


void idle(Field&) {}

void careful(Field& f) {
    const bool relay = FieldSim::goal_of(f.mission).seconds > 0;
    give(f, {"mine", relay ? "relay" : "turret", "turret", "workshop", "train_support"});
    FieldOrders::select(f, "guard");
    if (!FieldOrders::order(f, post(f))) FieldOrders::order(f, "defend");
    if (FieldOrders::select(f, "reserve")) FieldOrders::order(f, f.mission == "siege" ? "secure" : "defend");
}

void defensive(Field& f) {
    give(f, {"mine", "turret", "workshop", "train_support"});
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
