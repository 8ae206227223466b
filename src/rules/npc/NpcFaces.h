// Which face shows whom: people of the catalogue and native peoples.
#pragma once
#include "rules/npc/NpcAtlasLib.h"
#include "rules/npc/NpcLogic.h"

namespace NpcFaces {

NpcAtlasLib::Cell face(const NpcLogic::Person& npc);

Text native_group(const Text& body_id);                // "ice"
int64_t native_cells(const Text& body_id);             // how many faces they have
NpcAtlasLib::Cell native_pick(const Text& body_id, int64_t seed);   // somebody who may live on such a world

}
