// An expedition from its dossier to its report: what it takes along, the checkpoints on its way, what it brings home.
//
//     field_ = Deployment::start(dossier, choices);             // a new one, or the one that is still down there
//     field_.finished.once(this, [this](const Landing::Report& report) { show(Deployment::finish(dossier, report)); });
//     Deployment::advance(field_, dt);                          // every frame
#pragma once
#include "rules/planetary_ops/Field.h"

namespace Deployment {

using Landing::Choices;

Landing::Mission mission_of(int chapter);
Field start(const Landing::Dossier& dossier, const Choices& choices);
void advance(Field& field, double dt);
void suspend(Field& field);                            // the game leaves the foreground or closes: pauses and saves
Landing::Report finish(const Landing::Dossier& dossier, const Landing::Report& report);   // settled by the campaign

}
