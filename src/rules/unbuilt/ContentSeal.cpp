// No seal is valid.
#include "rules/profile/ContentSeal.h"

namespace ContentSeal {

Record parse_catalog(std::string_view) { return {}; }
std::string unseal(const Text&) { return {}; }

}
