// The ground that colonies stand on and the deposits under their buildings, by the rows of grounds.csv.
#pragma once
#include "forge/Job.h"

Jobs grounds();
