// No landing is under way.
#include "rules/planetary_ops/Sortie.h"

namespace Sortie {

Record read(const Text&) { return {}; }

}
