// Who knows a body works there a tenth faster.
#pragma once
#include "base/values.h"

namespace SurveyBenefit {

Text kind(int64_t system, int64_t body);               // "planet", "moon", "gas", "ice" or ""
double factor(int64_t system, int64_t body, const Text& expected);   // of a duration

}
