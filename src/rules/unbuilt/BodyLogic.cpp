// Not built yet: answers as if there were none.
#include "rules/body/BodyLogic.h"

namespace BodyLogic {

Record section() { return {}; }
Text current_id() { return "b_earthlike"; }
void set_current(const Text&) {}
double science_value(const Text&) { return 1; }
bool is_scanned(const Text&) { return {}; }
Record active_scan(const Text&) { return {}; }
Record start_scan(const Text&) { return {}; }
bool handle_task_finished(const Record&) { return {}; }

}
