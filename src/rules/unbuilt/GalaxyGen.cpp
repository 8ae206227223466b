/*
 * Generates no galaxy: lists, records and names come back empty, distances are 0, and
 * assign_zones() leaves its list as it was. Only the galaxy of a record and the gate index carry a
 * chosen value instead of a default one.
 */
#include "rules/galaxy/GalaxyGen.h"

// Not built yet.
namespace GalaxyGen {

List shapes() { return {}; }
List galaxies() { return {}; }
List landmarks() { return {}; }
List shape_ids() { return {}; }
List galaxy_ids() { return {}; }
Record shape_def(const Text&) { return {}; }
Record galaxy_def(const Text&) { return {}; }
Record landmark(const Text&) { return {}; }
bool is_core_landmark(const Text&) { return false; }
bool readable() { return false; }
List ensure() { return {}; }
List ensure_extras() { return {}; }
List systems_of(const Text&) { return {}; }
// The same id that GalaxyLogic::current_galaxy() gives, so any record compares as lying in the
// current galaxy.
Text galaxy_of(const Record&) { return "g_home"; }
Text galaxy_of_index(int64_t) { return {}; }
Range galaxy_range(const Text&) { return {}; }
// No list position is -1, whereas a default 0 would point at the first element.
int64_t gate_index(const Text&) { return -1; }
Vec2 pos_of(const Record&) { return {}; }
double distance_ly(const Record&, const Record&) { return 0; }
Text zone_of(const Record&, const Record&) { return {}; }
void assign_zones(const List&) {}
Text shape_for(int64_t) { return {}; }
List generate(int64_t, int64_t, const Text&, const Text&) { return {}; }
List generate_galaxy(int64_t, const Text&) { return {}; }
List generate_shared(int64_t, int64_t) { return {}; }
Text make_name(Random&, Names&) { return {}; }

}
