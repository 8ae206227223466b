// What a ground operation is about, in a line or two: for the wheel of its planet and its dossier. A sortie is the saved
// checkpoint of a landing that goes on; empty for none.
#pragma once
#include "base/values.h"

namespace OperationTexts {

int64_t chapter_of(const Record& dossier, const Record& sortie);       // 0 to 5
Text map_title(const Record& dossier, const Record& sortie);
Text goal_summary(const Record& dossier, const Record& sortie);
Text reward_summary(const Record& dossier);
Text design(const Text& vehicle);                                      // as the workshop calls it, and as research does

}
