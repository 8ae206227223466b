// The captains of all worlds, as data/captains.json names them.
#pragma once
#include "base/values.h"

namespace SocialLogic {

List captains();
Record bot(const Text& public_id);         // the captain with this id; empty when nobody has it

}
