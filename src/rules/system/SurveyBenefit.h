// Who knows a body works there a tenth faster.
#pragma once
#include "rules/core/places.h"

namespace SurveyBenefit {

Text kind(Place at);                                   // "planet", "moon", "gas", "ice" or ""
double factor(Place at, const Text& expected);         // of a duration

}
