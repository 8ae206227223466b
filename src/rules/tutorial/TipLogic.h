// Tips, and the guided tour. Owner of the section `tips`.
#pragma once

namespace TipLogic {

extern bool tour_active;                   // others wait with windows and notices meanwhile

}
