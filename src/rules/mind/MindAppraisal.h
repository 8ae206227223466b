// How good or bad something is in the eyes of a character.
#pragma once
#include "rules/mind/drives.h"

namespace MindAppraisal {

struct Appraisal {
    double score = 0, val = 0;                         // val: the same from -1 to 1
    drives::Effects by_drive;                          // what each has to say
};
Appraisal appraise(const Text& id, const drives::Effects& effects);
drives::Effects effects_of_choice(const Record& choice);   // what an answer to an encounter does to its speaker

}
