#include "rules/npc/NpcFaces.h"

#include "base/random.h"
#include "base/table.h"
#include "base/text.h"

#include <algorithm>
#include <functional>
#include <map>

namespace NpcFaces {

namespace {

constexpr float SIDE = 256;                            // faces are squares, eight in a row
constexpr int64_t COLUMNS = 8;
constexpr size_t ENOUGH_NATIVES = 24;                  // to choose from

Catalogue natives("data/npc_portrait_map.json"), painted("data/faces.json");

Face cell_of(const Text& sheet, int64_t cell) {
    return {.file = fmt("assets/npc/%s.webp", sheet), .region = {SIDE * float(cell % COLUMNS), SIDE * float(cell / COLUMNS), SIDE, SIDE}};
}

Face read_face(const Record& row) {
    Face face = cell_of(row.text("sheet"), row.whole("cell"));
    face.sex = row.text("sex");
    face.use = row.list("use");
    return face;
}

Table<Face> faces(painted, "faces", read_face);

int64_t score(const Face& face, const List& tags) {
    int64_t score = 0, count = int64_t(tags.size());
    for (int64_t i = 0; i < count; ++i)
        if (face.use.has(tags.at(i))) score += count - i;
    return score;
}

}


Face of(const NpcLogic::Person& npc) { return npc.empty() ? Face() : cell_of(npc.race, npc.cell); }

Face of_native(const Text& body_id, int64_t seed) {
    const List tags = natives().record("natives").list(body_id);
    return pick(tags.empty() ? natives().list("natives_default") : tags, seed, {}, ENOUGH_NATIVES);
}

Face pick(const List& tags, int64_t seed, const Text& sex, size_t least) {
    std::map<int64_t, std::vector<Face>, std::greater<>> by_score;
    for (const Face& face : faces.all())
        if (const int64_t match = score(face, tags); match > 0) by_score[match].push_back(face);

    std::vector<Face> pool, wished;
    for (const auto& [match, tier] : by_score)
        if (pool.size() < least) pool.insert(pool.end(), tier.begin(), tier.end());
    std::copy_if(pool.begin(), pool.end(), std::back_inserter(wished), [&](const Face& face) { return face.sex == sex; });
    if (!wished.empty()) pool = wished;
    return pool.empty() ? Face() : pool[Random(seed).raw() % pool.size()];
}

}
