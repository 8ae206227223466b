// Where a task of the day is done.
#pragma once
#include "kit/Navigator.h"

namespace DailyWay {

Destination of(const Record& task);                    // as the progress of the day tells of it

}
