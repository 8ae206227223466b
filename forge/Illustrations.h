// Small pictures for cards and tiles, packed into sheets, with the catalogue that finds them by group and id.
// `illustrations.json` names the thing, the ship or the piece of the field that stands for each.
#pragma once
#include "forge/Job.h"

Jobs illustrations();
