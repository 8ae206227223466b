// Languages that captains don't speak, but know when they see them.
#pragma once
#include "base/values.h"

namespace Tongues {

struct Foreign {
    Text locale;                                       // "de"; "" for Russian, English and what nobody can tell
    bool cry = false;                                  // for help
};
Foreign of(const Text& message);

Text short_answer(const Text& message);                // "SYS_YES" or "SYS_NO" for a mere yes or no in any of them, else ""

}
