// An expedition from its dossier to its report: what it takes along, the checkpoints on its way, what it brings home.
//
//     field_ = Deployment::start(dossier, choices);             // a new one, or the one that is still down there
//     field_.finished.once(this, [this](const Record& result) { report(Deployment::finish(result)); });
//     Deployment::advance(field_, dt);                          // every frame
#pragma once
#include "rules/planetary_ops/Field.h"

namespace Deployment {

struct Choices {
    Text partner;                                      // one of the world's peoples, or none
    Text beneficiary = "council";                      // or "vessa"
    Text charter = "joint";                            // "quorum" and "rotation" too
    Text loadout = "survey";                           // "cargo" and "armour" too
    bool supply_focus = false;                         // the duel over supplies, where the dossier has one, instead of the chapter's mission
};

Text mission_of(int64_t chapter);
Text service_of(const Text& people);                   // what they do for an expedition: "route", "supply", "repair" or nothing
Choices choices_of(const Record& sortie);              // with which a checkpoint was begun; the usual ones when it is empty

Field start(const Record& dossier, const Choices& choices);
void advance(Field& field, double dt);
void suspend(Field& field);                            // the game leaves the foreground or closes: pauses and saves
Record finish(const Record& result);                   // the campaign's report; empty when it had no use for the result

}
