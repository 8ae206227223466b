// The player's clan. Owner of the section `united`.
#pragma once
#include "base/values.h"

namespace UnitedLogic {

Text my_nick();

}
