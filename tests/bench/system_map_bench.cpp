// The map of the largest possible system, on a full screen: our own share of a frame, without the graphics driver.
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "screens/system/map/SystemMap.h"
#include "screens/system/marks/WaveMarker.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr const char* KINDS[] = {"b_earthlike", "b_cold_jovian", "b_desert", "s_belt_c", "b_ice_giant",
                                 "b_ocean",     "b_lava",        "s_kuiper", "b_helium"};

List many_bodies() {
    List bodies;
    for (int64_t i = 0; i < SystemGen::MAX_BODIES; ++i) {
        int64_t orbit = i % SystemGen::MAX_PLANETS;
        bool moon = i >= SystemGen::MAX_PLANETS;
        Record body = {{"name", "World"}, {"id", moon ? "m_exomoon" : KINDS[orbit]}, {"kind", moon ? "moon" : "planet"},
                       {"orbit_au", 0.3 * double(orbit + 1)}, {"radius_rel", moon ? 0.2 : 1.5}, {"phase", double(i)}, {"scanned", true}};
        if (moon) body.set("parent", orbit);
        bodies.append(body);
    }
    return bodies;
}

double frame(bool moving) {
    graphics::mute(true);
    Stage stage;
    stage.resize({1920, 1080});
    Compositor compositor(false);
    auto& map = stage.root().add<SystemMap>().cover();
    stage.frame(0.01);
    map.set_system(0, {{"id", "star_g"}, {"kind", "star"}}, many_bodies());
    map.select(1);
    map.show_all(true);
    float factor = 1.02f;
    double spent = bench::milliseconds([&] {
        if (moving) map.zoom_at({700, 500}, factor = 1 / factor);
        stage.frame(1.0 / 60, &compositor);
    });
    graphics::mute(false);
    return spent;
}

double opening() {
    Stage stage;
    auto& map = stage.root().add<SystemMap>().cover();
    const List bodies = many_bodies();
    return bench::milliseconds([&] { map.set_system(0, {{"id", "star_g"}, {"kind", "star"}}, bodies); });
}

// The same while a fleet fights machines there, in the system of a late game.
double battle() {
    late_game::build();
    const int64_t system = GalaxyLogic::current_index();
    SystemLogic::debug_mark_scanned(system);
    CyberLogic::advance();
    CyberLogic::attack(CyberLogic::contacts().at(0).id);
    Record sortie = CyberLogic::section().record("sortie");
    const auto pass = [&](double seconds) {
        for (const char* moment : {"started_at", "arrives_at", "ends_at"}) sortie.add(moment, -seconds);
    };
    pass(sortie.real("travel_seconds"));
    CyberLogic::advance();
    pass(0.4 * sortie.real("combat_seconds"));

    graphics::mute(true);
    Stage stage;
    stage.resize({1920, 1080});
    Compositor compositor(false);
    auto& map = stage.root().add<SystemMap>().cover();
    const Record home = SystemGen::ensure(system);
    map.set_system(system, SystemGen::display_star(home, system), home.list("bodies"));
    map.add<WaveMarker>(map);
    for (int i = 0; i < 30; ++i) stage.frame(1.0 / 60, &compositor);
    float factor = 1.02f;
    const double spent = bench::milliseconds([&] {
        map.zoom_at({700, 500}, factor = 1 / factor);
        stage.frame(1.0 / 60, &compositor);
    });
    graphics::mute(false);
    return spent;
}

const bench::Measure battle_ms("system_map_battle_ms", "ms", battle);
const bench::Measure opening_ms("system_map_opening_ms", "ms", opening);
const bench::Measure moving_ms("system_map_moving_ms", "ms", [] { return frame(true); });
const bench::Measure resting_ms("system_map_resting_ms", "ms", [] { return frame(false); });

}
