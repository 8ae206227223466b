// Speed, hull, skin and districts of the mothership, and research by the ten old directions.
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/rows.h"

#include <algorithm>

namespace Sim {

namespace {

constexpr double TOP_SPEED = 0.999;   // of light

Catalogue& skins() {
    static Catalogue file("data/vessa_skins.json");
    return file;
}

bool change_ship(const char* field, const Text& value) {
    state().record("ship").set(field, value);
    state_changed("ship");
    return true;
}

}


void set_velocity(double v_over_c) {
    if (!started()) return;

    double velocity = clamp(v_over_c, 0.0, TOP_SPEED);
    state().ensure_record("ship").set("velocity_c", velocity);
    Clock::set_gamma(Clock::gamma_for(velocity));
    state_changed("ship");
}

bool set_hull(const Text& hull) {
    bool known = std::find(HULLS.begin(), HULLS.end(), hull) != HULLS.end();
    return started() && known && change_ship("hull", hull);
}

bool set_skin(const Text& skin) { return started() && skin_ids().has(skin) && change_ship("skin", skin); }

List vessa_skins() { return skins()().list("skins"); }

List skin_ids() {
    List ids;
    for (Record skin : vessa_skins()) ids.append(skin.text("id"));
    return ids;
}

Record skin_def(const Text& skin) { return row_with(skin, vessa_skins()); }


Clock::Task district_task(const Text& district) {
    for (Clock::Task task : Clock::tasks_of_kind("district"))
        if (task.payload().text("district") == district) return task;
    return {};
}

Clock::Task upgrade_district(const Text& district) { return VessaLogic::upgrade_district(district); }

int64_t research_level(const Text& direction) { return ResearchLogic::legacy_level(direction); }

Clock::Task start_research(const Text& direction) {
    if (std::find(DIRECTIONS.begin(), DIRECTIONS.end(), direction) == DIRECTIONS.end()) return {};

    Text tech = ResearchLogic::legacy_next(direction);
    return tech.empty() ? Clock::Task() : ResearchLogic::start(tech);
}

}
