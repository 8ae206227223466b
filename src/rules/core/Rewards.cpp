#include "rules/core/Rewards.h"

Signal<> Rewards::claimed;
