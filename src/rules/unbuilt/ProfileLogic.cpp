// A player without an account; sections live until the program ends.
#include "rules/profile/ProfileLogic.h"

namespace ProfileLogic {

bool memory_only = false;

void apply_server_slot() {}
bool adopt_legacy_avatar() { return false; }

bool registered() { return false; }
Text nick() { return {}; }
Text public_id() { return {}; }
Text server_id() { return {}; }
void save() {}

Record section(const Text& name) {
    static Record sections;
    return sections.ensure_record(name);
}

}
