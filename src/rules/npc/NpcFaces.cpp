#include "rules/npc/NpcFaces.h"

#include "base/catalogue.h"
#include "base/text.h"

namespace NpcFaces {

namespace {

constexpr size_t ENOUGH_NATIVES = 24;                  // faces to choose from

Catalogue natives("data/npc_portrait_map.json");

List native_tags(const Text& body_id) {
    const List tags = natives().record("natives").list(body_id);
    return tags.empty() ? natives().list("natives_default") : tags;
}

}


NpcAtlasLib::Cell face(const NpcLogic::Person& npc) {
    return npc.empty() ? NpcAtlasLib::Cell() : NpcAtlasLib::cell_of(npc.race, npc.cell);
}

Text native_group(const Text& body_id) { return text::split(native_tags(body_id).at(0).text(), ":").back(); }

int64_t native_cells(const Text& body_id) { return NpcAtlasLib::cell_count(native_tags(body_id)); }

NpcAtlasLib::Cell native_pick(const Text& body_id, int64_t seed) {
    return NpcAtlasLib::pick(native_tags(body_id), seed, {}, ENOUGH_NATIVES);
}

}
