/*
 * Grants no survey bonus: the kind is empty and the factor is 1, which leaves multiplied amounts
 * unchanged.
 */
#include "rules/system/SurveyBenefit.h"

// Not built yet.
namespace SurveyBenefit {

Text kind(int64_t, int64_t) { return {}; }
double factor(int64_t, int64_t, const Text&) { return 1; }

}
