// Taking a planet with the mothership in orbit. The first colony stands at once, later ones after a landing that takes its
// time. Owner of the section `captures`.
#pragma once
#include "base/values.h"

namespace CaptureLogic {

Record section();
Text key_for(int64_t system, int64_t body);
Record get_entry(int64_t system, int64_t body);
bool is_capturing(int64_t system, int64_t body);

double faction_threat(int64_t system);
bool is_hostile(int64_t system, int64_t body);
double capture_seconds(int64_t system, int64_t body, bool military = false);
Record capture_cost(bool military = false);
Text check_capture(int64_t system, int64_t body, bool military = false);
Record start_capture(int64_t system, int64_t body, bool military = false);
bool stands_at_once(int64_t system, int64_t body);
bool settle(int64_t system, int64_t body);             // in whichever way this world is taken; false when refused
double progress(int64_t system, int64_t body);
double remaining_seconds(int64_t system, int64_t body);
bool cancel(int64_t system, int64_t body, const Text& reason = "cancelled");

void advance();                                        // ends captures whose orbit was left
void handle_task_started(const Record& task);

}
