// What a player can look up: the tips he has read, kinds of stars and worlds, the basic resources, words of science.
#pragma once
#include "base/colour.h"
#include "base/values.h"

#include <vector>

namespace Codex {

inline const List CATEGORIES = List::of("tips", "stars", "bodies", "res", "terms");

struct Entry {
    Text category, id, title, icon;        // the id within its category
    Colour accent;
};
struct Article {
    Text text, fact;                       // "" without a fact of real science
};

std::vector<Entry> entries();              // category by category
std::vector<Entry> search(const Text& title, const Text& category = {});    // part of a title; "" finds everything
Article article(const Entry& entry);

}
