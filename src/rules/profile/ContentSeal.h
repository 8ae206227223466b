// Signed catalogues and sealed packs of further planet pictures.
#pragma once
#include "base/values.h"

#include <string>

namespace ContentSeal {

Record parse_catalog(std::string_view text);   // set -> pack; empty when the signature is wrong
std::string unseal(const Text& path);          // the pack inside; empty when it cannot be trusted

}
