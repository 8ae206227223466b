/*
 * Builds no home system: generate() and validate() return empty values, and the value functions
 * give 0 for any input.
 */
#include "rules/galaxy/HomeGen.h"

// Not built yet.
namespace HomeGen {

Text star_id_for(int64_t) { return {}; }
Record generate(int64_t, const Text&) { return {}; }
List validate(const Record&) { return {}; }
double body_value(const Record&) { return 0; }
double system_value_of(const List&) { return 0; }
double system_value(const Record&) { return 0; }

}
