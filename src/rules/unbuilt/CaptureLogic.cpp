/*
 * Reports no capture under way and no threat anywhere, and keeps no state, so starting, cancelling
 * and advancing leave later answers unchanged.
 */
#include "rules/control/CaptureLogic.h"

namespace CaptureLogic {

Record section() { return {}; }
Text key_for(int64_t, int64_t) { return {}; }
Record get_entry(int64_t, int64_t) { return {}; }
bool is_capturing(int64_t, int64_t) { return false; }
double faction_threat(int64_t) { return 0; }
bool is_hostile(int64_t, int64_t) { return false; }
double shop_factor() { return 1; }
double capture_seconds(int64_t, int64_t, bool) { return 0; }
Record capture_cost(bool) { return {}; }
Text check_capture(int64_t, int64_t, bool) { return {}; }
Record start_capture(int64_t, int64_t, bool) { return {}; }
double progress(int64_t, int64_t) { return 0; }
// Zero here goes with progress() at 0, so ask is_capturing() rather than reading it as a finished
// capture.
double remaining_seconds(int64_t, int64_t) { return 0; }
bool cancel(int64_t, int64_t, const Text&) { return false; }
void advance() {}
void handle_task_started(const Record&) {}
void handle_task_finished(const Record&) {}
void reconcile() {}

}
