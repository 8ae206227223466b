// Which picture shows whom: people of the catalogue, native peoples, and backgrounds of encounters.
#pragma once
#include "rules/npc/NpcAtlasLib.h"
#include "rules/npc/NpcLogic.h"

namespace NpcFaces {

// A region of a picture: given in pixels, or as a numbered square cell of a sheet eight cells wide.
struct Picture {
    Text file;                                         // "" for none
    Rect region;
    int64_t cell = -1;
    bool empty() const { return file.empty(); }
};

constexpr int64_t COLS = 8, ROWS = 5;

struct Query { List use; Text age, sex; };

Picture face_texture(const NpcLogic::Person& npc);

NpcAtlasLib::Cell native_pick(const Text& body_id, int64_t seed);  // somebody who may live on such a world
Picture native_texture(const Text& body_id, int64_t seed);

Picture pick_texture(const NpcAtlasLib::Cell& cell);
Picture background_texture(const Text& id);

// For sheets whose picture has been loaded.
int64_t native_cells(Vec2 sheet_size);
Rect region_in(const Picture& picture, Vec2 sheet_size);

}
