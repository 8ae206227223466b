// Where a task of the day is done.
#pragma once
#include "kit/Navigator.h"
#include "rules/daily/DailyLogic.h"

namespace DailyWay {

Destination of(const DailyLogic::Task& task);

}
