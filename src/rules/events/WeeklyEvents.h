// Each week has its own event, which bends some rules and sets goals. Owner of the section `weekly`.
#pragma once
#include "base/values.h"

namespace WeeklyEvents {

constexpr int64_t EVENT_COUNT = 8;

int64_t week_index();
Record current();                          // with `index`, `starts_at`, `ends_at`; empty when there is none
double time_left();

double mult(const Text& name);             // 1 when the week leaves this rule alone
void track(const Text& kind, double amount = 1);
int64_t claimable_count();

}
