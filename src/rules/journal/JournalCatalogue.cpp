// Categories and kinds, and how much of each is found.
#include "base/numbers.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/journal/JournalSlots.h"

namespace JournalLogic {

namespace {

struct Index {
    int64_t version = -1;
    std::unordered_map<Text, Record, NameHash> kinds, categories;
};

const Index& index() {
    static Index index;
    const Record& data = catalogue().get();
    if (index.version == catalogue().version()) return index;

    index = {catalogue().version(), {}, {}};
    for (Record kind : data.list("kinds")) index.kinds.emplace(kind.text("id"), kind);
    for (Record category : data.list("categories")) index.categories.emplace(category.text("id"), category);
    return index;
}

Record found_in(const std::unordered_map<Text, Record, NameHash>& records, const Text& id) {
    auto at = records.find(id);
    return at == records.end() ? Record() : at->second;
}

using Counts = std::unordered_map<Text, Found, NameHash>;

Counts count(const JournalSlots::Slots& slots, Text JournalSlots::Slot::* by) {
    Record section = state(), seen = section.record("seen"), unread = section.record("unread");
    Counts counts;
    for (const auto& slot : slots) {
        Found& count = counts[slot.*by];
        ++count.total;
        if (seen.has(slot.id)) ++count.found;
        if (unread.has(slot.id)) ++count.unread;
    }
    return counts;
}

}


Catalogue& catalogue() {
    static Catalogue catalogue("data/journal.json");
    return catalogue;
}

Record kind_def(const Text& id) { return found_in(index().kinds, id); }
Record category_def(const Text& id) { return found_in(index().categories, id); }

Record state() {
    Record game = Sim::state();
    Record section = game.empty() ? Record() : game.ensure_record("journal");
    section.set("v", 1);
    for (const char* name : {"seen", "unread", "kinds", "src"}) section.ensure_record(name);
    return section;
}

std::vector<Category> categories() {
    if (!Sim::started()) return {};

    Counts catalogued = count(JournalSlots::catalogued(), &JournalSlots::Slot::category);
    Counts named = count(JournalSlots::named(), &JournalSlots::Slot::category);
    std::vector<Category> all;
    for (Record category : catalogue().get().list("categories")) {
        const Text id = category.text("id");
        const Found &of_kinds = catalogued[id], &of_names = named[id];
        all.push_back({{of_kinds.found, of_kinds.total, of_kinds.unread + of_names.unread, of_names.found, of_names.total}, id});
    }
    return all;
}

Found summary() {
    Found sum;
    for (const Category& one : categories()) {
        sum.found += one.found;
        sum.total += one.total;
        sum.unread += one.unread;
        sum.named_found += one.named_found;
        sum.named_total += one.named_total;
    }
    return sum;
}

std::vector<KindOfFind> kinds(const Text& category) {
    if (!Sim::started()) return {};

    Counts counts = count(JournalSlots::catalogued(), &JournalSlots::Slot::kind);
    std::vector<KindOfFind> all;
    for (Record kind : catalogue().get().list("kinds")) {
        if (kind.text("category") != category) continue;
        const Text id = kind.text("id");
        all.push_back({id, tr(kind.text("name_key")), counts[id].found, counts[id].total});
    }
    return all;
}

}
