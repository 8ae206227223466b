// The system scan, and the body shown on the body screen.
#pragma once
#include "rules/core/Clock.h"
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

namespace SystemLogic {

constexpr const char* TASK_KIND = "scan_system";
constexpr double SCIENCE_PER_BODY = 5;

bool is_scanned(int64_t index);
Clock::Task active_scan(int64_t index);

Clock::Task start_scan(int64_t index);                 // the started task; empty when refused
int64_t finish_scan(const Clock::Task& task);          // the system it revealed; -1 when none

int64_t body_seed(const Body& body, int64_t index);    // one world looks alike wherever it is drawn
bool select_body(Place at);
void debug_mark_scanned(int64_t index);

}
