// Checkpoints of landings that go on. Owner of the section `surface_sorties`.
#pragma once
#include "base/values.h"

namespace Sortie {

Record read(const Text& key);              // "system:body"; empty when no landing is under way

}
