// Paints sheets of small pictures: one thing in each cell, lit by its own lamps, on a clear ground.
// `small_things.json` says what stands where, `small_things.glsl` how each thing looks.
#pragma once
#include "base/values.h"
#include "platform/textures/Image.h"

#include <string>

class SheetPainter {
public:
    explicit SheetPainter(const std::string& folder);

    Record sheets() const { return recipes_.record("sheets"); }
    int64_t stamp(const Text& sheet) const;            // another one when recipe or shaders have changed
    Image paint(const Text& sheet) const;

private:
    List cells(const Record& sheet) const;
    Record cell_recipe(const Record& sheet, const List& cell) const;
    Image paint_cell(const Record& recipe, int width, int height) const;

    std::string shader_;
    Record recipes_;
};
