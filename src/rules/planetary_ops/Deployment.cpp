#include "rules/planetary_ops/Deployment.h"

#include "base/numbers.h"
#include "rules/core/Sim.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/research/ColonialArmy.h"

namespace Deployment {

using namespace Landing;

constexpr float CHECKPOINT_SECONDS = 6;


Mission mission_of(int chapter) { return Mission(clamp(chapter, 0, int(Mission::Accord))); }

// A sortie that is resumed keeps the choices, the army and the mission with which it began.
Field start(const Dossier& dossier, const Choices& choices) {
    const Sortie::Standing before = Sortie::standing(dossier.at);
    const Mission mission = choices.supply_focus ? Mission::Supply : mission_of(dossier.chapter);
    Field field;
    if (!before.underway) FieldSim::set_army(field, ColonialArmy::researched_units(), ColonialArmy::field_bonuses());
    Choices kept = before.underway ? before.choices : choices;
    kept.charter = choices.charter;                    // asked before the last victory, whenever that landing began
    FieldSim::configure(field, dossier, before.mission.value_or(mission), kept);
    if (before.underway) Sortie::restore(field, Sortie::read(dossier.at));
    Sortie::store(field);
    if (!before.underway) Sim::save();
    return field;
}

// The frame comes last: whoever hears of the end may throw the field away.
void advance(Field& field, double dt) {
    if (!field.paused && !field.ended) field.since_checkpoint += float(dt);
    if (field.since_checkpoint >= CHECKPOINT_SECONDS) {
        field.since_checkpoint = 0;
        Sortie::store(field);
    }
    FieldSim::advance(field, dt);
}

void suspend(Field& field) {
    if (field.ended) return;
    field.paused = true;
    field.since_checkpoint = 0;
    Sortie::store(field);
    Sim::save();
}

// The campaign saves the game with the result and without the checkpoint, so that neither can come twice.
Report finish(const Dossier& dossier, const Report& report) {
    Sortie::forget(dossier.at);
    return Worlds::finish(dossier.at, report);
}

}
