#include "rules/npc/NpcAtlasLib.h"

#include "base/files.h"
#include "base/random.h"
#include "base/table.h"
#include "base/text.h"

#include <algorithm>
#include <functional>
#include <map>

namespace NpcAtlasLib {

namespace {

constexpr float SIDE = 256;                            // faces are squares, eight in a row
constexpr int64_t COLUMNS = 8;

using Cells = std::vector<Cell>;

Text folder = "data";

Catalogue atlas("data/faces.json");

Cell read_cell(const Record& row) {
    Cell cell = cell_of(row.text("sheet"), row.whole("cell"));
    cell.sex = row.text("sex");
    cell.use = row.list("use");
    return cell;
}

Table<Cell> cells(atlas, "faces", read_cell);

int64_t score(const Cell& cell, const List& tags) {
    int64_t score = 0, count = int64_t(tags.size());
    for (int64_t i = 0; i < count; ++i)
        if (cell.use.has(tags.at(i))) score += count - i;
    return score;
}

// Those that match equally well belong together, the best first.
std::map<int64_t, Cells, std::greater<>> tiers_for(const List& tags) {
    std::map<int64_t, Cells, std::greater<>> tiers;
    for (const Cell& cell : cells.all())
        if (const int64_t match = score(cell, tags); match > 0) tiers[match].push_back(cell);
    return tiers;
}

// A wish that nobody meets is forgotten.
Cell choose(const Cells& pool, int64_t seed, const Text& sex) {
    Cells wished;
    std::copy_if(pool.begin(), pool.end(), std::back_inserter(wished), [&](const Cell& cell) { return cell.sex == sex; });
    const Cells& from = wished.empty() ? pool : wished;
    return from.empty() ? Cell() : from[Random(seed).raw() % from.size()];
}

}


void set_dir(const Text& path) {
    folder = path;
    reset();
}

void reset() { atlas.replace(read_json(packaged::read(folder + "/faces.json").value_or("")).record()); }

int64_t generation() {
    atlas.get();
    return atlas.version();
}

Cell cell_of(const Text& sheet, int64_t number) {
    return {.key = fmt("%s:%d", sheet, number), .file = fmt("assets/npc/%s.webp", sheet),
            .rect = {SIDE * float(number % COLUMNS), SIDE * float(number / COLUMNS), SIDE, SIDE}};
}

int64_t cell_count(const List& tags) {
    return std::count_if(cells.all().begin(), cells.all().end(), [&](const Cell& cell) { return score(cell, tags) > 0; });
}


Cell pick(const List& tags, int64_t seed, const Text& sex, size_t min_cells) {
    Cells pool;
    for (const auto& [match, tier] : tiers_for(tags))
        if (pool.size() < min_cells) pool.insert(pool.end(), tier.begin(), tier.end());
    return choose(pool, seed, sex);
}

Cell unique_pick(const List& tags, int64_t seed, Taken& taken, const Text& sex) {
    const auto tiers = tiers_for(tags);
    for (const auto& [match, tier] : tiers) {
        Cells free;
        std::copy_if(tier.begin(), tier.end(), std::back_inserter(free), [&](const Cell& cell) { return !taken.contains(cell.key); });
        if (free.empty()) continue;
        const Cell cell = choose(free, seed, sex);
        taken.insert(cell.key);
        return cell;
    }
    return tiers.empty() ? Cell() : choose(tiers.begin()->second, seed, sex);
}

}
