// How good or bad something is in the eyes of a character. A change is {drive: amount}.
#pragma once
#include "base/values.h"

namespace MindAppraisal {

Record appraise(const Text& id, const Record& effects);   // {score, by_drive, val}, `val` from -1 to 1
Record effects_of_choice(const Record& choice);           // what an answer to an encounter does to its speaker

}
