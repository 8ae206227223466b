// Wide pictures: key art, landscapes behind colonies, works in orbit. Each is a scene in fine light with brush and print
// over it, by a recipe of pictures.json.
#pragma once
#include "forge/Job.h"

Jobs scenery();
