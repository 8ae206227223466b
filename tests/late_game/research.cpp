#include "rules/core/Sim.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr size_t DONE = 105;

// Most techs are known, in an order in which they could have been researched.
void research(Random& random) {
    Record section = ResearchLogic::data();
    List done = section.list("done");
    for (int64_t tier = 1; tier <= 5; ++tier)
        for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
            if (tech.tier == tier && done.size() < DONE) done.append(tech.id);
    for (Text id : done)
        if (ResearchLogic::repeatable(id) && random.chance(0.5))
            section.ensure_record("rep").set(id, random.whole(1, 4));
    ResearchLogic::recompute(section);

    int64_t stages = random.whole(5, 12);
    for (const BiocodeLogic::Stage& stage : BiocodeLogic::stages())
        if (stages-- > 0) BiocodeLogic::state().list("done").append(stage.id);
}

// Every slot is taken, the biocode goes on and the workshop runs.
void begin_work(Random&) {
    Sim::add_resource("science", 1e6);
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) ResearchLogic::start(tech.id);
    BiocodeLogic::start();
    for (const MaterialsLogic::Material& material : MaterialsLogic::all()) MaterialsLogic::start_craft(material.id, 100);
}

const late_game::Part part(late_game::Turn::Research, "research", research);
const late_game::Part tasks(late_game::Turn::Tasks, "research", begin_work);

}
