/*
 * Finds no portraits: queries, cells, pictures and regions come back as default values for any
 * character or native.
 */
#include "rules/npc/NpcFaces.h"

// Not built yet.
namespace NpcFaces {

Query portrait_query(const Record&) { return {}; }
NpcAtlasLib::Cell face_cell(const Record&) { return {}; }
Picture face(const Record&) { return {}; }
Text native_sheet(const Text&) { return {}; }
List native_tags(const Text&) { return {}; }
Text native_group(const Text&) { return {}; }
NpcAtlasLib::Cell native_pick(const Text&, int64_t) { return {}; }
Picture native_face(const Text&, int64_t) { return {}; }
Picture picture(const NpcAtlasLib::Cell&) { return {}; }
Text background(const Text&) { return {}; }
Rect portrait_region(int64_t, Vec2) { return {}; }
// Zero cells, so a caller must not take an index modulo this count: integer division by zero is
// undefined.
int64_t native_cells(Vec2) { return 0; }
Rect region_in(const Picture&, Vec2) { return {}; }

}
