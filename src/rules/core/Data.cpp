#include "rules/core/Data.h"

#include "rules/core/healing.h"

#include "base/digest.h"
#include "base/translate.h"

namespace Data {

namespace {

Catalogue& heavens() {
    static Catalogue file("data/catalog/celestial_seed.json");
    return file;
}

// Every entry by its id; a later list wins.
Digest<Record> index(heavens(), [](const Record& content) {
    Record by_id;
    for (const char* list : {"stars", "bodies", "phenomena"})
        for (Record entry : content.list(list))
            if (entry.has("id")) by_id.set(entry.text("id"), entry);
    return frozen(by_id);
});

}


List stars() { return heavens()().list("stars"); }

List bodies() { return heavens()().list("bodies"); }

List phenomena() { return heavens()().list("phenomena"); }

Entry get_entry(const Text& id) { return index().record(id); }

bool has_entry(const Text& id) { return index().has(id); }

Text display_name(const Text& id) {
    Record entry = get_entry(id);
    if (entry.missing()) return id;

    Text name = tr_or("cat." + id);
    if (name.empty()) name = entry.text("name_" + translations::locale());
    return name.empty() ? entry.text("name_en", id) : name;
}

Record pick_weighted(const List& entries, Random& random) {
    double total = 0;
    for (Record entry : entries) total += entry.real("rarity");
    if (total <= 0) return {};

    double left = random.real() * total;
    Record picked;
    for (Record entry : entries) {
        picked = entry;
        left -= entry.real("rarity");
        if (left <= 0) break;
    }
    return picked;
}

}
