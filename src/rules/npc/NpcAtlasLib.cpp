#include "rules/npc/NpcAtlasLib.h"

#include "base/files.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>
#include <functional>
#include <map>

namespace NpcAtlasLib {

namespace {

using Cells = std::vector<Cell>;
using Tiers = std::vector<Cells>;                      // the best match first

struct Atlas {
    bool loaded = false;
    int64_t generation = 0;
    List sheets;
    std::map<Text, Text> files;                        // picture of each sheet
    std::vector<Row> rows;
    std::map<Text, Tiers> tiers;                       // by the tags asked for
};

Atlas& stored() {
    static Atlas atlas;
    return atlas;
}

Record read_file(const Text& name) {
    auto content = packaged::read("data/npc_atlas/" + name);
    return content ? read_json(*content).record() : Value().record();
}

bool is_excluded(const Record& sheet, int64_t row, int64_t column) {
    for (Record cell : sheet.list("excluded"))
        if (cell.whole("row", -1) == row && cell.whole("col", -1) == column) return true;
    return false;
}

// A row that does not describe its cells has one in every column.
List cells_of(const Record& row, size_t columns) {
    if (!row.list("cells").empty()) return row.list("cells");
    List cells;
    for (size_t i = 0; i < columns; ++i) cells.append(Record{{"col", i}});
    return cells;
}

void add_row(const Record& sheet, const Text& id, const Record& source) {
    List span = source.list("y"), columns = sheet.list("col_x");
    float top = float(span.at(0).real()), bottom = float(span.at(1).real());
    if (bottom <= top) return;

    Row row{id, source.whole("row"), {}, {}};
    for (Text tag : source.list("use")) row.use.append(tag);
    for (Record cell : cells_of(source, columns.size())) {
        int64_t column = cell.whole("col", -1);
        bool exists = column >= 0 && column < int64_t(columns.size()) && cell.flag("ok", true);
        if (cell.missing() || !exists || is_excluded(sheet, row.row, column)) continue;

        Rect place(float(columns.at(column).real()), top, float(sheet.real("col_w", 200)), bottom - top);
        row.cells.push_back({id, sheet.text("file"), row.row, column, source.text("race_id"), cell.text("age"), cell.text("sex"), place,
                             fmt("%s:%d:%d", id, row.row, column)});
    }
    stored().rows.push_back(row);
}

void add_sheet(const Text& id) {
    Record sheet = read_file(id + ".json");
    if (id.empty() || sheet.list("rows").missing()) return;

    stored().sheets.append(id);
    stored().files[id] = sheet.text("file");
    for (Record row : sheet.list("rows"))
        if (!row.missing()) add_row(sheet, id, row);
}

Atlas& atlas() {
    Atlas& atlas = stored();
    if (atlas.loaded) return atlas;

    atlas.loaded = true;
    ++atlas.generation;
    for (Record sheet : read_file("index.json").list("sheets")) add_sheet(sheet.text("id"));
    return atlas;
}


// Earlier tags weigh more.
int64_t score(const Row& row, const List& tags) {
    int64_t score = 0, count = int64_t(tags.size());
    for (int64_t i = 0; i < count; ++i)
        if (row.use.has(tags.at(i))) score += count - i;
    return score;
}

const Tiers& tiers_for(const List& tags) {
    auto [known, is_new] = atlas().tiers.try_emplace(text::join(tags, "|"));
    if (!is_new) return known->second;

    std::map<int64_t, Cells, std::greater<>> by_score;
    for (const Row& row : atlas().rows) {
        int64_t match = sheet_available(row.sheet) ? score(row, tags) : 0;
        if (match > 0) by_score[match].insert(by_score[match].end(), row.cells.begin(), row.cells.end());
    }
    for (auto& [match, cells] : by_score)
        if (!cells.empty()) known->second.push_back(cells);
    return known->second;
}

// A wish that nobody meets is forgotten.
template <class Meets> Cells prefer(const Cells& pool, Meets meets) {
    Cells preferred;
    std::copy_if(pool.begin(), pool.end(), std::back_inserter(preferred), meets);
    return preferred.empty() ? pool : preferred;
}

Cell choose(Cells pool, int64_t seed, const Text& ages, const Text& sex) {
    std::vector<Text> accepted = text::split(ages, "|", false);
    if (!accepted.empty())
        pool = prefer(pool, [&](const Cell& cell) {
            return std::find(accepted.begin(), accepted.end(), cell.age) != accepted.end();
        });
    if (!sex.empty()) pool = prefer(pool, [&](const Cell& cell) { return cell.sex == sex; });
    return pool[Random(seed).raw() % pool.size()];
}

}


void reset() { stored() = {false, stored().generation + 1}; }

int64_t generation() { return atlas().generation; }


bool sheet_available(const Text& id) {
    const auto sheet = atlas().files.find(id);
    return sheet != atlas().files.end() && !sheet->second.empty() && packaged::exists(sheet->second);
}


Cell pick(const List& tags, int64_t seed, const Text& age, const Text& sex, size_t min_cells) {
    Cells pool;
    for (const Cells& tier : tiers_for(tags)) {
        if (!pool.empty() && pool.size() >= min_cells) break;
        pool.insert(pool.end(), tier.begin(), tier.end());
    }
    return pool.empty() ? Cell() : choose(pool, seed, age, sex);
}

Cell unique_pick(const List& tags, int64_t seed, Taken& taken, const Text& age, const Text& sex) {
    const Tiers& tiers = tiers_for(tags);
    for (const Cells& tier : tiers) {
        Cells free;
        std::copy_if(tier.begin(), tier.end(), std::back_inserter(free),
                     [&](const Cell& cell) { return !taken.contains(cell.key); });
        if (free.empty()) continue;
        Cell cell = choose(free, seed, age, sex);
        taken.insert(cell.key);
        return cell;
    }
    return tiers.empty() ? Cell() : choose(tiers.front(), seed, age, sex);
}

}
