// How much more the player earns than in the first days. What others give him or ask of him grows with it, so that it keeps
// its weight: screens and rules take amounts from here, never from the catalogue.
#pragma once
#include "base/values.h"

namespace Prosperity {

int64_t scale();                                       // whole, so that amounts stay round; 1 in the first days
Record grown(const Record& terms);                     // a copy; amounts of common resources grow wherever they stand
Record grown_income(const Record& income);             // what neighbours give all the time: they grow in number too, so each by less

}
