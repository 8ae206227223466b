// Painted faces, tagged with what they can stand for: race, faction, trade. The same seed picks the same face.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <set>

namespace NpcAtlasLib {

struct Cell {
    Text key, file;                                    // "" for none
    Rect rect;                                         // in the picture
    Text sex;
    List use;                                          // its tags

    bool empty() const { return file.empty(); }
};

void set_dir(const Text& folder);                      // reads the faces of another folder
void reset();                                          // reads them again
int64_t generation();                                  // grows with every reading

Cell cell_of(const Text& sheet, int64_t number);
int64_t cell_count(const List& tags);                  // with any of these

// Earlier tags weigh more. Worse matches are taken, too, until there is a choice of so many.
Cell pick(const List& tags, int64_t seed, const Text& sex = {}, size_t min_cells = 1);

using Taken = std::set<Text>;                          // keys of faces in use
Cell unique_pick(const List& tags, int64_t seed, Taken& taken, const Text& sex = {});

}
