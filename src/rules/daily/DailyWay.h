// Where a task of the day is done, and what weeks and chapters ask for.
#pragma once
#include "rules/core/Destination.h"
#include "rules/daily/DailyLogic.h"

namespace DailyWay {

Destination of(const DailyLogic::Task& task);

}
