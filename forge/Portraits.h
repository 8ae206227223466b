// The faces of the game: everybody of the catalogue in the sheet of their race, and native peoples by the land they
// live in, with the tables that tell who is where.
#pragma once
#include "forge/Job.h"

Jobs portraits();
