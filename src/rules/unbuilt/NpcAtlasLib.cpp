/*
 * Offers an atlas without rows: no sheet is available, and both pick functions return a default
 * Cell whatever seeds or texts they get. set_dir() and reset() change nothing, so generation()
 * stays at 0.
 */
#include "rules/npc/NpcAtlasLib.h"

// Not built yet.
namespace NpcAtlasLib {

void set_dir(const Text&) {}
void reset() {}
int64_t generation() { return 0; }
// The vector is static because a reference is returned; a plain local would be destroyed on return
// and leave the reference dangling.
const std::vector<Row>& all_rows() { static const std::vector<Row> nothing{}; return nothing; }
List sheet_ids() { return {}; }
std::vector<const Row*> rows_for(const List&) { return {}; }
int64_t cell_count(const List&) { return 0; }
bool sheet_available(const Text&) { return false; }
Cell pick(const List&, int64_t, const Text&, const Text&, size_t) { return {}; }
Cell unique_pick(const List&, int64_t, Taken&, const Text&, const Text&) { return {}; }

}
