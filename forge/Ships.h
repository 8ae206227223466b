// Ships of every line and role in five tiers, and the motherships, by the recipes of ships.json.
#pragma once
#include "forge/Job.h"
#include "platform/textures/Image.h"

Jobs ships();
Image paint_ship(const Text& name, int tier);          // tier from 1 to 5
