// The journal of everything worth finding: what there is of each kind, and by name each star and world that the player
// has come to know. Owner of the section `journal`. The first find of a kind pays science.
#pragma once
#include "base/catalogue.h"
#include "base/translate.h"
#include "base/typed_record.h"
#include "rules/core/places.h"

namespace JournalLogic {

constexpr int64_t CONTENT_V = 2;                       // with a new one, what is known already is entered silently

// The catalogue.
struct KindDef : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text category() const { return text("category"); }
    Text name() const { return tr(text("name_key")); }
    Record rule() const { return record("rule"); }     // by which a body is of this kind, too; missing for most
};
struct CategoryDef : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text icon() const { return text("icon"); }
    Text colour() const { return text("color"); }
    int64_t reward() const { return whole("reward"); } // science for the first find of a kind
};
Catalogue& catalogue();                                // data/journal.json
KindDef kind_def(const Text& id);                      // missing when there is none, as the next
CategoryDef category_def(const Text& id);

// What is saved. Each of these is keyed by entries, but `kinds`.
struct State : TypedRecord {
    using TypedRecord::TypedRecord;

    Record seen() const { return record("seen"); }     // when
    Record unread() const { return record("unread"); }
    Record kinds() const { return record("kinds"); }   // that have paid
    Record places() const { return record("src"); }
};
State state();

// Kinds of a body that lies in the saved game.
List derived_kinds(Place at);                          // by the rules of the catalogue
List body_kinds(Place at);                             // its own kind first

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
Place locate(const Text& id);                          // where it was found
void mark_read(const Text& id);
void mark_all_read(const Text& category = {});

Text num(double value);                                // "12.5", "1.2×10⁵"

}
