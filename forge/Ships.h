// Ships of every line and role in five tiers, and the motherships, by the recipes of ships.json.
#pragma once
#include "forge/Job.h"

Jobs ships();
