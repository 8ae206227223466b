/*
 * Reports no blueprint, no researched unit and a default bonus Record.
 */
#include "rules/research/ColonialArmy.h"

namespace ColonialArmy {

bool has_blueprint(const Text&) { return false; }
List researched_units() { return {}; }
Record field_bonuses() { return {}; }

}
