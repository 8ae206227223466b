// The chain of missions that leads a player into the game. Owner of the section `missions`.
#pragma once
#include "base/values.h"

namespace MissionLogic {

Record ensure();
Record active_mission();
Record active_step();
Record progress();                         // {step, total}

void set_flag(const Text& name, bool value = true);
bool has_flag(const Text& name);

}
