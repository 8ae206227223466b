// No tour.
#include "rules/tutorial/TipLogic.h"

bool TipLogic::tour_active = false;
