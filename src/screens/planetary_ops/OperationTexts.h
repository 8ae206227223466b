// What a ground operation is about, in a line or two: for the wheel of its planet and its dossier.
#pragma once
#include "rules/planetary_ops/Sortie.h"

namespace OperationTexts {

int chapter_of(const Landing::Dossier& dossier, const Sortie::Standing& sortie);       // 0 to 5
Text map_title(const Landing::Dossier& dossier, const Sortie::Standing& sortie);
Text goal_summary(const Landing::Dossier& dossier, const Sortie::Standing& sortie);
Text reward_summary(const Landing::Dossier& dossier);
Text design(const Text& vehicle);                      // as the workshop calls it, and as research does

}
