// The buildings that a colony is offered, sorted for its menu, each with what it gives and why it can't be built yet.
#pragma once
#include "kit/Refusals.h"
#include "rules/core/places.h"

struct BuildItem {
    Text id, category, name, step_line, line, line_full, code;
    Refusal reason;
    Record cost;
    double seconds = 0;
    int64_t group = 0;                                 // within the category, with its heading; 0 has none
    Text group_title;
    bool blocked = false, can = false, recommended = false;
};

namespace BuildItems {

struct Category {
    Text id, emoji;
    List parts;                                        // categories of the catalogue
};

const std::vector<Category>& categories();
Text category_of(const Text& building);
std::vector<BuildItem> all(Place colony);              // in the order of the menu
Text step_title(int64_t level);                        // "Level 2: Street"

}
