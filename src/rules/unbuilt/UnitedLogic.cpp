// The player has no clan.
#include "rules/united/UnitedLogic.h"

namespace UnitedLogic {

Text my_nick() { return "Commander"; }

}
