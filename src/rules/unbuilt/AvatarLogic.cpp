// No avatar has been chosen.
#include "rules/profile/AvatarLogic.h"

namespace AvatarLogic {

void ensure_translations() {}
Text current() { return {}; }
// Answers false without storing the choice, so current() gives the same default afterwards.
bool set_gender(const Text&) { return false; }
bool set_avatar(const Text&) { return false; }
Text rival_avatar(const Text&) { return {}; }

}
