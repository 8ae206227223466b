// Taking a planet with the mothership in orbit. The first colony stands at once, later ones after a landing that takes its
// time. Owner of the section `captures`.
#pragma once
#include "rules/core/Clock.h"
#include "rules/core/places.h"

namespace CaptureLogic {

Record section();
bool is_capturing(Place at);
Place landing_site();                                  // there is one landing at a time, or none
int64_t task_at(Place at);                             // of the landing there, 0 for none

bool is_hostile(Place at);
double capture_seconds(Place at, bool military = false);
Record capture_cost(bool military = false);
Text check_capture(Place at, bool military = false);
Clock::Task start_capture(Place at, bool military = false);
bool stands_at_once(Place at);
bool settle(Place at);                                 // in whichever way this world is taken; false when refused
double progress(Place at);
double remaining_seconds(Place at);
bool cancel(Place at, const Text& reason = "cancelled");

void advance();                                        // ends captures whose orbit was left
void handle_task_started(const Clock::Task& task);

}
