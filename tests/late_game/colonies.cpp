#include "rules/colony/ColonyLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr int64_t BUILDINGS = 26;

// What every colony has; the rest is as chance will have it.
const List BASICS = List::of("power_solar", "mine", "water_intake", "habitat_module", "depot", "hydroponics",
                             "power_geothermal", "power_he3");

bool fits(Place at, const ColonyLogic::Building& kind) {
    using ColonyLogic::Need;
    const bool choosy = std::any_of(kind.needs.begin(), kind.needs.end(),
                                    [](Need need) { return need == Need::Habitable || need == Need::Lifeless; });
    if (kind.id == ColonyLogic::CC_ID || choosy) return false;
    if ((kind.unique || kind.unique_system) && ColonyLogic::colony(at).count_built(kind.id) > 0) return false;
    return kind.needs_group.empty() || ColonyLogic::colony_groups(at).has(kind.needs_group);
}

bool is_free(const Record& cells, const std::vector<Cell>& place) {
    return std::all_of(place.begin(), place.end(), [&](Cell cell) {
        return ColonyLogic::in_grid(cell) && !cells.has(cell.key());
    });
}

void place(Place world, const Text& id, int64_t level) {
    Cell at = ColonyLogic::probe_cell(world, id);
    Record cells = ColonyLogic::get_colony(world).record("cells");
    auto parts = ColonyLogic::footprint_cells(at, id);
    if (!is_free(cells, parts)) return;

    Text anchor = at.key();
    for (Cell part : parts)
        cells.set(part.key(), Record{{"module", ""}, {"level", 1}, {"part_of", anchor}});
    cells.set(anchor, Record{{"module", id}, {"level", std::min(level, ColonyLogic::building(id).max_level)}});
}

void found(int64_t system, int64_t body, const Text& body_id, Random& random) {
    Place at = Place{system, body};
    double now = Clock::base_seconds();
    ColonyLogic::colonies().set(at.key(),
                                Record{{"key", at.key()},
                                       {"system", system},
                                       {"body_index", body},
                                       {"body_id", body_id},
                                       {"name", SystemGen::body({system, body}).text("name", Data::display_name(body_id))},
                                       {"role", ColonyLogic::role(body_id)},
                                       {"habitable", ColonyLogic::is_habitable(body_id)},
                                       {"control", word_of(PlanetControl::control_class({system, body}))},
                                       {"founded_at", now - random.real(0, 3e6)},
                                       {"last_tick_at", now - random.real(0, 60)},
                                       {"grid_w", 6},
                                       {"grid_h", 6},
                                       {"cells", Record{{"2,2", Record{{"module", ColonyLogic::CC_ID}, {"level", 5}}}}},
                                       {"pending", Record()},
                                       {"pop", random.whole(150, 400)},
                                       {"hired", 40}});

    place(at, ColonyLogic::is_habitable(body_id) ? "colony_settlement" : "life_dome", 4);
    for (Text id : BASICS)
        if (fits(at, ColonyLogic::building(id))) place(at, id, random.whole(3, 5));
    const ColonyLogic::Buildings& all = ColonyLogic::buildings();
    for (int64_t i = 0; i < BUILDINGS; ++i) {
        const ColonyLogic::Building& kind = all[size_t(random.whole(0, int64_t(all.size()) - 1))];
        if (fits(at, kind)) place(at, kind.id, random.whole(2, 5));
    }
    ColonyLogic::deposits(at);
}

// All builders of a colony are busy.
void order_upgrades(Place world) {
    for (auto [at, cell] : ColonyLogic::get_colony(world).record("cells")) {
        Cell place = Cell::of(at);
        ColonyLogic::start_upgrade(world, place);
    }
}

// Full colonies on worlds of every kind, each with work under way.
void settle(Random& random) {
    int64_t left = late_game::colonies;
    for (int64_t system = 0; left > 0 && system < late_game::colonies * 5; ++system) {
        int64_t index = 0, here = 2;
        for (Record body : SystemGen::ensure(system).list("bodies")) {
            bool good = PlanetControl::control_class({system, index}) != WorldClass::None && body.text("kind", "planet") == "planet";
            if (good && left > 0 && here-- > 0) {
                found(system, index, body.text("id"), random);
                --left;
            }
            ++index;
        }
    }
    for (Place at : ColonyLogic::keys()) order_upgrades(at);
    Sim::state_changed("colonies");
}

const late_game::Part part(late_game::Turn::Colonies, "colonies", settle);

}
