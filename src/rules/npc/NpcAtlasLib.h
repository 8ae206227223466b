// Sheets of portraits, tagged row by row. Picks a face for tags, age and sex; the same seed gives the same face.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <set>
#include <vector>

namespace NpcAtlasLib {

// One face. An empty key is no face.
struct Cell {
    Text sheet, file;                                  // id and picture of the sheet
    int64_t row = 0, col = 0;
    Text race_id, age, sex;
    Rect rect;                                         // in the picture
    Text key;
    bool empty() const { return key.empty(); }
};

struct Row {
    Text sheet;
    int64_t row = 0;
    List use;                                          // its tags
    std::vector<Cell> cells;
};

void reset();
int64_t generation();                                  // grows with every load: drop what was derived before

bool sheet_available(const Text& id);                  // whether its picture exists

// Earlier tags weigh more. Worse matches are taken, too, until there is a choice of so many. Ages are joined by "|".
Cell pick(const List& tags, int64_t seed, const Text& age = {}, const Text& sex = {}, size_t min_cells = 1);

using Taken = std::set<Text>;                          // keys of cells that are in use
Cell unique_pick(const List& tags, int64_t seed, Taken& taken, const Text& age = {}, const Text& sex = {});

}
