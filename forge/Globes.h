// Small worlds for cards and chips, as the map of a system shows them.
#pragma once
#include "forge/Job.h"

Jobs globes();
