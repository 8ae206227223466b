// The journal of everything worth finding: what there is of each kind, and by name each star and world that the player
// has come to know. Owner of the section `journal`. The first find of a kind pays science.
#pragma once
#include "base/catalogue.h"

namespace JournalLogic {

constexpr int64_t CONTENT_V = 2;                       // with a new one, what is known already is entered silently

// The catalogue.
Catalogue& catalogue();                                // data/journal.json
Record kind_def(const Text& id);
Record category_def(const Text& id);

Record state();

// Kinds of a body that lies in the saved game.
List derived_kinds(int64_t system, int64_t body);      // by the rules of the catalogue
List body_kinds(int64_t system, int64_t body);         // its own kind first

// How much is found.
struct Found {
    int64_t found = 0, total = 0, unread = 0;
    int64_t named_found = 0, named_total = 0;          // of places with a name
    friend bool operator==(const Found&, const Found&) = default;
};
struct Category : Found {
    Text id;
    friend bool operator==(const Category&, const Category&) = default;
};
struct KindOfFind {
    Text id, name_key;
    int64_t found = 0, total = 0;
    int64_t first_reward = 0;                          // science that is still to be had
};
std::vector<Category> categories();
Found summary();                                       // of all categories
std::vector<KindOfFind> kinds(const Text& category);

// Finds. Nothing is told about an entry before it is found.
List reconcile();                                      // the ids of new finds
List entries(const Text& category, const Text& scope = "kinds");   // or "named"; the latest finds first
Record entry(const Text& id);
void mark_read(const Text& id);
void mark_all_read(const Text& category = {});
Record locate(const Text& id);                         // {galaxy_id, system_id, body_id}, or empty

Text num(double value);                                // "12.5", "1.2×10⁵"

}
