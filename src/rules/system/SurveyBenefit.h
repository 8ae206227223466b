// Who knows a body works there a tenth faster.
#pragma once
#include "base/terms.h"
#include "rules/core/places.h"

namespace SurveyBenefit {

enum class Kind : uint8_t { None, Planet, Moon, Gas, Ice };                 // of work that a report helps

Kind kind(Place at);
double factor(Place at, Kind expected);                // of a duration

}

template <> inline constexpr std::array WORDS<SurveyBenefit::Kind>{"", "planet", "moon", "gas", "ice"};
