#include "tests/rules/planetary_ops/players.h"

#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"

namespace players {

namespace {

constexpr float GLANCE = 0.5f;

bool build(Field& f, const char* id) { return FieldOrders::order(f, id); }

}

void idle(Field&) {}

void careful(Field& f) {
    FieldOrders::order(f, "mine");
    const bool relay = f.mission == "relay" || f.mission == "hold" || f.mission == "accord" || f.mission == "supply";
    if (relay) build(f, "relay");
    else if (f.mission == "relief") build(f, "turret");
    FieldOrders::select(f, "guard");
    if (f.mission == "siege") FieldOrders::order(f, "secure");
    else if (f.mission == "supply") FieldOrders::order(f, "supply_act");
    else if (f.raid_announced || !f.hostiles.empty()) FieldOrders::order(f, "intercept");
    else FieldOrders::order(f, "defend");
}

Story play(const Text& mission, int biome, const Player& player, const Record& more, float frame, float longest) {
    Story story = {.seconds = 0, .field = std::make_shared<Field>()};
    Record dossier = {{"biome", biome}, {"objective", mission}};
    for (auto [name, value] : more) dossier.set(name, value);
    FieldSim::configure(*story.field, dossier);
    story.field->finished.connect([&](const Record& result) { story.result = result; });

    float next = 0;
    for (Field& f = *story.field; !f.ended && f.elapsed < longest; FieldSim::advance(f, double(frame))) {
        if (f.elapsed < next) continue;
        next += GLANCE;
        player(f);
    }
    story.outcome = story.result.text("outcome");
    story.seconds = story.field->elapsed;
    story.field->finished.disconnect_all();
    return story;
}

}
