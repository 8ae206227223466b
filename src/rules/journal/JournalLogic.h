// The journal of everything worth finding: what there is of each kind, and by name each star and world that the player
// has come to know. Owner of the section `journal`. The first find of a kind pays science.
#pragma once
#include "base/catalogue.h"
#include "rules/core/places.h"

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
    Text id, name;
    int64_t found = 0, total = 0;
};
std::vector<Category> categories();
Found summary();                                       // of all categories
std::vector<KindOfFind> kinds(const Text& category);

// Finds. Nothing is told about an entry before it is found.
struct Fact {
    Text key, value;                                   // the key of its name; in the player's language
    friend bool operator==(const Fact&, const Fact&) = default;
};
struct Find {
    Text id, category, kind;                           // kind: "" of a place that nobody has found yet
    Text name = "???", kind_name, about;
    Text whereabouts;                                  // its system, or where to look for it
    Text icon, icon_kind;
    bool known = false, unread = false;
    int64_t seen_at = 0;                               // Unix time
    int64_t first_reward = 0;                          // science that the first of its kind still pays
    Place at;                                          // where it was found
    std::vector<Fact> facts;

    bool empty() const { return id.empty(); }
};
enum class Scope : uint8_t { Kinds, Named };

List reconcile();                                      // the ids of new finds
std::vector<Find> entries(const Text& category, Scope scope = Scope::Kinds);       // the latest finds first
Find entry(const Text& id);                            // empty when there is none
void mark_read(const Text& id);
void mark_all_read(const Text& category = {});

Text num(double value);                                // "12.5", "1.2×10⁵"

}
