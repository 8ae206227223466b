/*
 * Keeps the player at system 0 with nothing scanned; start_scan() stores no scan.
 */
#include "rules/system/SystemLogic.h"

// Not built yet.
namespace SystemLogic {

Text pending_focus{};
int64_t current_index() { return 0; }
bool is_scanned(int64_t) { return false; }
Record active_scan(int64_t) { return {}; }
Record start_scan(int64_t) { return {}; }
// Returns -1 because 0 is a real index, the one current_index() gives.
int64_t finish_scan(const Record&) { return -1; }
void reconcile() {}
bool select_body(int64_t, int64_t) { return false; }
void debug_mark_scanned(int64_t) {}

}
